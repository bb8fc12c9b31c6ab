// How the many small views of one screen get its data. The screen has a router for each kind of data and says so:
//   class ClanScreen : public BaseScene, public IHasDataRouter<ClanDetails> {
//       DataRouter<ClanDetails>& GetDataRouter(Of<ClanDetails>) override { return _details; }
// A DataRouterView<ClanDetails> anywhere on that screen finds it, and is told of every change.
#pragma once

#include <string_view>
#include <type_traits>

#include "app/screens/base_scene.h"
#include "foundation/event.h"

namespace Vantrell::Game {

template <class T>
class DataRouter {
public:
    const T& Get() const { return _liveData; }
    void SetLiveData(T data) {
        _liveData = std::move(data);
        OnTriggerDataChanged();
    }
    void OnTriggerDataChanged() const { OnDataChanged.Raise(); }

    Event<> OnDataChanged;

private:
    T _liveData{};
};

// Tells the routers of a screen with several apart.
template <class T>
using Of = std::type_identity<T>;

template <class T>
class IHasDataRouter {
public:
    virtual ~IHasDataRouter() = default;
    virtual DataRouter<T>& GetDataRouter(Of<T>) = 0;
};

// What doesn't depend on the kind of data.
class AnyDataRouterView : public Component {
protected:
    static BaseScene* FindScreen(std::string_view sceneName);  // null, and logged, when it isn't open
    static void ReportScreenWithoutRouter(const BaseScene& screen);
    std::string GetSceneName() const;
    void GiveUp();
};

template <class T>
class DataRouterView : public AnyDataRouterView {
public:
    // Null, and logged, when that screen isn't open or has no such router.
    static DataRouter<T>* TryGetSceneDataRouter(std::string_view sceneName) {
        BaseScene* screen = FindScreen(sceneName);
        if (auto* owner = dynamic_cast<IHasDataRouter<T>*>(screen)) return &owner->GetDataRouter(Of<T>());
        if (screen) ReportScreenWithoutRouter(*screen);
        return nullptr;
    }
    DataRouter<T>* TryGetRouter() const { return TryGetSceneDataRouter(GetSceneName()); }

protected:
    virtual void OnDataChanged() = 0;  // also once at the start

    void OnStart() override {
        Router = TryGetRouter();
        if (!Router) return GiveUp();
        _changes = Router->OnDataChanged.Subscribe([this] { OnDataChanged(); });
        OnDataChanged();
    }

    DataRouter<T>* Router = nullptr;  // lives as long as the screen

private:
    Subscription _changes;
};

}  // namespace Vantrell::Game
