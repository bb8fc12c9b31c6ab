// How animals pass their time in the menus: which animator moves each, and how often they blink or do something.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "model/config/authored_records.h"

namespace Vantrell::Game {

class SceneAnimationConfig : public AuthoredRecord<SceneAnimationConfig> {
public:
    static constexpr std::string_view Path = "SceneAnimationConfig";

    struct AnimatorMap {
        std::string Animator;  // its name
        int AnimalId = 0;
        int IdleBlendCount = 0;  // ways to idle
        static constexpr auto Fields() {
            return FieldList(Field<&AnimatorMap::Animator>(), Field<&AnimatorMap::AnimalId>(),
                             Field<&AnimatorMap::IdleBlendCount>());
        }
    };
    using Timer = std::array<float, 2>;  // the shortest and the longest wait, in seconds

    // The first that fits; null when there is none.
    static const AnimatorMap* TryGetAnimatorMap(int animalId) { return Find(&AnimatorMap::AnimalId, animalId); }
    static const AnimatorMap* TryGetAnimatorMap(std::string_view animator) {
        return Find(&AnimatorMap::Animator, animator);
    }

    static Timer GetBlinkTimer() { return Instance()._blinkTimer; }
    static Timer GetIdleAnimationTimer() { return Instance()._idleAnimationTimer; }

    static constexpr auto Fields() {
        return FieldList(Field("AnimatorMap", &SceneAnimationConfig::_animatorMap),
                         Field("BlinkTimer", &SceneAnimationConfig::_blinkTimer),
                         Field("IdleAnimationTimer", &SceneAnimationConfig::_idleAnimationTimer));
    }

private:
    template <class Member, class Value>
    static const AnimatorMap* Find(Member member, const Value& value) {
        for (const AnimatorMap& map : Instance()._animatorMap) {
            if (map.*member == value) return &map;
        }
        return nullptr;
    }

    std::vector<AnimatorMap> _animatorMap;
    Timer _blinkTimer{1, 10};
    Timer _idleAnimationTimer{15, 40};
};

}  // namespace Vantrell::Game
