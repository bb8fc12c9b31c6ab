/*
 * Keeps a list of unanswered choices in the preferences, under a key for each account.
 * SendAnimalChoice writes a choice there before it sends it, and OnAnswer strikes it off, whether
 * granted or refused. After a login, RepeatUnansweredAnimalChoices puts what is left into the
 * model and sends it through SendAnimalChoice again. An entry is known by its text, and so both
 * writing and striking off go through ToUnnumberedText.
 */
#include "app/online/animal_choices.h"

#include <array>
#include <type_traits>
#include <vector>

#include "app/online/social_server.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/messages/animals.h"
#include "model/preference.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

using Texts = std::vector<std::string>;

// The device remembers them as they would be sent, of each kind the newest for an animal.
std::string KeyOfUnanswered() { return "unansweredAnimalChoices " + Storage::Account->PlayerId(); }

void Remember(const Texts& unanswered) {
    if (unanswered.empty()) return Current<Preferences>().DeleteKey(KeyOfUnanswered());
    WritePreference(KeyOfUnanswered(), unanswered);
}

// The number belongs to one sending. Without it, the request that comes back with an answer gives
// the same text as the one remembered. The parameter is a copy, so the caller's request keeps its
// number.
std::string ToUnnumberedText(Request choice) {
    choice.SequenceNumber.reset();
    return choice.Serialize();
}

// Bare if it is none of these.
template <class... Records>
Request ReadChoiceAmong(const std::string& text) try {
    // Read twice: first bare, to learn the type, then as the record of that type, which brings the
    // body.
    Request choice = ReadJson<Request>(text, "an unanswered choice");
    const auto readAs = [&]<class Record>(std::type_identity<Record>) {
        if (choice.Is(Record::RequestType)) choice = ReadJson<Record>(text, "an unanswered choice");
    };
    (readAs(std::type_identity<Records>()), ...);
    return choice;
} catch (const JsonError&) {
    // One damaged entry doesn't stop the others: it becomes an empty request, for which GetSubject
    // gives 0.
    return {};
}
constexpr auto ReadChoice =
    ReadChoiceAmong<SelectAnimalRequest, SetOutfitRequest, SetAnimalOutfitRequest, SetAnimalPowerupsRequest>;

// There is only one selection, whatever the animal.
int GetSubject(const Request& choice) {
    if (const auto* dressed = choice.As<SetOutfitRequest>()) return dressed->AnimalId;
    if (const auto* dressed = choice.As<SetAnimalOutfitRequest>()) return dressed->AnimalId;
    if (const auto* armed = choice.As<SetAnimalPowerupsRequest>()) return armed->AnimalId;
    return 0;
}

bool HasAnimal(int animalId) { return Storage::Animals->HasAnimalState(animalId); }

// False for an animal that the player no longer has.
bool PutIntoModel(const Request& choice) {
    Animals& animals = *Storage::Animals;
    // The selection goes first, as GetSubject has no animal for it.
    if (const auto* selection = choice.As<SelectAnimalRequest>()) {
        if (!HasAnimal(selection->AnimalId)) return false;
        animals.SetAnimal(selection->AnimalId);
        return true;
    }
    if (!HasAnimal(GetSubject(choice))) return false;
    Qelm::AnimalState& animal = animals.Get(GetSubject(choice));
    if (const auto* armed = choice.As<SetAnimalPowerupsRequest>()) animal.powerupLoadout = armed->PowerupLoadout;
    if (const auto* dressed = choice.As<SetAnimalOutfitRequest>()) animals.SetOutfit(animal.id, dressed->Outfit);
    if (const auto* dressed = choice.As<SetOutfitRequest>()) {
        animal.powerupSelection = dressed->PowerUpSelection;
        animal.swappablePowerup = dressed->SwappablePowerup;
        animals.SetOutfit(animal.id, dressed->Outfit);
    }
    return true;
}

// An answer to an older choice strikes off nothing if a newer one has taken its place: after
// outfits A and B for one animal, the list holds B, and the answer for A finds no equal text. B
// stays until its own answer.
void OnAnswer(const Request* answered, const Response&) {
    Texts unanswered = ReadPreference<Texts>(KeyOfUnanswered());
    if (answered && std::erase(unanswered, ToUnnumberedText(*answered)) > 0) Remember(unanswered);
}

struct HeardAnswers {
    std::array<Subscription, 2> handlers{SocialServer::OnNetworkSuccessEvent.Subscribe(&OnAnswer),
                                         SocialServer::OnNetworkErrorEvent.Subscribe(&OnAnswer)};
};

}  // namespace

void SendAnimalChoice(Request choice) {
    // Called for its making: the handlers must be subscribed before the choice goes out, or its
    // answer could be missed.
    InWorld<HeardAnswers>();
    Texts unanswered = ReadPreference<Texts>(KeyOfUnanswered());
    std::erase_if(unanswered, [&](const std::string& text) {
        const Request earlier = ReadChoice(text);
        // A new outfit for animal 1002 replaces the earlier outfit for 1002, but neither that for
        // 1003 nor the powerups for 1002. A new selection replaces any earlier one, as both have
        // subject 0.
        return earlier.RequestType == choice.RequestType && GetSubject(earlier) == GetSubject(choice);
    });
    unanswered.push_back(ToUnnumberedText(choice));
    // Before the sending, so that a game killed in between still remembers the choice.
    Remember(unanswered);
    SocialServer::Instance().SendRequest(std::move(choice));
}

void RepeatUnansweredAnimalChoices() {
    const Texts unanswered = ReadPreference<Texts>(KeyOfUnanswered());
    // Emptied first, since SendAnimalChoice enters each choice anew. What PutIntoModel turns down
    // thereby drops out for good. The loop runs over its own copy, which those writes don't touch.
    Remember({});
    for (const std::string& text : unanswered) {
        if (const Request choice = ReadChoice(text); PutIntoModel(choice)) SendAnimalChoice(choice);
    }
}

}  // namespace Vantrell::Game
