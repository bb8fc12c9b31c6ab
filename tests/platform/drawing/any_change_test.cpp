// Only what changed is painted, so whatever happens on a canvas must leave the picture that painting it anew gives.
#include <gtest/gtest.h>

#include "platform/canvas/canvas_group.h"
#include "platform/canvas/clip.h"
#include "platform/canvas/shape.h"
#include "platform/drawing/drawing.h"
#include "support/screens/test_screen.h"

namespace Vantrell {

namespace {

// Builds a random tree of objects under one canvas and then alters it step by step. The seed
// settles every choice, so a failure can be repeated. The canvas is the first entry of _objects,
// and nothing is ever taken out, so hidden objects can still be picked.
class Scribbler {
public:
    explicit Scribbler(uint32_t seed) : _numbers(seed) { _objects.push_back(SceneObject::Create("Canvas")); }
    SceneObject& GetCanvas() { return *_objects[0]; }

    void Add() {
        // The parent is picked before the new object joins the list, so it can't become its own
        // parent.
        SceneObject* object = SceneObject::Create("Look", Pick(2) ? &GetCanvas() : &Any());
        _objects.push_back(object);
        Place(object->GetTransform());
        switch (Pick(10)) {
            case 0:
                object->AddComponent<Clip>()->Radius = Between(-9, 20);
                break;
            case 1:
                object->AddComponent<CanvasGroup>()->SetAlpha(Between(0.2f, 1.5f));
                break;
            case 2:
                object->AddComponent<Canvas>()->SetOverridesSorting(Pick(2));
                break;
            case 3:
                object->AddComponent<Image>()->SetSprite(FindAsset<Sprite>("Particles/Star"));
                break;
            case 4:
                object->AddComponent<Text>()->SetText("ab");
                break;
            default:  // a bare one hides what lies behind it
                object->AddComponent<Shape>()->SetRadius(Pick(2) ? Between(1, 20) : 0);
        }
        if (auto* look = object->GetComponent<Graphic>()) look->SetColor(AnyColor());
    }

    void Change() {
        SceneObject& object = Any();
        Transform& place = object.GetTransform();
        auto* look = object.GetComponent<Graphic>();
        const std::function<void()> changes[] = {
            [&] { Place(place); },
            [&] {
                place.SetLocalScale({Between(-1, 2), Between(0, 2), 1});
            },
            [&] {
                place.SetLocalRotation(Quaternion::FromEuler({0, 0, Between(0, 360)}));
            },
            [&] { place.SetLocalRotation({}); },
            [&] { object.SetActive(false); },
            [&] { Pick(2) ? object.MoveToFront() : object.SetSiblingIndex(0); },
            [&] {
                look ? look->SetColor({Between(0, 1), Between(0, 1), Between(0, 1), Between(0.5f, 2)}) : Add();
            },
        };
        // An object hidden by an earlier change comes back when it is picked again. For the canvas
        // this is all that happens, so it is never moved or hidden here.
        object.SetActive(true);
        if (&object != &GetCanvas()) changes[Pick(std::size(changes))]();
    }

private:
    // Gives 0 to count - 1, so count must not be 0.
    size_t Pick(size_t count) { return (_numbers() >> 4) % count; }
    // Moves in thousandths of the range and can reach both ends, as Pick(1001) gives 0 to 1000.
    float Between(float low, float high) { return std::lerp(low, high, float(Pick(1001)) / 1000); }
    SceneObject& Any() { return *_objects[Pick(_objects.size())]; }
    // Values in braces are worked out from left to right, so a seed gives the same colour with
    // every compiler.
    Color AnyColor() { return {Between(0, 1), Between(0, 1), Between(0, 1), Between(0.5f, 2)}; }
    void Place(Transform& place) {
        // Now and then one covers the whole screen.
        const Vector2 middle{Between(-90, 90), Between(-70, 70)}, size{Between(0, 60), Between(0, 60)};
        place.SetLayout(Pick(8) ? RectangleLayout{.AnchoredPosition = middle, .SizeDelta = size}
                                : RectangleLayout{.SizeDelta = {256, 192}});
    }

    std::minstd_rand _numbers;
    std::vector<SceneObject*> _objects;
};

}  // namespace

TEST(Drawing, AnyChangeLeavesThePictureOfANewOne) {
    for (const uint32_t seed : {1000, 2000}) {
        TestScreen screen(256, 192);
        Scribbler scribbler(seed);
        scribbler.GetCanvas().AddComponent<Canvas>()->SetScaling(CanvasScaling::Pixels, {});
        for (int i = 0; i < 25; ++i) scribbler.Add();
        // Paints everything once, so that even the first change has an earlier picture to mend.
        screen.TakePicture();
        for (int change = 0; change < 60; ++change) {
            scribbler.Change();
            const Picture mended = screen.TakePicture();
            // The mended picture is already kept by now. Painting the canvas anew gives the one to
            // compare it with, which is also what the next change starts from.
            scribbler.GetCanvas().SetActive(false);
            scribbler.GetCanvas().SetActive(true);
            screen.Stage.World.Get<Drawing>().PaintAnew();
            // Stops at the first difference, since later changes would build on a state that is
            // already wrong. The seed and the number lead back to it.
            ASSERT_TRUE(screen.TakePicture().Pixels == mended.Pixels) << "seed " << seed << ", change " << change;
        }
    }
}

}  // namespace Vantrell
