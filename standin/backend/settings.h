// What the local server reads at its start: where it listens, and the rules that no client knows.
// Loading throws a std::runtime_error that names file and field.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "economy/rules.h"
#include "model/account/local_experiments.h"
#include "model/config/server_ports.h"
#include "model/social/clan_records.h"
#include "standin/common/match_file.h"

namespace Vantrell::Game::Backend {

using Ports = ServerPorts;  // 0 is any free one

struct ResidentClan {
    std::string Name, Motd;
    bool Open = false;
    int TrophiesRequired = 0;
    std::vector<ClanTags> Tags;
    std::vector<int> Emblem;  // in the order of its fields

    static constexpr auto Fields() {
        return FieldList(Field<&ResidentClan::Name>(), Field<&ResidentClan::Motd>(), Field<&ResidentClan::Open>(),
                         Field<&ResidentClan::TrophiesRequired>(), Field<&ResidentClan::Tags>(),
                         Field<&ResidentClan::Emblem>());
    }
};

struct ResidentRules {
    std::vector<std::string> Names;  // from the weakest to the best
    int MostTrophies = 0;
    int OnlinePercent = 0;
    int MostElitesPointsADay = 0, MostMedalsADay = 0;
    std::vector<ResidentClan> Clans;                            // likewise
    std::map<std::string, std::vector<std::string>> ChatLines;  // by the English name of the language

    static constexpr auto Fields() {
        return FieldList(Field<&ResidentRules::Names>(), Field<&ResidentRules::MostTrophies>(),
                         Field<&ResidentRules::OnlinePercent>(), Field<&ResidentRules::MostElitesPointsADay>(),
                         Field<&ResidentRules::MostMedalsADay>(), Field<&ResidentRules::Clans>(),
                         Field<&ResidentRules::ChatLines>());
    }
};

struct WorldRules {
    static constexpr std::string_view DefaultPath = "standin/world.json";
    static WorldRules Load(std::string_view path = DefaultPath);

    Game::Economy::Rules Economy;
    ItemCounts Purse;        // that an account begins with
    ItemCounts WelcomeGift;  // in its inbox
    int RenameCooldownHours = 0, ReportsADay = 0, DeletionDays = 0;
    int MaxFriends = 0;
    std::vector<std::string> ForbiddenWords;  // in names; in small letters
    std::vector<int> BotDifficultyByRank;     // of the best human's animal today; the last holds for all above
    ResidentRules Residents;
    std::vector<Experiment> Experiments;

    static constexpr auto Fields() {
        return FieldList(Field<&WorldRules::Economy>(), Field<&WorldRules::Purse>(), Field<&WorldRules::WelcomeGift>(),
                         Field<&WorldRules::RenameCooldownHours>(), Field<&WorldRules::ReportsADay>(),
                         Field<&WorldRules::DeletionDays>(), Field<&WorldRules::MaxFriends>(),
                         Field<&WorldRules::ForbiddenWords>(), Field<&WorldRules::BotDifficultyByRank>(),
                         Field<&WorldRules::Residents>(), Field<&WorldRules::Experiments>());
    }
};

struct Settings {
    static constexpr std::string_view DefaultPath = "standin/local_server.json";
    static Settings Load(std::string_view path = DefaultPath);  // with the shipped rules and finish times

    std::string Address = "127.0.0.1";
    std::string AnnouncedAddress = "127.0.0.1";  // where players are sent for races and parties
    Backend::Ports Ports;

    // These aren't in the file.
    WorldRules Rules;
    StandIn::FinishTimes FinishTimes;
    std::filesystem::path DataFolder;  // without one, nothing outlasts the server
    bool ObeysTesters = false;

    static constexpr auto Fields() {
        return FieldList(Field<&Settings::Address>(), Field<&Settings::AnnouncedAddress>(), Field<&Settings::Ports>());
    }
};

}  // namespace Vantrell::Game::Backend
