// What lies on the graphics card: textures, targets, triangles and programs.
#include <algorithm>
#include <array>
#include <string_view>

#include "foundation/log.h"
#include "platform/drawing/material.h"
#include "platform/gpu/gpu_objects.h"

namespace Vantrell {

namespace {

// One input of the vertex shader as glVertexAttribPointer wants it. With isFraction a byte from 0
// to 255 arrives as a number from 0 to 1, otherwise as its plain value.
struct Attribute {
    int count;
    GLenum type;
    bool isFraction;
    size_t offset;
};
// In the order of their locations in common.glsl.
constexpr Attribute attributes[] = {
    {3, GL_FLOAT, false, offsetof(Vertex, Position)},
    {4, GL_FLOAT, false, offsetof(Vertex, Uv)},  // and Place
    {4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, Tint)},
    {4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, BorderTint)},
    {4, GL_FLOAT, false, offsetof(Vertex, Form)},
    {4, GL_FLOAT, false, offsetof(Vertex, HalfSize)},  // and BorderWidth, Softness
    {3, GL_FLOAT, false, offsetof(Vertex, Hole)},
    {2, GL_UNSIGNED_BYTE, false, offsetof(Vertex, Brush)},  // and HasHole
};

// 0 when it fails; the log tells why.
GLuint Link(const Shader& shader, const std::vector<std::string>& keywords) {
    // Both stages come from the same source and differ in VERTEX or FRAGMENT, which is defined
    // ahead of it. The keywords are defined there too, so they can switch parts of the source on.
    // The version has to be the very first line.
    const GLuint program = glCreateProgram();
    std::string problems;
    char message[2048];
    for (const GLenum stage : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
        std::string source = "#version 300 es\n";
        source += stage == GL_VERTEX_SHADER ? "#define VERTEX\n" : "#define FRAGMENT\n";
        for (const std::string& keyword : keywords) source += "#define " + keyword + '\n';
        source += shader.Source + "void main() { MAIN; }\n";
        const GLuint part = glCreateShader(stage);
        const char* text = source.c_str();
        glShaderSource(part, 1, &text, nullptr);
        glCompileShader(part);
        glGetShaderInfoLog(part, sizeof message, nullptr, message);
        // Whether a stage compiled isn't asked here: if one didn't, linking fails too, and only
        // then are the gathered messages logged.
        problems += message;
        glAttachShader(program, part);
        // This only marks the stage. It stays while it is attached and goes together with the
        // program.
        glDeleteShader(part);
    }
    glLinkProgram(program);
    GLint isLinked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
    if (isLinked) return program;
    glGetProgramInfoLog(program, sizeof message, nullptr, message);
    Core::Log::Loggers::Engine.Error("The shader {0} can't be compiled: {1}{2}", shader.GetName(), problems, message);
    glDeleteProgram(program);
    return 0;
}

// Blue comes first in windows. A picture that has the same order can be copied there as it is.
constexpr GLenum windowFormat = 0x80E1;  // GL_BGRA_EXT
bool HasWindowFormat() {
    const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    return std::string_view(extensions).find("GL_EXT_texture_format_BGRA8888") != std::string_view::npos;
}

// Half as wide and high. The last row or column of an odd number goes with the two before it.
Texels Halve(const Texels& whole) {
    Texels half{std::max(whole.Width / 2, 1), std::max(whole.Height / 2, 1)};
    // A row of 5 becomes 2: the first takes columns 0 and 1, the last takes 2 up to the end, which
    // is 3 columns. A side of 1 stays 1 and takes its single texel, so no sum is ever empty.
    const auto endOf = [](int index, int count, int of) { return index + 1 == count ? of : 2 * index + 2; };
    for (int y = 0; y < half.Height; ++y) {
        for (int x = 0; x < half.Width; ++x) {
            std::array<int, 4> sums{};
            int texels = 0;
            for (int row = 2 * y; row < endOf(y, half.Height, whole.Height); ++row) {
                for (int column = 2 * x; column < endOf(x, half.Width, whole.Width); ++column, ++texels) {
                    const Rgba color = whole.Colors[size_t(row) * whole.Width + column];
                    for (size_t i = 0; i < sums.size(); ++i) sums[i] += color[i];
                }
            }
            Rgba& color = half.Colors.emplace_back();
            // Adding half of the divisor rounds to the nearest value instead of down, which would
            // make each smaller copy a little darker.
            for (size_t i = 0; i < sums.size(); ++i) color[i] = static_cast<uint8_t>((sums[i] + texels / 2) / texels);
        }
    }
    return half;
}

// The driver's own way takes 0.1 s where the processor has to draw.
void SendSmallerCopies(const Texels& whole) {
    Texels copy = whole;
    // Ends after the copy of 1 x 1. A picture of 8 x 2 gets 4 x 1, 2 x 1 and 1 x 1, which with the
    // full size makes the 4 levels that Upload reserves for it. The texture must be bound already.
    for (int level = 1; copy.Width > 1 || copy.Height > 1; ++level) {
        copy = Halve(copy);
        glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, copy.Width, copy.Height, GL_RGBA, GL_UNSIGNED_BYTE,
                        copy.Colors.data());
    }
}

// With 0 samples this is ordinary storage. It leaves the new storage bound.
GLuint MakeStorage(GLenum format, int samples, int width, int height) {
    GLuint storage = 0;
    glGenRenderbuffers(1, &storage);
    glBindRenderbuffer(GL_RENDERBUFFER, storage);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
    return storage;
}

void Attach(GLenum attachment, GLuint storage) {
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, storage);
}

}  // namespace

GpuObjects::~GpuObjects() {
    // The names belonged to a card that is gone, and another one may use the same numbers for its
    // own things. Names that were never made are 0, which OpenGL ignores when deleting.
    if (card.expired()) return;
    glDeleteTextures(1, &texture);
    glDeleteFramebuffers(1, &frame);
    for (GLuint name : {vertices, indices}) glDeleteBuffers(1, &name);
    glDeleteVertexArrays(1, &vertexArray);
}

DrawingBuffers::~DrawingBuffers() {
    if (card.expired()) return;
    glDeleteFramebuffers(1, &sampledFrame);
    for (GLuint name : {depth, sampledColors}) glDeleteRenderbuffers(1, &name);
}

Gpu::Gpu() {
    // Stands in for a texture that is missing. It is sent when it is first used, like the texels
    // of other surfaces.
    _white.Waiting.push_back({0, 0, {1, 1, {{255, 255, 255, 255}}}});
    // What is painted later at the same depth still shows, so flat things keep their order of
    // painting.
    glDepthFunc(GL_LEQUAL);
}

// Members go in reverse order and _life is the first of them, so it goes last. The objects that
// the other members hold therefore still find the card alive and give back their names.
Gpu::~Gpu() = default;

// Makes objects where there are none or where they came from a card that is gone. Each gets a
// number of its own as identity and first content, so that a new texture isn't taken for one that
// was shown before.
bool Gpu::Provide(std::shared_ptr<GpuObjects>& objects) {
    if (objects && !objects->card.expired()) return false;
    objects = std::make_shared<GpuObjects>();
    objects->card = _life;
    objects->content = objects->identity.Add(++_objectCount);
    return true;
}

// Surfaces

const std::shared_ptr<GpuObjects>& Gpu::Upload(Surface& surface) {
    const bool holdsColors = surface.Holds == Surface::Content::Colors;
    const bool isNew = Provide(surface.OnGpu);
    // The texture stays, but a new identity and content make everything that shows it count as
    // changed.
    if (std::exchange(surface.IsSecondHand, false))
        surface.OnGpu->content = surface.OnGpu->identity.Add(++_objectCount);
    if (!isNew && surface.Waiting.empty()) return surface.OnGpu;
    if (isNew) glGenTextures(1, &surface.OnGpu->texture);
    glBindTexture(GL_TEXTURE_2D, surface.OnGpu->texture);
    if (isNew) {
        // One level for each halving down to 1: a longer side of 256 has bit width 9, for 256, 128
        // and so on to 1.
        const int levels =
            surface.HasSmallerCopies ? std::bit_width(unsigned(std::max(surface.Width, surface.Height))) : 1;
        const int width = surface.Width, height = surface.Height;
        // Only the frame's own picture is copied to the window, so only for it does the order of
        // the colours matter.
        if (&surface == &_frame && HasWindowFormat()) {
            glTexImage2D(GL_TEXTURE_2D, 0, windowFormat, width, height, 0, windowFormat, GL_UNSIGNED_BYTE, nullptr);
        } else {
            glTexStorage2D(GL_TEXTURE_2D, levels, holdsColors ? GL_RGBA8 : GL_R16F, width, height);
        }
        // The standard filter of OpenGL expects smaller copies. Without this line, a texture made
        // by glTexImage2D with a single level would be incomplete.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
        for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
            glTexParameteri(GL_TEXTURE_2D, axis, surface.Repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
        }
    }
    // The exchange empties the list, so texels are sent once. They go in their order, and later
    // ones win where they overlap.
    for (const auto& [x, y, texels] : std::exchange(surface.Waiting, {})) {
        const void* data = holdsColors ? static_cast<const void*>(texels.Colors.data()) : texels.Distances.data();
        glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, texels.Width, texels.Height, holdsColors ? GL_RGBA : GL_RED,
                        holdsColors ? GL_UNSIGNED_BYTE : GL_FLOAT, data);
        if (surface.HasSmallerCopies) SendSmallerCopies(texels);
    }
    return surface.OnGpu;
}

// Makes sure that the surface can be drawn into. The frame object is made only once and then kept
// with the texture.
GpuObjects& Gpu::PrepareTarget(Surface& surface) {
    GpuObjects& objects = *Upload(surface);
    if (objects.frame) return objects;
    objects.whole = {0, 0, surface.Width, surface.Height};
    // The target holds on to its buffers, so they stay valid for it even when GetBuffers later
    // replaces them with larger ones for others.
    if (surface.HasDepth || surface.Samples > 1) objects.buffers = GetBuffers(surface);
    glGenFramebuffers(1, &objects.frame);
    glBindFramebuffer(GL_FRAMEBUFFER, objects.frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, objects.texture, 0);
    // With samples the depth belongs to sampledFrame, where GetBuffers has attached it. Attached
    // here it would have another number of samples than the texture, and the frame would be
    // incomplete.
    if (objects.buffers && !objects.buffers->sampledFrame) Attach(GL_DEPTH_STENCIL_ATTACHMENT, objects.buffers->depth);
    return objects;
}

std::shared_ptr<const DrawingBuffers> Gpu::GetBuffers(const Surface& surface) {
    // The window's picture is painted in parts, so nobody else may touch what belongs to it.
    std::shared_ptr<const DrawingBuffers> own;
    // For the frame this is the empty pointer above, so it gets new buffers that aren't entered in
    // the map. Other targets share one entry for each number of samples.
    auto& known = &surface == &_frame ? own : _buffers[surface.Samples];
    int width = surface.Width, height = surface.Height;
    if (known) {
        if (known->width >= width && known->height >= height) return known;
        // Grows in both directions at once, so that the new buffers serve the earlier sizes too:
        // 800 x 200 followed by 300 x 600 gives 800 x 600.
        width = std::max(width, known->width);
        height = std::max(height, known->height);
    }
    const auto buffers = std::make_shared<DrawingBuffers>();
    buffers->card = _life;
    buffers->width = width;
    buffers->height = height;
    GLint samples = 0;
    if (surface.Samples > 1) {
        glGetIntegerv(GL_MAX_SAMPLES, &samples);
        // The card may offer fewer samples than the surface asks for. Depth below gets the same
        // number as the colours, as a frame needs the same for all that is attached.
        samples = std::min(samples, surface.Samples);
        buffers->sampledColors = MakeStorage(GL_RGBA8, samples, width, height);
    }
    buffers->depth = MakeStorage(GL_DEPTH24_STENCIL8, samples, width, height);
    if (buffers->sampledColors) {
        glGenFramebuffers(1, &buffers->sampledFrame);
        glBindFramebuffer(GL_FRAMEBUFFER, buffers->sampledFrame);
        Attach(GL_COLOR_ATTACHMENT0, buffers->sampledColors);
        Attach(GL_DEPTH_STENCIL_ATTACHMENT, buffers->depth);
    }
    return known = buffers;
}

Texels Gpu::Read(Surface& surface) {
    // What was noted for a target isn't painted yet, and would be missing from the pixels. The
    // rows arrive from the bottom up.
    FinishTarget();
    Texels texels{surface.Width, surface.Height, std::vector<Rgba>(size_t(surface.Width) * surface.Height)};
    glBindFramebuffer(GL_FRAMEBUFFER, PrepareTarget(surface).frame);
    glReadPixels(0, 0, texels.Width, texels.Height, GL_RGBA, GL_UNSIGNED_BYTE, texels.Colors.data());
    return texels;
}

// Triangles

const std::shared_ptr<GpuObjects>& Gpu::Upload(Batch& batch) {
    // Sends the triangles of a batch, all of them or only the mended slots, and leaves them alone
    // if nothing changed.
    const bool hasChanged = batch._isNew || !batch._mended.empty();
    // A command that waits keeps the triangles that it was given.
    if (hasChanged && batch._onGpu.use_count() > 1) batch._onGpu = nullptr;
    const bool isFirst = Provide(batch._onGpu);
    if (!isFirst && !hasChanged) return batch._onGpu;
    GpuObjects& objects = *batch._onGpu;
    if (isFirst) {
        glGenVertexArrays(1, &objects.vertexArray);
        glGenBuffers(1, &objects.vertices);
        glGenBuffers(1, &objects.indices);
    }
    // Comes before the buffers, because the vertex array remembers which index buffer is bound.
    // Otherwise that of another batch would be changed.
    glBindVertexArray(objects.vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, objects.vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, objects.indices);
    // The vertex array remembers the layout as well, so it is told only once.
    for (GLuint i = 0; isFirst && i < std::size(attributes); ++i) {
        const auto [count, type, isFraction, offset] = attributes[i];
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, count, type, isFraction, sizeof(Vertex), reinterpret_cast<const void*>(offset));
    }
    // The exchange stands first so that it always runs; after isFirst it could be skipped, and
    // _isNew would stay set.
    const bool isWhole = std::exchange(batch._isNew, false) || isFirst;
    const auto send = [&]<class T>(GLenum buffer, const std::vector<T>& all, auto first, auto count) {
        if (isWhole) return glBufferData(buffer, GLsizeiptr(all.size() * sizeof(T)), all.data(), GL_DYNAMIC_DRAW);
        // Only the bytes of the slots are overwritten. A slot with FirstVertex 40 and VertexCount
        // 4 sends 4 vertices, starting 40 times the size of a Vertex into the buffer.
        for (const Batch::Slot& slot : batch._mended) {
            glBufferSubData(buffer, GLintptr(slot.*first * sizeof(T)), GLsizeiptr(slot.*count * sizeof(T)),
                            all.data() + slot.*first);
        }
    };
    send(GL_ARRAY_BUFFER, batch._vertices, &Batch::Slot::FirstVertex, &Batch::Slot::VertexCount);
    send(GL_ELEMENT_ARRAY_BUFFER, batch._indices, &Batch::Slot::FirstIndex, &Batch::Slot::IndexCount);
    batch._mended.clear();
    return batch._onGpu;
}

// Programs

Gpu::Programs& Gpu::GetPrograms(const Material& material) {
    const Shader& shader = *material.GetShader();
    // Each set is held by pointer, so its address stays when the map grows. Commands keep that
    // address and also take it into their fingerprints.
    auto& programs = _programs[{shader.GetInstanceId(), material.GetKeywords()}];
    if (!programs) {
        const auto ownPartHas = [&](const char* word) {
            // Searches only from the marker on. Without the marker the search starts past the end
            // and finds nothing.
            return shader.Source.find(word, shader.Source.find("#line 1")) != std::string::npos;
        };
        programs = std::make_unique<Programs>(Programs{
            &shader, material.GetKeywords(), ownPartHas("VERTEX"), ownPartHas("Look()") || ownPartHas("brush"), {}});
    }
    return *programs;
}

const Gpu::Program& Gpu::Programs::Get(std::optional<Brush> onlyBrush, bool isClipped) {
    // A variant is built when it is first asked for. One that failed stays in the map with the
    // name 0, so it isn't compiled and logged again each time.
    const auto [entry, isNew] = known.try_emplace({onlyBrush, isClipped});
    Program& program = entry->second;
    if (!isNew) return program;
    std::vector<std::string> defined = keywords;
    // The number needs its .0, as GLSL ES doesn't turn whole numbers into floats by itself. A
    // brush with the value 2 gives ONLY_BRUSH 2.0.
    if (onlyBrush) defined.push_back(Format("ONLY_BRUSH {0}.0", static_cast<int>(*onlyBrush)));
    if (isClipped) defined.push_back("CLIPPED");
    program.name = Link(*shader, defined);
    if (!program.name) return program;
    // Gives -1 for a name that the finished program doesn't use; OpenGL silently ignores values
    // that are set there.
    const auto find = [&](const char* name) { return glGetUniformLocation(program.name, name); };
    program.toWorld = find("toWorld");
    program.toClipSpace = find("toClipSpace");
    program.clipFromWorld = find("clipFromWorld");
    program.clipBox = find("clipBox");
    program.distances = find("distances");
    // One entry for each property, even if it is -1. NoteValues walks through the properties in
    // the same order, so equal indices belong together.
    for (const auto& property : shader->Properties) program.properties.push_back(find(property.first.c_str()));
    return program;
}

}  // namespace Vantrell
