/*
 * Builds an animal inside a rectangle of a screen, then poses, sizes and animates it. The render
 * helper is made on first need, and each animal it builds comes back through OnUpdateCharacter,
 * which sets the animal up before OnAnimalCreated is raised. Playing an animation needs an animal
 * that exists, so the scheduled routines wait for one. Two smaller components work through the
 * same helper: one shows an authored animal at the start, the other recolours each new animal.
 */
#include "avatars/presenter/ui_animal.h"

#include "app/screens/base_scene.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/motion/avatar_scene_animator.h"
#include "avatars/presenter/drag_to_rotate.h"
#include "foundation/services/chance.h"
#include "model/store/store_configuration.h"
#include "platform/frame/world.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_image.h"
#include "platform/particles/particle_system.h"

namespace Vantrell::Game {

const ObjectType<UIAnimal> UIAnimal::Type{
    "UIAnimal",
    Field<&UIAnimal::EulerStartRotation>(),
    Field<&UIAnimal::OnAnimalCreated>(),
    Field<&UIAnimal::_disableMeshCombine>(),
    Field<&UIAnimal::_headroom>(),
    Operation<&UIAnimal::PlayIdleAnimation>(),
    Operation<&UIAnimal::FadeIn>(),
};

void UIAnimal::OnCreate() {
    _scene = GetObject()->GetComponentInParent<BaseScene>();
    SceneList& scenes = Current<World>().Scenes;
    // Another scene that comes or goes can change whether this one is visible, so both events
    // check again.
    _subscriptions.push_back(scenes.OnLoaded.Subscribe([this](auto&, auto) { SetActiveMeshBasedOnSceneVisibility(); }));
    _subscriptions.push_back(scenes.OnUnloaded.Subscribe([this](auto&) { SetActiveMeshBasedOnSceneVisibility(); }));
}

void UIAnimal::OnEnable() {
    // The flag is cleared even without a helper. The first enabling rebuilds nothing, nor does one
    // after an animal was built while this was disabled, since OnUpdateCharacter clears the flag
    // too.
    if (std::exchange(_hasBeenDisabled, false) && _avatarRenderHelper) _avatarRenderHelper->Rebuild();
}

AvatarRenderHelper& UIAnimal::GetAvatarRenderHelper() {
    if (_avatarRenderHelper) return *_avatarRenderHelper;
    SceneObject* anchor = SceneObject::Create("Animal Anchor", GetObject());
    // The anchor fills the rectangle and has its pivot in the middle of the lower edge, which is
    // where the animal stands.
    anchor->GetTransform().SetLayout({.AnchorMin = {0, 0}, .AnchorMax = {1, 1}, .Pivot = {0.5f, 0}});
    _avatarRenderHelper = anchor->AddComponent<AvatarRenderHelper>();
    _avatarRenderHelper->DisableMeshCombine = _disableMeshCombine;
    // Subscribed before the helper is handed out, so that the first animal a caller asks for is
    // set up as well.
    _subscriptions.push_back(_avatarRenderHelper->OnUpdateCharacter.Subscribe([this] { OnUpdateCharacter(); }));
    return *_avatarRenderHelper;
}

void UIAnimal::OnUpdateCharacter() {
    // The flag holds what the renderers were last set to. It goes back to true for the new ones,
    // so that the check further down switches them off if the scene is hidden.
    _enableRendering = true;
    _hasBeenDisabled = false;
    StopPodiumEffect();
    Transform& animal = _avatarRenderHelper->GetAvatar()->GetTransform();
    // The tilt comes after the turn, so that the animal is seen from above whichever way it faces.
    const auto [tilt, turn, roll] = EulerStartRotation;
    // The right factor applies first: the turn and roll, then the tilt.
    animal.SetLocalRotation(Quaternion::FromEuler({-tilt, 0, 0}) * Quaternion::FromEuler({0, turn, roll}));
    FitAnimal();
    auto* drag = GetComponent<DragToRotate>();
    if (!drag) drag = Utils::Extensions::GetComponentInImmediateChildren<DragToRotate>(*this);
    // This has to follow the rotation above, because SetTarget remembers the current one as the
    // pose to return to.
    if (drag) drag->SetTarget(&animal);
    SetActiveMeshBasedOnSceneVisibility();
    // Raised last, so that listeners find the animal turned, sized and with its renderers matched
    // to the scene.
    OnAnimalCreated.Raise();
}

void UIAnimal::FitAnimal() {
    // A resize can arrive before there is an animal.
    if (!HasGeneratedAvatar()) return;
    const Vector2 size = GetTransform().GetSize();
    const auto& look = _avatarRenderHelper->GetMesh()->RenderingParams;
    // With a headroom of 3, a hat that reaches 4 gives 0.75, while one that reaches 2 leaves the
    // animal at full size.
    const float fitting = _headroom > 0 && look.HatHeight > 0 ? std::min(_headroom / look.GetTop(), 1.0f) : 1;
    // A rectangle of 500 by 600 gives 500 / 3, about 167, or 125 with a fitting of 0.75. The lower
    // bound keeps an empty rectangle from giving a scale of 0.
    const float scale = std::max(std::min(size.X, size.Y) / 3 * fitting, 0.0001f);
    _avatarRenderHelper->GetAvatar()->GetTransform().SetLocalScale({scale, scale, scale});
    if (_podiumEffect) _podiumEffect->GetTransform().SetLocalScale({scale, scale, scale});
    OutlineFactory::SetAdaptiveOutlineThickness(_avatarRenderHelper->GetMesh()->GetAllActiveRenderers(), scale);
}

void UIAnimal::SetActiveMeshBasedOnSceneVisibility() {
    // Without a scene the renderers are left as they are, and otherwise they are touched only when
    // the visibility differs from the flag.
    if (!HasGeneratedAvatar() || !_scene || _scene->IsVisible() == _enableRendering) return;
    _enableRendering = _scene->IsVisible();
    for (Renderer* renderer : _avatarRenderHelper->GetMesh()->GetAllActiveRenderers())
        renderer->SetEnabled(_enableRendering);
}

void UIAnimal::ForcePlayAnimation(AnimationName state) {
    const AvatarSceneAnimator* sceneAnimator = GetAvatarRenderHelper().GetSceneAnimator();
    if (!sceneAnimator) return;
    for (Animator* animator : sceneAnimator->GetAnimators()) animator->Play(state);
}

void UIAnimal::PlayIdleAnimation() { ForcePlayAnimation(AvatarSceneAnimator::AnimationIdleHash); }

void UIAnimal::PlayWinAnimation(const WinAnimationObject* winAnimation) {
    AvatarSceneAnimator* sceneAnimator = GetAvatarRenderHelper().GetSceneAnimator();
    // The override is set before the state is played, so that it is in place when the animation
    // starts.
    if (sceneAnimator && winAnimation) sceneAnimator->SetOverrideWinAnimations(*winAnimation);
    ForcePlayAnimation(AvatarSceneAnimator::AnimationWinPreHash);
}

void UIAnimal::PlayRunAnimation(float pace) {
    // Unlike the other animations, this one doesn't create the helper; without an animal the
    // request is dropped rather than kept for later.
    if (!HasGeneratedAvatar()) return;
    Animator& animator = *_avatarRenderHelper->GetAvatar()->GetComponent<Animator>();
    animator.Play("Running");
    animator.SetFloat("RunningBlend", pace);
    animator.SetBool("Running", true);
    animator.SetBool("OnGround", true);
}

Routine UIAnimal::PlayIdleAnimationScheduled() {
    const Ref<UIAnimal> self = this;  // the routine may belong to the screen
    while (self && !HasGeneratedAvatar()) co_await NextFrame();
    // The wait also ends when this component is gone, so that has to be ruled out before playing.
    if (self) PlayIdleAnimation();
}

Routine UIAnimal::PlayWinAnimationScheduled(int winAnimationId) {
    const Ref<UIAnimal> self = this;
    while (self && !HasGeneratedAvatar()) co_await NextFrame();
    // The id is looked up only after the wait, and a null result is fine for PlayWinAnimation.
    if (self) PlayWinAnimation(AnimalMapper::GetWinEffectAccessory(winAnimationId));
}

void UIAnimal::TryCreatePodiumEffect() {
    // The former effect goes first, even if no new one follows, so there is at most one at a time.
    StopPodiumEffect();
    if (!HasGeneratedAvatar()) return;
    const auto* effect =
        AnimalMapper::GetPodiumEffectAccessory(_avatarRenderHelper->GetMesh()->GetRigConfig().PodiumEffectId);
    if (!effect || !effect->Template) return;
    _podiumEffect = effect->Template->Clone(_avatarRenderHelper->GetObject());
    // Inactive systems are included, so that those switched on later have their ParticleImage too.
    for (const auto* system : _podiumEffect->GetComponentsInChildren<ParticleSystem>(Inactive::Include)) {
        Utils::Extensions::GetOrAddComponent<ParticleImage>(*system->GetObject());
    }
    // The clone still has its template's scale; this gives it the animal's.
    FitAnimal();
}

void UIAnimal::StopPodiumEffect() {
    if (_podiumEffect) _podiumEffect->DestroyNow();
}

void UIAnimal::FadeIn() { StartRoutine(Brighten()); }

Routine UIAnimal::Brighten() {
    constexpr float seconds = 0.5f;
    // The first frame is black, and after a quarter of a second the colour is halfway to white.
    for (float passed = 0; passed < seconds; passed += FrameTime::Now().Step) {
        GetAvatarRenderHelper().SetColor(Color::Mix(Color::Black, Color::White, passed / seconds));
        co_await NextFrame();
    }
    // The loop ends before it reaches full white: with steps of 0.2 seconds its last mix is 0.8.
    GetAvatarRenderHelper().SetColor(Color::White);
}

Qelm::AnimalState UIAnimal::CreateRandomOutfit() {
    const auto pick = [](ProductKind kind, auto&& fits) {
        auto products = StoreConfiguration::GetProducts(kind);
        // Hidden products and those tied to a runner pass are never drawn, whatever the caller's
        // own test says.
        std::erase_if(products, [&](const Product* one) { return one->Hidden || one->RunnerPassID || !fits(*one); });
        // When nothing is left the result is 0, which stands for no product.
        return products.empty() ? 0 : products[Current<Chance>().Next(static_cast<int>(products.size()))]->ProductId;
    };
    Qelm::AnimalState state;
    // A 0 leaves the id that a new state starts with.
    if (const int animal = pick(ProductKind::Animal, [](const Product&) { return true; })) state.id = animal;
    const auto wear = [&](int slot, ProductKind kind, auto find) {
        // Each slot is decided by itself and stays bare about one time in four.
        if (Current<Chance>().Between(0.0f, 1.0f) > 0.75f) return;
        state.SetOutfitItem(slot, pick(kind, [&](const Product& product) {
                                const AccessoryObject* accessory = find(product.ProductId);
                                // A product without an accessory doesn't count as plain, so it
                                // can't be picked.
                                const bool isPlain =
                                    accessory && !accessory->HasGlow() && !accessory->HasTransparency();
                                return isPlain && product.Rarity < static_cast<int>(Rarity::Epic);
                            }));
    };
    wear(Qelm::OutfitIndex::Head, ProductKind::Hat, AnimalMapper::GetHeadAccessory);
    wear(Qelm::OutfitIndex::Chest, ProductKind::Chest, AnimalMapper::GetBodyAccessory);
    wear(Qelm::OutfitIndex::Feet, ProductKind::Feet, AnimalMapper::GetFeetAccessory);
    wear(Qelm::OutfitIndex::Eyewear, ProductKind::Face, AnimalMapper::GetFaceAccessory);
    return state;
}

const ObjectType<UIAnimalAutoCreate> UIAnimalAutoCreate::Type{
    "UIAnimalAutoCreate",
    Field<&UIAnimalAutoCreate::_animal>(),
    Field<&UIAnimalAutoCreate::_animalState>(),
    Field<&UIAnimalAutoCreate::_pace>(),
    Operation<&UIAnimalAutoCreate::Refresh>(),
    Operation<&UIAnimalAutoCreate::SetPodiumEffect>(),
    Operation<&UIAnimalAutoCreate::SetWinAnimation>(),
};

void UIAnimalAutoCreate::Refresh() {
    if (!_animal) _animal = GetComponent<UIAnimal>();
    // Without a pace the animal is just shown, and no animation is asked for here.
    if (_pace <= 0) return _animal->Show(_animalState);
    _animal->GetAvatarRenderHelper().UpdateCharacter(_animalState, false, false);
    // This comes after the update because PlayRunAnimation does nothing while there is no avatar.
    _animal->PlayRunAnimation(_pace);
}

const ObjectType<AnimalSilhouette> AnimalSilhouette::Type{
    "AnimalSilhouette", Field<&AnimalSilhouette::MakeTransparent>(), Field<&AnimalSilhouette::Tint>()};

void AnimalSilhouette::OnCreate() {
    auto* animal = GetComponent<UIAnimal>();
    // Asking for the helper creates it if need be, so the subscription is there before the first
    // animal is built.
    if (animal) _building = animal->GetAvatarRenderHelper().OnUpdateCharacter.Subscribe([this] { ApplySilhouette(); });
}

void AnimalSilhouette::ApplySilhouette() {
    // The subscription stays while this is disabled, so the check has to be made for each animal.
    // Switching this on or off doesn't change an animal that already stands.
    if (!IsEnabled()) return;
    AvatarRenderHelper& helper = GetComponent<UIAnimal>()->GetAvatarRenderHelper();
    for (const MaterialSwapper& swapper : helper.GetMesh()->GetMaterialSwappers()) {
        if (MakeTransparent) swapper.SetTransparent(0.5f);
    }
    if (Tint) helper.SetColor(*Tint);
}

}  // namespace Vantrell::Game
