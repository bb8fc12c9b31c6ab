// A name that somebody else has chosen. Labels put names into rich text as they are, so one that is read from a message
// loses its tags: nobody can write in giant red letters on another player's screen.
#pragma once

#include <string>
#include <string_view>

#include "foundation/json/forms.h"

namespace Vantrell::Game {

std::string WithoutTags(std::string_view name);

struct ForeignName : std::string {
    using std::string::string;
    using std::string::operator=;
    ForeignName(std::string name) : std::string(std::move(name)) {}
};

}  // namespace Vantrell::Game

template <>
struct Vantrell::JsonForm<Vantrell::Game::ForeignName> {
    static std::string To(const Game::ForeignName& name) { return name; }
    static Game::ForeignName From(const std::string& name) { return Game::WithoutTags(name); }
};
