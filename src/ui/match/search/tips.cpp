/*
 * Builds a pool of tip terms suited to the number of games played, and slides through it in a
 * circle with two labels that swap roles. LearnFromLastRace leaves a term in world state, and the
 * next Tips to be created reads it there, so it has to run before that. Each change of tip is
 * raised as an event, from which TipCounter fills its label.
 */
#include "ui/match/search/tips.h"

#include <algorithm>

#include "foundation/collections/lists.h"
#include "foundation/services/chance.h"
#include "foundation/text/text_files.h"
#include "foundation/text/unicode.h"
#include "foundation/text/value_text.h"
#include "model/account/statistics.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"

namespace Vantrell::Game {

namespace {

// In widths of its parent; at 0 it fills that.
void PlaceTip(const LocalizedText& tip, float left) {
    // A left of 1 gives anchors from 1 to 2, one full width to the right of the parent; -1 puts
    // the tip just as far to the left.
    tip.GetTransform().SetLayout({.AnchorMin = {left, 0}, .AnchorMax = {left + 1, 1}});
}

// The advice on when to use a powerup of this category.
std::string TermFor(Qelm::PowerupCategory category) { return "TIPS/BASIC_WHEN_" + ToUpperAscii(ToText(category)); }

struct Lesson {
    std::string Term;  // empty without one
};

}  // namespace

const ObjectType<Tips> Tips::Type{
    "Tips",
    Required<&Tips::_tipA>(),
    Required<&Tips::_tipB>(),
    Field<&Tips::_shuffleTips>(),
    Field<&Tips::_swapDuration>(),
    Field<&Tips::_swapEase>(),
    Operation<&Tips::Next>(),
    Operation<&Tips::Previous>(),
};

std::vector<std::string> Tips::ListFor(int gamesPlayed) {
    // Only the terms are kept. The English text is not used, as the labels are set by term.
    const TextsByTerm texts = ReadTexts(Languages::English);
    std::vector<std::string> tips;
    for (const char* kind : {"TIPS/BASIC", "TIPS/ADVANCED", "TIPS/ANDROID"}) {
        for (const auto& [term, text] : texts) {
            if (term.starts_with(kind)) tips.push_back(term);
        }
        // At 44 games the list ends after the basic tips; at 45 it goes on through all three
        // kinds.
        if (gamesPlayed <= GamesOfABeginner) break;
    }
    return tips;
}

void Tips::LearnFromLastRace() {
    using enum Qelm::PowerupCategory;
    const GameSessionData& race = *Storage::GameSessionData;
    std::string& term = InWorld<Lesson>().Term;
    // Cleared before the early return, so that a lesson from an earlier race does not linger after
    // a win or a race without a hit.
    term.clear();
    if (!race.HitBy || race.GetFinishPosition() == 1) return;
    if (*race.HitBy == Trap || *race.HitBy == Global) term = TermFor(*race.HitBy);
    if (*race.HitBy == Aggressive || *race.HitBy == BlueShell) term = TermFor(Defensive);  // it came flying
}

void Tips::OnCreate() {
    const int gamesPlayed = Storage::Statistics->GetTotalGamesPlayed();
    _tipPool = ListFor(gamesPlayed);
    if (_tipPool.empty()) return;
    if (_shuffleTips) _tipPool = *Utils::Extensions::Shuffle(_tipPool);
    if (gamesPlayed > GamesOfABeginner) {
        // Beginners stay at index 0 instead, where the ordering below puts the most useful tip.
        _tipIndex = Current<Chance>().Next(GetTotal());
    } else {
        const auto putFirst = [this](auto isFirst) {
            std::stable_partition(_tipPool.begin(), _tipPool.end(), isFirst);
        };
        // The partitions are stable, so each group keeps its shuffled order. The lesson goes last
        // to end up in front of all the others; an empty term matches no tip and moves nothing.
        putFirst([](const std::string& tip) { return tip.starts_with("TIPS/BASIC_WHEN"); });
        putFirst([](const std::string& tip) { return tip == InWorld<Lesson>().Term; });
    }
    _tipA->SetTerm(_tipPool[_tipIndex]);
    OnTipChanged.Raise(_tipIndex, GetTotal());
}

void Tips::Step(int direction) {
    // A step during a slide would swap the labels halfway and make them jump.
    if (_tipPool.empty() || _swap.IsAlive()) return;
    // Adding the total keeps the remainder from going negative: with 5 tips, back from index 0
    // gives (0 - 1 + 5) % 5 = 4.
    _tipIndex = (_tipIndex + direction + GetTotal()) % GetTotal();
    std::swap(_tipA, _tipB);
    _tipA->SetTerm(_tipPool[_tipIndex]);
    OnTipChanged.Raise(_tipIndex, GetTotal());

    // After the swap _tipA is the one coming in. For Next it moves from 1 to 0 while _tipB moves
    // from 0 to -1; Previous mirrors both.
    const Tween::Show slide = [this, direction](float way) {
        PlaceTip(*_tipA, direction * (1 - way));
        PlaceTip(*_tipB, direction * -way);
    };
    // Places the incoming label outside at once, whenever the tween first shows.
    slide(0);
    _swap = Tween(*this, _swapDuration, [slide] { return slide; }).SetEase(_swapEase);
}

// Fills AMOUNT and TOTAL of a label below a Tips.
class TipCounter final : public Component {
public:
    static const ObjectType<TipCounter> Type;

private:
    void OnStart() override {
        auto* tips = GetObject()->GetComponentInParent<Tips>();
        if (!tips || tips->GetTotal() == 0) return GetObject()->SetActive(false);
        _changes = tips->OnTipChanged.Subscribe<&TipCounter::OnTipChanged>(this);
        // Tips raises its first change in OnCreate, which this subscription can be too late for,
        // so the present values are read directly.
        OnTipChanged(tips->GetIndex(), tips->GetTotal());
    }
    void OnTipChanged(int index, int total) {
        _paramsManager->SetParameter("AMOUNT", index + 1);
        _paramsManager->SetParameter("TOTAL", total);
    }

    Ref<LocalizedText> _paramsManager;
    Subscription _changes;
};

const ObjectType<TipCounter> TipCounter::Type{"TipCounter", Required<&TipCounter::_paramsManager>()};

}  // namespace Vantrell::Game
