// Shows the physics of the race: three runners hurry down an endless staircase, and balls and boxes tumble along.
// On a terminal it plays for 15 seconds; elsewhere it only says how it went. The last line is the hash of the last
// state.
#include <chrono>
#include <cstdio>
#include <sys/ioctl.h>
#include <thread>
#include <unistd.h>

#include "engine/collision_layers.h"
#include "engine/physics_world.h"

using namespace Vantrell;
using namespace Vantrell::NOX;
using FixedMath::Create;

namespace {

constexpr int FramesPerSecond = 30;
constexpr int Frames = 15 * FramesPerSecond;
constexpr int Runners = 3;
constexpr int Layer = NOXLayer::PlayerLayer;

struct Owner final : INOXOwner {
    int GetEntityType() const override { return NOXBody::PlayerType; }
    int GetDestroyFrame(int) const override { return 0; }
    void OnCollision(int, NOXCollider&, NOXCollider&, std::span<const Vector2D, 2>, int, Vector2D) override {}
};

struct Staircase {
    Staircase() {
        for (int step = 100; step >= 0; --step) {
            Steps.emplace_back(step * 6, -step * 2);
            Steps.emplace_back(step * 6 - 6, -step * 2);
        }
        NOXBody& ground = World.CreateBody();
        ground.AttachTerrain(nullptr);
        ground.Static = ground.Kinematic = true;
        ground.SetRestitution(FixedMath::One);
        ground.AddCollider(std::make_unique<NOXLineCollider>(&ground, false, Layer, Layer, Steps, false, Vector2D{}));
        World.AddPendingBody(&ground);

        for (int i = 0; i < 24; ++i) {
            NOXBody& body = World.CreateBody();
            const Fixed size = Create(5 + i % 5, 8);
            if (i < Runners) {
                body.AddCollider(
                    NOXPolygonCollider::CreateCapsuleCollider(&body, false, Layer, Layer, Create(3), Create(1.4), {}));
            } else if (i % 2 == 0) {
                body.AddCollider(std::make_unique<NOXPolygonCollider>(&body, false, Layer, Layer, size, size));
            } else {
                body.AddCollider(std::make_unique<NOXCircleCollider>(&body, size, false, Layer, Layer));
            }
            if (i >= Runners) body.SetIsRotationalBody();
            body.AttachPlayer(&Nobody);
            body.SetGravityScale(Create(3));
            body.SetRestitution(Create(i % 3 * 3, 10));
            body.SetPosition({i * 2, 4 - i * 2 / 3 + i % 3 * 3});
            World.AddPendingBody(&body);
            Bodies.push_back(&body);
        }
        World.CreateBucketContainers(0, Create(600));
    }

    void Simulate(int frame) {
        const Vector2D last = Bodies[0]->GetPosition();
        for (int i = 0; i < std::ssize(Bodies); ++i) {
            NOXBody& body = *Bodies[i];
            if (i < Runners) {
                body.SetVelocity(Create(14 + i), body.GetVelocity().Y);
            } else if (body.GetPosition().X < last.X - Create(16)) {  // left behind: down it comes again, farther ahead
                body.SetPosition(last + Vector2D(20 + i % 5 * 3, 6 + i % 3 * 3));
                body.SetVelocity(Vector2D(6 + i % 7, 0));
            }
        }
        World.FixedUpdate(0, frame, false);
        World.PostFixedUpdate(0);
    }

    Owner Nobody;
    NOXInstance World;
    std::vector<Vector2D> Steps;
    std::vector<NOXBody*> Bodies;  // the runners first
};

// Draws lines with the dots of Braille letters, two by four in each.
struct Canvas {
    void DrawLines(std::span<const Vector2D> points, int colour) {
        for (size_t i = 1; i < points.size(); ++i) {
            const Vector2D way = (points[i] - points[i - 1]) * DotsPerUnit;
            const int dots = 1 + FixedMath::ToInt(FixedMath::Max(FixedMath::Abs(way.X), FixedMath::Abs(way.Y)));
            const Vector2D start = (points[i - 1] - Centre) * DotsPerUnit;
            for (int dot = 0; dot <= dots; ++dot) DrawDot(start + way * dot / dots, colour);
        }
    }
    void DrawDot(Vector2D fromCentre, int colour) {
        const int x = Columns + FixedMath::ToInt(fromCentre.X);
        const int y = Rows * 2 - FixedMath::ToInt(fromCentre.Y);
        if (x < 0 || x >= Columns * 2 || y < 0 || y >= Rows * 4) return;
        constexpr int bits[4][2] = {{1, 8}, {2, 16}, {4, 32}, {64, 128}};
        Cell& cell = Cells[y / 4 * Columns + x / 2];
        cell = {cell.dots | bits[y % 4][x % 2], colour};
    }
    void Show() const {
        std::string text = "\x1b[H";
        for (int i = 0; i < std::ssize(Cells); ++i) {
            const auto [dots, colour] = Cells[i];
            if (dots == 0) {
                text += ' ';
            } else {
                text += "\x1b[38;5;" + std::to_string(colour) + "m\xe2";
                text += {static_cast<char>(0xa0 + (dots >> 6)), static_cast<char>(0x80 + (dots & 63))};
            }
            if (i % Columns == Columns - 1) text += "\x1b[0m\n";
        }
        std::fputs(text.c_str(), stdout);
        std::fflush(stdout);
    }

    static constexpr int DotsPerUnit = 4;
    struct Cell {
        int dots = 0;
        int colour = 0;
    };
    int Columns, Rows;
    Vector2D Centre;
    std::vector<Cell> Cells = std::vector<Cell>(Columns * Rows);
};

std::vector<Vector2D> Outline(const NOXBody& body) {
    const Vector2D position = body.GetPosition();
    const NOXCollider& collider = body.GetCollider(0);
    std::vector<Vector2D> points;
    if (collider.Kind == ColliderKind::Circle) {
        points.push_back(position);  // a spoke shows how it turns
        for (int i = 0; i <= 12; ++i) {
            const Vector2D direction = Vector2D::CreateRotation(body.GetRotation() + FixedMath::TwoPi * i / 12);
            points.push_back(position + direction * static_cast<const NOXCircleCollider&>(collider).Radius);
        }
    } else {
        const NOXPolygon& polygon = static_cast<const NOXPolygonCollider&>(collider).Polygon;
        for (int i = 0; i <= polygon.VertexCount; ++i) {
            points.push_back(position + collider.RotationMatrix.Mul(polygon.Vertices[i % polygon.VertexCount]));
        }
    }
    return points;
}

}  // namespace

int main() {
    winsize size{};
    const bool onTerminal = isatty(STDOUT_FILENO) && ioctl(STDOUT_FILENO, TIOCGWINSZ, &size) == 0;
    const int columns = size.ws_col > 0 ? size.ws_col : 80;
    const int rows = size.ws_row > 2 ? size.ws_row - 2 : 22;
    if (onTerminal) std::fputs("\x1b[2J", stdout);

    Staircase scene;
    auto nextFrame = std::chrono::steady_clock::now();
    for (int frame = 1; frame <= Frames; ++frame) {
        scene.Simulate(frame);
        const Vector2D runner = scene.Bodies[0]->GetPosition();
        if (onTerminal) {
            constexpr int colours[] = {203, 215, 227, 120, 87, 111, 177};
            Canvas canvas{columns, rows, runner + Vector2D(6, -1)};
            canvas.DrawLines(scene.Steps, 245);
            for (int i = 0; i < std::ssize(scene.Bodies); ++i) {
                canvas.DrawLines(Outline(*scene.Bodies[i]), i < Runners ? 231 : colours[i % 7]);
            }
            canvas.Show();
            std::this_thread::sleep_until(nextFrame += std::chrono::microseconds(1'000'000 / FramesPerSecond));
        } else if (frame % (5 * FramesPerSecond) == 0) {
            std::printf("%d seconds: %d steps down\n", frame / FramesPerSecond, FixedMath::ToInt(runner.X) / 6);
        }
    }

    uint64_t hash = 14695981039346656037u;
    for (const NOXBody* body : scene.Bodies) {
        const Vector2D position = body->GetPosition(), velocity = body->GetVelocity();
        for (Fixed part : {position.X, position.Y, velocity.X, velocity.Y, body->GetRotation()}) {
            hash = (hash ^ static_cast<uint64_t>(part.raw)) * 1099511628211u;
        }
    }
    std::printf("hash %016llx\n", static_cast<unsigned long long>(hash));
}
