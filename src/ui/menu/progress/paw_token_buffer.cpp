// Races pay paw tokens out of a buffer that the server refills from time to time. For scene files: its display, and
// the report of an empty one.
#include <algorithm>
#include <vector>

#include "app/online/social_server.h"
#include "app/services/analytic_call.h"
#include "foundation/text/durations.h"
#include "foundation/time/clock.h"
#include "foundation/within_int.h"
#include "model/account/progression.h"
#include "model/config/game_configuration.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/messages/rewards.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/frame/routine.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "widgets/labels/time_labels.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

namespace {

// Null for a label without a term, which is given its whole text instead of parameters.
LocalizedText* WithTerm(Text& text) {
    auto* label = dynamic_cast<LocalizedText*>(&text);
    return label && !label->GetTerm().empty() ? label : nullptr;
}

}  // namespace

// Three parts, the quantity, the timer and the token's look, are each drawn anew from Storage when
// the model reports a change. Each has its own routine handle, stopped before a new routine
// starts, so that an old one can't write over newer values.
class PawTokenBufferDisplay final : public Component {
public:
    static const ObjectType<PawTokenBufferDisplay> Type;

private:
    void OnEnable() override {
        Progression& progression = *Storage::Progression;
        TrackedItem& doublers = Storage::Inventory->GetTrackedItem(Items::PawTokenDoubler);
        // The timer is drawn too, because the amount it announces and the need for a refill both
        // depend on what the buffer holds.
        _changes.push_back(progression.OnPawTokenBufferChangedEvent.Subscribe([this](int) {
            ShowTokensLeft();
            ShowTimer();
        }));
        _changes.push_back(progression.OnPawTokenTimerChangedEvent.Subscribe([this](int64_t) { ShowTimer(); }));
        _changes.push_back(doublers.OnChangedEvent.Subscribe([this](int) { ShowToken(); }));
        // Drawn on enabling as well, since changes made while the display was disabled were not
        // heard.
        ShowTokensLeft();
        ShowTimer();
        ShowToken();
    }
    // Without this, enabling again would add a second set of subscriptions to the first.
    void OnDisable() override { _changes.clear(); }

    static int GetCap() { return Config::Game().PawTokensBufferCap; }

    // After a race it begins with what the buffer held before.
    void ShowTokensLeft() {
        if (!_quantityText) return;
        const int left = Storage::Progression->PawTokenBuffer();
        // Taking the number out and leaving 0 makes the count-down play once: with 40 left and 15
        // paid by the last race it starts from 55, and the next call finds before equal to left.
        // Without a _quantityText the number stays where it is.
        const int before = left + std::exchange(Storage::Progression->LastGamePawTokensPlacementTokens, 0);

        _countDown.Stop();
        ShowQuantity(before);
        if (before > left) _countDown = StartRoutine(CountDown(std::min(before, GetCap()), left));
        for (const Ref<SceneObject>& part : _hideIfCapped) Utils::Extensions::SafeSetActive(part, left < GetCap());
    }

    void ShowQuantity(int amount) {
        const int cap = GetCap();
        // A label with a term changes colour as a whole. Otherwise only the part with the cap is
        // coloured, and only below the cap: 40 of 200 colours "/ 200", while 200 of 200 stays
        // plain.
        if (LocalizedText* label = WithTerm(*_quantityText)) {
            label->SetParameters({{"AMOUNT", std::to_string(amount)}, {"MAX", std::to_string(cap)}});
            label->SetColor(amount < cap ? _uncappedColor : _cappedColor);
        } else if (amount < cap) {
            _quantityText->SetText(Format("{0} <color={1}>/ {2}</color>", amount, _uncappedColor.ToHex(), cap));
        } else {
            _quantityText->SetText(Format("{0} / {1}", amount, cap));
        }
    }

    Routine CountDown(int from, int to) {
        co_await Seconds(1);
        if (_bounceSequencer) _bounceSequencer->Play();
        // From 55 to 40 this shows 54 down to 41 in steps of 0.05 seconds, about 0.7 seconds in
        // all, and the last line shows 40. If from is not above to, only that last line counts.
        for (int shown = from - 1; shown > to; --shown) {
            ShowQuantity(shown);
            co_await Seconds(0.05f);
        }
        ShowQuantity(to);
    }

    void ShowToken() {
        // Without an object for the doubled look the regular one stays, even if the player has a
        // doubler.
        const bool isDoubled = _pawTokenDoubler && Storage::Inventory->HasItem(Items::PawTokenDoubler);
        Utils::Extensions::SafeSetActive(_pawTokenRegular, !isDoubled);
        Utils::Extensions::SafeSetActive(_pawTokenDoubler, isDoubled);
        if (!_shineParticles) return;
        // Stops a pending ShineSoon, which could otherwise start the particles after the doubler
        // has gone.
        _shine.Stop();
        _shineParticles->IsEmitting = isDoubled;
        if (!isDoubled) return _shineParticles->Stop();
        _shine = StartRoutine(ShineSoon());
    }

    Routine ShineSoon() {
        co_await Seconds(2);
        _shineParticles->Play();
    }

    void ShowTimer() {
        if (!_timerText) return;
        const int64_t refillAt = Storage::Progression->PawTokenTimer();
        const int64_t now = UnixNow();
        // The times are in milliseconds. A refill 90,500 ms away shows 90 seconds, and one that is
        // overdue shows 0.
        const auto seconds = static_cast<int>(std::max<int64_t>(0, refillAt - now) / 1000);
        // The announced amount is no more than fits: with a cap of 200, 180 in the buffer and a
        // bump of 50, it is 20. The buffer is widened before the minus, as the lowest int has no
        // positive counterpart, and a buffer above the cap leaves room 0.
        const int room = std::max(0, SumWithinInt(GetCap(), -int64_t{Storage::Progression->PawTokenBuffer()}));
        const int amount = std::min(Config::Game().PawTokensBufferBumpValue, room);
        const std::string time = Utils::StringUtils::FormatTime(seconds, true);
        if (LocalizedText* label = WithTerm(*_timerText)) {
            label->SetParameters({{"AMOUNT", std::to_string(amount)}, {"TIME", time}});
        } else {
            _timerText->SetText(Format("+{0} - {1}", amount, time));
        }
        if (auto* countdown = _timerText->GetComponent<CountdownTimer>()) countdown->Initialize(seconds);

        _refreshRoutine.Stop();
        // A full buffer asks for nothing; the next change of the buffer or the timer comes back
        // here.
        if (Storage::Progression->PawTokenBuffer() < GetCap()) _refreshRoutine = StartRoutine(AskForRefill(refillAt));
    }

    // The answer sets a new time, and so the next wait.
    Routine AskForRefill(int64_t refillAt) {
        // Spaces out the requests. If an answer brought a time already past, ShowTimer would start
        // this routine again, and without the pause it would ask again at once.
        co_await Seconds(2);
        co_await Until([refillAt] { return UnixNow() >= refillAt; });
        SocialServer::Instance().SendRequest(RefreshPawTokenBufferRequest{});
    }

    std::vector<Ref<SceneObject>> _hideIfCapped;
    Ref<Text> _timerText, _quantityText;
    Ref<SceneObject> _pawTokenRegular, _pawTokenDoubler;
    Ref<ParticleSystem> _shineParticles;
    Color _uncappedColor = Color::White, _cappedColor = Color::White;
    Ref<Core::Sequencer> _bounceSequencer;

    RoutineHandle _countDown, _shine, _refreshRoutine;
    std::vector<Subscription> _changes;
};

const ObjectType<PawTokenBufferDisplay> PawTokenBufferDisplay::Type{
    "PawTokenBufferDisplay",
    Field<&PawTokenBufferDisplay::_hideIfCapped>(),
    Field<&PawTokenBufferDisplay::_timerText>(),
    Field<&PawTokenBufferDisplay::_quantityText>(),
    Field<&PawTokenBufferDisplay::_pawTokenRegular>(),
    Field<&PawTokenBufferDisplay::_pawTokenDoubler>(),
    Field<&PawTokenBufferDisplay::_shineParticles>(),
    Field<&PawTokenBufferDisplay::_uncappedColor>(),
    Field<&PawTokenBufferDisplay::_cappedColor>(),
    Field<&PawTokenBufferDisplay::_bounceSequencer>(),
};

// Reports an empty buffer when a scene starts, at most once in two hours. A report at 10:00 stores
// 12:00, so a start at 11:00 stays silent and one at 12:00 may report again.
class EmptyPawTokenBufferChecker final : public Component {
public:
    static const ObjectType<EmptyPawTokenBufferChecker> Type;

private:
    void OnStart() override {
        const DateTime now = Current<Clock>().UtcNow();
        // The default of now is not later than now, so it does not hold back the first report.
        Preference<DateTime> nextReport{"reported_paw_token_buffer_empty", now};
        if (Storage::Progression->PawTokenBuffer() > 0 || nextReport.Value() > now) return;
        BaseAnalyticCall::LogEvent("paw_token_buffer_empty");
        nextReport.Set(now + TimeSpan::FromHours(2));
    }
};

const ObjectType<EmptyPawTokenBufferChecker> EmptyPawTokenBufferChecker::Type{"EmptyPawTokenBufferChecker"};

}  // namespace Vantrell::Game
