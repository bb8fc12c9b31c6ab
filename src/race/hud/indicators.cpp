/*
 * Turns hits by the local player's powerups, and chat messages, into bubbles that then look after
 * themselves. In each late frame the manager compares the runners' confirmed states with what it
 * has told before, and hands new hits and deaths to CreateKillIndicator; chat comes in through
 * CreateChatIndicator. Both clone the template through Create, and from then on a bubble places,
 * times and destroys itself in its own OnLateFrame. The manager keeps references to raise a combo,
 * to turn an old bubble off and to answer whether a chat is showing.
 */
#include "race/hud/indicators.h"

#include <algorithm>

#include "model/display/race_geometry.h"
#include "platform/canvas/canvas.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"
#include "race/hud/duos.h"
#include "simulation/config/powerups/powerup_config.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

using ArrowState = Indicator::EIndicatorArrowState;

const ObjectType<Indicator> Indicator::Type{
    "Indicator",
    Required<&Indicator::_icon>(),
    Required<&Indicator::_arrow>(),
    Required<&Indicator::_comboText>(),
    Required<&Indicator::_triggerSequencer>(),
    Required<&Indicator::_outSequencer>(),
    Field<&Indicator::_indicationTime>(),
    Field<&Indicator::_offset>(),
};

// X is tested before Y, so a viewport place of (1.2, 1.5) gives RIGHT. What lies below the view
// gives DOWN, like what is in sight.
ArrowState Indicator::GetArrowState(Vector3 worldPosition) {
    const Camera* camera = Camera::GetMain();
    const Vector3 place = camera ? camera->WorldToViewport(worldPosition) : Vector3();
    if (place.X < 0) return ArrowState::LEFT;
    if (place.X > 1) return ArrowState::RIGHT;
    return place.Y > 1 ? ArrowState::UP : ArrowState::DOWN;
}

void Indicator::Show(Sprite* icon, Vector3 worldPosition) {
    _icon->SetSprite(icon);
    _worldPos = worldPosition;
    _timer = _indicationTime;
    // Placed at once, so that it doesn't wait for its next late frame at the template's place.
    OnLateFrame();
}

void Indicator::IncrementCombo() {
    _timer = _indicationTime;
    _comboText->SetText(Format("x{0}", ++_comboNum));
    _triggerSequencer->Play();
}

void Indicator::TurnOff() {
    // OnLateFrame calls this in every frame after the timer has run out, but the animation must
    // start only once.
    if (!std::exchange(_turnedOff, true)) _outSequencer->Play();
}

void Indicator::OnLateFrame() {
    _timer -= FrameTime::Now().Step;
    if (_timer <= 0) TurnOff();
    const Camera* camera = Camera::GetMain();
    // Comes after TurnOff, so that the closing animation has been started before it is asked
    // whether it still plays.
    if (!camera || (_turnedOff && !_outSequencer->IsPlaying())) return GetObject()->Destroy();

    if (_player) _worldPos = _player->GetTransform().GetPosition() + _offset;
    if (_display) {
        const Rect display = GetScreenRect(*_display);
        const float width = GetScreenRect(GetTransform()).Size.X;
        GetTransform().SetPosition({display.Min.X - width * 0.75f, display.Center().Y});
    } else {
        const Rect area = GetScreenRect(GetObject()->GetParent()->GetTransform());
        const Vector2 place = camera->WorldToScreen(_worldPos).XY();
        // Held inside the parent's rectangle: with an area from 0 to 1920, an X of 2300 becomes
        // 1920.
        GetTransform().SetPosition(Vector2::Max(area.Min, Vector2::Min(area.Max(), place)));
    }
    // In the order of the enum; DOWN needs no turn.
    constexpr float degrees[] = {-90, 90, 0, 180};
    _arrow->SetLocalRotation(Quaternion::FromEuler({0, 0, degrees[static_cast<int>(GetArrowState())]}));
}

const ObjectType<IndicatorManager> IndicatorManager::Type{"IndicatorManager", Required<&IndicatorManager::_template>()};

IndicatorManager* IndicatorManager::Instance() { return InWorld<Ref<IndicatorManager>>(); }

bool IndicatorManager::IsLocalChatActive() { return Instance() && Instance()->_localChat; }

bool IndicatorManager::IsFriendChatActive() {
    return Instance() && Instance()->_friendChat && !Instance()->_friendChat->IsParked();
}

// Message 3 is the sprite named 14003. A message without a sprite of its own gets 14000.
Sprite* IndicatorManager::GetChatSprite(int messageId) {
    constexpr int EMOJI_START_INDEX = 14000;
    const SpriteAtlas& faces = *Ref(FindAsset<SpriteAtlas>("Icons/Chat"));
    Sprite* face = faces.GetSprite(std::to_string(EMOJI_START_INDEX + messageId));
    return face ? face : faces.GetSprite(std::to_string(EMOJI_START_INDEX));
}

void IndicatorManager::OnCreate() { InWorld<Ref<IndicatorManager>>() = this; }

// It looks at the newest frame that the server has confirmed.
void IndicatorManager::OnLateFrame() {
    const Qelm::QelmSession* session = GameController::GetSession();
    if (!session) return;
    // Counts back from the current frame: at frame 120 with a horizon of 114 it is 5. Outside the
    // rollback window nothing is read, and _told waits unchanged for a later frame.
    const int offset = session->LocalGameOffline ? 0 : session->GetFrameCounter() - (session->GetInputHorizon() + 1);
    if (offset < 0 || offset >= Qelm::QelmSession::RollbackWindow) return;

    for (const Qelm::PlayerEntity* runner : session->GetAllPlayers()) {
        Told& told = _told[runner->PlayerIndex];
        const Qelm::LifeState& life = runner->GetPlayerState(offset).LifeState;
        // The flag is stored whether the runner is dead or alive, so a death counts only in the
        // frame where it changes, and a later death counts again.
        int killedWithId = !std::exchange(told.isDead, life.Died) && life.Died ? life.KilledBy : 0;
        for (const Qelm::BodyStateHitData& hit : runner->HitData) {
            if (hit.frame <= told.lastHitFrame || hit.frame >= session->GetFrameCounter() - offset) continue;
            told.lastHitFrame = hit.frame;
            // The deadly hit is left to the call below, or it would be told twice.
            if (hit.powerupId != killedWithId) CreateKillIndicator(*runner, hit.powerupId);
        }
        if (killedWithId != 0) CreateKillIndicator(*runner, killedWithId);
    }
}

void IndicatorManager::CreateKillIndicator(const Qelm::PlayerEntity& killedPlayer, int killedWithId) {
    const Qelm::QelmSession& session = killedPlayer.GetSession();
    const Qelm::PowerupEntity* powerup = session.GetPowerup(killedWithId);
    if (!powerup || powerup->GetOwnerId() != session.LocalPlayerId || !powerup->GetPowerupConfig()) return;
    // What another powerup brought forth shows that one's icon.
    const int parent = powerup->GetPowerupConfig()->ParentEntityId;
    Sprite* icon = QelmSpriteMapper::Instance().GetPowerupIcon(parent > 0 ? parent : powerup->GetEntityType());
    const Vector3 place = Utils::MathUtil::ToVector3(killedPlayer.GetPosition(0));
    const ArrowState side = Indicator::GetArrowState(place);
    if (!icon || (side != ArrowState::LEFT && side != ArrowState::RIGHT)) return;

    // Bubbles on their way out go first, so that no combo is added to one that is about to vanish.
    std::erase_if(_killIndicators, [](const Indicator* one) { return !one || one->IsTurnedOff(); });
    for (Indicator* shown : _killIndicators) {
        // Asked anew, as the camera moves on. On the same side an equal icon raises the combo, and
        // a different one makes room for the new bubble.
        if (shown->GetArrowState() != side) continue;
        if (shown->GetIcon() == icon) return shown->IncrementCombo();
        shown->TurnOff();
    }
    _killIndicators.emplace_back(&Create(icon, place));
}

void IndicatorManager::CreateChatIndicator(Player& player, int messageId) {
    // All friends share one place, so a new message ends the last one even if somebody else said
    // it.
    Ref<Indicator>& latest = player.IsLocalPlayer() ? _localChat : _friendChat;
    if (latest) latest->TurnOff();
    const Vector3 place = player.GetTransform().GetPosition();
    latest = &Create(GetChatSprite(messageId), place);
    const Camera* camera = Camera::GetMain();
    const bool isInSight = camera && Rect{{0, 0}, {1, 1}}.Contains(camera->WorldToViewport(place).XY());
    Transform* display = isInSight || player.IsLocalPlayer() ? nullptr : FindMatesIndicator();
    display ? latest->Park(*display) : latest->Follow(player);
}

Indicator& IndicatorManager::Create(Sprite* icon, Vector3 worldPosition) {
    Indicator& indicator = *_template->Clone(GetObject())->GetComponent<Indicator>();
    indicator.Show(icon, worldPosition);
    return indicator;
}

}  // namespace Vantrell::Game
