// For the sources of the Gpu only: what it keeps on the graphics card, and what it notes of a view.
#pragma once

#include <GLES3/gl3.h>

#include "platform/gpu/gpu.h"
#include "platform/gpu/shader.h"

namespace Vantrell {

// What a target needs only while it is drawn, so that all with as many samples can share it.
struct DrawingBuffers {
    std::weak_ptr<bool> card;
    int width = 0, height = 0;
    GLuint depth = 0;
    GLuint sampledFrame = 0, sampledColors = 0;  // drawn into where there are samples, and then copied to the target

    ~DrawingBuffers();
};

struct GpuObjects {
    std::weak_ptr<bool> card;
    GLuint texture = 0, frame = 0;
    std::shared_ptr<const DrawingBuffers> buffers;
    GLuint vertexArray = 0, vertices = 0, indices = 0;
    PixelArea whole;                // of a target
    Fingerprint identity, content;  // of a surface; the second follows from all that made its texels

    ~GpuObjects();
};

struct Gpu::Program {
    GLuint name = 0;  // 0 when it can't be compiled
    GLint toWorld = -1, toClipSpace = -1, clipFromWorld = -1, clipBox = -1, distances = -1;
    std::vector<GLint> properties;  // in the shader's order

    ~Program() { glDeleteProgram(name); }
};

// A shader with a material's keywords, and its programs. Those that know less than all brushes and clips are much
// faster where the processor has to run them.
struct Gpu::Programs {
    const Shader* shader = nullptr;
    std::vector<std::string> keywords;
    bool movesVertices = false, usesBrushes = false;
    std::map<std::pair<std::optional<Brush>, bool>, Program> known;

    const Program& Get(std::optional<Brush> onlyBrush, bool isClipped);
};

// A draw call with all its values as they were when it was asked for, or else a clearing.
struct Gpu::Command {
    struct Value {
        std::array<float, 4> numbers{};
        std::shared_ptr<GpuObjects> texture{};
    };
    struct Piece {
        Batch::Piece of;
        PixelArea pixels;   // that it may touch
        PixelArea covered;  // of which nothing painted before is left
        bool isLarge = false;
    };

    GLbitfield clears = 0;
    Color color{};

    Programs* programs = nullptr;
    bool isStandard = false, ignoresDepth = false, isUpsideDown = false;
    std::optional<Brush> onlyBrush{};
    Vantrell::Masking masking = Masking::None;
    Matrix toWorld{}, toClipSpace{};
    std::optional<ClipArea> clip{};
    PixelArea scissors{};
    std::shared_ptr<GpuObjects> triangles{}, distances{};
    std::vector<Value> values{};  // in the shader's order
    std::vector<Piece> pieces{};

    Fingerprint print{};     // of all but the pieces and the next one
    Fingerprint textures{};  // of their content

    // A letter that shares the call with a picture stays as it is when that one changes.
    Fingerprint GetPrint(const Batch::Piece& piece) const {
        Fingerprint whole = print;
        if (!isStandard || piece.Brush == Brush::Picture) whole.Add(textures);
        return whole.Add(piece.Print);
    }
};

}  // namespace Vantrell
