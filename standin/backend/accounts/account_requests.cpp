// What a player chooses for the own account: name, icon, animal, outfit and settings; and the inbox.
#include "economy/chests.h"
#include "economy/wardrobe.h"
#include "foundation/time/clock.h"
#include "model/items/outfit.h"
#include "model/messages/account.h"
#include "model/messages/animals.h"
#include "model/messages/matchmaking.h"
#include "model/store/store_configuration.h"
#include "standin/backend/accounts/inbox.h"
#include "standin/backend/accounts/names.h"
#include "standin/backend/routes.h"
#include "standin/backend/social/clan_life.h"
#include "standin/backend/social/friendships.h"

namespace Vantrell::Game::Backend {

namespace {

// Serves messages that need no work beyond being accepted, so it touches neither the call nor the
// player.
void Acknowledge(Call&, const Bare&) {}

void UpdateSettings(Call& call, const UpdateSettingsRequest& request) {
    // The range rests on the order of the enum. A setting added after Onboarding is refused until
    // this bound moves with it.
    Require(request.Type > SettingsType::None && request.Type <= SettingsType::Onboarding, Codes::InvalidMessage);
    call.Me().SyncedSettings[request.Type] = request.Value;
}

int SecondsUntilRenaming(Call& call) {
    // The factor is 64 bits wide because milliseconds outgrow an int: 600 hours are 2,160,000,000.
    const int64_t cooldown = call.World.Settings.Rules.RenameCooldownHours * int64_t{3'600'000};
    // The later of the two times is taken, so a cooldown that is over counts as now and not as a
    // negative wait. With a cooldown of 24 hours and a renaming one hour ago, 82,800 seconds
    // remain.
    return Economy::SecondsUntil(std::max(call.Me().RenamedAt + cooldown, UnixNow()));
}

// All the requirements stand before the payment, so a refused name costs nothing and doesn't start
// the cooldown again. Their order decides which code the client sees when several fail, and an
// unchanged name is told before a running cooldown.
ChangeUsernameResponse Rename(Call& call, const ChangeUsernameRequest& request) {
    Player& me = call.Me();
    Require(IsValidUsername(request.NewUsername), Codes::InvalidMessage);
    Require(request.NewUsername != me.Name, ChangeUsernameResponse::NoNameChangeCode);
    Require(!HasForbiddenWord(call.World, request.NewUsername), ChangeUsernameResponse::ProfanityErrorCode);
    Require(SecondsUntilRenaming(call) == 0, ChangeUsernameResponse::CooldownNotDoneCode);
    // A name change that the player already holds is used up first, one piece of it. Without one
    // the price is paid in gems. If the catalogue has no such product there is no price to take,
    // so the item itself is asked for, and a player who has none is refused.
    const Product* tag = StoreConfiguration::GetProduct(Items::NameChange);
    const auto [currency, cost] =
        me.Has(Items::NameChange) || !tag ? std::pair(Items::NameChange, 1) : std::pair(Items::Gems, tag->Price);
    Require(me.Count(currency) >= cost, ChangeUsernameResponse::InsufficientCurrencyCode);
    me.Pay({{currency, cost}});
    me.RenamedAt = UnixNow();
    // The name is given before the announcements and the answer, since both are to carry the new
    // name and its code.
    GiveName(call.World, me, request.NewUsername);
    AnnounceCard(call.World, me);
    AnnounceMembers(call.World, me);
    return {me.Name, me.NameCode, currency, cost};
}

// A client that is refused one of these choices falls back on what everybody has, without a word. So the account does
// the same, and the refusal is returned instead of thrown.

Response ChangeIcon(Call& call, const ChangePlayerIconRequest& request) {
    const bool isAllowed = Economy::CanShowIcon(call.Me(), request.IconId);
    // A refusal still changes the icon, to the default one, and is announced like a choice that
    // was allowed. The code in the answer is what tells the two apart.
    call.Me().Icon = isAllowed ? request.IconId : Items::DefaultPlayerIcon;
    AnnounceCard(call.World, call.Me());
    AnnounceMembers(call.World, call.Me());
    return Response::To(call.Envelope, isAllowed ? 0 : int{Codes::InvalidMessage});
}

// The change tells its code, and leaves the animal alone unless that is 0.
Response ChangeAnimal(Call& call, int animalId, const std::function<int(Qelm::AnimalState&)>& change) {
    // An animal that the player can't use makes the default animal the selected one, the id of a
    // fresh AnimalState, and the change isn't run. Otherwise the change runs on the player's own
    // record, and a code other than 0 clears that animal's outfit.
    Player& me = call.Me();
    if (!Economy::CanUseAnimal(me, animalId, call.Rules())) {
        me.SelectedAnimal = Qelm::AnimalState().id;
        return Response::To(call.Envelope, int{Codes::PlayerDoNotOwnAnimal});
    }
    // This must come after the check above, because at throws for an animal that has no record.
    const int code = change(me.Animals.at(animalId));
    if (code != 0) Utils::Extensions::ClearOutfit(me.Animals.at(animalId));
    return Response::To(call.Envelope, code);
}

int Dress(const Player& player, Qelm::AnimalState& animal, const std::vector<int>& outfit) {
    // The old outfit stays when the new one is refused; it is ChangeAnimal that clears it then, on
    // seeing the code.
    if (!Economy::CanWear(player, animal.id, outfit)) return Codes::PlayerDoNotHaveOutfit;
    animal.outfit = outfit;
    return 0;
}

Response SelectAnimal(Call& call, const SelectAnimalRequest& request) {
    return ChangeAnimal(call, request.AnimalId, [&](Qelm::AnimalState& animal) {
        // Whether the animal may be used has been settled by ChangeAnimal, so there is nothing
        // left to refuse.
        call.Me().SelectedAnimal = animal.id;
        return 0;
    });
}

Response SetAnimalOutfit(Call& call, const SetAnimalOutfitRequest& request) {
    return ChangeAnimal(call, request.AnimalId, [&](auto& animal) { return Dress(call.Me(), animal, request.Outfit); });
}

Response SetOutfit(Call& call, const SetOutfitRequest& request) {
    return ChangeAnimal(call, request.AnimalId, [&](Qelm::AnimalState& animal) -> int {
        for (const int id : {request.PowerUpSelection, request.SwappablePowerup}) {
            // An id of 0 leaves the slot empty and needs no ownership. Any other must be a powerup
            // that the player has.
            if (id != 0 && !(ItemKinds::IsPowerup(id) && call.Me().Has(id))) return Codes::PlayerDoNotHavePowerup;
        }
        // Dress writes the outfit as soon as it passes, so it has to be the last check. The two
        // powerups are written after it, and a request refused for any reason leaves both of them
        // unset.
        if (const int code = Dress(call.Me(), animal, request.Outfit)) return code;
        animal.powerupSelection = request.PowerUpSelection;
        animal.swappablePowerup = request.SwappablePowerup;
        return 0;
    });
}

Response SetAnimalPowerups(Call& call, const SetAnimalPowerupsRequest& request) {
    return ChangeAnimal(call, request.AnimalId, [&](Qelm::AnimalState& animal) -> int {
        // The loadout is judged as a whole: one that can't be carried is refused entirely, and the
        // outfit is cleared as for the other changes.
        if (!Economy::CanCarry(call.Me(), request.PowerupLoadout)) return Codes::PlayerDoNotHavePowerup;
        animal.powerupLoadout = request.PowerupLoadout;
        return 0;
    });
}

// Refuses an unknown id, so callers get a message that exists. The reference points into the
// player's inbox and mustn't be kept once messages are added or removed.
DirectMessage& MessageWithId(Call& call, const std::string& id) {
    const auto message = std::ranges::find(call.Me().Inbox, id, &DirectMessage::Id);
    Require(message != call.Me().Inbox.end(), Codes::InvalidMessage);
    return *message;
}

ClaimDirectMessageResponse ClaimMessage(Call& call, const ClaimDirectMessageRewardRequest& request) {
    DirectMessage& message = MessageWithId(call, request.Id);
    Require(message.HasUnclaimedReward(), Codes::NothingToClaim);
    // Marked before the reward is handed out, so that asking again for the same message ends in
    // NothingToClaim.
    message.RewardClaimed = true;
    return {message.Id, Economy::Receive(call.Me(), message.Reward, call.Rules()).Rewards};
}

}  // namespace

void AddAccountRoutes(Routes& routes) {
    for (const Normal type : {Normal::Heartbeat, Normal::AddPlayerInput}) routes.Add(type, Acknowledge);
    // The plus turns the lambda into a plain function pointer, so that Add is given the same kind
    // of thing as with the named functions.
    routes.Add(+[](Call& call, const SetLanguageRequest& request) {
        call.Me().Language = CleanLine(request.LanguageCode, Player::LongestLanguage);
    });
    routes.Add(UpdateSettings);
    routes.Add(Rename);
    routes.Add(+[](Call& call, const GetRenameCooldownTimeLeftRequest&) {
        return GetRenameCooldownTimeLeftResponse{SecondsUntilRenaming(call)};
    });
    routes.Add(+[](Call& call, const ScheduleDeletionRequest&) {
        // Nothing is erased here; this only sets the date. Asking again moves it, as the days are
        // counted from now.
        call.Me().EraseAt = UnixNow() + call.World.Settings.Rules.DeletionDays * Economy::MillisecondsADay;
    });

    routes.Add(ChangeIcon);
    routes.Add(SelectAnimal);
    routes.Add(SetAnimalOutfit);
    routes.Add(SetOutfit);
    routes.Add(SetAnimalPowerups);

    routes.Add(+[](Call& call, const KnowsRankingResetRequest& request) {
        // A cycle that isn't in the list removes nothing, so telling it twice does no harm.
        std::erase_if(call.Me().ResetsToTell, [&](const auto& reset) { return reset.Cycle == request.Cycle; });
    });
    routes.Add(ClaimMessage);
    routes.Add(+[](Call& call, const GetDirectMessageInboxRequest&) {
        return GetDirectMessageInboxResponse{call.Me().Inbox};
    });
    // An unknown id is refused here, whereas deleting below accepts it and removes nothing.
    routes.Add(
        +[](Call& call, const ReadDirectMessageRequest& request) { MessageWithId(call, request.Id).Read = true; });
    routes.Add(+[](Call& call, const DeleteDirectMessageRequest& request) {
        std::erase_if(call.Me().Inbox, [&](const DirectMessage& message) { return message.Id == request.Id; });
    });
}

}  // namespace Vantrell::Game::Backend
