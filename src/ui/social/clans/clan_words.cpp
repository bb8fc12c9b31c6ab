/*
 * Turns ranks, tags, refusals and feed events into text terms; of these functions only ClanTagLine
 * translates by itself. DescribeClanEvent joins three separate readings of one event: the name it
 * is about, the term of its sentence, and the parameters that fill the sentence. The arguments of
 * an event are strings whose places depend on its type, so each reading picks its own. A missing
 * argument or a number out of range ends in a fallback or an empty term.
 */
#include "ui/social/clans/clan_words.h"

#include "foundation/format.h"
#include "foundation/services/text_lookup.h"
#include "foundation/text/numbers.h"
#include "foundation/text/unicode.h"
#include "foundation/text/whitespace.h"
#include "model/account/player_account.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "widgets/labels/player_words.h"

namespace Vantrell::Game {

namespace {

// Indexed by the number of the ClanRank, both for terms and for the ranks that events carry as
// text, so the order must stay that of the enum.
constexpr const char* rankNames[] = {"MEMBER", "RECRUITER", "OFFICER", "COLEADER", "LEADER"};
// From ClanEventType::Create on.
constexpr const char* eventNames[] = {
    "CREATE",           "JOIN",          "LEAVE",           "KICK",        "PROMOTE",
    "DEMOTE",           "LEVELUP",       "MESSAGEOFTHEDAY", "CHANGESTATE", "PLAYERLEVELUP",
    "PLAYERGOTNEWITEM", "PLAYERLEAGUEUP"};

// A missing argument reads like an empty one, which spares the callers a null check.
std::string ArgumentOf(const ClanEvent& event, int index) {
    const std::string* argument = event.TryGetArgument(index);
    return argument ? *argument : "";
}

// Nothing unless it is a number below the count.
std::optional<size_t> ReadIndex(std::string_view text, size_t count) {
    const auto index = ParseNumber<size_t>(text);
    return index && *index < count ? index : std::nullopt;
}

// The fallback passes untouched, so it can be a term such as CLANS/SOMEBODY, while a player's name
// goes through VerbatimName.
std::string NameOr(const char* fallback, std::string_view name) { return name.empty() ? fallback : VerbatimName(name); }

// What the player of argument 0 is called now, or else was called then.
std::string GetMainUsername(const ClanEvent& event) {
    const bool isNewRank = event.Type == ClanEventType::Promote || event.Type == ClanEventType::Demote;
    if (!isNewRank && event.Type != ClanEventType::Join && event.Type != ClanEventType::Leave) return "";
    const std::string playerId = ArgumentOf(event, 0);
    // A change of rank carries the name in argument 3, since argument 2 is the rank; joining and
    // leaving carry it in argument 1. The lines below replace it by a newer name where one is
    // known, the account's own last.
    std::string name = ArgumentOf(event, isNewRank ? 3 : 1);
    if (const auto member = Storage::Clan->GetClanMember(playerId)) name = member->Username;
    // Without the check for an empty id, an event that lacks its argument could match an account
    // whose id is empty too.
    if (!playerId.empty() && playerId == Storage::Account->PlayerId()) name = Storage::Account->Username();
    return NameOr("CLANS/SOMEBODY", name);
}

std::string GetChangeTerm(const ClanEvent& event) {
    constexpr const char* changes[] = {"", "TROPHIES", "TAGS", "LANGUAGE"};
    // Argument 1 numbers what was changed: "2" gives CLANS/ACTIVITY_DETAILS_CHANGED_TAGS. Number 0
    // has no word of its own, because its term depends on the new value in argument 2: "True"
    // gives OPEN, and anything but true or false gives no term.
    const auto what = ReadIndex(ArgumentOf(event, 1), std::size(changes));
    std::string change = what ? changes[*what] : "";
    if (what == 0u) {
        const std::string isOpen = ToLowerAscii(ArgumentOf(event, 2));
        change = isOpen == "true" ? "OPEN" : isOpen == "false" ? "CLOSED" : "";
    }
    return change.empty() ? "" : "CLANS/ACTIVITY_DETAILS_CHANGED_" + change;
}

std::string GetEventTerm(const ClanEvent& event) {
    if (event.Type == ClanEventType::ChangeState) return GetChangeTerm(event);
    // A type of 0 wraps round to the largest size_t here, so the one comparison below rejects it
    // along with types past the end.
    const size_t index = static_cast<size_t>(event.Type) - 1;
    return index < std::size(eventNames) ? Format("CLANS/ACTIVITY_{0}", eventNames[index]) : "";
}

TermParameters GetEventParameters(const ClanEvent& event) {
    switch (event.Type) {
        case ClanEventType::Create:
            return {{"NAME", NameOr("?", ArgumentOf(event, 1))}};
        case ClanEventType::Kick:
            return {{"NAME", NameOr("?", ArgumentOf(event, 0))}, {"NAME2", NameOr("?", ArgumentOf(event, 2))}};
        case ClanEventType::Promote:
        case ClanEventType::Demote: {
            const auto rank = ReadIndex(ArgumentOf(event, 2), std::size(rankNames));
            // A rank that can't be read as a known number is shown as it was sent, or as "?" if
            // there is none.
            return {{"RANK", rank ? ClanRankTerm(static_cast<ClanRank>(*rank)) : NameOr("?", ArgumentOf(event, 2))}};
        }
        default:
            return {};
    }
}

}  // namespace

std::string ClanRankTerm(ClanRank rank) {
    // A negative number becomes a huge index, so it too falls back to the first name.
    const auto index = static_cast<size_t>(rank);
    return Format("CLANS/RANK_{0}", rankNames[index < std::size(rankNames) ? index : 0]);
}

std::string ClanTypeTerm(bool isOpen) { return isOpen ? "CLANS/CLAN_TYPE_OPEN" : "CLANS/CLAN_TYPE_CLOSED"; }
std::string ClanLanguageTerm(std::string_view language) {
    return "SHARED/LANGUAGE_" + ToUpperAscii(std::string(language));
}
std::string ClanTagTerm(ClanTags tag) { return Format("CLANS/CLAN_TAG_{0}", tag); }

std::string ClanRefusalTerm(JoinRefusal refusal) {
    // The refusal's number picks the term, so the order must match JoinRefusal, and a new value
    // there needs an entry here.
    constexpr const char* terms[] = {"CLANS/FLOATING_CLAN_NOT_UNLOCKED", "CLANS/FLOATING_CLAN_ALREADY_MEMBER",
                                     "CLANS/FLOATING_ALREADY_IN_CLAN",   "CLANS/FLOATING_CLAN_REQ_TROPHIES",
                                     "CLANS/FLOATING_CLAN_FULL",         "CLANS/FLOATING_CLAN_REQ_CLOSED"};
    return terms[static_cast<size_t>(refusal)];
}

std::string ClanDoorTerm(std::optional<JoinRefusal> refusal) {
    if (refusal == JoinRefusal::AlreadyMember) return "SHARED/JOINED";
    if (refusal == JoinRefusal::Full) return "CLANS/IS_FULL";
    // The other refusals still show the button as one to join with, as does having no refusal.
    return refusal == JoinRefusal::Closed ? ClanTypeTerm(false) : "CLANS/JOIN";
}

std::string ClanTagLine(std::span<const ClanTags> tags) {
    std::string line;
    for (const ClanTags tag : tags) {
        if (const auto word = Current<TextLookup>().Translate(ClanTagTerm(tag))) line += *word + ' ';
    }
    // Each word brings a space after it, and the last one has to go.
    return Utils::StringUtils::Trim(line);
}

ClanEventWords DescribeClanEvent(const ClanEvent& event) {
    return {GetMainUsername(event), GetEventTerm(event), GetEventParameters(event)};
}

// Shortened first: a cut made after Verbatim could fall within the markup that it adds.
std::string ShownMotd(std::string_view text) { return Verbatim(Shortened(text, 200, 4)); }

}  // namespace Vantrell::Game
