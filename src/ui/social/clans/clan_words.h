// How the screens put a clan's ranks, tags, terms and events into words.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "model/social/clan_rules.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

std::string ClanRankTerm(ClanRank rank);  // that of a member for a number that is no rank
std::string ClanTypeTerm(bool isOpen);
std::string ClanLanguageTerm(std::string_view language);
std::string ClanTagTerm(ClanTags tag);
std::string ClanRefusalTerm(JoinRefusal refusal);
std::string ClanDoorTerm(std::optional<JoinRefusal> refusal);  // on the button that joins
std::string ClanTagLine(std::span<const ClanTags> tags);       // translated; those without a translation are left out

// An event of the feed, but for a message of the day, which is shown as it was written.
struct ClanEventWords {
    std::string Name;  // whom it is about; none where the sentence says it
    std::string Term;  // none for what this version doesn't know
    TermParameters Parameters;
};
ClanEventWords DescribeClanEvent(const ClanEvent& event);

std::string ShownMotd(std::string_view text);  // as markup, and no longer than a label should lay out

}  // namespace Vantrell::Game
