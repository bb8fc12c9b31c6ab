// What an Animator plays: parameters, clips, and layers of states between which the parameters decide.
// The controller "Menu/Fox" is data/animations/menu/fox.anim; README.md beside this file tells how one is written.
#pragma once

#include "platform/animation/animation_clip.h"
#include "platform/objects/geometry.h"

namespace Vantrell {

// The number by which a parameter or a state is known: FNV-1a of its name.
constexpr int32_t ParameterHash(std::string_view name) {
    uint32_t hash = 2166136261u;
    for (const char letter : name) hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619u;
    return static_cast<int32_t>(hash);
}

enum class ParameterType : uint8_t { Float, Integer, Bool, Trigger };

struct ControllerParameter {
    std::string Name;
    int32_t Hash = 0;
    ParameterType Type = ParameterType::Float;
    float Default = 0;
};

// Parameters, clips and states are named by their places in the lists; -1 is none.
struct ControllerTransition {
    struct Condition {
        enum class Test : uint8_t { Equal, Unequal, Less, Greater, AtMost, AtLeast };
        int Parameter = 0;
        Test Asks = Test::Unequal;
        float Value = 0;

        bool HoldsFor(float value) const;
    };

    int To = 0;
    std::vector<Condition> Conditions{};  // all must hold
    std::optional<float> ExitTime{};      // the normalised time that the state must have reached
    float Fade = 0;                       // seconds
};

struct ControllerState {
    // One of the clips that are mixed. It plays alone where the parameters have the values of its place.
    struct Ingredient {
        int Clip = 0;
        Vector2 Place{};
    };

    std::string Name, Tag{};
    int32_t Hash = 0, FullHash = 0;  // of "State" and of "Layer.State"
    std::vector<Ingredient> Clips{};
    std::array<int, 2> MixedBy{-1, -1};
    float Speed = 1;
    int SpeedParameter = -1;
    std::vector<ControllerTransition> Transitions{};  // the first that holds is taken

    // The share of a clip, before all are scaled to a sum of 1.
    float GetShare(size_t ingredient, Vector2 place) const;
};

struct ControllerLayer {
    std::string Name;
    float Weight = 1;
    bool IsAdditive = false;
    std::vector<std::string> Mask{}, Excepted{};  // parts with all that is below them; without a mask: all
    std::vector<ControllerState> States{};        // it begins in the first
    std::vector<ControllerTransition> FromAny{};  // asked before those of the state
};

class AnimationController final : public Asset {
public:
    static const ObjectType<AnimationController> Type;

    std::vector<ControllerParameter> Parameters;
    std::vector<Motion> Clips;
    std::vector<ControllerLayer> Layers;

    int FindClip(std::string_view name) const;
};

}  // namespace Vantrell
