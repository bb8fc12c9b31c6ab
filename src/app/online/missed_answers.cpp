/*
 * Remembers requests whose answers the player hasn't seen yet, and settles them at the next login.
 * AwaitReveal stores a request in the preferences and EndReveal removes it, so the list outlasts
 * the app. AskForMissedAnswers names the stored ones to the server, and HearMissedAnswers sorts
 * them into answered and never carried out.
 */
#include "app/online/missed_answers.h"

#include <map>
#include <string>
#include <utility>

#include "app/online/answer_events.h"
#include "app/online/reveals.h"
#include "foundation/json/read_json.h"
#include "foundation/log.h"
#include "model/account/player_account.h"
#include "model/messages/authentication.h"
#include "model/messages/request_maps.h"
#include "model/preference.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

using UnseenRequests = std::map<int, std::string>;  // by their numbers

// The player's id is part of the key, so accounts on one device don't mix.
std::string KeyOfUnseen() { return "unseenAnswers " + Storage::Account->PlayerId(); }

UnseenRequests ReadUnseen() { return ReadPreference<UnseenRequests>(KeyOfUnseen()); }

void KeepUnseen(const UnseenRequests& unseen) {
    if (unseen.empty()) return Current<Preferences>().DeleteKey(KeyOfUnseen());
    WritePreference(KeyOfUnseen(), unseen);
}

struct NamedAnswers {
    std::vector<int> Numbers;  // by the last login
};

}  // namespace

void AwaitReveal(const Request& sent) {
    // Without a number no answer could be matched to the request later.
    if (!sent.SequenceNumber || !CanBringSomething(sent)) return;
    UnseenRequests unseen = ReadUnseen();
    unseen[*sent.SequenceNumber] = sent.Serialize();
    KeepUnseen(unseen);
}

void EndReveal(int requestNumber) {
    // Writes only if something was removed, so ending a request twice does no harm.
    if (UnseenRequests unseen = ReadUnseen(); unseen.erase(requestNumber) > 0) KeepUnseen(unseen);
}

std::optional<std::vector<int>> AskForMissedAnswers() {
    std::vector<int>& numbers = InWorld<NamedAnswers>().Numbers;
    numbers.clear();
    for (const auto& [number, request] : ReadUnseen()) numbers.push_back(number);
    return numbers.empty() ? std::nullopt : std::optional(numbers);
}

void HearMissedAnswers(const AuthenticationResponse& login) {
    UnseenRequests missed;
    for (const int number : std::exchange(InWorld<NamedAnswers>().Numbers, {})) {
        // Read afresh, because a request may have ended since the login was sent. If 3, 5 and 7
        // were named and 5 has ended, only 3 and 7 are looked at.
        if (auto request = ReadUnseen().extract(number)) missed.insert(std::move(request));
    }
    for (const RawJson& text : login.MissedAnswers) {
        try {
            const Response answer = RequestMaps::Normal.Parse(text.json);
            // Extracting takes the request off the list, so an answer that comes twice is revealed
            // once.
            if (const auto request = missed.extract(answer.SequenceNumber))
                RevealMissed(ReadBringer(request.mapped()), answer);
        } catch (const JsonError& error) {
            Core::Log::Loggers::NetworkSocial.Error("Parse error of a missed answer: {0}", error.what());
        }
    }
    // What is left got no answer: with one for 3 only, 7 is ended here and reported. It is ended
    // first, so the handlers no longer find it stored.
    for (const auto& [number, request] : missed) {
        EndReveal(number);
        AnswerEvents::OnNeverCarriedOut.Raise(ReadBringer(request));
    }
}

}  // namespace Vantrell::Game
