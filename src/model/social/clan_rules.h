// What a clan may be called, what it may ask of its members, and who may join it. Client and local server both judge by
// these.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "model/social/clan_records.h"

namespace Vantrell::Game {

// Keeps ASCII letters and digits, and one space for each run of white space, also at the ends.
std::string CleanClanName(std::string_view typed);
// A clean name of 3 to 15 letters and digits, with neither too many digits nor too many W.
bool IsValidClanName(std::string_view name);
bool AreValidClanTags(std::span<const ClanTags> tags);

// Within what a player can have with all animals. Nothing for a text that is no number.
std::optional<int> ReadTrophyRequirement(std::string_view typed);

struct ClanDoor {
    bool IsOpen = false;
    int TrophiesRequired = 0;
    int Members = 0;
};

struct ClanApplicant {
    bool HasUnlockedClans = true;
    bool IsMember = false;  // of this clan
    bool IsInAClan = false;
    bool IsInvited = false;
    int Trophies = 0;
};

enum class JoinRefusal { NotUnlocked, AlreadyMember, InAnotherClan, TooFewTrophies, Full, Closed };

// The first reason that applies. An invitation only counts where the clan is closed.
std::optional<JoinRefusal> FindJoinRefusal(const ClanDoor& clan, const ClanApplicant& player);

}  // namespace Vantrell::Game
