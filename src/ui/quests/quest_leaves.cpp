// The leaves of a quest card. Those that read the day's entry belong only on the cards of days that are open.

#include "foundation/text/numbers.h"
#include "foundation/text/terms.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "simulation/player_data/item_terms.h"
#include "ui/quests/quest_card.h"
#include "ui/results/pacing.h"
#include "ui/results/race_figures.h"
#include "widgets/bars/lag_progress_bar.h"
#include "widgets/sprites/quest_icons.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

using Utils::Extensions::SafeSetActive;

constexpr std::string_view lacksQuest = " requires a quest context to function.";

// Of the day

class DayLeaf : public QuestSubElement<QuestElement> {
protected:
    // Refresh calls this before each Show, so the pointer is looked up anew and follows the card
    // when it is given another day. Without an entry it gives false and Show doesn't run, which
    // lets the leaves use _day unchecked.
    bool Initialize() override { return FindContext(_day, lacksQuest); }

    const Qelm::BpQuestEntry* _day = nullptr;
};

class CompleteOverlay final : public DayLeaf {
public:
    static const ObjectType<CompleteOverlay> Type;

private:
    // Set both ways, so a card that is refreshed with an unfinished day loses the overlay again.
    void Show(QuestElement&) override { (_target ? _target.Get() : GetObject())->SetActive(_day->IsComplete()); }

    Ref<SceneObject> _target;  // none: its own object
};

const ObjectType<CompleteOverlay> CompleteOverlay::Type{"CompleteOverlay", Field<&CompleteOverlay::_target>()};

class ObjectiveContainer final : public DayLeaf {
public:
    static const ObjectType<ObjectiveContainer> Type;

private:
    bool Initialize() override { return FindContext(_day, " "); }

    // Row i shows while the day has more than i objectives, divider i only when another objective
    // follows it. Two objectives light rows 0 and 1 and divider 0; a single one lights row 0 and
    // no divider.
    void Show(QuestElement&) override {
        const size_t objectives = _day->quests.size();
        for (size_t index = 0; index < _questViews.size(); ++index)
            SafeSetActive(_questViews[index], index < objectives);
        for (size_t index = 0; index < _dividers.size(); ++index)
            SafeSetActive(_dividers[index], index + 1 < objectives);
    }

    std::vector<Ref<SceneObject>> _questViews, _dividers;
};

const ObjectType<ObjectiveContainer> ObjectiveContainer::Type{
    "ObjectiveContainer", Field<&ObjectiveContainer::_questViews>(), Field<&ObjectiveContainer::_dividers>()};

// The picture of the first objective.
class QuestIcon final : public DayLeaf {
public:
    static const ObjectType<QuestIcon> Type;

private:
    void Show(QuestElement&) override {
        const Qelm::QuestDefinition* quest = _day->quests.empty() ? nullptr : &_day->quests.front().quest;
        const std::optional<std::string> name = quest ? QuestIconsConfig::TryGet(*quest) : std::nullopt;
        // A day without objectives, a quest without an icon name and an asset that isn't found all
        // end in a null sprite, which hides the object if it manages its own visibility.
        Sprite* sprite = name ? FindAsset<Sprite>(*name) : nullptr;
        if (_selfManageVisibility) GetObject()->SetActive(sprite != nullptr);
        // Without an objective the containers and images stay as they were. If only the sprite is
        // missing, they are still set below.
        if (!quest) return;
        const bool isAnimal = ItemKinds::IsAnimal(quest->resourceId);
        SafeSetActive(_animalContainer, isAnimal);
        SafeSetActive(_defaultContainer, !isAnimal);
        // Chosen apart from the other two containers, of which exactly one is on, so it can show
        // along with either.
        SafeSetActive(_winContainer, quest->type == Qelm::QuestObjective::Win);
        Utils::Extensions::SetSpriteSafe(_defaultImageOverride, sprite);
        Utils::Extensions::SetSpriteSafe(_animalImageOverride, sprite);
    }

    Ref<SceneObject> _defaultContainer, _animalContainer, _winContainer;
    Ref<Image> _defaultImageOverride, _animalImageOverride;
    bool _selfManageVisibility = true;
};

const ObjectType<QuestIcon> QuestIcon::Type{
    "QuestIcon",
    Field<&QuestIcon::_defaultContainer>(),
    Field<&QuestIcon::_animalContainer>(),
    Field<&QuestIcon::_winContainer>(),
    Field<&QuestIcon::_defaultImageOverride>(),
    Field<&QuestIcon::_animalImageOverride>(),
    Field<&QuestIcon::_selfManageVisibility>(),
};

class QuestReward final : public DayLeaf {
public:
    static const ObjectType<QuestReward> Type;

private:
    void Show(QuestElement&) override {
        _amount->SetText(std::to_string(_day->pawTokenReward));
        _icon->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(Items::PawTokens));
        // Without a sprite the image is turned off, while the amount stays.
        _icon->SetEnabled(_icon->GetSprite() != nullptr);
    }

    Ref<Image> _icon;
    Ref<Text> _amount;
};

const ObjectType<QuestReward> QuestReward::Type{"QuestReward", Required<&QuestReward::_icon>(),
                                                Required<&QuestReward::_amount>()};

// Says why a day whose time has come is shut. Where the player lacks nothing, the label keeps its own words.
class RequiredQuestsCompleted final : public QuestSubElement<QuestElement> {
public:
    static const ObjectType<RequiredQuestsCompleted> Type;

private:
    bool Initialize() override {
        // Asks for the picker, not the entry: a day may have no entry yet, and this leaf needs
        // only the conditions for opening it.
        return FindContext(_picker, " requires a quest picker context to function.") &&
               FindPart(_label, " requires a TMP to function.");
    }

    void Show(QuestElement&) override {
        const BattlePassState& passes = *Storage::BattlePass;
        const auto pass = passes.TryGetActiveBattlePass();
        // Counts over all days of the pass, not just the one on this card. A day without an entry
        // counts as not completed.
        const int completed =
            passes.Quests.CountAll([](const auto& day) { return day.Entry && day.Entry->IsComplete(); });
        // The label gets the number required, not the number still lacking: with 5 required and 3
        // completed it is given 5.
        _label->SetParameter(_parameter, _picker->requiredQuestsCompleted);
        // The order of the two checks matters, as the later term replaces the earlier. With 3 of 5
        // completed the label says too few, but on a premium day whose pass lacks premium it
        // speaks of premium instead. Without an active pass the second check is skipped.
        if (completed < _picker->requiredQuestsCompleted) _label->SetTerm(_tooFewTerm);
        if (_picker->premium && pass && !pass->Progression.HasPremium()) _label->SetTerm(_premiumTerm);
    }

    Ref<LocalizedText> _label;
    std::string _parameter = "AMOUNT";
    TermName _tooFewTerm, _premiumTerm;

    const Qelm::BpQuestPickerDefinition* _picker = nullptr;
};

const ObjectType<RequiredQuestsCompleted> RequiredQuestsCompleted::Type{
    "RequiredQuestsCompleted",
    Field<&RequiredQuestsCompleted::_label>(),
    Field<&RequiredQuestsCompleted::_parameter>(),
    Field<&RequiredQuestsCompleted::_tooFewTerm>(),
    Field<&RequiredQuestsCompleted::_premiumTerm>(),
};

// Of an objective

class ObjectiveLeaf : public QuestSubElement<QuestView> {
protected:
    // The objective is provided by the QuestView above, which refreshes its children only while it
    // has a target.
    bool Initialize() override { return FindContext(_objective, lacksQuest); }

    const Qelm::QuestEntry* _objective = nullptr;
};

std::string NameProduct(int id) { return Utils::Extensions::TryApplyTranslation(NameTermOf(id)); }

// A modifier that reads as a number above 0 names the animal; anything else, such as text that
// isn't a number, falls back to the quest's own resourceId. The modifier must be present for at(),
// so the caller asks HasAnimalModifier first.
int GetAnimalOf(const Qelm::QuestDefinition& quest) {
    const int named = ParseNumber<int>(quest.mods.at(Qelm::QuestModifier::RandomAnimal).ToString()).value_or(0);
    return named > 0 ? named : quest.resourceId;
}

class Description final : public ObjectiveLeaf {
public:
    static const ObjectType<Description> Type;

private:
    bool Initialize() override { return ObjectiveLeaf::Initialize() && FindPart(_label, " requires a label."); }

    void Show(QuestView&) override {
        const Qelm::QuestDefinition& quest = _objective->quest;
        const std::optional<std::string> term = quest.TryGetLocalizationTerm();
        // A quest without a term shows its raw description behind a mark, so the row doesn't keep
        // the words of an earlier quest.
        if (!term) {
            _label->SetTerm("");
            return _label->SetText(Format("[!] {0}", quest.ToString()));
        }
        // The parameters go in before the term that uses them. Resource and animal are filled in
        // only where the quest has them, as translated names and not as ids.
        _label->SetParameter("GOAL", quest.goal);
        if (quest.resourceId > 0) _label->SetParameter("RESOURCE_ID", NameProduct(quest.resourceId));
        if (quest.HasAnimalModifier()) _label->SetParameter("ANIMAL", NameProduct(GetAnimalOf(quest)));
        _label->SetTerm(*term);
    }

    Ref<LocalizedText> _label;
};

const ObjectType<Description> Description::Type{"Description", Field<&Description::_label>()};

class FadeIfOtherObjectiveComplete final : public ObjectiveLeaf {
public:
    static const ObjectType<FadeIfOtherObjectiveComplete> Type;

private:
    // The day tells whether the card is done, the objective whether this row is the part left
    // open, so both are needed. The chain stops at the first that is missing.
    bool Initialize() override {
        return FindContext(_day, " needs a quest context to function.") &&
               FindContext(_objective, " needs an objective context to function.") &&
               FindPart(_canvasGroup, " needs a CanvasGroup to function.");
    }

    void Show(QuestView&) override {
        // Read once, before the first fade. If it were read on each refresh, a faded group would
        // give its dimmed alpha as the default and could never return to the full one.
        if (!_defaultAlpha) _defaultAlpha = _canvasGroup->GetAlpha();
        // Fades only an objective that is still open in a completed day. In each other case the
        // remembered alpha is put back, so a reused row recovers.
        _canvasGroup->SetAlpha(_day->IsComplete() && !_objective->IsComplete() ? _targetAlpha : *_defaultAlpha);
    }

    Ref<CanvasGroup> _canvasGroup;
    float _targetAlpha = 0.5f;

    const Qelm::BpQuestEntry* _day = nullptr;
    std::optional<float> _defaultAlpha;
};

const ObjectType<FadeIfOtherObjectiveComplete> FadeIfOtherObjectiveComplete::Type{
    "FadeIfOtherObjectiveComplete",
    Field<&FadeIfOtherObjectiveComplete::_canvasGroup>(),
    Field<&FadeIfOtherObjectiveComplete::_targetAlpha>(),
};

class QuestProgress final : public ObjectiveLeaf {
public:
    static const ObjectType<QuestProgress> Type;

private:
    bool Initialize() override {
        return ObjectiveLeaf::Initialize() && FindPart(_bar, " requires a progress bar to function.");
    }

    void Show(QuestView&) override {
        const float share = GetQuestShare(_objective->progression, _objective->quest.goal);
        // The share isn't capped, so 12 of a goal of 10 gives 1.2. A complete objective is
        // therefore set to the maximum afterwards.
        _bar->Initialize(0, _objective->quest.goal, _objective->progression, share, share);
        if (_objective->IsComplete()) _bar->SetMax();
    }

    Ref<LagProgressBar> _bar;
};

const ObjectType<QuestProgress> QuestProgress::Type{"QuestProgress", Field<&QuestProgress::_bar>()};

// Fills the bar from where it stood before the race.
class QuestProgressionAnimator final : public ObjectiveLeaf, public ISequenceable {
public:
    static const ObjectType<QuestProgressionAnimator> Type;

    // The bar holds the state of the sequence; this element keeps none of its own.
    bool SequenceFinished() const override { return _progressOverride->IsFinished(); }

private:
    void Show(QuestView& row) override {
        const int goal = _objective->quest.goal, now = _objective->progression;
        // The row took its gain from the card, which gives 0 for objectives that the race hasn't
        // advanced.
        const int before = AmountBefore(now, row.GetGain());
        LagProgressBar& bar = *_progressOverride;
        // With 2 before, 6 now and a goal of 8, the bar opens at a share of 0.25, and the fill
        // queued next runs to 0.75.
        bar.Initialize(before, goal, before, GetQuestShare(now, goal), GetQuestShare(before, goal));
        bar.QueueWait(_fillDelay).QueueFill(GetQuestShare(now, goal), now).SetDuration(_fillDuration);
        // Queued behind the fill, so the first event is raised after it and the second a further
        // _completeDelay later. Both actions hold this element, so the bar must not run them once
        // it is gone.
        if (_objective->IsComplete()) {
            bar.QueueAction([this] { _onProgressBarComplete.Raise(); });
            bar.QueueWait(_completeDelay).QueueAction([this] { _onProgressBarCompleteDelayed.Raise(); });
        }
        // Comes last, when the whole queue is in place.
        bar.Begin();
    }

    Ref<LagProgressBar> _progressOverride;
    float _fillDelay = 0.5f, _fillDuration = 0.5f, _completeDelay = 0.5f;  // seconds
    AuthoredEvent<> _onProgressBarComplete, _onProgressBarCompleteDelayed;
};

const ObjectType<QuestProgressionAnimator> QuestProgressionAnimator::Type{
    "QuestProgressionAnimator",
    Required<&QuestProgressionAnimator::_progressOverride>(),
    Field<&QuestProgressionAnimator::_fillDelay>(),
    Field<&QuestProgressionAnimator::_fillDuration>(),
    Field<&QuestProgressionAnimator::_completeDelay>(),
    Field<&QuestProgressionAnimator::_onProgressBarComplete>(),
    Field<&QuestProgressionAnimator::_onProgressBarCompleteDelayed>(),
};

}  // namespace

}  // namespace Vantrell::Game
