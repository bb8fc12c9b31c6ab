// The root component of every screen. It lays the live screens over one another: a canvas sorts by its screen's
// priority, above the last one of the same priority, and all that is older than the newest full-screen one is hidden.
// It is also how a screen is found, and how the answers of the entry point reach all of them.
#pragma once

#include <functional>
#include <vector>

#include "app/screens/scene.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_group.h"

namespace Vantrell::Game {

class Request;
class Response;

struct DrawPriority {
    static constexpr int Hidden = -1;
    static constexpr int Default = 0;
    static constexpr int Overlay = 1;
    static constexpr int OnboardingPrompt = 98;
    static constexpr int FloatMessage = 99;
    static constexpr int ModalDialogue = 100;
    static constexpr int FocusOverlay = 150;
    static constexpr int NetworkWarning = 300;
};

class BaseScene : public Component {
public:
    static const ObjectType<BaseScene> Type;
    static constexpr int DrawOrderFactor = 100;
    static constexpr int SortingOrderRangePerScene = 25;

    // What a screen says of itself.
    virtual Scene GetScene() const { return Scene::Unknown; }
    virtual int DrawOrderPriority() const { return DrawPriority::Default; }
    virtual bool FullScreenBlocker() const { return true; }

    // The live screens in the order of their creation. Look-ups give the oldest that fits, or null.
    static std::vector<BaseScene*> Scenes();
    static BaseScene* TryGetScene(const std::function<bool(const BaseScene&)>& predicate);
    template <class T>
    static T* TryGetScene() {
        return static_cast<T*>(
            TryGetScene([](const BaseScene& one) { return dynamic_cast<const T*>(&one) != nullptr; }));
    }
    template <class T>
    static bool IsOpen() {
        return TryGetScene<T>() != nullptr;
    }

    // To every live screen, the oldest first. An answer that the server sent unasked has no request.
    static void OnNetworkSuccess(const Request* request, const Response& response);
    static void OnNetworkError(const Request* request, const Response& response);

    // The sorting order that it would get if it were opened now, and the part of that which is due to other screens.
    int GetDrawOrderIndex() const { return DrawOrderPriority() * DrawOrderFactor + GetDrawOrderPriorityOffset(); }
    int GetDrawOrderPriorityOffset() const;
    // The sorting orders as they are.
    int GetCanvasSortingOrder() const;
    bool IsInFront() const;                                       // only float messages lie above it
    static int GetTopmostSceneSortingOrder();                     // of the newest screen; 0 without any
    static int GetSceneDrawOrderIndex(const LoadedScene& scene);  // 0 for a scene that is no screen

    bool IsVisible() const { return _isVisible; }
    void SetVisibility(bool visible);

protected:
    virtual void SuccessCallback(const Request*, const Response&) {}
    virtual void ErrorCallback(const Request*, const Response&) {}
    virtual void SetDrawOrder();

    Ref<Canvas> _canvas;  // none in the file: the first one on or below the object
    Ref<CanvasGroup> _canvasGroup;

private:
    // A screen is among the live ones from before its OnCreate until after its OnDestroy.
    void BeforeCreate() final;
    void AfterDestroy() final;

    void Check(JsonMistakes& mistakes) const;
    Canvas* FindCanvas() const;
    static void SetSceneVisibility();
    void SetCameraZPosition(int index);

    bool _isVisible = true;
};

// Added to the depth that its object, a child of a screen's canvas in camera space, gets from the screen.
class CanvasZOffset final : public Component {
public:
    static const ObjectType<CanvasZOffset> Type;
    float ZOffset = 0;
};

}  // namespace Vantrell::Game
