/*
 * Keeps each player's unanswered choices in the preferences as a list of serialized requests, and
 * makes them again on demand. SendChoice and RememberChoice add to the list, where a new choice
 * replaces an older one of the same kind and subject; OnAnswer takes out what the server has
 * settled; RepeatUnansweredChoices puts the rest into the model and sends it. The overloads of
 * GetSubject and PutIntoModel say for each kind what counts as the same and how it is applied, and
 * KindsOfChoice picks the overload by the request's record.
 */
#include "app/online/player_choices.h"

#include <algorithm>
#include <array>
#include <vector>

#include "app/online/social_server.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/messages/account.h"
#include "model/messages/animals.h"
#include "model/messages/error_codes.h"
#include "model/messages/friends.h"
#include "model/messages/leagues.h"
#include "model/messages/request_kinds.h"
#include "model/preference.h"
#include "model/social/direct_messages.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

// The kinds of choices. Each has a subject, of whose choices only the newest counts, and a way into the model. That one
// gives false where the player no longer has what was chosen.

int GetSubject(const UpdateSettingsRequest& settings) { return static_cast<int>(settings.Type); }
bool PutIntoModel(const UpdateSettingsRequest& settings) {
    Storage::Account->ReplaceSettings(settings.Type, settings.Value);
    return true;
}

// A constant, so any two icon choices are about the same and the newer one replaces the older.
int GetSubject(const ChangePlayerIconRequest&) { return 0; }
bool PutIntoModel(const ChangePlayerIconRequest& icon) {
    PlayerIcons& icons = Storage::Inventory->Icons;
    if (!icons.HasIcon(icon.IconId)) return false;
    icons.SetActiveIcon(icon.IconId);
    return true;
}

int GetSubject(const SelectAnimalRequest&) { return 0; }
bool PutIntoModel(const SelectAnimalRequest& selection) {
    if (!Storage::Animals->CanRaceWith(selection.AnimalId)) return false;
    Storage::Animals->SetAnimal(selection.AnimalId);
    return true;
}

// Choices for animals 3 and 5 are kept side by side, while a second one for 3 replaces the first.
int GetSubject(const SetOutfitRequest& dressed) { return dressed.AnimalId; }
bool PutIntoModel(const SetOutfitRequest& dressed) {
    if (!Storage::Animals->HasAnimalState(dressed.AnimalId)) return false;
    Qelm::AnimalState& animal = Storage::Animals->Get(dressed.AnimalId);
    animal.powerupSelection = dressed.PowerUpSelection;
    animal.swappablePowerup = dressed.SwappablePowerup;
    Storage::Animals->SetOutfit(dressed.AnimalId, dressed.Outfit);
    return true;
}

int GetSubject(const SetAnimalOutfitRequest& dressed) { return dressed.AnimalId; }
bool PutIntoModel(const SetAnimalOutfitRequest& dressed) {
    if (!Storage::Animals->HasAnimalState(dressed.AnimalId)) return false;
    Storage::Animals->SetOutfit(dressed.AnimalId, dressed.Outfit);
    return true;
}

int GetSubject(const SetAnimalPowerupsRequest& armed) { return armed.AnimalId; }
bool PutIntoModel(const SetAnimalPowerupsRequest& armed) {
    if (!Storage::Animals->HasAnimalState(armed.AnimalId)) return false;
    Storage::Animals->Get(armed.AnimalId).powerupLoadout = armed.PowerupLoadout;
    return true;
}

const std::string& GetSubject(const ReadDirectMessageRequest& letter) { return letter.Id; }
bool PutIntoModel(const ReadDirectMessageRequest& letter) {
    const DirectMessages::Message message = Storage::DirectMessages->TryFind(letter.Id);
    if (!message) return false;
    message->Read = true;
    // The flag changed inside a message and not in the list, so the list's listeners have to be
    // told by hand.
    Storage::DirectMessages->Messages.ForceNotifyChanged();
    return true;
}

const std::string& GetSubject(const DeleteDirectMessageRequest& letter) { return letter.Id; }
bool PutIntoModel(const DeleteDirectMessageRequest& letter) {
    const DirectMessages::Message message = Storage::DirectMessages->TryFind(letter.Id);
    return message && Storage::DirectMessages->Delete(*message);
}

int GetSubject(const KnowsRankingResetRequest& news) { return news.Cycle; }
// The model has nothing to change here; true lets the request be sent again.
bool PutIntoModel(const KnowsRankingResetRequest&) { return true; }

template <class... Records>
struct KindsOfChoice : RequestKinds<Records...> {
    // Choices of two kinds are never about the same, even for one animal, since As gives null for
    // one of the two.
    static bool HaveSameSubject(const Request& one, const Request& other) {
        const auto isSame = [](const auto* a, const auto* b) { return a && b && GetSubject(*a) == GetSubject(*b); };
        return (isSame(one.As<Records>(), other.As<Records>()) || ...);
    }

    static bool PutIntoModel(const Request& choice) {
        // Game:: is needed, as the member of the same name hides the free overloads.
        const auto put = [](const auto* record) { return record && Game::PutIntoModel(*record); };
        return (put(choice.As<Records>()) || ...);
    }
};

using Choices = KindsOfChoice<UpdateSettingsRequest, ChangePlayerIconRequest, SelectAnimalRequest, SetOutfitRequest,
                              SetAnimalOutfitRequest, SetAnimalPowerupsRequest, ReadDirectMessageRequest,
                              DeleteDirectMessageRequest, KnowsRankingResetRequest>;

// The device remembers them as they would be sent.
using Texts = std::vector<std::string>;

// One key per player, so that no account repeats the choices of another on the same device.
std::string KeyOfUnanswered() { return "unansweredChoices " + Storage::Account->PlayerId(); }

void Remember(const Texts& unanswered) {
    if (unanswered.empty()) return Current<Preferences>().DeleteKey(KeyOfUnanswered());
    WritePreference(KeyOfUnanswered(), unanswered);
}

auto IsAboutTheSameAs(const Request& choice) {
    // The lambda refers to the choice and doesn't copy it, so it mustn't outlive it.
    return [&choice](const std::string& text) { return Choices::HaveSameSubject(Choices::Read(text), choice); };
}

// The number belongs to one sending. Without it the same choice gives the same text each time, by
// which OnAnswer finds it.
std::string ToUnnumberedText(Request choice) {
    choice.SequenceNumber.reset();
    return choice.Serialize();
}

// What the server refuses, it would refuse again. What it couldn't save is still to be made, and so is a choice that
// was taken back and made again, until the last of these requests is answered.
void OnAnswer(const Request* answered, const Response& answer) {
    if (!answered || answer.ErrorCode == ErrorCodes::NotSaved) return;
    if (SocialServer::Instance().IsOnItsWay(*answered)) return;
    Texts unanswered = ReadPreference<Texts>(KeyOfUnanswered());
    // Compares whole texts, not subjects: if icon 1 was sent and then icon 2, the answer to 1
    // finds no entry and leaves the remembered 2 alone. Answers to requests that aren't choices
    // find none either.
    if (std::erase(unanswered, ToUnnumberedText(*answered)) > 0) Remember(unanswered);
}

// Listens to both events, since a refusal settles a choice as a success does.
struct HeardAnswers {
    std::array<Subscription, 2> handlers{SocialServer::OnNetworkSuccessEvent.Subscribe(&OnAnswer),
                                         SocialServer::OnNetworkErrorEvent.Subscribe(&OnAnswer)};
};

}  // namespace

void SendChoice(Request choice) {
    InWorld<HeardAnswers>();
    // Remembered before it is sent, because SendRequest drops a request when there is no login.
    // The list then still has it.
    RememberChoice(choice);
    SocialServer::Instance().SendRequest(std::move(choice));
}

void RememberChoice(const Request& choice) {
    Texts unanswered = ReadPreference<Texts>(KeyOfUnanswered());
    std::erase_if(unanswered, IsAboutTheSameAs(choice));
    unanswered.push_back(ToUnnumberedText(choice));
    Remember(unanswered);
}

bool IsChoiceUnanswered(const Request& choice) {
    return std::ranges::any_of(ReadPreference<Texts>(KeyOfUnanswered()), IsAboutTheSameAs(choice));
}

void RepeatUnansweredChoices() {
    const Texts unanswered = ReadPreference<Texts>(KeyOfUnanswered());
    // Emptied before the loop, as SendChoice puts back each choice that still applies. One that
    // PutIntoModel refuses is thereby forgotten. The order stays oldest first, so where two kinds
    // set the same outfit, the later choice wins.
    Remember({});
    for (const std::string& text : unanswered) {
        if (const Request choice = Choices::Read(text); Choices::PutIntoModel(choice)) SendChoice(choice);
    }
}

}  // namespace Vantrell::Game
