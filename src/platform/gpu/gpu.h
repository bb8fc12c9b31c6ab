// The graphics card: all calls of OpenGL ES 3 that draw. It needs the context of a Window, which must outlive it.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "platform/gpu/batch.h"

namespace Vantrell {

class Shader;

// Where triangles go, and how they are seen.
struct View {
    Surface* Target = nullptr;  // none: the window
    int Width = 0, Height = 0;
    Matrix ToClipSpace{};  // from the world
};

class Gpu {
public:
    Gpu();
    ~Gpu();

    void Begin(const View& view);
    void ClearColor(Color color);
    void ClearDepth();
    // The replacement, if there is one, is used instead of the calls' own materials.
    void Draw(Batch& batch, const Matrix& toWorld, const Material& standard, const Material* replacement);
    void End();

    Texels Read(Surface& surface);

private:
    struct Program;
    const Program& GetProgram(const Material& material, std::optional<Brush> onlyBrush);
    void SetValues(const Program& program, const Material& material, const Batch::Call& call);
    void SetClip(const Program& program, const Batch& batch, int index);
    void Upload(Batch& batch);
    void Bind(Surface& surface, int unit);
    GpuObjects& PrepareTarget(Surface& surface);
    // True when they are new.
    bool Provide(std::shared_ptr<GpuObjects>& objects);

    std::shared_ptr<bool> _life = std::make_shared<bool>();  // objects that outlive the card have nothing to give back
    std::map<std::pair<int64_t, std::vector<std::string>>, std::unique_ptr<Program>> _programs;  // by shader, keywords
    Surface _white{1, 1};
    View _view;
};

}  // namespace Vantrell
