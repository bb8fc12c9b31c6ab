// The back key during a race asks whether the player wants to leave, and so does a button that calls Execute. The race
// goes on meanwhile; who is home has nothing left to leave, so the question goes.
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
        _asked = _descriptionTerm.empty() ? DescribeCost(race, atStake) : _descriptionTerm;
        ModalDialogue::Show(_titleTerm, _asked, ModalDialogue::Option("MISC/YES", leave),
                            ModalDialogue::Option("MISC/NO"), {}, {}, {{"TROPHIES", std::to_string(atStake)}});
    }

private:
    void OnFrame() override {
        if (!_asked.empty() && !WantsKey()) ModalDialogue::TakeBack(std::exchange(_asked, {}));
    }

    static std::string DescribeCost(const GameController& race, int trophies) {
        if (race.IsLocalGame() || race.GetGameMode() == Qelm::GameMode::CustomGame) return "IN_GAME/LEAVE_FUN";
        if (race.GetGameMode() == Qelm::GameMode::Elites) return "IN_GAME/LEAVE_ELITES";
        return trophies > 0 ? "IN_GAME/LEAVE_TROPHIES" : "IN_GAME/LEAVE_NOTHING";
    }

    TermName _titleTerm;
    TermName _descriptionTerm;  // none: what leaving costs
    AuthoredEvent<> _onLeave;
    std::string _asked;  // the description of its last dialogue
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
