/*
 * Looks up features of the game in a fixed table by product id, and turns a row into texts, an
 * icon and a running loop. UnlockCard::Show does the work for Set and SetupScene alike: it fills
 * the card, has UnlockDemo clone the loop, hides the button and starts the routine that brings it
 * back. For the ability unlock, TeachAbilityOf may then replace the general content with that of
 * the shown animal. DemoActor lives inside a loop and passes what the clip asks for on to the
 * avatar's Animator.
 */
#include "ui/rewards/unlocks.h"

#include <algorithm>

#include "app/audio/ui_sounds.h"
#include "avatars/carousel/avatar_scroll_view.h"
#include "avatars/presenter/ui_animal.h"
#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/store/product.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/player_data/item_terms.h"
#include "ui/animals/shown_animal.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

// Filled by position, so the order must stay that of the fields in Unlock. FindUnlock takes the
// first row with a matching id, so a second row for the same id would not be found.
constexpr Unlock unlocks[] = {
    {Items::UnlockDuos, "LABEL/GAMEMODE_DUOS", "RUNNERS_ROAD/UNLOCK_DUOS", "RUNNERS_ROAD/DUOS_DESC", "IconRR_Duos"},
    {Items::UnlockAnimalAbility, "RUNNERS_ROAD/ANIMAL_ABILITY_INLINE", "RUNNERS_ROAD/UNLOCK_ANIMAL_ABILITY",
     "RUNNERS_ROAD/ANIMAL_ABILITY_DESC", "IconRRAnimalA"},
    {Items::UnlockSlam, "LABEL/SLAM", "RUNNERS_ROAD/UNLOCK_SLAM", "RUNNERS_ROAD/SLAM_DESC", "IconRR_Slam"},
    {Items::UnlockFreeRotation, "LABEL/FREE_ROTATION", "RUNNERS_ROAD/UNLOCK_FREE_ANIMAL_ROTATION",
     "RUNNERS_ROAD/FREE_ANIMAL_ROTATION_DESC", "IconRR_Rotation"},
    {Items::UnlockSpecial, "LABEL/PU_SPECIAL", "RUNNERS_ROAD/UNLOCK_SPECIAL", "RUNNERS_ROAD/SPECIAL_DESC",
     "IconRR_Special"},
    {Items::UnlockRunnerPass, "PASS/LABEL", "PASS/LABEL", "RUNNERS_ROAD/RUNNER_PASS_DESC", "IconRR_RunnerPass"},
    {Items::UnlockClans, "RUNNERS_ROAD/UNLOCK_CLANS_TITLE", "RUNNERS_ROAD/UNLOCK_CLANS_TITLE",
     "RUNNERS_ROAD/UNLOCK_CLANS_DESC", "IconRR_Clans"},
};

}  // namespace

Sprite* Unlock::GetIcon() const { return FindAsset<Sprite>(std::string("Icons/Road/") + Icon); }

// The pointer leads into the constant table above, so it stays valid and nobody has to free it.
const Unlock* FindUnlock(int productId) {
    const auto unlock = std::ranges::find(unlocks, productId, &Unlock::ProductId);
    return unlock == std::end(unlocks) ? nullptr : unlock;
}

// The loop

const ObjectType<UnlockDemo> UnlockDemo::Type{"UnlockDemo"};

void UnlockDemo::Play(const std::string& name) {
    // The former loop goes before the new name is looked up, so it ends even if there is no
    // template of that name.
    if (_demo) _demo->DestroyNow();
    if (const SceneObject* demo = FindTemplate("RunnersRoad/" + name)) _demo = demo->Clone(GetObject());
}

void UnlockDemo::SetDemoMedia(int productId) { Play(std::to_string(productId)); }

// Needs a template "Ability" with a "Hero" that carries a UIAnimalAutoCreate and an "Icon" that
// carries an Image. Apart from its id, the animal keeps the default state.
void UnlockDemo::ShowAbility(int animalId, Sprite* icon) {
    Play("Ability");
    Qelm::AnimalState animal;
    animal.id = animalId;
    _demo->FindByName("Hero")->GetComponent<UIAnimalAutoCreate>()->SetAnimalState(animal);
    _demo->FindByName("Icon")->GetComponent<Image>()->SetSprite(icon);
}

// Beside a UIAnimal: lets the loop's clip tell the animal what to do, as in "Fox.Act(Jump)".
class DemoActor final : public Component {
public:
    static const ObjectType<DemoActor> Type;

private:
    // Asked anew for each call, because the avatar can be null; Act and Land then do nothing.
    Animator* FindAnimator() const {
        const SceneObject* avatar = GetComponent<UIAnimal>()->GetAvatarRenderHelper().GetAvatar();
        return avatar ? avatar->GetComponent<Animator>() : nullptr;
    }
    void Act(const std::string& state) {
        Animator* animator = FindAnimator();
        if (!animator || !animator->Play(state)) return;
        // Skipped if Play fails, so the flag keeps its value. A state without the "Ground" tag
        // clears it, and it stays cleared until Land or a later Act sets it.
        animator->SetBool("OnGround", animator->GetCurrentState().IsTag("Ground"));
    }
    void Land() {
        if (Animator* animator = FindAnimator()) animator->SetBool("OnGround", true);
    }
};

const ObjectType<DemoActor> DemoActor::Type{"DemoActor", Operation<&DemoActor::Act>(), Operation<&DemoActor::Land>()};

// The card

const ObjectType<UnlockCard> UnlockCard::Type{
    "UnlockCard",
    ItemReward::ViewBase::Type,
    Required<&UnlockCard::_title>(),
    Required<&UnlockCard::_description>(),
    Required<&UnlockCard::_icon>(),
    Required<&UnlockCard::_demo>(),
    Required<&UnlockCard::_nextButton>(),
    Field<&UnlockCard::_continuePausedTime>(),
    Field<&UnlockCard::_onNext>(),
    Operation<&UnlockCard::NextButtonPressed>(),
};

// Quantity and flags make no difference to this card. False means that the product is no unlock,
// and that the card was left as it was.
bool UnlockCard::Set(const Product& product, int, bool, bool) { return Show(product.ProductId); }

void UnlockCard::SetupScene() { Show(Items::UnlockAnimalAbility); }

bool UnlockCard::Show(int productId) {
    const Unlock* unlock = FindUnlock(productId);
    if (!unlock) return false;
    // Continue takes an inactive card for one that is done with, so this also marks the card as in
    // use.
    GetObject()->SetActive(true);
    _title->SetTerm(unlock->TitleTerm);
    _description->SetTerm(unlock->DescriptionTerm);
    _icon->SetSprite(unlock->GetIcon());
    _demo->SetDemoMedia(productId);
    // Has to follow the general texts, icon and loop: it replaces them for some animals and leaves
    // them standing for the others.
    if (productId == Items::UnlockAnimalAbility) TeachAbilityOf(GetShownAnimal().id);
    if (productId == Items::UnlockFreeRotation) AvatarScrollView::OpenNextAtLoans();
    _nextButton->SetActive(false);
    PlayUiSound("ClaimMinor");
    PlayIntro();
    StartRoutine(AllowContinueLater());
    return true;
}

// The animal that everybody starts with teaches what holds for all abilities, and each later one its own.
void UnlockCard::TeachAbilityOf(int animalId) {
    const Qelm::AvatarConfig* avatar = Config::QelmConfig().TryGetAvatarConfig(animalId);
    // The id of a default AnimalState is the animal everybody starts with. For it, and for an id
    // without a configuration, the general lesson stays.
    if (!avatar || animalId == Qelm::AnimalState().id) return;
    const int ability = avatar->ArsenalConfig.Ability;
    _title->SetTerm(NameTermOf(ability));
    _description->SetTerm(DescriptionTermOf(ability));
    Sprite* icon = QelmSpriteMapper::Instance().GetPowerupIcon(ability);
    _icon->SetSprite(icon);
    _demo->ShowAbility(animalId, icon);
}

// The wait is 3 seconds unless the template sets another value. Show hides the button before it
// starts this.
Routine UnlockCard::AllowContinueLater() {
    co_await Seconds(_continuePausedTime);
    _nextButton->SetActive(true);
}

// True for an inactive card, false as long as it is active, even if the base class is ready to go
// on. In that case the button merely appears before its pause is over, and the player still has to
// press it.
bool UnlockCard::Continue() {
    if (!GetObject()->IsActiveSelf()) return true;
    if (ViewBase::Continue()) _nextButton->SetActive(true);
    return false;
}

void UnlockCard::NextButtonPressed() {
    // Listeners are told before the card is left.
    _onNext.Raise();
    LeaveByOwnButton();
}

}  // namespace Vantrell::Game
