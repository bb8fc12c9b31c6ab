#include "race/hud/duos.h"

#include <algorithm>

#include "avatars/render/model_icon.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "race/camera/gameplay_camera.h"
#include "race/controls/readiness.h"
#include "race/driver/game_controller.h"
#include "race/hud/runner_badge.h"
#include "simulation/entities/team.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

struct MatesIndicator {
    Ref<Transform> Place;
};

const Qelm::PlayerEntity* FindTeamMate() {
    const GameController* race = GameController::Instance();
    return race ? race->Session().GetTeamMate(*race->LocalPlayerEntity) : nullptr;
}

}  // namespace

Transform* FindMatesIndicator() {
    const Ref<Transform>& place = InWorld<MatesIndicator>().Place;
    return place && place->GetObject()->IsActive() ? place.Get() : nullptr;
}

const ObjectType<SpectateButton> SpectateButton::Type{
    "SpectateButton",
    Required<&SpectateButton::_button>(),
    Required<&SpectateButton::_spectateOverlayContent>(),
    Operation<&SpectateButton::SpectateButtonClick>(),
};

bool SpectateButton::SpectateButtonPressed() {
    const SpectateButton* button = InWorld<Ref<SpectateButton>>();
    return button && button->_isPressed;
}

void SpectateButton::OnCreate() { InWorld<Ref<SpectateButton>>() = this; }

void SpectateButton::OnLateFrame() {
    const Qelm::PlayerEntity* mate = FindTeamMate();
    const bool canWatch = mate && GameController::Instance()->HasLocalPlayerFinished(true) &&
                          !mate->ServerConfirmedDone && !GameController::Instance()->GetWinningTeam();
    // The camera would turn by itself only at one moment, which a late press has missed.
    if (GameplayCamera* camera = GameplayCamera::Get(); camera && canWatch && _isPressed) camera->SpectateTeammate();
    _button->SetActive(canWatch && !_isPressed);
    _spectateOverlayContent->SetActive(canWatch && _isPressed);
}

// The four portraits, the player's own team first.
class TeamDuosOverViewInGame final : public Component {
public:
    static const ObjectType<TeamDuosOverViewInGame> Type;

private:
    void OnStart() override {
        auto players = Player::GetPlayersList();
        std::ranges::stable_sort(players, {}, [](const Player* player) { return GetSide(*player->GetPlayerEntity()); });
        for (size_t slot = 0; slot < _badges.size(); ++slot) {
            _badges[slot]->GetObject()->SetActive(slot < players.size());
            if (slot < players.size()) _badges[slot]->Show(*players[slot]);
        }
    }

    void OnLateFrame() override {
        const GameController* race = GameController::Instance();
        if (!race || !race->GetWinningTeam()) return;
        _outSequencer->Play();
        SetEnabled(false);
    }

    std::vector<Ref<RunnerBadge>> _badges;
    Ref<Core::Sequencer> _outSequencer;
};

const ObjectType<TeamDuosOverViewInGame> TeamDuosOverViewInGame::Type{
    "TeamDuosOverViewInGame",
    Field<&TeamDuosOverViewInGame::_badges>(),
    Required<&TeamDuosOverViewInGame::_outSequencer>(),
};

// Says which team has won, with the portraits of its two.
class DuosWinBanner final : public Component {
public:
    static const ObjectType<DuosWinBanner> Type;

private:
    void OnCreate() override { _container->SetActive(false); }

    void OnLateFrame() override {
        const GameController* race = GameController::Instance();
        const Qelm::QelmTeam* winners = race ? race->GetWinningTeam() : nullptr;
        if (!winners) return;
        _teamLabel->SetParameters({{"TEAM", std::to_string(winners->Id + 1)}});
        for (size_t i = 0; i < std::min(_portraits.size(), winners->Players.size()); ++i) {
            _portraits[i]->SetPortrait(winners->Players[i]->Outfit);
        }
        _container->SetActive(true);
        SetEnabled(false);
    }

    Ref<SceneObject> _container;
    Ref<LocalizedText> _teamLabel;
    std::vector<Ref<ModelIcon>> _portraits;
};

const ObjectType<DuosWinBanner> DuosWinBanner::Type{
    "DuosWinBanner",
    Required<&DuosWinBanner::_container>(),
    Required<&DuosWinBanner::_teamLabel>(),
    Field<&DuosWinBanner::_portraits>(),
};

// What the team mate holds, and whether its ability is ready.
class PowerupIndicator final : public Component {
public:
    static const ObjectType<PowerupIndicator> Type;

private:
    void OnCreate() override { InWorld<MatesIndicator>().Place = &GetTransform(); }

    void OnLateFrame() override {
        const Qelm::PlayerEntity* mate = FindTeamMate();
        if (!mate || mate->HasFinishedRace(0)) return GetObject()->SetActive(false);
        const int held = Readiness::Of(*mate, ControlKind::Powerup).PowerupId;
        if (std::exchange(_shownId, held) != held) {
            _icon->SetSprite(held > 0 ? QelmSpriteMapper::Instance().GetPowerupIcon(held) : nullptr);
        }
        _bubble->SetActive(held > 0);
        _abilityIcon->SetActive(Readiness::Of(*mate, ControlKind::Ability).Charge == 1);
    }

    Ref<SceneObject> _bubble, _abilityIcon;
    Ref<Image> _icon;
    int _shownId = 0;
};

const ObjectType<PowerupIndicator> PowerupIndicator::Type{
    "PowerupIndicator",
    Required<&PowerupIndicator::_bubble>(),
    Required<&PowerupIndicator::_abilityIcon>(),
    Required<&PowerupIndicator::_icon>(),
};

}  // namespace Vantrell::Game
