// League, rating, the paw tokens that races can still bring, the rewards of each day, and what the last race brought.
// Events are raised by every change, also to the same value.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <utility>

#include "foundation/event.h"
#include "foundation/json/fields.h"

namespace Vantrell::Game {

enum class RewardType : int { Invalid, GemVideo };
constexpr auto DeclaredNames(RewardType) {
    return std::array{std::pair{RewardType::Invalid, "Invalid"}, std::pair{RewardType::GemVideo, "GemVideo"}};
}

struct DailyRewards {
    int GetRemainingRewardsForType(RewardType type) const {
        return type == RewardType::GemVideo ? RemainingDailyGemVideos : 0;
    }
    // Gives what remains then.
    int AddAmount(RewardType type, int delta) {
        return type == RewardType::GemVideo ? RemainingDailyGemVideos += delta : 0;
    }

    int RemainingDailyGemVideos = 0;
    static constexpr auto Fields() { return FieldList(Field("fe", &DailyRewards::RemainingDailyGemVideos)); }
};

struct DailyGemBankState {
    bool Claimed = false;
    int AccumulatedValue = 0;
    int DayIndex = 0;
    static constexpr auto Fields() {
        return FieldList(Field("e", &DailyGemBankState::Claimed), Field("c", &DailyGemBankState::AccumulatedValue),
                         Field("f", &DailyGemBankState::DayIndex));
    }
};

class Progression {
public:
    int League() const { return _league; }
    void SetLeague(int league) { OnLeagueChangedEvent.Raise(_league = league); }

    int Rating() const { return _rating; }
    void SetRating(int rating) {
        const int before = std::exchange(_rating, rating);
        OnRatingChangedEvent.Raise(rating);
        OnRatingChangedDeltaEvent.Raise(rating - before);
    }

    int PawTokenBuffer() const { return _pawTokenBuffer; }
    void SetPawTokenBuffer(int tokens) { OnPawTokenBufferChangedEvent.Raise(_pawTokenBuffer = tokens); }

    int64_t PawTokenTimer() const { return _pawTokenTimer; }  // when more come, in Unix milliseconds
    void SetPawTokenTimer(int64_t time) { OnPawTokenTimerChangedEvent.Raise(_pawTokenTimer = time); }

    Event<int> OnLeagueChangedEvent;
    Event<int> OnRatingChangedEvent;
    Event<int> OnRatingChangedDeltaEvent;
    Event<int> OnPawTokenBufferChangedEvent;
    Event<int64_t> OnPawTokenTimerChangedEvent;

    // The main menu shows these arriving, and sets them back to 0.
    int LastGamePawTokensGained = 0;
    int LastGamePawTokensPlacementTokens = 0;  // what the buffer paid for the place
    int LastGameTrophiesGained = 0;
    int LastGameExperienceGained = 0;
    int LastGameAnimalExperienceGained = 0;

    // Absent before the login.
    std::optional<Game::DailyRewards> DailyRewards;
    std::optional<Game::DailyGemBankState> DailyGemBankState;

private:
    int _league = 0;
    int _rating = 0;
    int _pawTokenBuffer = 0;
    int64_t _pawTokenTimer = 0;
};

}  // namespace Vantrell::Game
