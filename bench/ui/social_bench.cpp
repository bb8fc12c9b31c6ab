// Long lists of the social screens, in processor time: a frame in which a fast swing brings a new row into sight, with
// and without painting it, and what opening a screen or a piece of news costs.
#include <benchmark/benchmark.h>
#include <ctime>
#include <optional>

#include "platform/lists/recycling_list.h"
#include "platform/window/window.h"
#include "ui/friends/social_players.h"

namespace Vantrell::Game {

namespace {

constexpr int rowCount = 500;

std::string SomeChatLine(int number) {
    std::string line = "Race " + std::to_string(number) + "?";
    for (int i = 0; i < number % 5; ++i) line += " I have a new hat, and it is a fast one.";
    return line;
}

void ShowManyFriends(TestGame& game) {
    std::vector<Friend> friends;
    for (int i = 0; i < rowCount; ++i)
        friends.push_back(
            SomePlayer("Runner" + std::to_string(i * 7919 % 1000), i, static_cast<PlayerOnlineState>(i % 8)));
    SignInWithFriends(game, friends);
    OpenSocial(game, SocialCategory::Friends);
}

void ShowLongPartyChat(TestGame& game) {
    JoinUsualParty(SignInWithFriends(game));
    for (int i = 0; i < rowCount; ++i) SayInPartyChat(i % 3 ? "7" : FakeServers::PlayerId, SomeChatLine(i));
    OpenChat(game);
}

void ShowLongClanChat(TestGame& game) {
    FakeServers& server = SignInWithFriends(game);
    JoinUsualClan();
    OpenChat(game);
    std::vector<ClanChat> lines;
    for (int i = 0; i < rowCount; ++i) lines.push_back(ClanLine("7", "Clover", SomeChatLine(i), i));
    server.Answer<GetClanChatRequest>(GetClanChatResponse{lines});
}

// From end to end, a row a frame.
void Scroll(benchmark::State& state, void (*show)(TestGame&), const char* path) {
    std::optional<Window> window;
    if (state.range(0)) window.emplace(WindowOptions{.title = "Bench", .width = 1280, .height = 720, .isHidden = true});
    TestGame game;
    game.Resize(1280, 720);
    game.World.Screen.HasPicture = window.has_value();
    show(game);
    game.Settle();
    auto& list = *game.Find(path)->GetComponent<RecyclingList>();
    for (int i = 0; i < 5; ++i) {  // the driver compiles its shaders
        list.ScrollTo(i);
        game.RunFrames(1);
        if (window) window->Present();
    }
    int row = 0;
    std::clock_t worst = 0;
    for (auto _ : state) {
        const std::clock_t start = std::clock();
        list.ScrollTo(row++);
        game.RunFrames(1);
        if (window) window->Present();
        worst = std::max(worst, std::clock() - start);
    }
    state.counters["worst_ms"] = 1000.0 * static_cast<double>(worst) / CLOCKS_PER_SEC;
}

void EachRowOnce(benchmark::internal::Benchmark* run) {
    run->ArgName("painted")->DenseRange(0, 1)->Iterations(rowCount)->MeasureProcessCPUTime();
    run->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(Scroll, Friends, ShowManyFriends, "Own/List")->Apply(EachRowOnce);
BENCHMARK_CAPTURE(Scroll, PartyChat, ShowLongPartyChat, "PartyPage/Lines")->Apply(EachRowOnce);
BENCHMARK_CAPTURE(Scroll, ClanChat, ShowLongClanChat, "ClanPage/Lines")->Apply(EachRowOnce);

void Reopen(benchmark::State& state, void (*show)(TestGame&), Scene scene) {
    TestGame game;
    show(game);
    for (auto _ : state) {
        SceneManager::Unload(scene);
        game.RunFrames(1);
        SceneManager::Load(scene);
        game.RunFrames(1);
    }
}
BENCHMARK_CAPTURE(Reopen, Friends, ShowManyFriends, Scene::Friends)->Iterations(20)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Reopen, PartyChat, ShowLongPartyChat, Scene::Chat)->Iterations(20)->Unit(benchmark::kMillisecond);

void FriendChanges(benchmark::State& state) {
    TestGame game;
    ShowManyFriends(game);
    for (auto _ : state) {
        Storage::Friends->Friends.ForceNotifyChanged();
        game.RunFrames(1);
    }
}
BENCHMARK(FriendChanges)->Iterations(100)->Unit(benchmark::kMillisecond);

void PartyLineComes(benchmark::State& state) {
    TestGame game;
    ShowLongPartyChat(game);
    for (auto _ : state) {
        SayInPartyChat("7", SomeChatLine(2));
        game.RunFrames(1);
    }
}
BENCHMARK(PartyLineComes)->Iterations(100)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace Vantrell::Game
