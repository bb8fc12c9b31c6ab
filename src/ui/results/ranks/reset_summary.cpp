/*
 * Plays the reset as a sequence in which elements appear one by one and rows count down. A row
 * starts at what it keeps plus what turns legendary, and the summary view moves the second part
 * over to a running total. Each step of that total may raise the paw tokens due, which are counted
 * by a routine of their own beside the main one. The totals stay in the view between pages, so the
 * teams add to what the animals brought. A skip is a flag that the waits ask for and that is
 * cleared after each element.
 */
#include "ui/results/ranks/reset_summary.h"

#include "app/audio/ui_sounds.h"
#include "foundation/text/terms.h"
#include "foundation/within_int.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "platform/objects/object_fields.h"
#include "simulation/player_data/item_terms.h"
#include "widgets/currency/floating_text.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

const ObjectType<RankResetRow> RankResetRow::Type{
    "RankResetRow",
    Required<&RankResetRow::_icon>(),
    Field<&RankResetRow::_iconDuos>(),
    Required<&RankResetRow::_textPlayer>(),
    Field<&RankResetRow::_textDuosPlayer>(),
    Required<&RankResetRow::_textAmount>(),
};

void RankResetRow::SetAnimal(int animalId, int legendaryTrophies) {
    _icon->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(animalId));
    _textPlayer->SetText(Utils::Extensions::TryApplyTranslation(NameTermOf(animalId)));
    _legendary = legendaryTrophies;
    // If a row may keep 500 and 120 turn legendary, it starts at 620 and runs down to 500.
    _kept = Config::Game().MaxProgressionPerAnimalAfterReset;
    ShowAmount(GetTotal());
}

void RankResetRow::SetTeam(const std::string& playerName, const std::string& duosName, int iconIdPlayer, int iconIdDuos,
                           int legendaryMedals) {
    _icon->SetSprite(QelmSpriteMapper::Instance().GetPlayerIcon(iconIdPlayer));
    _iconDuos->SetSprite(QelmSpriteMapper::Instance().GetPlayerIcon(iconIdDuos));
    _textPlayer->SetText(playerName);
    _textDuosPlayer->SetText(duosName);
    _legendary = legendaryMedals;
    _kept = Config::Game().MaxProgressionPerTeamAfterReset;
    ShowAmount(GetTotal());
}

int RankResetRow::GetTotal() const { return SumWithinInt(_legendary, _kept); }

const ObjectType<RankResetSummaryView> RankResetSummaryView::Type{
    "RankResetSummaryView",
    Field<&RankResetSummaryView::_showSequenceTrophyReset>(),
    Field<&RankResetSummaryView::_showSequenceDuos>(),
    Field<&RankResetSummaryView::_showDelay>(),
    Field<&RankResetSummaryView::_tickDuration>(),
    Field<&RankResetSummaryView::_tokenTickDuration>(),
    Field<&RankResetSummaryView::_delayBetweenAnimals>(),
    Required<&RankResetSummaryView::_legendaryTrophiesReward>(),
    Required<&RankResetSummaryView::_legendaryMedalsReward>(),
    Required<&RankResetSummaryView::_pawtokensReward>(),
    Operation<&RankResetSummaryView::SkipSequence>(),
};

int RankResetSummaryView::GetTrophiesPawtokenReward(int amount) {
    return AwardConfiguration::CalculatePawtokenCompensation(amount, Config::Awards().TrophiesResetCompensation);
}

int RankResetSummaryView::GetMedalsPawtokenReward(int amount) {
    return AwardConfiguration::CalculatePawtokenCompensation(amount, Config::Awards().MedalsResetCompensation);
}

// The condition reads the flag anew whenever it is asked, so a press in the middle of a wait can
// still end that wait.
std::function<bool()> RankResetSummaryView::IsSkipped() const {
    return [this] { return _skipCurrentSequence; };
}

// Empty entries are left out. A sequence of title, "Animals" and total with two rows becomes
// title, "Animals", row, row, total. Without an element of such a name the rows aren't part of the
// show.
void RankResetSummaryView::StartSummaryView(RankKind kind, const std::vector<Ref<SceneObject>>& rows) {
    std::vector<Ref<SceneObject>> elements;
    for (const auto& element : kind == RankKind::Team ? _showSequenceDuos : _showSequenceTrophyReset) {
        if (!element) continue;
        elements.push_back(element);
        if (element->Name == "Animals" || element->Name == "Duos Team")
            elements.insert(elements.end(), rows.begin(), rows.end());
    }
    // The show of the page before may still be running. Both would use the same flags and totals,
    // so it has to end first.
    _show.Stop();
    _show = StartRoutine(Show(kind, std::move(elements)));
}

// Takes the list by value: the routine outlives the call that started it and needs a list of its
// own.
Routine RankResetSummaryView::Show(RankKind kind, std::vector<Ref<SceneObject>> elements) {
    _isComplete = false;
    for (const auto& element : elements) element->SetActive(false);
    co_await Seconds(_showDelay);
    PlayUiSound("TrophiesPresent");
    for (const auto& element : elements) {
        // Asked only when the turn comes, so a parent that is itself an earlier element of the
        // list is active by then.
        if (!element->GetParent()->IsActive()) continue;
        element->SetActive(true);
        co_await WaitAtMost(_showDelay, IsSkipped());
        co_await WaitForSequenceOf(element, IsSkipped());
        if (auto* row = element->GetComponent<RankResetRow>()) co_await CountRow(kind, row);
        // A skip holds for one element; the next one plays at full length unless there is another
        // press.
        _skipCurrentSequence = false;
    }
    // Until the first row of a page has been counted, SkipSequence has no effect. This restores
    // that rule for the next page.
    _hasShownFirstResetEntity = false;
    _isComplete = true;
}

Routine RankResetSummaryView::CountRow(RankKind kind, Ref<RankResetRow> row) {
    const bool isTeam = kind == RankKind::Team;
    // The total is read once, before the count. ShowLegendary overwrites the field at each step,
    // so adding the moved part to the field itself would count it many times over.
    const int before = isTeam ? _legendaryMedals : _legendaryTrophies, taken = row->GetLegendary();
    const LocalizedText& total = isTeam ? *_legendaryMedalsReward : *_legendaryTrophiesReward;
    FloatingText::TrySpawn(row->GetFloatingTextParentRect(), isTeam ? "IconMedal" : "IconTrophy", -taken);
    FloatingText::TrySpawn(*total.GetObject(), isTeam ? "IconMedalsLegend" : "IconTrophyLegend", taken);
    PlayUiSound("TrophiesSplash");

    // With 200 before, 120 taken and 500 kept, a moved part of 30 shows 590 in the row and 230 in
    // the total. At the end it is 500 and 320. The captured locals live in the routine, which
    // waits until the count is over.
    const auto showMoved = [&](int moved) {
        row->ShowAmount(row->GetTotal() - moved);
        ShowLegendary(kind, SumWithinInt(before, moved));
    };
    co_await CountOverTime(0, taken, _tickDuration, showMoved, IsSkipped());
    co_await WaitAtMost(_delayBetweenAnimals, IsSkipped());
    _hasShownFirstResetEntity = true;
}

void RankResetSummaryView::ShowLegendary(RankKind kind, int amount) {
    const bool isTeam = kind == RankKind::Team;
    (isTeam ? _legendaryMedals : _legendaryTrophies) = amount;
    (isTeam ? _legendaryMedalsReward : _legendaryTrophiesReward)->SetParameter("AMOUNT", amount);

    // Worked out from both totals together, so tokens already granted for trophies are still in
    // the sum while medals are counted.
    const int due = GetTrophiesPawtokenReward(_legendaryTrophies) + GetMedalsPawtokenReward(_legendaryMedals);
    // Called at each step of a count, but the tokens move only when more are due. If the amount
    // due goes from 10 to 25, the floating text says 15.
    if (due <= _pawtokensDue) return;
    FloatingText::TrySpawn(*_pawtokensReward->GetObject(), "IconToken", due - _pawtokensDue);
    PlayUiSound("PawTokensTick");
    _pawtokensDue = due;
    // Keeps the number on the label up to date. If 25 become due while the label has only reached
    // 6 of 10, the new count goes on from 6 and the label doesn't jump.
    const auto show = [this](int tokens) { _pawtokensReward->SetParameter("AMOUNT", _pawtokensShown = tokens); };
    _tokenCount.Stop();
    _tokenCount = StartRoutine(CountOverTime(_pawtokensShown, due, _tokenTickDuration, show, IsSkipped()));
}

}  // namespace Vantrell::Game
