// A preview shows one state of a screen with made-up data. They stand beside the screen's tests, in NAME_previews.cpp:
//   const Previews shopPreviews{
//       {"Shop/Typical", [](TestGame& game) { game.Open("Shop"); }},
//       {"Shop/TopOff", [](TestGame& game) { ShowPreview("Shop/Typical", game); game.Tap("Hat"); }},
//   };
// The viewer shows them, the layout check goes through all, and a test may begin with one.
#pragma once

#include <functional>
#include <map>
#include <stdexcept>
#include <utility>
#include <vector>

#include "support/screens/test_game.h"

namespace Vantrell::Game {

struct Preview {
    std::string Name;
    std::function<void(TestGame& game)> Open;
    double Seconds = 1.5;  // that pass afterwards, until all has popped in
};

class Previews {
public:
    using List = std::vector<Preview>;

    Previews(std::initializer_list<Preview> previews) { Add(previews); }
    // A list that follows the data is made when it is needed, since files are only found then.
    explicit Previews(List (*make)()) { Waiting().push_back(make); }

    static std::vector<std::string> GetNames() {
        std::vector<std::string> names;
        for (const auto& [name, preview] : All()) names.push_back(name);
        return names;
    }
    static const Preview& Find(const std::string& name) {
        const auto preview = All().find(name);
        if (preview == All().end()) throw std::runtime_error("There is no preview " + name);
        return preview->second;
    }

private:
    using ByName = std::map<std::string, Preview>;

    static void Add(const List& previews) {
        for (const Preview& preview : previews) {
            if (!Known().emplace(preview.Name, preview).second) throw std::logic_error("Two previews: " + preview.Name);
        }
    }
    static const ByName& All() {
        for (const auto make : std::exchange(Waiting(), {})) Add(make());
        return Known();
    }
    static ByName& Known() {
        static ByName known;
        return known;
    }
    static std::vector<List (*)()>& Waiting() {
        static std::vector<List (*)()> waiting;
        return waiting;
    }
};

inline void ShowPreview(const std::string& name, TestGame& game) {
    const Preview& preview = Previews::Find(name);
    preview.Open(game);
    game.RunFor(preview.Seconds);
}

}  // namespace Vantrell::Game
