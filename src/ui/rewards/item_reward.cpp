/*
 * Opens the reward screen and leads it through everything there is to show. Prewarm opens it while
 * the answer is still awaited, Load brings the rewards, and either may come before the scene has
 * started; until then RewardOpening, kept in the world's state, holds what has arrived.
 * ShowRewards adds operations to one list and starts Present once. Present takes each operation
 * through chest and cards, with a summary after the last if one was asked for, and then unloads
 * the scene. Continue passes taps and timeouts on to the stage on show.
 */
#include "ui/rewards/item_reward.h"

#include <optional>

#include "app/audio/music.h"
#include "app/online/reveals.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "foundation/log.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "ui/rewards/chest.h"
#include "ui/rewards/product_view.h"
#include "ui/rewards/summary_view.h"

namespace Vantrell::Game {

namespace {

constexpr float SecondsToWaitForRewards = 5;

// What is known of one opening of the screen, from the moment at which it is asked for.
struct RewardOpening {
    Ref<ItemReward> Screen;                // once it has started
    std::vector<UnpackOperation> Waiting;  // for that start
    bool ShowSummary = false;
    bool HasRewards = false;
    std::optional<Request> PrewarmRequest;
    float SecondsWaited = 0;
};

RewardOpening& OpenRewardScreen() {
    auto& opening = InWorld<RewardOpening>();
    // The record is wiped only when Load returns true. Otherwise it is kept, so that rewards which
    // follow a Prewarm find the screen that is already there.
    if (SceneManager::Load(Scene::ItemReward)) opening = {};
    return opening;
}

}  // namespace

const ObjectType<ItemReward> ItemReward::Type{
    "ItemReward",
    BaseScene::Type,
    Required<&ItemReward::_chestSetter>(),
    Required<&ItemReward::_containerView>(),
    Required<&ItemReward::_productView>(),
    Required<&ItemReward::_summaryView>(),
    Required<&ItemReward::_waiting>(),
    Required<&ItemReward::OwnsEverythingInChestText>(),
    Field<&ItemReward::_autoAdvanceTime>(),
    Operation<&ItemReward::Continue>(),
};

// Opening

void ItemReward::Prewarm(const Request& request) {
    if (!IsToBeRevealed(request)) return;
    RewardOpening& opening = OpenRewardScreen();
    opening.PrewarmRequest = request;
    // A further Prewarm for the same opening gets the full waiting time again.
    opening.SecondsWaited = 0;
}

bool ItemReward::InPrewarmWithRequest(const Request& request) {
    const auto& opening = InWorld<RewardOpening>();
    // False as soon as rewards have come, so a request that fails later can't close a screen that
    // is presenting them.
    return SceneManager::IsSceneLoaded(Scene::ItemReward) && !opening.HasRewards && opening.PrewarmRequest &&
           opening.PrewarmRequest->As<void>() == request.As<void>();
}

void ItemReward::Load(int containerId, const ItemCounts& rewardMap, bool showSummary, int unpackOperationStatusCode) {
    Load({{containerId, unpackOperationStatusCode, rewardMap}}, showSummary);
}

void ItemReward::Load(const std::vector<UnpackOperation>& unpackOperations, bool showSummary) {
    RewardOpening& opening = OpenRewardScreen();
    opening.HasRewards = true;
    if (opening.Screen) return opening.Screen->ShowRewards(unpackOperations, showSummary);
    // Several loads before the start pile up in order, and one that wants a summary is enough to
    // get it.
    opening.Waiting.insert(opening.Waiting.end(), unpackOperations.begin(), unpackOperations.end());
    opening.ShowSummary |= showSummary;
}

void ItemReward::OnStart() {
    // Each card gets its full time, also after one that was left by its own button.
    _nextItem = _productView->OnItemIndexChangedEvent.Subscribe([this](int, int) { _activeTime = 0; });
    auto& opening = InWorld<RewardOpening>();
    opening.Screen = this;
    // With nothing but a Prewarm so far, the screen goes on waiting; Load will then find it
    // through Screen.
    if (opening.HasRewards) ShowRewards(std::exchange(opening.Waiting, {}), opening.ShowSummary);
}

void ItemReward::OnFrame() {
    auto& opening = InWorld<RewardOpening>();
    // The time limit applies only until rewards are there.
    if (opening.HasRewards) return;
    opening.SecondsWaited += FrameTime::Now().Step;
    if (opening.SecondsWaited > SecondsToWaitForRewards) SceneManager::Unload(Scene::ItemReward);
}

void ItemReward::ErrorCallback(const Request* request, const Response&) {
    if (!request || !InPrewarmWithRequest(*request)) return;
    Core::Log::Loggers::Game.Error("ItemReward ErrorCallback for Prewarm request");
    SceneManager::Unload(Scene::ItemReward);
}

// Presenting

void ItemReward::ShowRewards(const std::vector<UnpackOperation>& unpackOperations, bool showSummary) {
    // Added before the check below, so that operations arriving during the presentation join the
    // list Present is walking through. Starting it twice would have two routines move the same
    // index.
    _unpackOperations.insert(_unpackOperations.end(), unpackOperations.begin(), unpackOperations.end());
    _showSummary |= showSummary;
    if (std::exchange(_hasStartedShowingRewards, true)) return;
    if (auto* music = QelmMusicController::Get()) music->ReduceVolumeWhileInItemRewardScene();
    _waiting->SetActive(false);
    StartRoutine(Present());
}

Routine ItemReward::Present() {
    // The first operation that no summary has covered yet.
    int firstOfSummary = 0;
    // The count is read anew each round, which is how late operations get their turn.
    for (; _unpackIndex < CountOperations(); ++_unpackIndex) {
        SetUnpackOperation();

        _activeView = _containerView;
        // Show returns false for what isn't a loot chest, and the cards come at once.
        if (_containerView->Show(_data)) co_await Until([this] { return _containerView->Finished(); });

        _activeView = _productView;
        _productView->Show(_data);
        while (!_productView->Finished()) {
            co_await NextFrame();
            const bool waits = _productView->OffersSomething() || ModalDialogue::IsShowing();
            // A button on offer or an open dialogue sets the clock back to zero instead of halting
            // it, so the full time runs again afterwards.
            _activeTime = waits ? 0 : _activeTime + FrameTime::Now().Step;
            if (_activeTime >= _autoAdvanceTime) Continue();
        }
        OnSeen.Raise(_unpackOperations[_unpackIndex]);

        // The flag is cleared only at the last operation known so far. After a summary of
        // operations 0 to 2 the next would begin at 3, and operations added meanwhile get one only
        // if their own load asks for it.
        if (_unpackIndex + 1 < CountOperations() || !std::exchange(_showSummary, false)) continue;
        _activeView = _summaryView;
        _containerView->GetObject()->SetActive(false);
        _summaryView->Show(GetSummaryData(std::exchange(firstOfSummary, _unpackIndex + 1)));
        co_await Until([this] { return _summaryView->Finished(); });
    }
    SceneManager::Unload(Scene::ItemReward);
}

void ItemReward::SetUnpackOperation() {
    for (RewardView* stage : std::initializer_list<RewardView*>{_containerView, _productView, _summaryView}) {
        stage->FullReset();
        stage->GetObject()->SetActive(false);
    }
    const UnpackOperation& operation = _unpackOperations[_unpackIndex];
    _data = {operation.UnpackedProductId, operation.Rewards};
    OwnsEverythingInChestText->SetActive(operation.StatusCode == UnpackOperation::OwnsEverythingInPool &&
                                         operation.Rewards.size() == 1);
    // Must come before the container view is shown, which plays the entry on the figure placed
    // here.
    _chestSetter->Set(_data.ContainerId);
}

// What several operations gave stands side by side, and isn't added up.
ItemRewardData ItemReward::GetSummaryData(int firstIndex) const {
    // A single operation keeps its container; a summary of several names none.
    if (firstIndex == _unpackIndex) return _data;
    ItemRewardData summary;
    for (int i = firstIndex; i <= _unpackIndex; ++i) {
        for (const auto& [productId, quantity] : _unpackOperations[i].Rewards)
            summary.Items.push_back({productId, quantity});
    }
    return summary;
}

void ItemReward::Continue() {
    _activeTime = 0;
    if (_activeView) _activeView->Continue();
}

int ItemReward::GetRewardedUpToIndex(int productId, int exclusiveIndex) const {
    int sum = 0;
    // The index itself isn't counted, and one past the end is cut to the number of operations, so
    // it gives the whole sum.
    for (int i = 0; i < std::min(exclusiveIndex, CountOperations()); ++i) {
        const ItemCounts& rewards = _unpackOperations[i].Rewards;
        if (rewards.contains(productId)) sum += rewards.at(productId);
    }
    return sum;
}

}  // namespace Vantrell::Game
