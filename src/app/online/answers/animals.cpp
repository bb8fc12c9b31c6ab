// Choices about animals were made in the model before they were sent. Where the server refuses one, the model falls
// back to what the player surely owns. A new level waits for the answer.
#include "model/items/animals.h"

#include "app/online/answer_table.h"
#include "app/online/answers/granting.h"
#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/kv_analytics.h"
#include "model/items/inventory.h"
#include "model/items/outfit.h"
#include "model/messages/animals.h"
#include "model/messages/error_codes.h"
#include "model/messages/matchmaking.h"
#include "model/storage.h"
#include "model/store/reward_map.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

namespace {

// What the selection falls back to when the server says that the player doesn't own the chosen
// animal.
constexpr int FirstAnimal = 1000;

// The menu is opened anew, to show the model as it is now.
void ExplainOnMainMenu(std::string titleTerm, std::string descriptionTerm) {
    // Elsewhere than on the main menu the player isn't told, though the model has been corrected
    // by then. Callers change the model first, as the menu that OK loads is to show the result.
    if (!SceneManager::IsSceneLoaded(Scene::MainMenu)) return;
    ModalDialogue::Show(std::move(titleTerm), std::move(descriptionTerm), ModalDialogue::Option("MISC/OK", [] {
                            SceneManager::Load(Scene::MainMenu, LoadMode::Single);
                        }));
}

// Leaves the model alone for any other code, so the handlers below can call it first and then look
// at the codes of their own.
template <class Record>
void GiveUpForeignAnimal(Answer<Record> refusal) {
    if (refusal.ErrorCode() != SocialServerErrorCodes::PlayerDoNotOwnAnimal) return;
    Storage::Animals->SetAnimal(FirstAnimal);
    ExplainOnMainMenu("ANIMALS/DONT_OWN_ANIMAL_HEADER", "ANIMALS/DONT_OWN_ANIMAL_BODY");
}

// Takes any request that has an AnimalId. Without one, as when the answer came too late, the
// animal now selected is undressed instead.
void Undress(const auto* request) {
    Utils::Extensions::ClearOutfit(Storage::Animals->Get(request ? request->AnimalId : Storage::Animals->AnimalId()));
}

void GiveUpForeignOutfit(const auto* request) {
    Undress(request);
    ExplainOnMainMenu("ANIMALS/DONT_OWN_OUTFIT_HEADER", "ANIMALS/DONT_OWN_OUTFIT_BODY");
}

void UndoOutfitAndPowerups(Answer<SetOutfitResponse> refusal) {
    GiveUpForeignAnimal(refusal);
    // This request carries outfit and powerups together, and so a refusal of either one gives up
    // the outfit.
    if (refusal.ErrorCode() == SocialServerErrorCodes::PlayerDoNotHaveOutfit ||
        refusal.ErrorCode() == SocialServerErrorCodes::PlayerDoNotHavePowerup) {
        GiveUpForeignOutfit(refusal.To<SetOutfitRequest>());
    }
}

// Unlike SetOutfitRequest, this one is about the outfit alone, and a powerup code isn't looked
// for.
void UndoOutfit(Answer<SetAnimalOutfitResponse> refusal) {
    GiveUpForeignAnimal(refusal);
    if (refusal.ErrorCode() != SocialServerErrorCodes::PlayerDoNotHaveOutfit) return;
    GiveUpForeignOutfit(refusal.To<SetAnimalOutfitRequest>());
}

// The loadout comes from the request and is written again on success, so that the model holds what
// the server has accepted. Without the request it stays as it is.
void StoreLoadout(Answer<SetAnimalPowerupsResponse> answer) {
    const auto* request = answer.To<SetAnimalPowerupsRequest>();
    if (request) Storage::Animals->Get(request->AnimalId).powerupLoadout = request->PowerupLoadout;
}

// It is the outfit that goes; the loadout stays as the screen left it.
void UndoLoadout(Answer<SetAnimalPowerupsResponse> refusal) {
    GiveUpForeignAnimal(refusal);
    if (refusal.ErrorCode() != SocialServerErrorCodes::PlayerDoNotHavePowerup) return;
    Undress(refusal.To<SetAnimalPowerupsRequest>());
    ExplainOnMainMenu("ANIMALS/DONT_OWN_POWERUP_HEADER", "ANIMALS/DONT_OWN_POWERUP_BODY");
}

// The server refused a race because of the selected animal. The new selection is also sent, since
// the server would otherwise go on with the old one. No dialogue is shown, and the ticket isn't
// asked for again here.
void SelectFirstAnimal(Answer<CreateMatchTicketResponse> refusal) {
    if (refusal.ErrorCode() != SocialServerErrorCodes::PlayerDoNotOwnAnimal) return;
    Storage::Animals->SetAnimal(FirstAnimal);
    SocialServer::Instance().SendRequest(SelectAnimalRequest{FirstAnimal});
}

// Animal and level stand in the request, costs and rewards in the answer. Both are needed, so
// without the request nothing is booked.
void LevelUpAnimal(Answer<LevelUpAnimalResponse> answer) {
    const auto* request = answer.To<LevelUpAnimalRequest>();
    if (!request) return;
    KVAnalytics::LogAnimalLevelUp(request->AnimalId, request->TargetLevel, request->CurrencyType);
    constexpr std::string_view category = "animal upgrade";
    // For level 5 the text is "lvl 5" and the animal's name. Costs and rewards are logged under
    // the same text, which ties them to one upgrade.
    const std::string item =
        Format("lvl {0} {1}", request->TargetLevel, StoreConfiguration::GetAnimalName(request->AnimalId));

    for (const auto& [id, amount] : answer->Costs) LogCurrencySpend(id, amount, category, item);
    Storage::Inventory->RemoveItems(answer->Costs);
    for (const auto& [id, amount] : answer->Rewards) LogCurrencyEarn(id, amount, category, item);
    Storage::Inventory->AddItems(answer->Rewards, /*addNotification=*/true);
    // The model's level changes here, after the answer, and not when the player asks for it.
    AnimalUpgradeProduct::ApplyAnimalLevel(request->AnimalId, request->TargetLevel);
}

}  // namespace

// Most of these choices are in the model already, so a success needs no row entry and just the
// refusals are handled.
void AddAnimalAnswers(AnswerTable& table) {
    table.On<SelectAnimalResponse>({.ExecuteFailed = GiveUpForeignAnimal});
    table.On<SetOutfitResponse>({.ExecuteFailed = UndoOutfitAndPowerups});
    table.On<SetAnimalOutfitResponse>({.ExecuteFailed = UndoOutfit});
    table.On<SetAnimalPowerupsResponse>({StoreLoadout, UndoLoadout});
    // The table keeps the first row for a record. Whatever else is to happen on this answer has to
    // join this row, as a second one would be ignored.
    table.On<CreateMatchTicketResponse>({.ExecuteFailed = SelectFirstAnimal});
    table.On<LevelUpAnimalResponse>({LevelUpAnimal});
}

}  // namespace Vantrell::Game
