// For the scene of the search: its way out, and the banners of a race of two against two.
#include <algorithm>

#include "app/party/party_module.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/frame/routine.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "ui/match/search/team_name.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

// Its object exists only in these modes.
class CancelButton final : public Component {
public:
    static const ObjectType<CancelButton> Type;

private:
    void OnCreate() override {
        // The whole object goes, not just this component, when the current mode is missing from
        // the list. An empty list therefore removes it in every mode.
        if (std::ranges::count(_prodGameModesToShowFor, Storage::GameSettings->GameMode()) == 0) GetObject()->Destroy();
    }

    std::vector<Qelm::GameMode> _prodGameModesToShowFor;
};

const ObjectType<CancelButton> CancelButton::Type{"CancelButton", Field<&CancelButton::_prodGameModesToShowFor>()};

// The player's own team is on the left, and shows at once where the two came as a party. The rivals follow the match.
class TeamNameForPregameScene final : public Component {
public:
    static const ObjectType<TeamNameForPregameScene> Type;

private:
    void OnEnable() override {
        _matches = GameSessionData::OnMatchSetEvent.Subscribe([this] { OnMatchSet(); });
    }
    // The subscription's lambda holds a bare this, so listening must not outlast the enabled time.
    void OnDisable() override { _matches.End(); }

    void OnStart() override {
        _bannerLeftCanvasGroup->SetAlpha(0);
        _bannerRightCanvasGroup->SetAlpha(0);
        const Party* party = PartyModule::TryGetParty();
        // With any other party size the left banner waits for OnMatchSet, since the partner's name
        // is not known before the match.
        if (!party || party->Count() != 2 || !Storage::GameSettings->IsTeamGameMode()) return;
        _teamName1->SetText(GetTeamName(party->Players[0].username(), party->Players[1].username()));
        ActivateFirstTeamName();
    }

    void OnMatchSet() {
        const Match* match = Storage::GameSessionData->GetMatch();
        // The names below are read by index up to 3, so a match of another mode or without exactly
        // four players is passed over.
        if (!match || match->gameMode != Qelm::GameMode::TwoVsTwo || match->matchPlayers.size() != 4) return;
        // This stands after the checks, so that an unsuitable match does not use up the one
        // reveal. Later events then change neither names nor banners.
        if (std::exchange(_secondTeamDisplay, true)) return;
        const auto& players = match->matchPlayers;
        // The first two must be the player's own pair, the order that ProcessDuosPlayers is there
        // to make. For a party of two this sets the same name again, because GetTeamName sorts its
        // arguments: "Bo" with "Al" gives "Al & Bo" either way round.
        _teamName1->SetText(GetTeamName(players[0].username, players[1].username));
        _teamName2->SetText(GetTeamName(players[2].username, players[3].username));
        ActivateFirstTeamName();
        StartRoutine(RevealSecondTeam());
    }

    // OnStart calls this for a party and OnMatchSet for everyone. The flag lets only the first
    // call play the sequence, so a party's banner does not start over when the match comes.
    void ActivateFirstTeamName() {
        if (std::exchange(_firstTeamDisplay, true)) return;
        Reveal(*_bannerLeftCanvasGroup, _firstTeamSequencer);
        Utils::Extensions::SafeSetActive(_vsText, true);
    }

    Routine RevealSecondTeam() {
        // The wait counts from the match, not from the left banner, which may have been up for
        // much longer.
        co_await Seconds(_delaySecondTeamName);
        Reveal(*_bannerRightCanvasGroup, _secondTeamSequencer);
    }

    static void Reveal(CanvasGroup& banner, Core::Sequencer* sequencer) {
        banner.SetAlpha(1);
        // The sequencers are optional fields; without one the banner appears at once through its
        // alpha alone.
        if (sequencer && !sequencer->IsPlaying()) sequencer->Play();
    }

    Ref<Text> _teamName1, _teamName2;
    Ref<Core::Sequencer> _firstTeamSequencer, _secondTeamSequencer;
    Ref<CanvasGroup> _bannerLeftCanvasGroup, _bannerRightCanvasGroup;
    Ref<SceneObject> _vsText;
    float _delaySecondTeamName = 0;

    bool _firstTeamDisplay = false, _secondTeamDisplay = false;
    Subscription _matches;
};

const ObjectType<TeamNameForPregameScene> TeamNameForPregameScene::Type{
    "TeamNameForPregameScene",
    Required<&TeamNameForPregameScene::_teamName1>(),
    Required<&TeamNameForPregameScene::_teamName2>(),
    Field<&TeamNameForPregameScene::_firstTeamSequencer>(),
    Field<&TeamNameForPregameScene::_secondTeamSequencer>(),
    Required<&TeamNameForPregameScene::_bannerLeftCanvasGroup>(),
    Required<&TeamNameForPregameScene::_bannerRightCanvasGroup>(),
    Field<&TeamNameForPregameScene::_vsText>(),
    Field<&TeamNameForPregameScene::_delaySecondTeamName>(),
};

}  // namespace Vantrell::Game
