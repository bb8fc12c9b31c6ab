// The column of short lines that tells who hit whom with what, and who is home. It tells only what the server has
// confirmed, so that no rollback ever takes a line back.
#include <algorithm>
#include <map>

#include "app/audio/ui_sounds.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "model/tables/powerup_categorization.h"
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/image.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "race/driver/game_controller.h"
#include "race/hud/runner_badge.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

// One line of the feed. KillFeed uses the same few lines again and again, so Show has to reset
// whatever ShowHit or ShowFinish may have changed.
class KillText final : public Component {
public:
    static const ObjectType<KillText> Type;

    void ShowHit(const Qelm::PlayerEntity& killer, Sprite* icon, Sprite* background, const Qelm::PlayerEntity& target) {
        // Has to come first: it hides the second name and sets the strength by the killer alone,
        // and both are corrected below.
        Show(killer, icon, background);
        ShowName(*_playerB, target);
        _playerB->GetObject()->SetActive(true);
        if (target.IsLocalPlayer) _alphaModifier = 1;
    }

    void ShowFinish(const Qelm::PlayerEntity& runner, Sprite* icon) {
        Show(runner, icon, nullptr);
        _finished->SetActive(true);
    }

private:
    void Show(const Qelm::PlayerEntity& runner, Sprite* icon, Sprite* background) {
        ShowName(*_playerA, runner);
        _icon->SetSprite(icon);
        _iconBackground->SetSprite(background);
        _iconBackground->SetEnabled(background != nullptr);
        _playerB->GetObject()->SetActive(false);
        _finished->SetActive(false);
        _alphaModifier = runner.IsLocalPlayer ? 1 : _fadedAlpha;
        // Starts the fading over, as the line may have been taken while it was still visible.
        _activeTime = 0;
        GetObject()->SetActive(true);
    }

    void ShowName(Text& label, const Qelm::PlayerEntity& runner) const {
        label.SetText(runner.Name);
        label.SetColor(_nameColors[static_cast<int>(GetSide(runner))]);
    }

    void OnLateFrame() override {
        _activeTime += FrameTime::Now().Step;
        // Above 1 until the visible time is over, then falling to 0. With 5 and 1 seconds it is
        // 0.75 after 5.25 seconds, and after 6 the line is switched off.
        const float alpha = std::min(1.0f, (_visibleTime + _fadeDuration - _activeTime) / _fadeDuration);
        _canvasGroup->SetAlpha(alpha * _alphaModifier);
        if (alpha <= 0) GetObject()->SetActive(false);
    }

    Ref<Text> _playerA, _playerB;
    Ref<Image> _icon, _iconBackground;
    Ref<SceneObject> _finished;
    Ref<CanvasGroup> _canvasGroup;
    std::array<Color, 3> _nameColors;  // by side
    float _fadedAlpha = 0.5f;          // of a line that doesn't concern the player
    float _visibleTime = 5, _fadeDuration = 1;

    float _alphaModifier = 1;
    float _activeTime = 0;
};

const ObjectType<KillText> KillText::Type{
    "KillText",
    Required<&KillText::_playerA>(),
    Required<&KillText::_playerB>(),
    Required<&KillText::_icon>(),
    Required<&KillText::_iconBackground>(),
    Required<&KillText::_finished>(),
    Required<&KillText::_canvasGroup>(),
    Field<&KillText::_nameColors>(),
    Field<&KillText::_fadedAlpha>(),
    Field<&KillText::_visibleTime>(),
    Field<&KillText::_fadeDuration>(),
};

// Reads the session's events and runners in each late frame and writes a line for what is new.
// OnCreate makes all the lines in advance, and Spawn hands them out in turn, so the ninth line
// within a few seconds replaces the first of eight even if that is still visible.
class KillFeed final : public Component {
public:
    static const ObjectType<KillFeed> Type;

private:
    void OnCreate() override {
        for (int i = 0; i < _maxCount; ++i) _killText->Clone(GetObject());
    }

    void OnLateFrame() override {
        const Qelm::QelmSession* session = GameController::GetSession();
        if (!session) return;
        // The frame before the last confirmed one, or offline the one before the current: with 200
        // confirmed, events are told up to 199.
        const int confirmed =
            (session->LocalGameOffline ? session->GetFrameCounter() : session->GetLastConfirmedServerFrame()) - 1;
        for (const Qelm::FrameEvent& event : session->GetAllFrameEvents()) {
            if (event.Frame > _lastFrameEventFrame && event.IsConfirmed(confirmed)) WriteHit(event);
        }
        // Moves on even if nothing was written, so that blocked or repeated hits aren't looked at
        // again.
        _lastFrameEventFrame = confirmed;

        for (const Qelm::PlayerEntity* runner : session->GetAllPlayers()) {
            if (!runner->ServerConfirmedDone && !runner->IsDisconnected) continue;
            // Once for each runner. Who disconnects before being done is marked here too, and so
            // gets no line later.
            if (std::exchange(_isOut[runner->PlayerIndex], true)) continue;
            // Who has left runs on by itself, and the result counts everybody as done, wherever they are.
            if (runner->ServerConfirmedDone && runner->GetPlayerState(0).FinishFrame > 0)
                Spawn().ShowFinish(*runner, _finishSprite);
        }
    }

    // Writes a line only for an unblocked hit of a runner by a powerup whose owner is a player of
    // the session. The owner counts as the killer.
    void WriteHit(const Qelm::FrameEvent& hit) {
        if (hit.What != Qelm::FrameEvent::Kind::Hit || hit.Reaction == Qelm::FrameEvent::ReactionFlags::Blocked) return;
        const Qelm::PowerupEntity* source = hit.Source->AsPowerup();
        const Qelm::PlayerEntity* target = hit.Other->AsPlayer();
        const Qelm::PlayerEntity* killer = source ? source->GetSession().GetPlayer(source->GetOwnerId()) : nullptr;
        if (!killer || !target || !source->GetPowerupConfig()) return;

        // A magnet or a puddle hits in every frame.
        constexpr int framesBetweenHits = 30;
        // A new pair starts at -30, so that even a hit in frame 0 passes the test below.
        int& lastHit = _lastHits.try_emplace({source->GetId(), target->GetId()}, -framesBetweenHits).first->second;
        // The frame is stored for hits that are left out too, so a steady stream stays one line
        // until it pauses. Hits in every frame from 100 to 160 give one line at 100, and the next
        // can come at 190.
        if (std::exchange(lastHit, hit.Frame) + framesBetweenHits > hit.Frame) return;

        const Qelm::PowerupConfig* powerup = source->GetPowerupConfig();
        // From here on the parent stands for what it brought forth: in the icon, the background
        // and the category kept for the player.
        if (const auto* parent = source->GetSession().GetConfig().TryGetPowerup(powerup->ParentEntityId))
            powerup = parent;
        Sprite* icon = QelmSpriteMapper::Instance().GetPowerupIcon(powerup->Id);
        Spawn().ShowHit(*killer, icon ? icon : _genericKill.Get(), GetBackground(*powerup), *target);
        if (killer->IsLocalPlayer) PlayUiSound("PlayerHitKillfeed");
        // Each hit that gets a line overwrites the one before, so this holds the latest.
        if (target->IsLocalPlayer) Storage::GameSessionData->HitBy = powerup->Category;
    }

    // The later choice wins: an ability's background replaces that of its category, and the
    // passive one replaces both. The passive one also serves a category without an entry.
    static Sprite* GetBackground(const Qelm::PowerupConfig& powerup) {
        const CategoryInfo* info = PowerupCategorization::TryGetPowerupCategoryInfo(powerup.Category);
        if (powerup.ConfigType == Qelm::PowerupConfigType::Ability) info = &PowerupCategorization::GetAbilityInfo();
        if (powerup.ConfigType == Qelm::PowerupConfigType::Passive || !info)
            info = &PowerupCategorization::GetPassiveInfo();
        return FindAsset<Sprite>(info->KillFeedPowerupBackground);
    }

    // The oldest line becomes the newest, on top.
    KillText& Spawn() {
        // Each line taken moves to the front, so the last one has waited longest.
        SceneObject& row = *GetObject()->GetChild(_maxCount - 1);
        row.SetActive(false);
        row.MoveToFront();
        return *row.GetComponent<KillText>();
    }

    Ref<SceneObject> _killText;  // a template
    Ref<Sprite> _genericKill, _finishSprite;
    int _maxCount = 8;

    // Events up to this frame have been dealt with.
    int _lastFrameEventFrame = 0;
    std::map<std::pair<int, int>, int> _lastHits;                      // their frames, by the ids of powerup and runner
    std::array<bool, Qelm::QelmSession::MaxNumberOfPlayers> _isOut{};  // home or gone
};

const ObjectType<KillFeed> KillFeed::Type{
    "KillFeed",
    Required<&KillFeed::_killText>(),
    Required<&KillFeed::_genericKill>(),
    Required<&KillFeed::_finishSprite>(),
    Field<&KillFeed::_maxCount>(),
};

}  // namespace Vantrell::Game
