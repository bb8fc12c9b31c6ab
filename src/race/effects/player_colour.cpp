// Hides a runner that is knocked out or sneaks, lets its own side see through its stealth, and makes it flash while
// nothing can hurt it. All of this is done to the runner's flat picture, and so also to what it holds.
#include <algorithm>

#include "avatars/builder/animal_mesh.h"
#include "avatars/motion/effects_trigger.h"
#include "avatars/render/mesh_to_texture.h"
#include "model/tables/animal_effects.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "platform/tweens/ease.h"
#include "race/effects/player_vfx.h"

namespace Vantrell::Game {

namespace {

class PlayerColourController final : public PlayerVfx {
public:
    static const ObjectType<PlayerColourController> Type;

private:
    void Begin() override {
        for (const auto& [ease, name] : DeclaredNames(Ease())) {
            if (AnimalEffectsConfig::Get().FlashEaseCurve == name) _flashEase = ease;
        }
        if (!_player->GetPlayerMesh() || _player->IsLocalPlayer()) return;
        for (auto* trigger : _player->GetPlayerMesh()->GetObject()->GetComponentsInChildren<EffectsTrigger>()) {
            trigger->EnabledRequirement = [player = _player] { return !player || player->NotInStealth(); };
        }
    }

    void OnLateFrame() override {
        const float alpha = FindAlpha();
        const float flash = alpha == 1 ? AdvanceFlash() : 0;
        const Color intensity{flash, flash, flash, alpha};
        if (_player->GetPicture().GetIntensity() != intensity) _player->GetPicture().SetIntensity(intensity);
        if (std::exchange(_lastSetAlpha, alpha) != alpha) SetAlpha(alpha);
    }

    float FindAlpha() const {
        if (Holds(RunnerCondition::KnockedOut) || !Holds(RunnerCondition::Seen)) return 0;
        return _player->IsStealth() ? AnimalEffectsConfig::Get().StealthAlpha : 1;
    }

    // The particles of clothes are no part of the picture.
    void SetAlpha(float alpha) const {
        _player->GetPicture().GetRenderer().SetEnabled(alpha > 0);
        if (!_player->GetPlayerMesh()) return;
        const SceneObject& animal = *_player->GetPlayerMesh()->GetObject();
        for (auto* particles : animal.GetComponentsInChildren<ParticleSystem>())
            particles->IsHiddenFromCameras = alpha == 0;
        for (auto* trigger : animal.GetComponentsInChildren<EffectsTrigger>()) trigger->SetStartAlpha(alpha);
    }

    // The flash grows twice as fast as it fades.
    float AdvanceFlash() {
        const auto isActive = [this](int id) { return Runner().IsStatusEffectActive(id, 0); };
        if (!_player->IsRespawning() && std::ranges::none_of(_flashStatusEffects, isActive)) return _flashTimer = 0;

        const AnimalEffectsConfig& config = AnimalEffectsConfig::Get();
        const float duration = config.InvulnerableFlashDuration;
        if (duration <= 0) return 0;
        _flashTimer += FrameTime::Now().Step;
        if (_flashTimer >= 0) _flashTimer += FrameTime::Now().Step;
        if (_flashTimer > duration) _flashTimer -= 2 * duration;
        return Eased(_flashEase, config.FlashMinAlpha, config.FlashMaxAlpha,
                     std::min(std::abs(_flashTimer) / duration, 1.0f));
    }

    std::vector<int> _flashStatusEffects;

    Ease _flashEase = Ease::Linear;
    float _flashTimer = 0;  // seconds; below 0 while it fades
    float _lastSetAlpha = 1;
};

const ObjectType<PlayerColourController> PlayerColourController::Type{
    "PlayerColourController",
    PlayerVfx::Type,
    Field<&PlayerColourController::_flashStatusEffects>(),
};

}  // namespace

}  // namespace Vantrell::Game
