/*
 * Stages the great reveals in two steps. Fill prepares texts, colours and figure while the text
 * box and the button are hidden; OnRevealed starts a clock, and OnFrame shows both when their
 * times have come. Taps can finish the intro and push the clock forward, but Continue agrees to
 * leave only once the view is hidden, as NextButtonPressed does. Derived views that override Fill
 * or OnRevealed call SpecialView's first and then add their own parts.
 */
#include "ui/rewards/special_view.h"

#include "app/audio/ui_sounds.h"
#include "avatars/catalogue/animal_mapper.h"
#include "avatars/motion/avatar_scene_animator.h"
#include "avatars/presenter/ui_animal.h"
#include "foundation/text/unicode.h"
#include "model/store/store_configuration.h"
#include "model/tables/powerup_categorization.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/player_data/item_terms.h"
#include "widgets/ornaments/gradient_shift.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

// For a term that isn't known, clears the label's term and sets plain text instead, empty by
// default, so that nothing of the previous item stays.
void ShowTermOr(LocalizedText& label, const std::string& term, const std::string& otherwise = {}) {
    const bool isKnown = IsKnownTerm(term);
    label.SetTerm(isKnown ? term : "");
    if (!isKnown) label.SetText(otherwise);
}

// A skin is about its animal.
int GetSubjectOf(int productId) {
    return ItemKinds::IsSkin(productId) ? StoreConfiguration::GetAnimalIdFromSkinProduct(productId) : productId;
}

}  // namespace

const ObjectType<SpecialView> SpecialView::Type{
    "SpecialView",
    ItemView::Type,
    Required<&SpecialView::_backgroundGradient>(),
    Required<&SpecialView::_content>(),
    Required<&SpecialView::_headerTitle>(),
    Required<&SpecialView::_classTextBox>(),
    Required<&SpecialView::_descTextBox>(),
    Required<&SpecialView::_textContainer>(),
    Required<&SpecialView::_nextButton>(),
    Field<&SpecialView::_informationTextAppear>(),
    Field<&SpecialView::_continuePausedTime>(),
    Operation<&SpecialView::NextButtonPressed>(),
};

void SpecialView::Fill() {
    const QelmSpriteMapper& sprites = QelmSpriteMapper::Instance();
    _backgroundGradient->ChangeTo(sprites.GetRarityBgMaterial(_rarity), sprites.GetLightRarityColor(_rarity));
    ShowTermOr(*_headerTitle, HeaderTerm(), "New Animal!");
    // For a skin this is its animal's description; without a known term the box is left blank.
    ShowTermOr(*_descTextBox, DescriptionTermOf(GetSubjectOf(_productId)));

    // Empty means not yet revealed: OnFrame then leaves the text box and the button hidden,
    // however long the intro runs.
    _activeTime.reset();
    _nextButton->SetActive(false);
    _textContainer->SetActive(false);
    _content->SetAnchoredPosition({0, _content->GetAnchoredPosition().Y, 0});
}

void SpecialView::OnRevealed() {
    PlayUiSound("ClaimMajor");
    _activeTime = 0;
}

void SpecialView::OnFrame() {
    if (!_activeTime) return;
    *_activeTime += FrameTime::Now().Step;
    if (*_activeTime >= _informationTextAppear) _textContainer->SetActive(true);
    if (*_activeTime >= _continuePausedTime) _nextButton->SetActive(true);
}

bool SpecialView::Continue() {
    // This is how ProductView::ShowItems gets past the view: the button hides it first, and the
    // question then gets true.
    if (!GetObject()->IsActiveSelf()) return true;
    // A tap that finds the intro running only finishes it. The next one moves the clock to the
    // later of the two times: with 1 and 3 seconds it becomes 3, and the next frame shows both.
    if (ItemView::Continue()) _activeTime = std::max(_informationTextAppear, _continuePausedTime);
    return false;
}

// It stands in the dark until the intro reveals it.
class AnimalView final : public SpecialView {
public:
    static const ObjectType<AnimalView> Type;

private:
    const char* HeaderTerm() const override {
        return ItemKinds::IsSkin(_productId) ? "ITEM_REWARD/NEW_SKIN" : "ITEM_REWARD/NEW_ANIMAL";
    }

    void Fill() override {
        SpecialView::Fill();
        const bool isSkin = ItemKinds::IsSkin(_productId);
        Qelm::AnimalState state;
        state.id = GetSubjectOf(_productId);
        if (isSkin) state.SetOutfitItem(Qelm::OutfitIndex::Skin, _productId);
        _uiAnimal->Show(state);
        _uiAnimal->GetAvatarRenderHelper().SetColor(Color::Black);

        _classTextBox->SetTerm("ITEM_REWARD/CLASS");
        _classTextBox->SetParameter("ANIMAL", NameTermOf(state.id));
        // Also switched off for a plain animal, as a skin may have been shown before.
        for (SceneObject* object : _activeIfSkin) object->SetActive(isSkin);
    }

    void OnRevealed() override {
        SpecialView::OnRevealed();
        _uiAnimal->GetAvatarRenderHelper().SetColor(Color::White);
        TriggerAnimalPose();
    }

    void TriggerAnimalPose() {
        AvatarSceneAnimator* motion = _uiAnimal->GetAvatarRenderHelper().GetSceneAnimator();
        if (!motion) return;
        // Set before the trigger, so that the chosen animation is in place when it fires. An id
        // for which nothing is found leaves the animations as they are.
        if (const auto* pose = AnimalMapper::GetWinEffectAccessory(_winAnimation))
            motion->SetOverrideWinAnimations(*pose);
        for (Animator* animator : motion->GetAnimators()) {
            animator->SetTrigger("PostGame_Win");
            animator->SetBool("WinPose_ReturnToIdle", true);
        }
    }

    Ref<UIAnimal> _uiAnimal;
    std::vector<Ref<SceneObject>> _activeIfSkin;
    int _winAnimation = AnimalMapper::DefaultWinAnimationId;  // with which it greets its new owner
};

const ObjectType<AnimalView> AnimalView::Type{
    "AnimalView",
    SpecialView::Type,
    Required<&AnimalView::_uiAnimal>(),
    Field<&AnimalView::_activeIfSkin>(),
    Field<&AnimalView::_winAnimation>(),
};

const ObjectType<ItemReward::PowerupView> ItemReward::PowerupView::Type{"RewardPowerupView", SpecialView::Type};

void ItemReward::PowerupView::Fill() {
    SpecialView::Fill();
    const Qelm::PowerupConfig* powerup = Config::QelmConfig().TryGetPowerup(_productId);
    // Without a configuration there is no category to name, and the background stays the one that
    // ShowRarity chose.
    if (!powerup) return _classTextBox->SetTerm("");
    const std::string category = ToText(powerup->Category);
    const CategoryInfo* info = PowerupCategorization::TryGetPowerupCategoryInfo(powerup->Category);
    // Without category info the term is built from the name: "Heal" would give "ITEM_REWARD/HEAL",
    // and if that is unknown the label reads "Heal".
    ShowTermOr(*_classTextBox, info ? info->LocalizationTerm() : "ITEM_REWARD/" + ToUpperAscii(category), category);
    if (info && _rarityBg) _rarityBg->SetSprite(FindAsset<Sprite>(info->UiPowerupCategoryBackground));
}

}  // namespace Vantrell::Game
