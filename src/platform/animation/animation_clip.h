// A motion: curves over time for parts that are known by name, and calls at certain times. README.md beside this file
// tells how one is written. Places are counted from a part's rest pose, so a clip fits rigs of any proportions.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/objects/asset.h"
#include "platform/tweens/ease.h"

namespace Vantrell {

// clang-format off
enum class Channel : uint8_t {
    X, Y, Z,                 // added to the position at rest
    TurnX, TurnY, TurnZ,     // degrees, around the part's own axes
    ScaleX, ScaleY, ScaleZ,  // factors of the scale at rest
    Red, Green, Blue, Alpha,
    Active,                  // 0 or 1
};
// clang-format on
inline constexpr int ChannelCount = 14;

constexpr bool IsTurn(Channel channel) { return channel >= Channel::TurnX && channel <= Channel::TurnZ; }
constexpr bool IsScale(Channel channel) { return channel >= Channel::ScaleX && channel <= Channel::ScaleZ; }
constexpr bool IsPlace(Channel channel) { return channel <= Channel::ScaleZ; }
constexpr float RestOf(Channel place) { return IsScale(place) ? 1 : 0; }

// The way from one key to the next.
struct Approach {
    enum class Kind : uint8_t { Smooth, Step, Eased } Is = Kind::Smooth;  // Smooth flows through keys, never beyond
    Ease Curve = Ease::Linear;
};

struct CurveKey {
    float Time = 0, Value = 0;
    Approach Way{};   // from the key before
    float Slope = 0;  // for each second
};

struct MotionCurve {
    std::string Part;
    Vantrell::Channel Channel;
    std::vector<CurveKey> Keys{};  // by time; at least one

    // Fills in what the keys leave open: the beginning, the way round a loop, and the slopes.
    void Complete(float length, bool loops);
    float At(float time) const;  // before the first key and after the last it stands still
};

struct Motion {
    struct Call {
        float Time = 0;
        std::string Part, Operation, Argument;  // the argument is JSON, or empty
    };

    std::string Name;
    float Length = 1;  // seconds
    bool Loops = false;
    std::vector<MotionCurve> Curves{};
    std::vector<Call> Calls{};
};

// A motion that other files can name: "Runner/Moves/Jump" is the clip Jump of data/animations/runner/moves.anim.
class AnimationClip final : public Asset {
public:
    static const ObjectType<AnimationClip> Type;

    const Motion& GetMotion() const { return _motion; }

private:
    static std::unique_ptr<Asset> Load(const std::string& name);

    Motion _motion;
};

// What is played instead of a controller's own clips, by the names of those.
using ClipOverrides = std::map<std::string, Ref<AnimationClip>, std::less<>>;

}  // namespace Vantrell
