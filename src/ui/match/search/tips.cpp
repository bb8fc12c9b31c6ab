#include "ui/match/search/tips.h"

#include "foundation/collections/lists.h"
#include "foundation/services/chance.h"
#include "foundation/text/text_files.h"
#include "model/account/statistics.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"

namespace Vantrell::Game {

namespace {

// In widths of its parent; at 0 it fills that.
void PlaceTip(const LocalizedText& tip, float left) {
    tip.GetTransform().SetLayout({.AnchorMin = {left, 0}, .AnchorMax = {left + 1, 1}});
}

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
    const TextsByTerm texts = ReadTexts(Languages::English);
    std::vector<std::string> tips;
    for (const char* kind : {"TIPS/BASIC", "TIPS/ADVANCED", "TIPS/ANDROID"}) {
        for (const auto& [term, text] : texts) {
            if (term.starts_with(kind)) tips.push_back(term);
        }
        if (gamesPlayed <= GamesOfABeginner) break;
    }
    return tips;
}

void Tips::OnCreate() {
    _tipPool = ListFor(Storage::Statistics->GetTotalGamesPlayed());
    if (_tipPool.empty()) return;
    if (_shuffleTips) _tipPool = *Utils::Extensions::Shuffle(_tipPool);
    _tipIndex = Current<Chance>().Next(GetTotal());
    _tipA->SetTerm(_tipPool[_tipIndex]);
    OnTipChanged.Raise(_tipIndex, GetTotal());
}

void Tips::Step(int direction) {
    if (_tipPool.empty() || _swap.IsAlive()) return;
    _tipIndex = (_tipIndex + direction + GetTotal()) % GetTotal();
    std::swap(_tipA, _tipB);
    _tipA->SetTerm(_tipPool[_tipIndex]);
    OnTipChanged.Raise(_tipIndex, GetTotal());

    const Tween::Show slide = [this, direction](float way) {
        PlaceTip(*_tipA, direction * (1 - way));
        PlaceTip(*_tipB, direction * -way);
    };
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
