// How particles become triangles, for a camera and for a canvas.
#include <algorithm>

#include "platform/art/mesh_builder.h"
#include "platform/objects/object_fields.h"
#include "platform/particles/particle_image.h"
#include "platform/particles/particle_system.h"

namespace Vantrell {

namespace {

constexpr float wholeTurn = 2 * std::numbers::pi_v<float>;
constexpr float swaysInASecond = 0.6f;

// A vector too short to have a direction gives the fallback, which avoids dividing by almost zero.
Vector3 UnitAlong(Vector3 vector, Vector3 otherwise) {
    const float length = vector.Length();
    return length > 1e-6f ? vector * (1 / length) : otherwise;
}

}  // namespace

// Adds one four-cornered polygon per particle, facing along forward, to whatever the mesh holds.
// Forward and the resulting positions are in the particles' own coordinates, so the callers
// convert before or after.
void ParticleSystem::Build(Mesh& mesh, Vector3 forward, float pixelsPerUnit, Color tint) const {
    if (_particles.empty() || Sprites.empty()) return;
    // Looking straight up or down makes this cross product vanish, and the X axis steps in.
    const Vector3 right = UnitAlong(Vector3::Cross({0, 1, 0}, forward), {1, 0, 0});
    const Vector3 up = UnitAlong(Vector3::Cross(forward, right), {0, 1, 0});
    const float unit = GetUnit();

    // One size of each sprite serves all particles through their whole lives.
    const float widest = std::max(Size.Highest * unit, _particles.front().Size) *
                         (SizeOverLife.empty() ? 1 : std::ranges::max(SizeOverLife));
    std::vector<SurfaceRegion> regions;
    for (const Sprite* sprite : Sprites) {
        // A missing sprite still takes an entry, so that regions and Sprites share their indices.
        regions.push_back(sprite ? sprite->GetRegion(widest * pixelsPerUnit / sprite->GetSize().X) : SurfaceRegion());
    }

    for (const Particle& particle : _particles) {
        // The Lot stays the same for life, and so does the sprite: 0.5 among three sprites gives
        // 1.5, hence index 1. The limit covers a Lot of 1.
        const size_t index = std::min(size_t(particle.Lot * float(Sprites.size())), Sprites.size() - 1);
        if (!Sprites[index]) continue;
        const float progress = std::clamp(particle.GetProgress(), 0.0f, 1.0f);
        const float phase = particle.Lot * 97;
        const Vector2 spriteSize = Sprites[index]->GetSize();
        // Size sets the width and the height follows the sprite's shape: a sprite of 4 by 2 at
        // Size 1 becomes 1 by 0.5.
        Vector2 size = spriteSize * (particle.Size * ValueAlong(SizeOverLife, progress) / spriteSize.X);
        // The cosine narrows the width to nothing and on to negative, which mirrors the sprite as
        // if it turned about its upright axis.
        if (Tumble != 0) size.X *= std::cos(phase + particle.Age * Tumble * wholeTurn);

        float angle = particle.Turn * DegreesToRadians;
        if (Stretch) {
            const Vector2 flight{Vector3::Dot(particle.Velocity, right), Vector3::Dot(particle.Velocity, up)};
            angle += std::atan2(flight.Y, flight.X);
            // Stretch is in seconds of flight: at a speed of 10, a Stretch of 0.1 adds 1 to the
            // length.
            size.X += flight.Length() * *Stretch;
        }
        const float cosine = std::cos(angle), sine = std::sin(angle);
        const Vector3 along = (right * cosine + up * sine) * size.X, across = (up * cosine - right * sine) * size.Y;
        Vector3 middle = particle.Position;
        // Subtracting the sine of the phase makes the sway start from nothing at Age 0. It moves
        // what is drawn and leaves Position alone, so collisions do not feel it.
        if (Sway != 0) {
            middle +=
                right * (Sway * unit * (std::sin(phase + particle.Age * swaysInASecond * wholeTurn) - std::sin(phase)));
        }

        Color color = particle.Color * tint * (ColorOverLife.IsEmpty() ? Color::White : ColorOverLife.At(progress));
        color.A *= ValueAlong(AlphaOverLife, progress);
        constexpr Vector2 places[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
        std::array<Vertex, 4> corners;
        std::ranges::transform(places, corners.begin(), [&](Vector2 place) {
            return Vertex{.Position = middle + along * (place.X - 0.5f) + across * (place.Y - 0.5f),
                          .Uv = regions[index].Uv.Min + regions[index].Uv.Size * place,
                          .Place = place,
                          .Tint = ToRgba(color)};
        });
        mesh.AddPolygon(corners, regions[index].Surface);
    }
}

bool ParticleSystem::IsSeenBy(const Camera* camera) const {
    // With a ParticleImage on the object the canvas shows the particles, and a camera would draw
    // them a second time.
    return !_particles.empty() && Renderer::IsSeenBy(camera) && !GetComponent<ParticleImage>();
}

void ParticleSystem::Paint(Painter& painter) {
    if (_particles.empty()) return;
    const Matrix toWorld = GetMatrix();
    Vector2 low = _particles[0].Position.XY(), high = low;
    float reach = 0;
    for (const Particle& particle : _particles) {
        low = Vector2::Min(low, particle.Position.XY());
        high = Vector2::Max(high, particle.Position.XY());
        reach = std::max(reach, particle.Size);
    }
    // Two opposite sines can add up to 2, so the sway reaches up to twice its value to a side.
    reach = 2 * (reach * (SizeOverLife.empty() ? 1 : std::ranges::max(SizeOverLife)) + std::abs(Sway) * GetUnit());
    const Matrix atParticles = toWorld * Matrix::FromPlace({0, 0, _particles[0].Position.Z}, {}, {1, 1, 1});
    // The rectangle lies at the depth of the first particle, so a system whose Area has depth is
    // not tested against it.
    if (Area.Z == 0 && !painter.MaySee(Rect{low, high - low}.Grown(reach), atParticles)) return;

    const auto surfaces = _mesh.Clear();
    const Vector3 forward =
        IsInWorld ? painter.GetForward() : GetTransform().GetRotation().Inverse() * painter.GetForward();
    Build(_mesh, forward, painter.GetPixelsPerUnit(atParticles));
    DrawState state = GetDrawState();
    state.OnlyBrush = Brush::Picture;
    painter.Add(_mesh, toWorld, state);
}

void ParticleSystem::NoteNewLook() const {
    // An image has to be told of changes, whereas Paint builds its mesh anew at each call.
    if (auto* image = GetComponent<ParticleImage>()) image->MarkLookChanged();
}

const ObjectType<ParticleImage> ParticleImage::Type{"ParticleImage", Graphic::Type, CheckedBy<&ParticleImage::Check>()};

void ParticleImage::Check(JsonMistakes& mistakes) const {
    if (!GetComponent<ParticleSystem>()) mistakes.Add("", "the object has no ParticleSystem to show");
}

void ParticleImage::Build(MeshBuilder& builder) {
    const auto* system = GetComponent<ParticleSystem>();
    if (!system) return;
    Mesh& mesh = builder.GetMesh();
    const Matrix fromParticles = system->IsInWorld ? GetTransform().GetMatrix().Inverse() : Matrix();
    // The number of canvas units in one unit of the particles. At an object scale of 0.01, world
    // particles get 100, and the sprites are chosen for that many more pixels.
    const float scale = fromParticles.ApplyToDirection({0, 1, 0}).Length();
    system->Build(mesh, {0, 0, 1}, builder.PixelsPerUnit * scale, builder.Tint);
    // This moves every vertex in the mesh, not just the new ones, so the builder's mesh must hold
    // nothing else.
    for (Vertex& vertex : mesh.Vertices) vertex.Position = fromParticles.Apply(vertex.Position).XY();
}

}  // namespace Vantrell
