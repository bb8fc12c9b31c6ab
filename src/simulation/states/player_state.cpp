/*
 * Keeps a runner's bookkeeping by frame number: events store the frame they happened in, and
 * queries subtract it from the current frame. An entered frame later than its left frame means
 * that the runner is still there. Contacts add up per side until ResetCachedGroundedState empties
 * them, so it has to run before those of a new frame are added. A decoded state needs
 * CompleteReceived before its control windows hold usable frames.
 */
#include "simulation/states/player_state.h"

namespace Vantrell::Qelm {

using namespace NOX::FixedMath;

namespace {

// Of equally good ones the first wins, and after it the later.
Vector2D BestContact(const std::vector<Vector2D>& contacts, auto isBetter) {
    // front() needs at least one contact. With Y values 1, 3, 3 and std::greater the last contact
    // wins, because the loop runs backwards and replaces only on strictly better.
    Vector2D best = contacts.front();
    for (size_t i = contacts.size() - 1; i > 0; --i) {
        if (isBetter(contacts[i].Y, best.Y)) best = contacts[i];
    }
    return best;
}

}  // namespace

void PlayerJumpState::ResetJump(int resetFrame) {
    HasJumped = HasDoubleJumped = false;
    JumpFrame = NormalJumpFrame = DoubleJumpFrame = resetFrame;
}

void PlayerControlState::LiftWindows(const PlayerControlState& predicted, int currentFrame) {
    using Self = PlayerControlState;
    for (auto window : {&Self::BrakeUntilFrame, &Self::FloatUntilFrame, &Self::StopUntilFrame}) {
        this->*window = LiftWindow(this->*window, predicted.*window, currentFrame);
    }
}

void PlayerClimbState::Latch(int currentFrame) {
    IsLatched = true;
    CanLatch = false;
    LatchedFrame = currentFrame;
}

void PlayerClimbState::Unlatch(bool resetLatch) {
    IsLatched = false;
    LatchedFrame = 0;
    if (resetLatch) CanLatch = true;
}

bool PlayerSlamState::HasRecentlySlammed(int currentFrame) const {
    // An EndFrame of 0 stands for no ended slam; without that test frames 0 to 3 would count as
    // recent. A slam that ended at 100 counts through 103.
    return Active || (EndFrame >= 1 && currentFrame - EndFrame < 4);
}

void CameraTraumaState::AddTrauma(Fixed addedTrauma, int frame, Fixed maxTrauma) {
    // With Trauma 0.75 and a cap of 1, an addition of 0.5 shrinks to 0.25. Max keeps the addition
    // from turning negative when Trauma is already above the cap.
    if (Trauma + addedTrauma > maxTrauma) addedTrauma = Max(maxTrauma - Trauma, 0);
    AddedTraumaThisFrame += addedTrauma;
    LastTraumatizedFrame = frame;
    TraumaAtTraumatizedFrame = Min(Trauma + AddedTraumaThisFrame, One);
}

void PlayerState::ContactPoint::Reset() {
    Contacts.clear();
    Normal = {};
}

void PlayerState::ContactPoint::Add(Vector2D contactPoint, Vector2D normal) {
    Contacts.push_back(contactPoint);
    // The contact is stored first, so the divisor is at least 1.
    Normal = (Normal + normal) / static_cast<int>(Contacts.size());
}

Vector2D PlayerState::ContactPoint::GetHighestContact() const { return BestContact(Contacts, std::greater()); }

Vector2D PlayerState::ContactPoint::GetLowestContact() const { return BestContact(Contacts, std::less()); }

int PlayerState::FramesOnWall(int currentFrame) const {
    return JumpState.LastLeftWall < JumpState.LastEnteredWall ? currentFrame - JumpState.LastEnteredWall : 0;
}

int PlayerState::FramesInAir(int currentFrame) const {
    return JumpState.LastLeftAir < JumpState.LastEnteredAir ? currentFrame - JumpState.LastEnteredAir : 0;
}

int PlayerState::FramesOnGround(int currentFrame) const {
    // -1 because 0 already means that the runner landed in this very frame.
    return JumpState.LastLeftGround < JumpState.LastEnteredGround ? currentFrame - JumpState.LastEnteredGround : -1;
}

bool PlayerState::IsHardDesync(const PlayerState& other) const {
    const Vector2D apart = BodyState.Position - other.BodyState.Position;
    return AbsMoreThan(apart.X, OneTenth) || AbsMoreThan(apart.Y, OneTenth);
}

void PlayerState::NonSerialized_TriggerHit(Vector2D direction, int currentFrame) {
    NonSerialized_TriggerHit(ToFloat(direction.X), ToFloat(direction.Y), currentFrame);
}

void PlayerState::NonSerialized_TriggerHit(float x, float y, int currentFrame) {
    _triggerHit = _triggerHitNotify = currentFrame;
    _hitX = x;
    _hitY = y;
}

void PlayerState::ResetCachedGroundedState() {
    for (ContactPoint* side : {&Ceiling, &Ground, &Wall}) side->Reset();
    GroundUnder = CeilingAbove = WallInFront = false;
}

void PlayerState::CompleteReceived(const EntityState& predicted, int frame) {
    // The cast relies on predicted being a PlayerState too; nothing checks it here.
    ControlState.LiftWindows(static_cast<const PlayerState&>(predicted).ControlState, frame);
    StatusEffectState.DropIncomplete();
}

}  // namespace Vantrell::Qelm
