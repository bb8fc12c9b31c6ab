// The back key during a race asks whether the player wants to leave, and so does a button that calls Execute. The race
// goes on meanwhile, and who is home has nothing left to leave.
#include "app/screens/modal_dialogue.h"
#include "model/config/game_configuration.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"
#include "widgets/screens/back_key.h"

namespace Vantrell::Game {

class LeaveRaceKey final : public BackKeyTaker {
public:
    static const ObjectType<LeaveRaceKey> Type;

    bool WantsKey() const override {
        const GameController* race = GameController::Instance();
        return race && !race->HasLocalPlayerFinished(false);
    }

    void Execute() override {
        const auto leave = [key = Ref(this)] {
            if (key && key->WantsKey()) key->_onLeave.Raise();
        };
        const GameController& race = *GameController::Instance();
        const int atStake =
            -GameConfiguration::GetDisconnectionTrophies(race.GetGameMode(), Storage::Animals->GetCurrent().trophies);
        ModalDialogue::Show(_titleTerm, _descriptionTerm.empty() ? DescribeCost(race, atStake) : _descriptionTerm,
                            ModalDialogue::Option("MISC/YES", leave), ModalDialogue::Option("MISC/NO"), {}, {},
                            {{"TROPHIES", std::to_string(atStake)}});
    }

private:
    static std::string DescribeCost(const GameController& race, int trophies) {
        if (race.IsLocalGame() || race.GetGameMode() == Qelm::GameMode::CustomGame) return "IN_GAME/LEAVE_FUN";
        if (race.GetGameMode() == Qelm::GameMode::Elites) return "IN_GAME/LEAVE_ELITES";
        return trophies > 0 ? "IN_GAME/LEAVE_TROPHIES" : "IN_GAME/LEAVE_NOTHING";
    }

    TermName _titleTerm;
    TermName _descriptionTerm;  // none: what leaving costs
    AuthoredEvent<> _onLeave;
};

const ObjectType<LeaveRaceKey> LeaveRaceKey::Type{
    "LeaveRaceKey",
    BackKeyTaker::Type,
    Field<&LeaveRaceKey::_titleTerm>(),
    Field<&LeaveRaceKey::_descriptionTerm>(),
    Field<&LeaveRaceKey::_onLeave>(),
    Operation<&LeaveRaceKey::Execute>(),
};

}  // namespace Vantrell::Game
