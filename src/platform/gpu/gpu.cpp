#include "platform/gpu/gpu.h"

#include <GLES3/gl3.h>
#include <algorithm>

#include "foundation/log.h"
#include "platform/drawing/material.h"

namespace Vantrell {

struct GpuObjects {
    std::weak_ptr<bool> card;
    GLuint texture = 0;
    GLuint frame = 0, sampledFrame = 0;  // the second is drawn into, if there is one, and then copied to the first
    GLuint depth = 0, sampledColors = 0;
    GLuint vertexArray = 0, vertices = 0, indices = 0;

    ~GpuObjects() {
        if (card.expired()) return;
        glDeleteTextures(1, &texture);
        for (GLuint name : {frame, sampledFrame}) glDeleteFramebuffers(1, &name);
        for (GLuint name : {depth, sampledColors}) glDeleteRenderbuffers(1, &name);
        for (GLuint name : {vertices, indices}) glDeleteBuffers(1, &name);
        glDeleteVertexArrays(1, &vertexArray);
    }
};

struct Gpu::Program {
    struct Property {
        std::string name;
        Shader::Property::Kind kind;
        GLint place;
    };
    GLuint name = 0;  // 0 when it can't be compiled
    GLint toWorld = -1, toClipSpace = -1, clipFromWorld = -1, clipBox = -1, distances = -1;
    std::vector<Property> properties;

    ~Program() { glDeleteProgram(name); }
};

namespace {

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
        problems += message;
        glAttachShader(program, part);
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

void Switch(GLenum feature, bool isOn) { (isOn ? glEnable : glDisable)(feature); }

void SetRules(const Shader& shader) {
    using enum Shader::Blending;
    Switch(GL_BLEND, shader.Blend != Replace);
    if (shader.Blend == Alpha) glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    if (shader.Blend == Add) glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
    if (shader.Blend == Nothing) glBlendFunc(GL_ZERO, GL_ONE);
    Switch(GL_DEPTH_TEST, shader.Depth != Shader::DepthUse::Ignore);
    glDepthMask(shader.Depth == Shader::DepthUse::Write);
    Switch(GL_CULL_FACE, shader.Cull != Shader::Culling::None);
    glCullFace(shader.Cull == Shader::Culling::Front ? GL_FRONT : GL_BACK);
}

GLuint AttachStorage(GLenum attachment, GLenum format, int samples, const Surface& surface) {
    GLuint storage = 0;
    glGenRenderbuffers(1, &storage);
    glBindRenderbuffer(GL_RENDERBUFFER, storage);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, surface.Width, surface.Height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, storage);
    return storage;
}

template <class Value>
const Value* FindOverride(const Batch::Call& call, ByName<Value> MaterialValues::*values, const std::string& name) {
    if (!call.State.Overrides) return nullptr;
    const auto found = (call.State.Overrides->*values).find(name);
    return found == (call.State.Overrides->*values).end() ? nullptr : &found->second;
}

}  // namespace

Gpu::Gpu() {
    _white.Waiting.push_back({0, 0, {1, 1, {{255, 255, 255, 255}}}});
    glDepthFunc(GL_LEQUAL);
}

Gpu::~Gpu() = default;

bool Gpu::Provide(std::shared_ptr<GpuObjects>& objects) {
    if (objects && !objects->card.expired()) return false;
    objects = std::make_shared<GpuObjects>();
    objects->card = _life;
    return true;
}

// Surfaces

void Gpu::Bind(Surface& surface, int unit) {
    const bool holdsColors = surface.Holds == Surface::Content::Colors;
    const bool isNew = Provide(surface.OnGpu);
    if (isNew) glGenTextures(1, &surface.OnGpu->texture);
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, surface.OnGpu->texture);
    if (isNew) {
        const int levels =
            surface.HasSmallerCopies ? std::bit_width(unsigned(std::max(surface.Width, surface.Height))) : 1;
        glTexStorage2D(GL_TEXTURE_2D, levels, holdsColors ? GL_RGBA8 : GL_R16F, surface.Width, surface.Height);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
        for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
            glTexParameteri(GL_TEXTURE_2D, axis, surface.Repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
        }
    }
    for (const auto& [x, y, texels] : std::exchange(surface.Waiting, {})) {
        const void* data = holdsColors ? static_cast<const void*>(texels.Colors.data()) : texels.Distances.data();
        glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, texels.Width, texels.Height, holdsColors ? GL_RGBA : GL_RED,
                        holdsColors ? GL_UNSIGNED_BYTE : GL_FLOAT, data);
        if (surface.HasSmallerCopies) glGenerateMipmap(GL_TEXTURE_2D);
    }
}

GpuObjects& Gpu::PrepareTarget(Surface& surface) {
    Bind(surface, 0);
    GpuObjects& objects = *surface.OnGpu;
    if (objects.frame) return objects;
    glGenFramebuffers(1, &objects.frame);
    glBindFramebuffer(GL_FRAMEBUFFER, objects.frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, objects.texture, 0);
    GLint samples = 0;
    if (surface.Samples > 1) {
        glGetIntegerv(GL_MAX_SAMPLES, &samples);
        samples = std::min(samples, surface.Samples);
        glGenFramebuffers(1, &objects.sampledFrame);
        glBindFramebuffer(GL_FRAMEBUFFER, objects.sampledFrame);
        objects.sampledColors = AttachStorage(GL_COLOR_ATTACHMENT0, GL_RGBA8, samples, surface);
    }
    if (surface.HasDepth) objects.depth = AttachStorage(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, samples, surface);
    return objects;
}

Texels Gpu::Read(Surface& surface) {
    Texels texels{surface.Width, surface.Height, std::vector<Rgba>(size_t(surface.Width) * surface.Height)};
    glBindFramebuffer(GL_FRAMEBUFFER, PrepareTarget(surface).frame);
    glReadPixels(0, 0, texels.Width, texels.Height, GL_RGBA, GL_UNSIGNED_BYTE, texels.Colors.data());
    return texels;
}

// A view

void Gpu::Begin(const View& view) {
    _view = view;
    const GpuObjects* target = view.Target ? &PrepareTarget(*view.Target) : nullptr;
    glBindFramebuffer(GL_FRAMEBUFFER, !target ? 0 : target->sampledFrame ? target->sampledFrame : target->frame);
    glViewport(0, 0, view.Width, view.Height);
}

void Gpu::ClearColor(Color color) {
    glClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Gpu::ClearDepth() {
    glDepthMask(true);
    glClear(GL_DEPTH_BUFFER_BIT);
}

void Gpu::End() {
    if (!_view.Target || !_view.Target->OnGpu->sampledFrame) return;
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _view.Target->OnGpu->frame);
    glBlitFramebuffer(0, 0, _view.Width, _view.Height, 0, 0, _view.Width, _view.Height, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
}

// Triangles

void Gpu::Draw(Batch& batch, const Matrix& toWorld, const Material& standard, const Material* replacement) {
    Upload(batch);
    for (const Batch::Call& call : batch.GetCalls()) {
        const Material& material = replacement ? *replacement : call.State.Material ? *call.State.Material : standard;
        if (!material.GetShader()) continue;
        const Program& program = GetProgram(material, call.State.OnlyBrush);
        if (!program.name) continue;
        glUseProgram(program.name);
        glUniformMatrix4fv(program.toWorld, 1, false, toWorld.Cells.data());
        glUniformMatrix4fv(program.toClipSpace, 1, false, _view.ToClipSpace.Cells.data());
        SetRules(*material.GetShader());
        SetValues(program, material, call);
        SetClip(program, batch, call.State.Clip);
        glDrawElements(GL_TRIANGLES, GLsizei(call.Part.IndexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(call.FirstIndex * sizeof(uint32_t)));
    }
    glDisable(GL_SCISSOR_TEST);
}

void Gpu::Upload(Batch& batch) {
    const bool isFirst = Provide(batch._onGpu);
    GpuObjects& objects = *batch._onGpu;
    if (isFirst) {
        glGenVertexArrays(1, &objects.vertexArray);
        glGenBuffers(1, &objects.vertices);
        glGenBuffers(1, &objects.indices);
    }
    glBindVertexArray(objects.vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, objects.vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, objects.indices);
    for (GLuint i = 0; isFirst && i < std::size(attributes); ++i) {
        const auto [count, type, isFraction, offset] = attributes[i];
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, count, type, isFraction, sizeof(Vertex), reinterpret_cast<const void*>(offset));
    }
    const bool isWhole = std::exchange(batch._isNew, false) || isFirst;
    const auto send = [&]<class T>(GLenum buffer, const std::vector<T>& all, auto first, auto count) {
        if (isWhole) return glBufferData(buffer, GLsizeiptr(all.size() * sizeof(T)), all.data(), GL_DYNAMIC_DRAW);
        for (const Batch::Slot& slot : batch._mended) {
            glBufferSubData(buffer, GLintptr(slot.*first * sizeof(T)), GLsizeiptr(slot.*count * sizeof(T)),
                            all.data() + slot.*first);
        }
    };
    send(GL_ARRAY_BUFFER, batch._vertices, &Batch::Slot::FirstVertex, &Batch::Slot::VertexCount);
    send(GL_ELEMENT_ARRAY_BUFFER, batch._indices, &Batch::Slot::FirstIndex, &Batch::Slot::IndexCount);
    batch._mended.clear();
}

const Gpu::Program& Gpu::GetProgram(const Material& material, std::optional<Brush> onlyBrush) {
    const Shader& shader = *material.GetShader();
    std::vector<std::string> keywords = material.GetKeywords();
    if (onlyBrush) keywords.push_back(Format("ONLY_BRUSH {0}.0", static_cast<int>(*onlyBrush)));
    auto& program = _programs[{shader.GetInstanceId(), keywords}];
    if (program) return *program;
    program = std::make_unique<Program>();
    program->name = Link(shader, keywords);
    if (!program->name) return *program;
    const auto find = [&](const char* name) { return glGetUniformLocation(program->name, name); };
    program->toWorld = find("toWorld");
    program->toClipSpace = find("toClipSpace");
    program->clipFromWorld = find("clipFromWorld");
    program->clipBox = find("clipBox");
    program->distances = find("distances");
    for (const auto& [name, property] : shader.Properties) {
        if (const GLint place = find(name.c_str()); place >= 0)
            program->properties.push_back({name, property.Holds, place});
    }
    return *program;
}

void Gpu::SetValues(const Program& program, const Material& material, const Batch::Call& call) {
    int unit = 0;
    const auto show = [&](GLint place, Surface* surface) {
        Bind(surface ? *surface : _white, unit);
        glUniform1i(place, unit++);
    };
    show(program.distances, call.Part.Distances.get());
    for (const auto& [name, kind, place] : program.properties) {
        if (kind == Shader::Property::Kind::Float) {
            const float* own = FindOverride(call, &MaterialValues::Floats, name);
            glUniform1f(place, own ? *own : material.GetFloat(name));
        } else if (kind == Shader::Property::Kind::Vector) {
            const Color* own = FindOverride(call, &MaterialValues::Colors, name);
            const Color color = own ? *own : material.GetColor(name);
            glUniform4f(place, color.R, color.G, color.B, color.A);
        } else if (const auto* own = FindOverride(call, &MaterialValues::Textures, name); own && *own) {
            show(place, (*own)->GetSurface().get());
        } else if (call.Part.Picture && name == "_MainTex") {
            show(place, call.Part.Picture.get());
        } else {
            const Texture* texture = material.GetTexture(name);
            show(place, texture ? texture->GetSurface().get() : nullptr);
        }
    }
}

// The shader cuts along the innermost clip; the scissors keep to the bounds of all.
void Gpu::SetClip(const Program& program, const Batch& batch, int index) {
    Switch(GL_SCISSOR_TEST, index >= 0);
    if (index < 0) return glUniform4f(program.clipBox, -1, -1, 0, 0);
    const ClipArea& inner = batch.Clips[index];
    glUniformMatrix4fv(program.clipFromWorld, 1, false, inner.FromWorld.Cells.data());
    glUniform4f(program.clipBox, inner.HalfSize.X, inner.HalfSize.Y, inner.Radius, inner.Softness);

    const Vector2 size{float(_view.Width), float(_view.Height)};
    Vector2 low, high = size;
    for (; index >= 0; index = batch.Clips[index].Outer) {
        const Matrix toClipSpace = _view.ToClipSpace * batch.Clips[index].FromWorld.Inverse();
        Vector2 ownLow = size, ownHigh;
        for (const Vector2 corner : {Vector2(-1, -1), Vector2(1, -1), Vector2(1, 1), Vector2(-1, 1)}) {
            const Vector2 pixel =
                (toClipSpace.Project(batch.Clips[index].HalfSize * corner).XY() + Vector2(1, 1)) * size * 0.5f;
            ownLow = Vector2::Min(ownLow, pixel);
            ownHigh = Vector2::Max(ownHigh, pixel);
        }
        low = Vector2::Max(low, ownLow);
        high = Vector2::Min(high, ownHigh);
    }
    const auto left = GLint(low.X + 0.01f), bottom = GLint(low.Y + 0.01f);
    glScissor(left, bottom, std::max(GLint(high.X + 0.99f) - left, 0), std::max(GLint(high.Y + 0.99f) - bottom, 0));
}

}  // namespace Vantrell
