// The season in force, as a bundle that each game fetches after it has signed in. All else that a game reads ships with
// it, and so does a season for who can't fetch this one.
#pragma once

#include <map>
#include <string>
#include <string_view>

namespace Vantrell::Game::Backend {

class PublishedSeason {
public:
    const std::string& Hash();                             // of today's; empty where there is none
    const std::string* Find(std::string_view path) const;  // such as "/config/HASH.zip"; null for any other

private:
    int _passId = 0;
    std::string _hash;
    std::map<std::string, std::string, std::less<>> _archives;  // by path; who signed in just before a change asks late
};

}  // namespace Vantrell::Game::Backend
