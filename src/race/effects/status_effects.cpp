/*
 * Turns the status effects listed in a runner's simulated state into animations, particles and
 * sounds. Begin makes a link for each entry of the visuals. OnFrameSimulated then looks for a
 * listed effect that acts for a link, and shows, updates or removes its visuals. Instances come
 * from a pool: Expire starts their ending, and UpdateEffect hands them back when their delay is
 * over. Each link's Began and Ended stamps keep frames that are computed again from repeating a
 * start or an end.
 */
#include "race/effects/status_effects.h"

#include <algorithm>
#include <set>

#include "avatars/builder/animal_mesh.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_system.h"
#include "simulation/config/effects/status_effect_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

namespace {

std::vector<SceneObject*> GetTemplatesOf(const IdToVisuals& visuals) {
    std::vector<SceneObject*> all(visuals.OnCreated.Vfx.begin(), visuals.OnCreated.Vfx.end());
    all.insert(all.end(), visuals.OnDestroyed.Vfx.begin(), visuals.OnDestroyed.Vfx.end());
    all.push_back(visuals.Vfx);
    // Entries may leave templates out, so callers get no nulls.
    std::erase(all, nullptr);
    return all;
}

}  // namespace

const ObjectType<StatusEffectActor> StatusEffectActor::Type{
    "StatusEffectActor",
    Field<&StatusEffectActor::_destroyDelay>(),
    Field<&StatusEffectActor::_aboutToExpireFrames>(),
};

// An instance from the pool may have lived before, so its counts are cleared and its animator is
// set back to its first state.
void StatusEffectActor::Initialize() {
    _framesLeft = _framesInAll = 0;
    GetObject()->SetActive(true);
    if (auto* animator = GetComponent<Animator>()) animator->Rebind();
}

void StatusEffectActor::UpdateLife(int framesLeft, int framesInAll) {
    _framesLeft = framesLeft;
    _framesInAll = framesInAll;
    auto* animator = GetComponent<Animator>();
    if (!animator) return;
    animator->SetBool("Alive", true);
    animator->SetBool("AboutToExpire", framesLeft < _aboutToExpireFrames);
}

// The object stays for _destroyDelay seconds so that its ending can play. Only looping particles
// are stopped, as the others run out by themselves.
void StatusEffectActor::Expire() {
    _overAt = FrameTime::Now().SinceLaunch + _destroyDelay;
    if (auto* animator = GetComponent<Animator>()) animator->SetBool("Alive", false);
    for (ParticleSystem* particles : GetObject()->GetComponentsInChildren<ParticleSystem>()) {
        if (particles->Loops) particles->Stop();
    }
}

bool StatusEffectActor::IsOver() const { return FrameTime::Now().SinceLaunch >= _overAt; }

constexpr auto IdToVisuals::EventParameters::Fields() {
    return FieldList(Field<&EventParameters::Vfx>(), Field<&EventParameters::AnimatorTriggers>(),
                     Field<&EventParameters::AudioTags>());
}

constexpr auto IdToVisuals::Fields() {
    return FieldList(Field<&IdToVisuals::StatusEffectIds>(), Field<&IdToVisuals::Vfx>(), Field<&IdToVisuals::Tilt>(),
                     Field<&IdToVisuals::AnimatorBooleans>(), Field<&IdToVisuals::OnCreated>(),
                     Field<&IdToVisuals::OnDestroyed>());
}

const ObjectType<StatusEffectVisuals> StatusEffectVisuals::Type{
    "StatusEffectVisuals",
    Required<&StatusEffectVisuals::Visuals>(),
    CheckedBy<&StatusEffectVisuals::Check>(),
};

// An effect may be listed once across all entries, not just within one. Each template needs a
// StatusEffectActor because Spawn uses that component without a test.
void StatusEffectVisuals::Check(JsonMistakes& mistakes) const {
    std::set<int> ids;
    for (const IdToVisuals& visuals : Visuals) {
        for (const int id : visuals.StatusEffectIds) {
            if (!ids.insert(id).second) mistakes.Add("Visuals", Format("the effect {0} is listed twice", id));
        }
        for (const SceneObject* original : GetTemplatesOf(visuals)) {
            if (original->GetComponent<StatusEffectActor>()) continue;
            mistakes.Add("Visuals", Format("{0} has no StatusEffectActor", original->Name));
        }
    }
}

const ObjectType<StatusEffectX> StatusEffectX::Type{
    "StatusEffectX",
    PlayerVfx::Type,
    Required<&StatusEffectX::_visuals>(),
    Required<&StatusEffectX::_holder>(),
};

void StatusEffectX::Begin() {
    _pool.emplace(*_holder);
    for (const IdToVisuals& visuals : _visuals->Visuals) {
        // The link points into the list of visuals, which must stay as it is while the links are
        // used.
        _links.emplace_back().Visuals = &visuals;
        for (SceneObject* original : GetTemplatesOf(visuals)) _pool->Fill(*original, 1);
    }
    if (const AnimalMesh* animal = _player->GetPlayerMesh()) _animator = animal->GetComponent<Animator>();
    // Comes last, so that the links, the pool and the animator are ready for the first simulated
    // frame.
    _simulatedFrames = Runner().GetSession().OnFrameSimulatedEvent.Subscribe<&StatusEffectX::OnFrameSimulated>(this);
}

bool StatusEffectX::IsShown(int statusEffectId) const {
    return std::ranges::any_of(_links, [&](const EffectLink& link) {
        return link.IsShown && std::ranges::count(link.Visuals->StatusEffectIds, statusEffectId) > 0;
    });
}

// The first shown link with a tilt decides. The sideways speed counts without its sign, so (3, 3)
// and (-3, 3) both give 45 degrees, to which the entry's tilt is added.
std::optional<float> StatusEffectX::GetTilt() const {
    for (const EffectLink& link : _links) {
        if (!link.IsShown || !link.Visuals->Tilt) continue;
        const Vector3 velocity = _player->GetVelocity();
        return std::atan2(velocity.Y, std::abs(velocity.X)) / DegreesToRadians + *link.Visuals->Tilt;
    }
    return {};
}

void StatusEffectX::UpdateEffect(const Qelm::PlayerState&, int) {
    // The test also releases the instance, so each one leaves the list and returns to the pool in
    // the same step.
    std::erase_if(_expiring, [this](StatusEffectActor* instance) {
        if (!instance->IsOver()) return false;
        _pool->Release(*instance->GetObject());
        return true;
    });
}

void StatusEffectX::OnFrameSimulated(int frame, int offset, bool) {
    // The local player's visuals follow only calls with an offset of 0. For other runners an older
    // state may start a visual too, but not end one.
    if (offset != 0 && _player->IsLocalPlayer()) return;
    for (EffectLink& link : _links) {
        if (const auto span = FindActing(*link.Visuals, frame, offset)) {
            // Advance stands last, so Began moves only when the visual really starts. If the last
            // end was at frame 120, an effect still listed in a repeated frame 118 stays hidden,
            // while one at 121 can show.
            if (!link.IsShown && link.Ended.IsBefore(frame) && link.Began.Advance(frame)) Show(link, *span);
            if (link.Instance) {
                link.Instance->UpdateLife(span->ExpireFrame - frame, span->ExpireFrame - span->FirstFrame);
            }
        } else if (link.IsShown && offset == 0 && link.Began.IsBefore(frame)) {
            link.Ended.Advance(frame);
            Remove(link);
        }
    }
}

// Joins all acting effects of the entry into one span with the latest start and the latest expiry,
// which may come from different effects: 100 to 200 and 150 to 180 give 150 to 200. Empty when
// none acts.
std::optional<StatusEffectX::Span> StatusEffectX::FindActing(const IdToVisuals& visuals, int frame, int offset) const {
    const Qelm::StatusEffectState& listed = Runner().GetPlayerState(offset).StatusEffectState;
    std::optional<Span> span;
    for (size_t i = 0; i < listed.Ids.size(); ++i) {
        if (std::ranges::count(visuals.StatusEffectIds, listed.Ids[i]) == 0) continue;
        const auto* config = Runner().GetSession().GetConfig().TryGetStatusEffect(listed.Ids[i]);
        // An effect counts from its creation plus its delay: created at 100 with a delay of 10, it
        // starts at 110.
        if (!config || config->IsDelayed(frame, listed.CreationFrames[i])) continue;
        if (!span) span.emplace();
        span->FirstFrame = std::max(span->FirstFrame, listed.CreationFrames[i] + config->Delay);
        span->ExpireFrame = std::max(span->ExpireFrame, listed.ExpiryFrames[i]);
    }
    return span;
}

void StatusEffectX::Show(EffectLink& link, Span span) {
    link.IsShown = true;
    if (link.Visuals->Vfx) link.Instance = &Spawn(*link.Visuals->Vfx);
    // An effect that started no later than the last end is a continuation, so it comes back
    // without the events of a new one: after an end at 200, a start at 150 is silent and one at
    // 201 is announced.
    link.WasAnnounced = link.Ended.IsBefore(span.FirstFrame);
    if (link.WasAnnounced) Apply(link.Visuals->OnCreated);
    UpdateAnimatorBooleans();
}

void StatusEffectX::Remove(EffectLink& link) {
    link.IsShown = false;
    // The link lets go of the instance at once, so UpdateLife can't bring it back to life while it
    // waits for the pool.
    if (link.Instance) Expire(*std::exchange(link.Instance, nullptr));
    // Follows the same flag as the start, so an end isn't announced for a start that wasn't.
    if (link.WasAnnounced) Apply(link.Visuals->OnDestroyed);
    UpdateAnimatorBooleans();
}

void StatusEffectX::Apply(const IdToVisuals::EventParameters& parameters) {
    for (const std::string& trigger : parameters.AnimatorTriggers) {
        if (_animator) _animator->SetTrigger(trigger);
    }
    // Stands after the triggers: the animator hears of the event even when the runner is hidden
    // from the player, but particles and sounds would give it away.
    if (!Holds(RunnerCondition::Seen)) return;
    for (SceneObject* original : parameters.Vfx) {
        // Has no span to follow, so its ending starts at once and it lasts for its _destroyDelay.
        if (original) Expire(Spawn(*original));
    }
    for (const SoundTag& tag : parameters.AudioTags) _player->PlaySound(tag, _player->IsLocalPlayer());
}

// Several entries may share one.
void StatusEffectX::UpdateAnimatorBooleans() const {
    if (!_animator) return;
    // False goes first, so that a name shared by a hidden and a shown entry ends up true whatever
    // their order.
    for (const bool value : {false, true}) {
        for (const EffectLink& link : _links) {
            if (link.IsShown != value) continue;
            for (const std::string& name : link.Visuals->AnimatorBooleans) _animator->SetBool(name, value);
        }
    }
}

StatusEffectActor& StatusEffectX::Spawn(SceneObject& original) {
    StatusEffectActor& instance = *_pool->Get(original).GetComponent<StatusEffectActor>();
    instance.Initialize();
    return instance;
}

void StatusEffectX::Expire(StatusEffectActor& instance) {
    instance.Expire();
    _expiring.push_back(&instance);
}

}  // namespace Vantrell::Game
