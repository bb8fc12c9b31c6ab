// A button with a bar towards the next reward, and three looks: in progress, claimable and completed. The look follows
// from the model alone. What a race has earned flies into the bar, which counts along and begins anew once it is full.
// A `delta` asks for the state so many units of the currency ago; 0 is the present.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "platform/frame/routine.h"
#include "platform/particles/particle_system.h"
#include "ui/menu/onboarding/step_followers.h"
#include "widgets/bars/bar_flash.h"
#include "widgets/bars/lag_progress_bar.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

// How a gain moves a bar. It ends where the bar is full; what is left over belongs to the next one.
struct BarGain {
    // A value below 0 lies so far before the end of the bar, as after a gain that has crossed a level.
    static BarGain Of(int valueBefore, int maxBefore, int gain);
    float FillAt(float arrivedShare) const;
    int CountAt(float arrivedShare, int max) const;  // halves go to the even number

    int StartValue = 0;
    float StartFill = 0, EndFill = 0;
};

class BarButton : public Component {
public:
    static const ObjectType<BarButton> Type;
    using OnParticles = std::function<void(ParticleSystem&)>;

    virtual void RefreshHard(bool inTransition);
    void ShowAsBefore(int delta, bool inTransition);

    // The model has the gain already. Does nothing while the introduction hides the button.
    void PlayRewardParticleAnimation(float delay, int delta, OnParticles onInit = {});

    void SetRectTransformFrom(Transform* rect) { _particlesFrom = rect; }
    LagProgressBar* GetProgressBar() const { return _bar; }
    float GetBarProgressionPercent() const { return GetShare(0); }

protected:
    void OnCreate() override;
    void OnFrame() override;

    // What a currency has to say.
    virtual int GetCurrency() const = 0;
    virtual std::string_view GetTickSoundTag() const { return "AnimalExperienceTick"; }
    virtual int GetBarMin(int /*delta*/) const { return 0; }
    virtual int GetBarCurrent(int delta) const;
    virtual int GetBarMax(int /*delta*/) const { return 0; }
    virtual float GetBarProgressionPrefill() const { return 0; }
    virtual bool IsCompleted(int /*delta*/) const { return false; }
    virtual bool IsClaimable(int delta) const { return GetBarCurrent(delta) >= GetBarMax(delta); }
    virtual bool EnableSequencersAndParticles() const { return true; }  // whether it calls for attention
    virtual Sprite* GetRewardSprite() const { return nullptr; }
    virtual Transform* JuiceParticlesTargetClaimable() const;
    virtual void OnJuiceTransitionFull() {}

    virtual void SetInProgress(bool inTransition);
    virtual void SetClaimable(bool inTransition);
    virtual void OnClaimable(bool inTransition);
    virtual void SetCompleted();
    virtual void SetRewardIcon(bool isEnabled, Sprite* icon);

    Ref<Image> _rewardIcon;
    RoutineHandle _juiceRoutine;

private:
    using Elements = std::vector<Ref<SceneObject>>;

    void ShowLook(Sprite* plate, const Elements& elements);
    void SetBar(int delta);
    float GetShare(int delta) const;
    Core::Sequencer* PlayTagged(std::string_view tag);

    Routine PlayJuice(float delay, int delta, OnParticles onInit);
    Transform& GetJuiceTarget() const;
    void BeginNextBar();

    Ref<LagProgressBar> _bar;
    Ref<Image> _buttonImage;
    Ref<Sprite> _woodButton, _orangeButton;
    Elements _visibleWhileInProgress, _visibleWhileClaimable, _visibleWhileComplete;
    Ref<Transform> _particlesFrom;

    Ref<SceneObject> _shine;
    Ref<Core::Sequencer> _idleSequencer;
    float _waitBeforePlaySequencer = 0;  // seconds
    Ref<ParticleSystem> _blinkParticles;

    float _flashDelay = 0, _flashDurationIn = 0.25f, _flashDurationOut = 0.25f;
    Ref<SceneObject> _onClaimable;  // has sequencers with the tags "OnClaimable" and "Reset"

    std::vector<Ref<BarFlash>> _flashes;
    Ref<OnboardingHideElement> _onboardingHideElement;
};

}  // namespace Vantrell::Game
