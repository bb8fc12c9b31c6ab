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

#include "support/screens/test_game.h"

namespace Vantrell::Game {

struct Preview {
    std::string Name;
    std::function<void(TestGame& game)> Open;
    double Seconds = 1.5;  // that pass afterwards, until all has popped in
};

class Previews {
public:
    Previews(std::initializer_list<Preview> previews) {
        for (const Preview& preview : previews) {
            if (!All().emplace(preview.Name, preview).second) throw std::logic_error("Two previews: " + preview.Name);
        }
    }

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
    static std::map<std::string, Preview>& All() {
        static std::map<std::string, Preview> all;
        return all;
    }
};

inline void ShowPreview(const std::string& name, TestGame& game) {
    const Preview& preview = Previews::Find(name);
    preview.Open(game);
    game.RunFor(preview.Seconds);
}

}  // namespace Vantrell::Game
