// For scene files: the five animals of a clan with their nameplates (Clans/Animals). For a player without a clan they
// are the player's own animal among strangers in the shade.
#include "avatars/motion/avatar_scene_animator.h"
#include "avatars/players/names/usernames.h"
#include "avatars/presenter/ui_animal.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"
#include "ui/social/clans/clan_words.h"
#include "ui/social/clans/clans_screen.h"
#include "widgets/labels/player_words.h"

namespace Vantrell::Game {

// Fills five places from left to right, each with an animal and a nameplate, from the clan that
// the screen's router holds. The list picks what to show by the screen's context: strangers around
// the player's own animal, or the clan's highlighted members. A change of context or of data runs
// through OnDataChanged, which sets the nameplates and calls ShowAnimal for each place. ShowAnimal
// chooses between full colour and a silhouette, and OnFrame reads that choice back from the
// silhouette component to set the animators' speed. A nameplate keeps its player's id so that it
// can follow a rename of the local player.
class ClanAnimalView final : public Component {
public:
    static const ObjectType<ClanAnimalView> Type;

    // The other overload hides the rank, so it has to run first; the rank is set and shown after
    // it.
    void Set(const ClanMemberHighlight& member) {
        Set(member.PlayerId, member.Username, member.Icon);
        _rank->SetTerm(ClanRankTerm(member.Rank));
        _rank->GetObject()->SetActive(true);
    }
    void Set(std::string playerId, std::string_view username, int icon) {
        _playerId = std::move(playerId);
        _username->SetText(VerbatimName(username));
        _playerIcon->SetPlayerIcon(icon);
        _rank->GetObject()->SetActive(false);
    }

private:
    // The id is compared when the event comes, not when subscribing, so a nameplate that has since
    // been given to somebody else ignores the rename.
    void OnEnable() override {
        _renames = Storage::Account->OnUsernameChangedEvent.Subscribe([this](const std::string& name) {
            if (_playerId == Storage::Account->PlayerId()) _username->SetText(VerbatimName(name));
        });
    }
    void OnDisable() override { _renames.End(); }

    Ref<Text> _username;
    Ref<LocalizedText> _rank;
    Ref<PlayerIcon> _playerIcon;

    std::string _playerId;
    Subscription _renames;
};

const ObjectType<ClanAnimalView> ClanAnimalView::Type{
    "ClanAnimalView",
    Required<&ClanAnimalView::_username>(),
    Required<&ClanAnimalView::_rank>(),
    Required<&ClanAnimalView::_playerIcon>(),
};

class ClanAnimalViewList final : public DataRouterView<RoutedClan> {
public:
    static const ObjectType<ClanAnimalViewList> Type;

private:
    // Indexes _uiAnimals, _nameplates and _randomStates alike. PlacementCount comes out as 5, the
    // size that Check demands.
    enum Placement : size_t { Leftmost, Left, Center, Right, Rightmost, PlacementCount };
    // Grey levels of the silhouettes: the value goes into red, green and blue alike, so 0.1 is
    // darker than 0.7.
    static constexpr float IntroTint = 0.7f, CreationTint = 0.2f, VacancyTint = 0.1f;

    void OnStart() override {
        _scene = GetObject()->GetComponentInParent<ClansScreen>();
        if (_scene) {
            // Drawn once per screen, so that the strangers stay the same when the context changes.
            std::ranges::generate(_randomStates, UIAnimal::CreateRandomOutfit);
            _contexts = _scene->OnContextChanged.Subscribe([this] { OnDataChanged(); });
        }
        DataRouterView::OnStart();
    }

    // An animal that stands still isn't painted again, so those in the shade or behind another screen do.
    void OnFrame() override {
        // Asked anew in each frame, so an animal stops and starts again without a subscription to
        // the order of screens.
        const bool isInFront = GetObject()->GetComponentInParent<BaseScene>()->IsInFront();
        for (UIAnimal* animal : _uiAnimals) {
            if (!animal->HasGeneratedAvatar()) continue;
            // ShowAnimal enables the silhouette exactly when there is a tint, so its state tells
            // whether the animal is in the shade. It also adds the component before it calls Show.
            const bool moves = isInFront && !animal->GetComponent<AnimalSilhouette>()->IsEnabled();
            for (Animator* animator : animal->GetAvatarRenderHelper().GetSceneAnimator()->GetAnimators())
                animator->Speed = moves ? 1 : 0;
        }
    }

    void OnDataChanged() override {
        // The subscription to contexts calls this too, and it is made before the base class's
        // OnStart has run, so the router may not be there yet.
        if (!Router) return;
        const ClanContext context = _scene ? _scene->GetContext() : ClanContext::MyClan;
        if (context != ClanContext::MyClan)
            return SetStrangers(context == ClanContext::CreateNewClan ? CreationTint : IntroTint);
        // Without details nothing is touched, and the places keep what they had.
        if (Router->Get()) SetClanHome(*Router->Get());
    }

    void SetClanHome(const ClanDetails& clan) {
        // In the order of Placement, so that one index serves the members, the nameplates and the
        // animals.
        const std::array members{&clan.Leftmost, &clan.Left, &clan.Center, &clan.Right, &clan.Rightmost};
        for (size_t place = Leftmost; place < PlacementCount; ++place) {
            const std::optional<ClanMemberHighlight>& member = *members[place];
            _nameplates[place]->GetObject()->SetActive(member.has_value());
            if (member) _nameplates[place]->Set(*member);
            // An empty tint means full colour. A place without a member gets a dark silhouette and
            // no nameplate.
            member ? ShowAnimal(place, member->Outfit, {}) : ShowAnimal(place, SomebodyAt(place), VacancyTint);
        }
    }
    // Another animal at each place, and none that members begin with, so that a small clan isn't one of copies.
    static Qelm::AnimalState SomebodyAt(size_t place) {
        constexpr int firstOfTheRare = 1005;
        Qelm::AnimalState somebody;
        // Leftmost gets 1005, Center 1007 and Rightmost 1009; the other fields of the state keep
        // their defaults.
        somebody.id = firstOfTheRare + static_cast<int>(place);
        return somebody;
    }

    void SetStrangers(float tint) {
        for (const size_t place : {Leftmost, Left, Right, Rightmost}) {
            _nameplates[place]->GetObject()->SetActive(false);
            ShowAnimal(place, _randomStates[place], tint);
        }
        _nameplates[Center]->GetObject()->SetActive(true);
        // The overload without a rank, so the nameplate has just a name and an icon.
        _nameplates[Center]->Set(Storage::Account->PlayerId(), Storage::Account->Username(),
                                 Storage::Inventory->Icons.ActiveIcon());
        ShowAnimal(Center, Storage::Animals->GetCurrent(), {});
    }

    // With a tint it is a silhouette. One that stands there already isn't built again.
    void ShowAnimal(size_t place, const Qelm::AnimalState& state, std::optional<float> tint) {
        UIAnimal& animal = *_uiAnimals[place];
        // Without a tint the shade is 1, which is white. SetColor below gets it as well, and so
        // gives an animal that leaves the shade its full colour.
        const float shade = tint.value_or(1);
        auto* silhouette = Utils::Extensions::GetOrAddComponent<AnimalSilhouette>(*animal.GetObject());
        silhouette->Tint = Color{shade, shade, shade, 1};
        // Has to come before the early return below: an animal that stays in its place can still
        // go from shade to colour or back.
        silhouette->SetEnabled(tint.has_value());

        AvatarRenderHelper& avatar = animal.GetAvatarRenderHelper();
        const auto& shown = avatar.GetPreviousOutfit();
        // Equal rig configs mean that this animal stands here already, so a new colour is enough.
        // From the intro to the creation of a clan the four strangers stay and merely go from 0.7
        // to 0.2.
        if (shown && AnimalRigConfig::Of(*shown) == AnimalRigConfig::Of(state))
            return avatar.SetColor(*silhouette->Tint);
        animal.Show(state);
    }

    // Both lists are indexed by Placement without a check of bounds, so a shorter one would be
    // read past its end.
    void Check(JsonMistakes& mistakes) const {
        if (_uiAnimals.size() != PlacementCount || _nameplates.size() != PlacementCount)
            mistakes.Add("_uiAnimals", "five animals and five nameplates were expected");
    }

    std::vector<Ref<UIAnimal>> _uiAnimals;  // from left to right
    std::vector<Ref<ClanAnimalView>> _nameplates;

    Ref<ClansScreen> _scene;  // none on another screen
    std::array<Qelm::AnimalState, PlacementCount> _randomStates;
    Subscription _contexts;
};

const ObjectType<ClanAnimalViewList> ClanAnimalViewList::Type{
    "ClanAnimalViewList",
    Field<&ClanAnimalViewList::_uiAnimals>(),
    Field<&ClanAnimalViewList::_nameplates>(),
    CheckedBy<&ClanAnimalViewList::Check>(),
};

}  // namespace Vantrell::Game
