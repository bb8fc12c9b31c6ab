// Takes note of what is to be drawn, and decides what of it must be.
#include <algorithm>
#include <cmath>

#include "platform/drawing/material.h"
#include "platform/gpu/gpu_objects.h"

namespace Vantrell {

namespace {

// Counts as large above a 200th of the target: at 1920 x 1080 that is more than 10368 pixels.
constexpr int largePiecesInAView = 200;  // a piece of that size is worth a draw call with a cheaper program

// Null when the call has no overrides or none of that name. Otherwise it points into the overrides
// themselves, so it is valid only as long as they are.
template <class Value>
const Value* FindOverride(const Batch::Call& call, ByName<Value> MaterialValues::*values, const std::string& name) {
    if (!call.State.Overrides) return nullptr;
    const auto found = (call.State.Overrides->*values).find(name);
    return found == (call.State.Overrides->*values).end() ? nullptr : &found->second;
}

PixelArea AllOf(const Surface& surface) { return {0, 0, surface.Width, surface.Height}; }

// The upright bounds of a box, in pixels. All of the target where it reaches behind the camera.
Rect BoundsOnTarget(Vector3 low, Vector3 high, const Matrix& toClipSpace, const Surface& target) {
    const Vector2 size{float(target.Width), float(target.Height)};
    const auto& cells = toClipSpace.Cells;
    // Starts inside out, so that the first corner sets both. A box wholly beyond one edge ends
    // with both on that edge and has no width, never a negative one.
    Vector2 least{1, 1}, most{-1, -1};
    // The bits of i choose low or high for X, Y and Z. A flat box has the same four corners twice,
    // so half of them will do.
    for (int i = 0; i < (low.Z == high.Z ? 4 : 8); ++i) {
        const Vector3 corner{(i & 1 ? high : low).X, (i & 2 ? high : low).Y, (i & 4 ? high : low).Z};
        const float depth = cells[3] * corner.X + cells[7] * corner.Y + cells[11] * corner.Z + cells[15];
        const Vector2 seen = toClipSpace.Apply(corner).XY() * (1 / depth);
        // Written with a negation so that a depth that isn't a number is caught too. Dividing by a
        // depth of 0 or less would put the corner at a wrong place and make the bounds too small.
        if (!(depth > 0) || !std::isfinite(seen.X + seen.Y)) return {{}, size};
        least = Vector2::Min(least, Vector2::Max(seen, {-1, -1}));
        most = Vector2::Max(most, Vector2::Min(seen, {1, 1}));
    }
    // Turns -1 to 1 into pixels: 0 on a target 800 wide becomes (0 + 1) * 800 * 0.5 = 400.
    return {(least + Vector2(1, 1)) * size * 0.5f, (most - least) * size * 0.5f};
}

// A pixel is painted when its middle lies inside, so rounding errors stay far from both of these.
constexpr float pixelSlack = 0.01f;
PixelArea PixelsAround(Rect rect) {
    // Takes in pixels that are only touched: 10.4 to 20.3 gives 10 to 21. An edge at 9.995, meant
    // as 10, still starts at 10.
    return {int(rect.Min.X + pixelSlack), int(rect.Min.Y + pixelSlack), int(rect.Max().X + 1 - pixelSlack),
            int(rect.Max().Y + 1 - pixelSlack)};
}
PixelArea PixelsWithin(Rect rect) {
    // Takes only pixels that lie fully inside: 10.4 to 20.3 gives 11 to 20. For a thin box the
    // result may be empty, which Damage::Note ignores.
    return {int(rect.Min.X + 1 - pixelSlack), int(rect.Min.Y + 1 - pixelSlack), int(rect.Max().X + pixelSlack),
            int(rect.Max().Y + pixelSlack)};
}

// X and Y neither mix nor change the depth by which is divided, so an upright rectangle fills its
// bounds on the target. A quarter turn would do so too, but is refused.
bool KeepsUpright(const Matrix& matrix) {
    return matrix.Cells[1] == 0 && matrix.Cells[4] == 0 && matrix.Cells[3] == 0 && matrix.Cells[7] == 0;
}

}  // namespace

// A view

void Gpu::Begin(const View& view) {
    // Views of the same target go on with its picture. Otherwise it is finished first, so that its
    // content is settled before anything that shows it is noted.
    if (!view.Target || view.Target->OnGpu != _target) FinishTarget();
    _view = view;
    if (!view.Target) {
        // Upside down as a window stores its rows, or a shader would have to turn each frame. Models, whose light comes
        // from above, are only drawn into targets.
        _view.ToClipSpace = Matrix::FromPlace({}, {}, {1, -1, 1}) * view.ToClipSpace;
        return;
    }
    // Has to come before the next line, as a surface that is used for the first time gets its
    // OnGpu here.
    PrepareTarget(*view.Target);
    _target = view.Target->OnGpu;

    // What the frame is to show of it must be painted before it changes.
    const auto showsTarget = [&](const Command& command) {
        return std::ranges::count(command.values, _target, &Command::Value::texture) > 0;
    };
    if (std::ranges::none_of(_forFrame, showsTarget)) return;
    // Paints the whole frame as noted so far, since it isn't known yet which areas differ.
    // EndFrame learns of it through _isFrameBegun.
    Run(std::exchange(_forFrame, {}), PrepareTarget(_frame), std::array{AllOf(_frame)});
    _isFrameBegun = true;
}

void Gpu::Clear(std::optional<Color> color) {
    // The colour covers all that was noted before, so that needn't be painted. It also means that
    // a clearing with colour is always the first command, on which FinishTarget relies.
    if (color) GetCommands().clear();
    Command& command = GetCommands().emplace_back();
    command.clears = GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0);
    command.color = color.value_or(Color::Clear);
    command.print.Add(command.clears).Add(command.color);
}

void Gpu::Draw(Batch& batch, const Matrix& toWorld, const Material& standard, const Material* replacement) {
    // The commands share these triangles. If the batch is changed before they are painted, its
    // next Upload makes new ones.
    const auto triangles = Upload(batch);
    for (const Batch::Call& call : batch.GetCalls()) {
        const Material& material = replacement ? *replacement : call.State.Material ? *call.State.Material : standard;
        if (!material.GetShader()) continue;
        Command command{.programs = &GetPrograms(material),
                        .isStandard = &material == &standard,
                        .ignoresDepth = _view.IgnoresDepth,
                        .isUpsideDown = !_view.Target,
                        .onlyBrush = call.State.OnlyBrush,
                        .masking = call.State.Masking,
                        .toWorld = toWorld,
                        .toClipSpace = _view.ToClipSpace,
                        .scissors = AllOf(GetTarget()),
                        .triangles = triangles};
        command.print.Add(command.programs).Add(command.ignoresDepth).Add(command.masking);
        // No brush counts as -1 to differ from each real one.
        command.print.Add(call.State.OnlyBrush ? static_cast<int>(*call.State.OnlyBrush) : -1);
        command.print.Add(toWorld).Add(_view.ToClipSpace);

        // The shader cuts along the innermost clip; the scissors keep to the bounds of all.
        for (int index = call.State.Clip; index >= 0; index = batch.Clips[index].Outer) {
            const ClipArea& clip = batch.Clips[index];
            // The loop goes from the inside out, so the first clip is the innermost.
            if (!command.clip) command.clip = clip;
            const Matrix toClipSpace = _view.ToClipSpace * clip.FromWorld.Inverse();
            command.scissors = command.scissors &
                               PixelsAround(BoundsOnTarget(-clip.HalfSize, clip.HalfSize, toClipSpace, GetTarget()));
            command.print.Add(clip.FromWorld).Add(clip.HalfSize).Add(clip.Radius).Add(clip.Softness);
        }
        NotePieces(command, batch, call);
        // Asked before NoteValues, so that a call that can't be seen sends no textures.
        if (command.pieces.empty()) continue;
        NoteValues(command, material, call);
        GetCommands().push_back(std::move(command));
    }
}

void Gpu::NotePieces(Command& command, const Batch& batch, const Batch::Call& call) {
    const Surface& target = GetTarget();
    const Matrix toClipSpace = command.toClipSpace * command.toWorld;
    // Whether a piece surely paints each pixel in its bounds. Another material may leave some out,
    // and so may the depth, a clip or a mask; a turned piece doesn't reach the corners of its
    // bounds.
    const bool mayCover = command.isStandard && command.ignoresDepth && !command.clip &&
                          command.masking == Masking::None && KeepsUpright(toClipSpace);
    for (const Batch::Piece& piece : batch.GetPieces(call)) {
        const Rect bounds = BoundsOnTarget(piece.Low, piece.High, toClipSpace, target);
        // A shader that moves vertices may paint outside the bounds of the mesh, so all within the
        // scissors counts as touched.
        const PixelArea pixels =
            command.programs->movesVertices ? command.scissors : command.scissors & PixelsAround(bounds);
        if (pixels.IsEmpty()) continue;
        command.pieces.push_back({piece, pixels, mayCover && piece.FillsItsBounds ? PixelsWithin(bounds) : PixelArea(),
                                  pixels.GetCount() > AllOf(target).GetCount() / largePiecesInAView});
    }
}

void Gpu::NoteValues(Command& command, const Material& material, const Batch::Call& call) {
    // Always gives a texture, white where there is none. The fingerprint takes its content, which
    // changes when a target is painted anew although the texture stays the same.
    const auto show = [&](Surface* surface) { return Upload(surface ? *surface : _white); };
    command.distances = show(call.Part.Distances.get());
    command.print.Add(command.distances->content);
    // Overrides win over the material. For _MainTex the picture of the mesh part comes between
    // them, and an override that holds no texture counts as none.
    for (const auto& [name, property] : material.GetShader()->Properties) {
        Command::Value& value = command.values.emplace_back();
        if (property.Holds == Shader::Property::Kind::Float) {
            const float* own = FindOverride(call, &MaterialValues::Floats, name);
            value.numbers = {own ? *own : material.GetFloat(name)};
        } else if (property.Holds == Shader::Property::Kind::Vector) {
            const Color* own = FindOverride(call, &MaterialValues::Colors, name);
            const Color color = own ? *own : material.GetColor(name);
            value.numbers = {color.R, color.G, color.B, color.A};
        } else if (const auto* own = FindOverride(call, &MaterialValues::Textures, name); own && *own) {
            value.texture = show((*own)->GetSurface().get());
        } else if (call.Part.Picture && name == "_MainTex") {
            value.texture = show(call.Part.Picture.get());
        } else {
            const Texture* texture = material.GetTexture(name);
            value.texture = show(texture ? texture->GetSurface().get() : nullptr);
        }
        // Only numbers leave the texture empty. The contents of textures are gathered apart from
        // the rest of the fingerprint.
        value.texture ? command.textures.Add(value.texture->content) : command.print.Add(value.numbers);
    }
}

void Gpu::FinishTarget() {
    // From here on no target is open, so Begin has to come before more is drawn into one.
    const auto target = std::exchange(_target, nullptr);
    if (_forTarget.empty()) return;
    // After a clearing with colour nothing of the old picture is left, so the same commands give
    // the same content again and needn't run. Without one they paint over what is there; the old
    // content then counts, and the result differs each time.
    Fingerprint content = _forTarget.front().clears & GL_COLOR_BUFFER_BIT ? target->identity : target->content;
    for (const Command& command : _forTarget) {
        content.Add(command.print);
        for (const Command::Piece& piece : command.pieces) content.Add(command.GetPrint(piece.of));
    }
    if (std::exchange(target->content, content) != content) Run(_forTarget, *target, std::array{target->whole});
    _forTarget.clear();
}

// A frame

void Gpu::BeginFrame(int width, int height) {
    // A new surface drops the old texture and buffers. HasDepth is false only before the first
    // frame, so that even a picture of 1 x 1 is set up then.
    if (width != _frame.Width || height != _frame.Height || !_frame.HasDepth) {
        _frame = {.Width = width, .Height = height, .HasDepth = true};
    }
    Begin({});
    Clear(Color::Black);
}

int Gpu::EndFrame(int windowWidth, int windowHeight) {
    FinishTarget();
    // The notes from before the early painting are gone, so tiles can't tell what differs. All
    // that remains is painted everywhere, on top of the early part.
    if (_isFrameBegun) _damage.Forget();
    _damage.BeginFrame(_frame.Width, _frame.Height);
    for (const Command& command : _forFrame) {
        if (command.clears) _damage.Note(AllOf(_frame), command.print, false);
        for (const auto& [piece, pixels, covered, isLarge] : command.pieces) {
            const Fingerprint print = command.GetPrint(piece);
            // Noted twice: first for all tiles that it touches, then for those that it covers
            // fully, where the fingerprints of what lies beneath are dropped. A change under an
            // opaque piece thus costs nothing.
            _damage.Note(pixels, print, false);
            _damage.Note(covered, print, true);
        }
    }
    const std::vector<PixelArea> areas = _damage.FindChanged();
    // The tiles hold only the later part of this frame, so the next one must not be compared with
    // them either.
    if (std::exchange(_isFrameBegun, false)) _damage.Forget();

    int painted = 0;
    for (const PixelArea area : areas) painted += area.GetCount();
    if (painted > 0) {
        if (++_framesPainted == 2) TryCopies();  // the first one shall be seen soon
        Run(_forFrame, PrepareTarget(_frame), areas);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        // The window's heights are given from top to bottom, which turns the picture the right way
        // up. With equal heights pixels are copied as they are, otherwise they are blended.
        glBlitFramebuffer(0, 0, _frame.Width, _frame.Height, 0, windowHeight, windowWidth, 0, GL_COLOR_BUFFER_BIT,
                          _frame.Height == windowHeight ? GL_NEAREST : GL_LINEAR);
    }
    // Also lets go of the triangles, so that a batch that changes can be mended in place again.
    _forFrame.clear();
    return painted;
}

}  // namespace Vantrell
