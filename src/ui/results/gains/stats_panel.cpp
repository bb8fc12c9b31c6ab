/*
 * Gives the panels of gains their common course and their ways of writing numbers. On start a
 * panel either hides itself or passes the progression to its own Show, which fills the labels and
 * hands its animation to WhenRevealed. That routine polls until the part is active, and then plays
 * the sound and the animation.
 */
#include "ui/results/gains/stats_panel.h"

#include "app/audio/ui_sounds.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/results/post_game.h"
#include "ui/results/race_figures.h"

namespace Vantrell::Game {

void SetQuantity(LocalizedText* label, int amount) {
    if (label) label->SetParameter("AMOUNT", Format(amount >= 0 ? "+{0}" : "{0}", amount));
}

void SetQuantityRow(LocalizedText* label, int amount) {
    // The parent is the whole row, title included. A missing label falls through to SetQuantity,
    // which ignores it.
    if (label && amount == 0) return label->GetObject()->GetParent()->SetActive(false);
    SetQuantity(label, amount);
}

void SetPlainAmount(LocalizedText* label, int amount) {
    if (label) label->SetParameter("AMOUNT", amount);
}

const ObjectType<TimePercentileStat> TimePercentileStat::Type{
    "TimePercentileStat", Required<&TimePercentileStat::_title>(), Required<&TimePercentileStat::_value>()};

void TimePercentileStat::Set(int amount) {
    // In the order of PercentileRank.
    constexpr const char* terms[] = {"POST_GAME/BEST_TIME", "POST_GAME/TOP_1", "POST_GAME/TOP_10", "POST_GAME/TOP_50"};
    // This comes before the results are read, so a hidden row doesn't need them.
    if (amount == 0) return GetObject()->SetActive(false);
    SetQuantity(_value, amount);
    _title->SetTerm(terms[static_cast<int>(GetPercentileBracket(*PostGame::GetResults()))]);
}

const ObjectType<StatsPanel> StatsPanel::Type{
    "StatsPanel",
    Required<&StatsPanel::_deltaValue>(),
    Field<&StatsPanel::_placementValue>(),
    Field<&StatsPanel::_finishedValue>(),
    Field<&StatsPanel::_bestTime>(),
};

void StatsPanel::OnStart() {
    const ProgressionStats* gains = PostGame::GetProgression();
    if (!gains || !IsShownIn(Storage::GameSessionData->GetGameMode())) return GetObject()->SetActive(false);
    Show(*gains);
}

void StatsPanel::SetSources(Sources sources) {
    SetQuantityRow(_placementValue, sources.Placement);
    SetQuantityRow(_finishedValue, sources.Finished);
    if (_bestTime) _bestTime->Set(sources.BestTime);
}

void StatsPanel::WhenRevealed(const Component& part, std::string_view sound, std::function<void()> play) {
    StartRoutine(PlayWhenActive(part.GetObject(), sound, std::move(play)));
}

// The sound is only a view, so its text must outlive the wait; string literals do.
Routine StatsPanel::PlayWhenActive(Ref<SceneObject> part, std::string_view sound, std::function<void()> play) {
    co_await Until([&] { return part->IsActive(); });
    if (!sound.empty()) PlayUiSound(sound);
    play();
}

}  // namespace Vantrell::Game
