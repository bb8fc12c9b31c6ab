#include "app/online/animal_choices.h"

#include <utility>
#include <vector>

#include "app/online/social_server.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/messages/animals.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

struct UnansweredChoices {
    std::vector<Request> Requests;  // of each kind, the newest for an animal
    std::string PlayerId;           // who made them
    std::vector<Subscription> Answers;
};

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

void OnAnswer(const Request* answered, const Response&) {
    if (!answered) return;
    std::erase_if(InWorld<UnansweredChoices>().Requests,
                  [&](const Request& choice) { return choice.As<void>() == answered->As<void>(); });
}

}  // namespace

void SendAnimalChoice(Request choice) {
    auto& unanswered = InWorld<UnansweredChoices>();
    if (unanswered.Answers.empty()) {
        unanswered.Answers.push_back(SocialServer::OnNetworkSuccessEvent.Subscribe(&OnAnswer));
        unanswered.Answers.push_back(SocialServer::OnNetworkErrorEvent.Subscribe(&OnAnswer));
    }
    std::erase_if(unanswered.Requests, [&](const Request& earlier) {
        return earlier.RequestType == choice.RequestType && GetSubject(earlier) == GetSubject(choice);
    });
    unanswered.Requests.push_back(choice);
    unanswered.PlayerId = Storage::Account->PlayerId();
    SocialServer::Instance().SendRequest(std::move(choice));
}

void RepeatUnansweredAnimalChoices() {
    auto& unanswered = InWorld<UnansweredChoices>();
    const std::vector<Request> choices = std::exchange(unanswered.Requests, {});
    if (unanswered.PlayerId != Storage::Account->PlayerId()) return;
    for (const Request& choice : choices) {
        if (PutIntoModel(choice)) SendAnimalChoice(choice);
    }
}

}  // namespace Vantrell::Game
