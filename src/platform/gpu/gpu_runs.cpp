// Draws what was noted, within certain areas, with the cheapest programs that will do.
#include <tuple>
#include <utility>

#include "platform/gpu/gpu_objects.h"

namespace Vantrell {

namespace {

constexpr int mostSplits = 2, fewestPixelsApart = 256 * 256;
constexpr uint32_t mostIndicesDrawnInVain = 60;

void Switch(GLenum feature, bool isOn) { (isOn ? glEnable : glDisable)(feature); }

void SetScissors(PixelArea area) { glScissor(area.Left, area.Bottom, area.Right - area.Left, area.Top - area.Bottom); }

void SetRules(const Shader& shader, bool isOpaque, bool ignoresDepth, bool isUpsideDown, Masking masking) {
    using enum Shader::Blending;
    Switch(GL_BLEND, shader.Blend != Replace && !isOpaque);
    if (shader.Blend == Alpha) glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    if (shader.Blend == Add) glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
    if (shader.Blend == Nothing) glBlendFunc(GL_ZERO, GL_ONE);
    Switch(GL_DEPTH_TEST, shader.Depth != Shader::DepthUse::Ignore && !ignoresDepth);
    glDepthMask(shader.Depth == Shader::DepthUse::Write);
    Switch(GL_CULL_FACE, shader.Cull != Shader::Culling::None);
    glCullFace((shader.Cull == Shader::Culling::Front) != isUpsideDown ? GL_FRONT : GL_BACK);
    Switch(GL_STENCIL_TEST, masking != Masking::None);
    glStencilFunc(masking == Masking::Inside ? GL_EQUAL : masking == Masking::Outside ? GL_NOTEQUAL : GL_ALWAYS, 1, 1);
    glStencilOp(GL_KEEP, GL_KEEP, masking == Masking::IsMask ? GL_REPLACE : GL_KEEP);
}

void CopySamples(const GpuObjects& target) {
    const auto [left, bottom, right, top] = target.whole;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target.buffers->sampledFrame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target.frame);
    glBlitFramebuffer(left, bottom, right, top, left, bottom, right, top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}  // namespace

// Where the processor has to draw, the driver compiles code for each kind of copy when it is first asked for one, which
// takes up to 0.1 s. That should be over before anything moves. What this leaves in the window is painted over.
void Gpu::TryCopies() {
    Surface model{.Width = 1, .Height = 1, .HasDepth = true, .Samples = 4};
    CopySamples(PrepareTarget(model));
    glBindFramebuffer(GL_READ_FRAMEBUFFER, PrepareTarget(_frame).frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, 1, 1, 0, 2, 2, 0, GL_COLOR_BUFFER_BIT, GL_LINEAR);  // of a picture with fewer pixels
}

void Gpu::Run(const Commands& commands, const GpuObjects& target, std::span<const PixelArea> areas) {
    const int width = target.whole.Right, height = target.whole.Top;
    // What is added to a finished picture needs no smooth edges: it covers all.
    const bool startsAnew = !commands.empty() && commands.front().clears & GL_COLOR_BUFFER_BIT;
    const GLuint sampledFrame = target.buffers && startsAnew ? target.buffers->sampledFrame : 0;
    glBindFramebuffer(GL_FRAMEBUFFER, sampledFrame ? sampledFrame : target.frame);
    glViewport(0, 0, width, height);
    glEnable(GL_SCISSOR_TEST);
    for (const PixelArea area : areas) RunWithin(commands, area, mostSplits);
    glDisable(GL_SCISSOR_TEST);
    if (sampledFrame) CopySamples(target);
}

// It begins with the last piece that covers the area. Where a later one covers much of it, that part is drawn apart.
void Gpu::RunWithin(const Commands& commands, PixelArea area, int splits) {
    if (area.IsEmpty()) return;
    size_t firstCommand = 0, firstPiece = 0;
    PixelArea inner;
    for (size_t i = 0; i < commands.size(); ++i) {
        for (size_t k = 0; k < commands[i].pieces.size(); ++k) {
            const PixelArea covered = commands[i].pieces[k].covered & area;
            if (covered == area) {
                std::tie(firstCommand, firstPiece, inner) = std::tuple(i, k, PixelArea());
            } else if (covered.GetCount() > inner.GetCount()) {
                inner = covered;
            }
        }
    }
    if (splits > 0 && inner.GetCount() > fewestPixelsApart) {
        const PixelArea parts[] = {inner,
                                   {area.Left, area.Bottom, inner.Left, area.Top},
                                   {inner.Right, area.Bottom, area.Right, area.Top},
                                   {inner.Left, area.Bottom, inner.Right, inner.Bottom},
                                   {inner.Left, inner.Top, inner.Right, area.Top}};
        for (const PixelArea part : parts) RunWithin(commands, part, splits - 1);
        return;
    }
    for (const Command& command : std::span(commands).subspan(firstCommand)) {
        if (command.clears) {
            const Color color = command.color;
            SetScissors(area);
            glClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
            glDepthMask(true);
            glClear(command.clears);
        }
        RunPieces(command, std::exchange(firstPiece, 0), area & command.scissors);
    }
}

void Gpu::RunPieces(const Command& command, size_t first, PixelArea area) {
    // Pieces that follow each other share a draw call as long as they can share a program.
    struct {
        uint32_t begin = 0, end = 0;
        std::optional<Brush> brush;
        bool isOpaque = false;
    } run;
    const auto draw = [&] {
        if (run.begin == run.end || !Prepare(command, run.brush, run.isOpaque)) return;
        SetScissors(area);
        glDrawElements(GL_TRIANGLES, GLsizei(run.end - run.begin), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(run.begin * sizeof(uint32_t)));
    };
    bool hasPassedLarge = false;  // small pieces beside the area are drawn along, and the scissors take them
    for (const auto& [piece, pixels, covered, isLarge] : std::span(command.pieces).subspan(first)) {
        if ((pixels & area).IsEmpty()) {
            hasPassedLarge |= isLarge || piece.IndexCount > mostIndicesDrawnInVain;
            continue;
        }
        const bool isSpecial = isLarge && command.programs->usesBrushes && !command.onlyBrush;
        const std::optional<Brush> brush = isSpecial ? piece.Brush : command.onlyBrush;
        const bool isOpaque = isSpecial && command.isStandard && piece.IsOpaque && !command.clip;
        const bool fits = (run.brush == brush || (!isSpecial && run.brush == piece.Brush)) && run.isOpaque == isOpaque;
        if (std::exchange(hasPassedLarge, false) || run.begin == run.end || !fits) {
            draw();
            run = {piece.FirstIndex, piece.FirstIndex, brush, isOpaque};
        }
        run.end = piece.FirstIndex + piece.IndexCount;
    }
    draw();
}

bool Gpu::Prepare(const Command& command, std::optional<Brush> onlyBrush, bool isOpaque) {
    const Program& program = command.programs->Get(onlyBrush, command.clip.has_value());
    if (!program.name) return false;
    const Shader& shader = *command.programs->shader;
    SetRules(shader, isOpaque, command.ignoresDepth, command.isUpsideDown, command.masking);
    glUseProgram(program.name);
    glBindVertexArray(command.triangles->vertexArray);
    glUniformMatrix4fv(program.toWorld, 1, false, command.toWorld.Cells.data());
    glUniformMatrix4fv(program.toClipSpace, 1, false, command.toClipSpace.Cells.data());
    if (const auto& clip = command.clip) {
        glUniformMatrix4fv(program.clipFromWorld, 1, false, clip->FromWorld.Cells.data());
        glUniform4f(program.clipBox, clip->HalfSize.X, clip->HalfSize.Y, clip->Radius, clip->Softness);
    }

    int unit = 0;
    const auto show = [&](GLint place, const GpuObjects& surface) {
        glActiveTexture(GL_TEXTURE0 + unit);
        glBindTexture(GL_TEXTURE_2D, surface.texture);
        glUniform1i(place, unit++);
    };
    show(program.distances, *command.distances);
    size_t index = 0;
    for (const auto& [name, property] : shader.Properties) {
        const GLint place = program.properties[index];
        const auto& [numbers, texture] = command.values[index++];
        if (texture) {
            show(place, *texture);
        } else {
            (property.Holds == Shader::Property::Kind::Float ? glUniform1fv : glUniform4fv)(place, 1, numbers.data());
        }
    }
    return true;
}

}  // namespace Vantrell
