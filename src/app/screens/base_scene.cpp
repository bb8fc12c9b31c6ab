/*
 * Keeps the live screens of a world in one list, oldest first, and derives from it their sorting
 * orders, camera depths and visibility, and who hears the network's answers. BeforeCreate enters a
 * screen and AfterDestroy takes it out, and both then settle depth and visibility for the whole
 * list. The sorting order is given to the new screen alone, from those already there; a closing
 * screen leaves the others' orders as they were.
 */
#include "app/screens/base_scene.h"

#include <algorithm>

#include "foundation/log.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

constexpr int framesPerSecond = 30;
constexpr float depthOfOldest = 20000, depthPerScreen = 2000;

struct LiveScreens {
    std::vector<Ref<BaseScene>> screens;
};

// A screen that fails keeps the news from none behind it.
void TellAll(const std::function<void(BaseScene&)>& tell) {
    // Goes through a copy, since a screen may open or close others in its answer and so change the
    // list. One opened meanwhile doesn't hear this answer.
    for (const Ref<BaseScene>& screen : std::vector(InWorld<LiveScreens>().screens)) {
        try {
            if (screen) tell(*screen);
        } catch (const std::exception& failure) {
            Core::Log::Loggers::Scene.Error("A screen failed at an answer", failure);
        }
    }
}

}  // namespace

const ObjectType<BaseScene> BaseScene::Type{
    "BaseScene",
    Field<&BaseScene::_canvas>(),
    CheckedBy<&BaseScene::Check>(),
};
const ObjectType<CanvasZOffset> CanvasZOffset::Type{"CanvasZOffset", Field<&CanvasZOffset::ZOffset>()};

void BaseScene::Check(JsonMistakes& mistakes) const {
    if (!FindCanvas()) mistakes.Add("", "a screen needs a Canvas on its object or below it");
    const auto isRowOfThis = [this](const auto& row) { return row.first == GetScene(); };
    if (std::ranges::none_of(DeclaredNames(GetScene()), isRowOfThis))
        mistakes.Add("", Format("the screen with the number {0} has no row in app/screens/scene.cpp", GetScene()));
}

Canvas* BaseScene::FindCanvas() const {
    return _canvas ? _canvas.Get() : GetObject()->GetComponentInChildren<Canvas>(Inactive::Include);
}

// The canvas has to be found first, as order and depth are set on it. The screen joins the list
// before SetSceneVisibility, so that it covers the older ones at once.
void BaseScene::BeforeCreate() {
    _canvas = FindCanvas();
    SetDrawOrder();
    InWorld<LiveScreens>().screens.emplace_back(this);
    SetSceneVisibility();

    // Set anew with each screen that is created, so a screen that wants another rate must set it
    // later than this, and the next one to open undoes it.
    Current<World>().HasVerticalSync = false;
    Current<World>().FramesPerSecond = framesPerSecond;

    if (!_canvas) return;
    _canvasGroup = _canvas->GetComponent<CanvasGroup>();
    if (!_canvasGroup) _canvasGroup = _canvas->GetObject()->AddComponent<CanvasGroup>();
}

void BaseScene::AfterDestroy() {
    // Clears out entries that have vanished along with this one; the pass after it brings back
    // what this screen alone had covered.
    std::erase_if(InWorld<LiveScreens>().screens, [this](BaseScene* screen) { return !screen || screen == this; });
    SetSceneVisibility();
}

// Finding screens

std::vector<BaseScene*> BaseScene::Scenes() {
    const auto& live = InWorld<LiveScreens>().screens;
    std::vector<BaseScene*> screens(live.begin(), live.end());
    std::erase(screens, nullptr);  // one may have vanished that is still to sign off
    return screens;
}

BaseScene* BaseScene::TryGetScene(const std::function<bool(const BaseScene&)>& predicate) {
    for (BaseScene* screen : Scenes()) {
        if (predicate(*screen)) return screen;
    }
    return nullptr;
}

void BaseScene::OnNetworkSuccess(const Request* request, const Response& response) {
    TellAll([&](BaseScene& screen) { screen.SuccessCallback(request, response); });
}

void BaseScene::OnNetworkError(const Request* request, const Response& response) {
    TellAll([&](BaseScene& screen) { screen.ErrorCallback(request, response); });
}

// Their order

void BaseScene::SetDrawOrder() {
    if (_canvas) _canvas->SetSortingOrder(GetDrawOrderIndex());
}

int BaseScene::GetDrawOrderPriorityOffset() const {
    const int priority = DrawOrderPriority();
    int offset = 0;
    for (const BaseScene* other : Scenes()) {  // the newest one counts
        if (other == this || other->DrawOrderPriority() != priority) continue;
        // Builds on the order that the other canvas really has, not on a count, so gaps left by
        // closed screens do no harm. With Overlay, the first screen gets 100, the second 100 - 100
        // + 25 = 25 on top of its 100, thus 125, and the third 150.
        offset = other->GetCanvasSortingOrder() - priority * DrawOrderFactor + SortingOrderRangePerScene;
    }
    return offset;
}

int BaseScene::GetCanvasSortingOrder() const {
    return _canvas ? _canvas->GetSortingOrder() : DrawOrderPriority() * DrawOrderFactor;
}

// A screen of lower priority never counts against this one, whatever its order, and neither does
// one with an equal order.
bool BaseScene::IsInFront() const {
    return !TryGetScene([this](const BaseScene& other) {
        return other.DrawOrderPriority() >= DrawOrderPriority() &&
               other.DrawOrderPriority() != DrawPriority::FloatMessage &&
               other.GetCanvasSortingOrder() > GetCanvasSortingOrder();
    });
}

int BaseScene::GetTopmostSceneSortingOrder() {
    const auto screens = Scenes();
    return screens.empty() ? 0 : screens.back()->GetCanvasSortingOrder();
}

int BaseScene::GetSceneDrawOrderIndex(const LoadedScene& scene) {
    for (const SceneObject* root : scene.GetRoots()) {
        // Looks at the root objects alone, not below them, and the first that carries a screen
        // decides.
        const BaseScene* screen = root->GetComponent<BaseScene>();
        if (screen) return screen->_canvas ? screen->GetCanvasSortingOrder() : screen->GetDrawOrderPriorityOffset();
    }
    return 0;
}

// What is seen of them

void BaseScene::SetVisibility(bool visible) {
    // The object itself stays active, so a hidden screen remains in the list and still hears the
    // network's answers.
    if (_canvasGroup) _canvasGroup->SetAlpha(visible ? 1 : 0);
    if (_canvas) _canvas->SetEnabled(visible);
    _isVisible = visible;
}

void BaseScene::SetSceneVisibility() {
    const auto screens = Scenes();
    bool isCovered = false;
    // Runs from the newest down, with a signed index so that it can end below 0. A screen is shown
    // or hidden before its own blocking counts: with two blockers and a newer dialogue that blocks
    // nothing, the dialogue and the second blocker show, and the first is hidden. This overrides
    // what SetVisibility was told from elsewhere.
    for (int index = static_cast<int>(screens.size()) - 1; index >= 0; --index) {
        screens[index]->SetCameraZPosition(index);
        screens[index]->SetVisibility(!isCovered);
        isCovered = isCovered || screens[index]->FullScreenBlocker();
    }
}

void BaseScene::SetCameraZPosition(int index) {
    if (!_canvas || _canvas->GetMode() != CanvasMode::Camera) return;
    for (SceneObject* child : _canvas->GetObject()->GetChildren()) {
        const CanvasZOffset* offset = child->GetComponent<CanvasZOffset>();
        // Worked out from the index and not added to the old depth, so repeated passes don't pile
        // up. The fourth screen has index 3 and gets 20000 - 6000 = 14000, or 13950 for a child
        // with a ZOffset of -50.
        const float depth = depthOfOldest - depthPerScreen * static_cast<float>(index) + (offset ? offset->ZOffset : 0);
        Transform& place = child->GetTransform();
        place.SetLocalPosition({place.GetLocalPosition().XY(), depth});
    }
}

}  // namespace Vantrell::Game
