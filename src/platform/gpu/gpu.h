// The graphics card: all calls of OpenGL ES 3 that draw. It needs the context of a Window, which must outlive it.
// What is drawn is only noted at first, so that no pixel is painted in vain: a target that would get the picture that
// it has is left alone, and of the screen only those areas are painted that differ from the frame before.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "platform/gpu/batch.h"
#include "platform/gpu/damage.h"

namespace Vantrell {

class Shader;
struct DrawingBuffers;

// Where triangles go, and how they are seen.
struct View {
    Surface* Target = nullptr;  // none: the window
    int Width = 0, Height = 0;
    Matrix ToClipSpace{};  // from the world
    bool IgnoresDepth = false;
};

class Gpu {
public:
    Gpu();
    ~Gpu();

    // A frame of the window; its picture may have fewer pixels, and is then stretched.
    void BeginFrame(int width, int height);
    // Tells how many pixels were painted anew. With none the window's picture is left as it is.
    int EndFrame(int windowWidth, int windowHeight);
    void ForgetFrame() { _damage.Forget(); }

    // A target is drawn when another view begins or it is read; until then all its views count as one picture.
    void Begin(const View& view);
    void Clear(std::optional<Color> color);  // depth and masks in any case
    // The replacement, if there is one, is used instead of the calls' own materials.
    void Draw(Batch& batch, const Matrix& toWorld, const Material& standard, const Material* replacement);

    Texels Read(Surface& surface);

private:
    struct Program;
    struct Programs;
    struct Command;
    using Commands = std::vector<Command>;

    // What lies on the card (gpu.cpp)
    bool Provide(std::shared_ptr<GpuObjects>& objects);  // true when they are new
    const std::shared_ptr<GpuObjects>& Upload(Surface& surface);
    const std::shared_ptr<GpuObjects>& Upload(Batch& batch);
    GpuObjects& PrepareTarget(Surface& surface);
    std::shared_ptr<const DrawingBuffers> GetBuffers(const Surface& surface);
    Programs& GetPrograms(const Material& material);

    // What is to be drawn (gpu_notes.cpp)
    Surface& GetTarget() { return _view.Target ? *_view.Target : _frame; }
    Commands& GetCommands() { return _view.Target ? _forTarget : _forFrame; }
    void FinishTarget();
    void NoteValues(Command& command, const Material& material, const Batch::Call& call);
    void NotePieces(Command& command, const Batch& batch, const Batch::Call& call);

    // Drawing it (gpu_runs.cpp)
    void TryCopies();
    static void Run(const Commands& commands, const GpuObjects& target, std::span<const PixelArea> areas);
    static void RunWithin(const Commands& commands, PixelArea area, int splits);
    static void RunPieces(const Command& command, size_t first, PixelArea area);
    static bool Prepare(const Command& command, std::optional<Brush> onlyBrush, bool isOpaque);

    std::shared_ptr<bool> _life = std::make_shared<bool>();  // objects that outlive the card have nothing to give back
    std::map<std::pair<int64_t, std::vector<std::string>>, std::unique_ptr<Programs>> _programs;  // by shader, keywords
    std::map<int, std::shared_ptr<const DrawingBuffers>> _buffers;  // by samples; as large as the largest target
    Surface _white{1, 1};
    uint64_t _objectCount = 0;

    View _view;
    Commands _forTarget, _forFrame;
    std::shared_ptr<GpuObjects> _target;  // that the first are for
    Surface _frame{1, 1};                 // keeps the picture, which a window doesn't; upside down
    Damage _damage;
    bool _isFrameBegun = false;  // a part of it had to be painted early
    int _framesPainted = 0;
};

}  // namespace Vantrell
