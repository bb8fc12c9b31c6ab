// Whatever an entry point says, to whichever screen: the game may refuse it, but goes on.
// Each run belongs to its seed. ANSWERS_SEED=7 plays that one; ANSWERS_MINUTES=60 plays new ones for so long.
#include <chrono>
#include <cstdlib>
#include <gmock/gmock.h>
#include <iostream>
#include <nlohmann/json.hpp>
#include <random>

#include "model/messages/request_maps.h"
#include "support/fake_servers.h"
#include "support/log_capture.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

using Json = nlohmann::ordered_json;

int ReadNumber(const char* variable, int otherwise) {
    const char* text = std::getenv(variable);
    return text ? std::atoi(text) : otherwise;
}

// Makes up answers of any type. It tries values until they fit the record, which then shows what it has inside.
class Babbler {
public:
    explicit Babbler(int seed) : _chance(static_cast<unsigned>(seed)) {}

    int Next(size_t count) { return static_cast<int>(_chance() % count); }

    std::string Say() {
        const auto rows = RequestMaps::Normal.GetRows();
        Json answer = {{"m", rows[Next(rows.size())].Type.Number}};
        answer = Reread(answer);
        for (int tries = 0; tries < 40; ++tries) {
            Json changed = answer;
            Change(*std::next(changed.begin(), Next(changed.size())));
            changed["m"] = answer["m"];
            changed["sq"] = Next(4) == 0 ? 0 : Next(30);  // many are taken for answers to what was really asked
            changed["r"] = Next(8) == 0 ? Next(150) : 0;
            try {
                answer = Reread(changed);
            } catch (const JsonError&) {
                // It doesn't fit.
            }
        }
        return answer.dump();
    }

private:
    // With all that the record has, also what is still absent.
    static Json Reread(const Json& answer) {
        const Response response = RequestMaps::Normal.Parse(answer.dump());
        Json whole = Json::parse(response.Body.Write(Omit::Nothing));
        whole.update(Json::parse(response.Serialize()), true);
        return whole;
    }

    void Change(Json& value) {
        if (!value.empty() && value.is_structured() && Next(6) > 0)
            return Change(*std::next(value.begin(), Next(value.size())));
        static const std::vector<Json> values = [] {
            const Json all =
                Json::parse(R"([0, 1, 2, 3, 5, -1, 40, 100, 101, 102, 104, 1000, 1001, 3001, 7001, 9001, 13001,
                2147483647, -2147483648, 1700000000000, 0.5, true, false, null, "", "ann", "<b>Ben", "1000", "quickplay",
                "60000000c0ffee0000000002", {}, [], [{}], [{}, {}], [1000, 7001], ["ann", "ben"], {"1000": 1}, {"101": 50},
                {"1": {}}, {"ann": {}}])");
            return std::vector<Json>(all.begin(), all.end());
        }();
        value = values[Next(values.size())];
    }

    std::minstd_rand _chance;
};

void Listen(int seed) {
    Babbler babbler(seed);
    const std::vector<std::string> previews = Previews::GetNames();
    const std::string& preview = previews[babbler.Next(previews.size())];
    std::cerr << "seed " << seed << ' ' << preview << std::endl;
    TestGame game;
    LogCapture log;
    log.Allow({""});
    ShowPreview(preview, game);
    auto* server = dynamic_cast<FakeServers*>(&SocialServer::Instance().GetSockets());
    if (!server) server = &SignIn();
    for (int answers = 0; answers < 60; ++answers) {
        const std::string answer = babbler.Say();
        if (!server->IsOpen(EntryPointPort)) SocialServer::Instance().Connect();
        server->Say(answer);
        game.RunFrames(1 + babbler.Next(3));
    }
}

TEST(Answers, OfAnyKindLeaveEveryScreenRunning) {
    const int first = ReadNumber("ANSWERS_SEED", 1), minutes = ReadNumber("ANSWERS_MINUTES", 0);
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(minutes);
    const int seeds = std::getenv("ANSWERS_SEED") ? 1 : 12;
    for (int seed = first; seed < first + seeds || std::chrono::steady_clock::now() < end; ++seed) Listen(seed);
}

}  // namespace

}  // namespace Vantrell::Game
