/*
 * Casts one varied ray for each direction and turns what it meets into waiting hits. ApplyHits
 * counts their delays down frame by frame, marks the surfaces that are due and may cast more rays
 * in the same direction. Mark then picks a particle or a sprite by the way the surface faces. The
 * hits point into _directionData, which therefore must not change while they wait.
 */
#include "race/effects/splat.h"

#include <algorithm>

#include "foundation/services/chance.h"
#include "model/account/device_settings.h"
#include "model/storage.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"
#include "platform/physics/debris.h"
#include "platform/renderers/sprite_renderer.h"

namespace Vantrell::Game {

namespace {

float DrawFrom(FloatRange range) { return Current<Chance>().Between(range.Lowest, range.Highest); }

Vector2 DrawDirection() { return Utils::Extensions::Rotate({1, 0}, DrawFrom({0, 360})); }

template <class T>
T* DrawOneOf(const std::vector<Ref<T>>& list) {
    // Null for an empty list and for an empty slot, so callers test the result.
    return list.empty() ? nullptr : list[Current<Chance>().Next(static_cast<int>(list.size()))].Get();
}

// The debris beside it stays where it first lands.
class SplatDecoration final : public Component {
public:
    static const ObjectType<SplatDecoration> Type;

private:
    void OnStart() override {
        _contacts = _piece->OnContact.Subscribe([this](const SceneObject& other) {
            if (other.Layer == TerrainLayer) _piece->SetEnabled(false);
        });
    }

    Ref<Debris> _piece;
    Subscription _contacts;
};

const ObjectType<SplatDecoration> SplatDecoration::Type{"SplatDecoration", Required<&SplatDecoration::_piece>()};

}  // namespace

constexpr auto SplatRayDirectionData::Fields() {
    using Self = SplatRayDirectionData;
    return FieldList(Field<&Self::Dir>(), Field<&Self::Sprites>(), Field<&Self::Emitters>(),
                     Field<&Self::EmitterChance>(), Field<&Self::HeightVariation>());
}

const ObjectType<SplatEffect> SplatEffect::Type{
    "SplatEffect",
    Field<&SplatEffect::_directionData>(),
    Field<&SplatEffect::_rayDistance>(),
    Field<&SplatEffect::_extraSplats>(),
    Field<&SplatEffect::_extraSplatVariation>(),
    Field<&SplatEffect::_minRandom>(),
    Field<&SplatEffect::_splatSprites>(),
    Field<&SplatEffect::_boneTemplates>(),
    Field<&SplatEffect::_boneForce>(),
};

void SplatEffect::Activate(FloatRange delayRange) {
    // Kept for the extra hits, which get their delays later in ApplyHits.
    _delayRange = delayRange;
    for (const SplatRayDirectionData& direction : _directionData) {
        auto hit = CheckDirection(direction);
        if (!hit) continue;
        // The drawn number is cut to a whole one before it is scaled: 4.7 at a nearness of 0.25
        // gives 0.75 * 4, so 3 extra splats. A hit right at the start of the ray gets none.
        hit->ExtraSplats = static_cast<int>((1 - hit->Nearness) * std::trunc(DrawFrom(_extraSplats)));
        hit->Delay = DrawFrom({delayRange.Lowest, hit->Nearness * delayRange.Highest});
        _hits.push_back(*hit);
    }
}

std::optional<SplatEffect::SplatHitData> SplatEffect::CheckDirection(const SplatRayDirectionData& direction) const {
    // The variation changes the length of the ray as well as its angle.
    const Vector2 way = direction.Dir + DrawDirection() * DrawFrom({0, _extraSplatVariation});
    const auto surface = CastRay(GetTransform().GetPosition(), way, way.Length() * _rayDistance, MaskOf(TerrainLayer));
    if (!surface) return {};
    // Measured against the direction before its variation. With a length of 1 and a ray distance
    // of 3, a surface at 1.5 gives 0.5. A ray made longer may hit at 3.3, which would give -0.1
    // and so becomes 0.
    const float nearness = 1 - surface->Distance / (direction.Dir.Length() * _rayDistance);
    return SplatHitData{.Surface = *surface, .Direction = &direction, .Nearness = std::max(nearness, 0.0f)};
}

// By index, since a hit that is due may add more.
void SplatEffect::ApplyHits() {
    for (size_t i = 0; i < _hits.size(); ++i) {
        _hits[i].Delay -= FrameTime::Now().Step;
        if (_hits[i].Delay >= 0) continue;
        Mark(_hits[i]);
        for (int left = _hits[i].ExtraSplats; left > 0; --left) {
            // Extra hits keep an ExtraSplats of 0, so they add no more themselves. The loop reads
            // the size anew and reaches them in this same pass.
            auto extra = CheckDirection(*_hits[i].Direction);
            if (!extra) continue;
            // Shorter than the first delays: 0.1 seconds and 5 directions give at most 0.02.
            extra->Delay = DrawFrom({0, _delayRange.Highest / static_cast<float>(_directionData.size())});
            _hits.push_back(*extra);
        }
    }
    // Removal waits until the loop is done, since it would shift the indices. A delay below 0 is
    // just what the loop has marked.
    std::erase_if(_hits, [](const SplatHitData& hit) { return hit.Delay < 0; });
}

// A surface gets the marks of the direction that faces it best, whichever ray has found it.
void SplatEffect::Mark(const SplatHitData& hit) const {
    const Vector3 normal = hit.Surface.Normal;
    // The direction most opposed to the normal wins: on ground with the normal (0, 1), (0, -1)
    // scores -1 and (1, 0) scores 0. Dividing by the length keeps long directions from winning by
    // length alone, and the lower bound avoids a division by zero.
    const SplatRayDirectionData& facing = *std::ranges::min_element(_directionData, {}, [&](const auto& direction) {
        return Vector2::Dot(direction.Dir, normal.XY()) / std::max(direction.Dir.Length(), 1e-5f);
    });

    ParticleSystem* emitter = facing.Sprites.empty() ? DrawOneOf(facing.Emitters) : nullptr;
    // If chance decides against the emitter, the common sprites below are used instead.
    if (emitter && DrawFrom({0, 1}) <= facing.EmitterChance) {
        const float height = DrawFrom({-facing.HeightVariation / 2, facing.HeightVariation / 2});
        // With _minRandom at 0.25, a range from 1 to 3 gives sizes from 1.5 up.
        const float size = std::lerp(emitter->Size.Lowest, emitter->Size.Highest, DrawFrom({_minRandom, 1}));
        return emitter->Emit(1, {.Position = hit.Surface.Point + normal * height,
                                 .Turn = std::atan2(-normal.X, normal.Y) / DegreesToRadians,
                                 .Size = hit.Nearness * size});
    }

    Sprite* sprite = DrawOneOf(facing.Sprites.empty() ? _splatSprites : facing.Sprites);
    if (!sprite || !hit.Surface.Object) return;
    SpriteRenderer& mark = *SceneObject::Create("Splat")->AddComponent<SpriteRenderer>();
    mark.Sprite = sprite;
    mark.Size = Vector2(1, 1);
    // Half its size into the surface, so that on level ground its upper edge lies along the top.
    mark.GetTransform().SetPosition(hit.Surface.Point - normal * 0.5f);
    mark.GetObject()->SetParent(hit.Surface.Object);  // which may move
}

void SplatEffect::ActivateBones(int most) const {
    if (!Storage::DeviceSettings->PerformanceQuality()) return;
    for (int thrown = 0; thrown < Current<Chance>().Between(0, most + 1); ++thrown) {
        const SceneObject* original = DrawOneOf(_boneTemplates);
        if (!original) return;
        SceneObject& bone = *original->Clone();
        bone.GetTransform().SetPosition(GetTransform().GetPosition());
        if (Debris* piece = bone.GetComponentInChildren<Debris>()) {
            piece->AddForce(DrawDirection() * _boneForce);
            piece->AddTorque({0, 0, DrawFrom({-_boneForce, _boneForce})});
        }
    }
}

const ObjectType<ScorchEffect> ScorchEffect::Type{"ScorchEffect", SplatEffect::Type};

// The base only queues the hits. ApplyHits must follow it here, because this class leaves OnFrame
// empty.
void ScorchEffect::Activate(FloatRange delayRange) {
    SplatEffect::Activate(delayRange);
    ApplyHits();
}

}  // namespace Vantrell::Game
