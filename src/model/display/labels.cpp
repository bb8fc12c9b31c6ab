#include "model/display/labels.h"

#include <utility>

namespace Vantrell::Utils {

namespace {

template <class Key, size_t Count>
std::string_view TermOf(Key key, const std::pair<Key, std::string_view> (&terms)[Count], std::string_view otherwise) {
    for (const auto& [known, term] : terms) {
        if (known == key) return term;
    }
    return otherwise;
}

bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

}  // namespace

std::string_view Extensions::ToLocalizationTerm(Qelm::GameMode gameMode) {
    using enum Qelm::GameMode;
    return TermOf(gameMode,
                  {{QuickPlay, "GAME_MODE/QUICK_PLAY"},
                   {Elites, "GAME_MODE/COMPETITIVE"},
                   {TwoVsTwo, "GAME_MODE/TWO_VS_TWO"},
                   {CustomGame, "GAME_MODE/CUSTOM"}},
                  "");
}

std::string_view Extensions::ToLocalizationTerm(Game::PlayerOnlineState playerOnlineState) {
    using enum Game::PlayerOnlineState;
    return TermOf(playerOnlineState,
                  {{Online, "SOCIAL/STATE_ONLINE"},
                   {Offline, "SOCIAL/STATE_OFFLINE"},
                   {Playing, "SOCIAL/STATE_PLAYING"},
                   {InParty, "SOCIAL/STATE_IN_PARTY"},
                   {Animals, "SOCIAL/STATE_ANIMALS"},
                   {Customize, "SOCIAL/STATE_CUSTOMIZE"},
                   {Social, "SOCIAL/STATE_SOCIAL"}},
                  "SOCIAL/STATE_UNKNOWN");
}

bool Attributes::LocalizationTermSelectorAttribute::IsValid(std::string_view term) {
    return !IsBlank(term) && term != None;
}

bool Attributes::TextStyleAttribute::IsValid(std::string_view style) { return !IsBlank(style) && style != NoStyle; }

}  // namespace Vantrell::Utils
