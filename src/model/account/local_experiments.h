// Experiments as their authors define them, and how a player falls into one of their groups: by a hash of the player's
// id, which client and servers compute alike. Testers can force a group.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "model/account/experiments.h"

namespace Vantrell::Game {

struct Criteria {
    bool NewUser = false;
    static constexpr auto Fields() { return FieldList(Field("new_user", &Criteria::NewUser)); }
};

struct Experiment {
    const std::string& Salt() const { return _salt ? *_salt : Id; }
    static int GetGroupIndex(std::string_view experimentSalt, std::string_view playerId);  // from 0 to 99
    const Group& GetGroup(std::string_view playerId) const;  // throws std::runtime_error where no group has the index

    std::string Id;
    std::optional<std::string> _salt;
    std::vector<Group> Groups;
    Game::Criteria Criteria;  // only servers judge them
    bool HasConfigChanges = false;

    static constexpr auto Fields() {
        return FieldList(Field("id", &Experiment::Id), Field("salt", &Experiment::_salt),
                         Field("groups", &Experiment::Groups), Field("criteria", &Experiment::Criteria),
                         Field("hasConfigChanges", &Experiment::HasConfigChanges));
    }
};

// A group is named by its place among the experiment's groups.
struct ExperimentOverrides {
    static std::optional<int> TryGetGroup(std::string_view experimentName);
    static void SetGroupOverride(std::string_view experimentName, int groupIndex);
    static void WipeGroupOverride(std::string_view experimentName);
};

}  // namespace Vantrell::Game
