// The panel of paw tokens. Its total counts up twice: to what the race gave, and on by what doublers added.
#include "app/audio/ui_sounds.h"
#include "foundation/within_int.h"
#include "model/account/progression.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/results/gains/stats_panel.h"
#include "ui/results/post_game.h"
#include "ui/results/race_figures.h"

namespace Vantrell::Game {

// It names no bar, so SequenceFinished is true from the start and a sequence has nothing to wait
// for. It also keeps the default IsShownIn, and so hides only when there is no progression.
class BonusStats final : public StatsPanel {
public:
    static const ObjectType<BonusStats> Type;

private:
    void Show(const ProgressionStats& gains) override {
        const ProgressionStats::BonusProgression& tokens = gains.Bonus;
        SetQuantity(_deltaValue, tokens.GetDelta());
        // Finished is left at 0, which hides that row if the panel has one.
        SetSources({.Placement = tokens.PlacementTokens, .BestTime = tokens.BestTimeTokens});
        // From here on each source that gave nothing hides the parent of its label, so the rows
        // that remain are those that add to the story.
        SetQuantityRow(_levelUpValue, tokens.LevelUpTokens);
        SetQuantityRow(_rankValue, tokens.AnimalRankUpTokens);
        SetQuantityRow(_teamRankValue, tokens.TeamRankUpTokens);
        SetQuantityRow(_eventPawTokenDoubler, tokens.EventDoublePawTokens);
        SetQuantityRow(_questsComplete, tokens.QuestTokens);
        SetQuantityRow(_x2Count, tokens.DoublersConsumed);
        // The notice appears when the buffer holds less than one token: at 0 it is on, at 1 it is
        // off.
        Utils::Extensions::SafeSetActive(_tokensExhausted, Storage::Progression->PawTokenBuffer() < 1);
        // Nothing is animated here, but the sound still waits for the total to be visible. The
        // callback must not be an empty std::function, because PlayWhenActive calls it unchecked.
        WhenRevealed(*_deltaValue, "PawTokensPanelPostGame", [] {});
    }

    Ref<LocalizedText> _levelUpValue, _rankValue, _teamRankValue, _eventPawTokenDoubler, _questsComplete, _x2Count;
    Ref<SceneObject> _tokensExhausted;
};

const ObjectType<BonusStats> BonusStats::Type{
    "BonusStats",
    StatsPanel::Type,
    Field<&BonusStats::_levelUpValue>(),
    Field<&BonusStats::_rankValue>(),
    Field<&BonusStats::_teamRankValue>(),
    Field<&BonusStats::_eventPawTokenDoubler>(),
    Field<&BonusStats::_questsComplete>(),
    Field<&BonusStats::_x2Count>(),
    Field<&BonusStats::_tokensExhausted>(),
};

// It counts each time it is shown.
class DoublersHeader final : public Component {
public:
    static const ObjectType<DoublersHeader> Type;

private:
    void OnEnable() override {
        if (const ProgressionStats* gains = PostGame::GetProgression()) StartRoutine(Tick(gains->Bonus));
    }

    // The tokens are taken by value, since the coroutine goes on after OnEnable has returned.
    Routine Tick(ProgressionStats::BonusProgression tokens) {
        // With a total of 30 and 10 doublers consumed, the label runs from 0 to 20, pauses, and
        // runs on from 20 to 30.
        const int total = tokens.GetDelta(), undoubled = AmountBefore(total, tokens.DoublersConsumed);
        // Written before the first delay, so that the label doesn't show its former total while it
        // waits.
        SetQuantity(_params, 0);
        co_await Seconds(_initialDelay);
        co_await Count(0, undoubled, _initialCountUpDuration);
        co_await Seconds(_tickDelay);
        // Where no doubler was used both ends are equal: the count still takes its time, but
        // silently and with an unchanged number.
        co_await Count(undoubled, total, _tickDuration);
    }

    // An ordinary function, not a coroutine: the sound is played by the call itself, and the
    // routine of CountOverTime is handed back for the caller to await.
    Routine Count(int from, int to, float seconds) {
        if (from != to) PlayUiSound("PawTokensTick");
        return CountOverTime(from, to, seconds, [this](int amount) { SetQuantity(_params, amount); });
    }

    Ref<LocalizedText> _params;
    float _initialDelay = 0.25f, _initialCountUpDuration = 0.5f;
    float _tickDelay = 0.5f, _tickDuration = 1;
};

const ObjectType<DoublersHeader> DoublersHeader::Type{
    "DoublersHeader",
    Required<&DoublersHeader::_params>(),
    Field<&DoublersHeader::_initialDelay>(),
    Field<&DoublersHeader::_initialCountUpDuration>(),
    Field<&DoublersHeader::_tickDelay>(),
    Field<&DoublersHeader::_tickDuration>(),
};

// The stock of doublers, which runs down by those that were used each time it is shown.
class DoublersElement final : public Component {
public:
    static const ObjectType<DoublersElement> Type;

private:
    // The two routines run side by side, so both delays are measured from the same moment. With
    // the default times the count runs from 0.5 to 1.5 seconds, and the layer appears at 1,
    // halfway through.
    void OnEnable() override {
        const ProgressionStats* gains = PostGame::GetProgression();
        if (!gains) return;
        StartRoutine(CountDown(gains->Bonus.DoublersConsumed));
        if (_canvas) StartRoutine(ActivateLayer());
    }

    Routine CountDown(int consumed) {
        // The inventory is taken to be reduced already, so the used ones are added back: with 12
        // left and 8 consumed it counts from 20 down to 12. SumWithinInt guards that sum against
        // overflow.
        const int left = Storage::Inventory->GetItemCount(Items::PawTokenDoubler);
        const int before = SumWithinInt(left, consumed);
        // Set ahead of the delay, or the label would show an old number until the count begins.
        SetRemainder(before);
        co_await Seconds(_tickDelay);
        co_await CountOverTime(before, left, _tickDuration, std::bind_front(&DoublersElement::SetRemainder, this));
    }

    Routine ActivateLayer() {
        co_await Seconds(_activateLayerDelay);
        _canvas->SetEnabled(true);
    }

    void SetRemainder(int amount) { SetPlainAmount(_remainderText, amount); }

    Ref<LocalizedText> _remainderText;
    Ref<Canvas> _canvas;  // disabled at first: what is to appear as the doubling begins
    float _tickDelay = 0.5f, _tickDuration = 1, _activateLayerDelay = 1;
};

const ObjectType<DoublersElement> DoublersElement::Type{
    "DoublersElement",
    Field<&DoublersElement::_remainderText>(),
    Field<&DoublersElement::_canvas>(),
    Field<&DoublersElement::_tickDelay>(),
    Field<&DoublersElement::_tickDuration>(),
    Field<&DoublersElement::_activateLayerDelay>(),
};

}  // namespace Vantrell::Game
