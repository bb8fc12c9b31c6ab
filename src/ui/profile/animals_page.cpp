// The grid of a player's animals: those that they have come first, the others follow locked.
#include <algorithm>

#include "avatars/players/bars/experience_bars.h"
#include "avatars/players/bars/trophy_bar.h"
#include "model/config/game_configuration.h"
#include "model/store/store_configuration.h"
#include "platform/lists/row_models.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/player_data/item_terms.h"
#include "ui/profile/profile_data.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

// One cell of the grid. For a locked animal only the Id is filled in; level, rank and trophies
// stay zero and are not meant to be shown.
struct ProfileAnimalModel {
    ProfileData::AnimalData Animal;
    bool Unlocked = false;
};

class ProfileAnimalElement final : public Component {
public:
    static const ObjectType<ProfileAnimalElement> Type;

    void Set(const ProfileData::AnimalData& animal, bool unlocked, const std::string& playerId) {
        const QelmSpriteMapper& sprites = QelmSpriteMapper::Instance();
        for (Image* portrait : _portraits) portrait->SetSprite(sprites.GetAnimalProfileIcon(animal.Id));
        _name->SetTerm(NameTermOf(animal.Id));
        // The list reuses its views, so this element may have shown an animal of the other kind
        // before. Both views are therefore switched on every call, not just the one that is
        // wanted.
        _filledView->SetActive(unlocked);
        _emptyView->SetActive(!unlocked);
        // Portraits and name are set for locked animals too. The rest needs a real record, and a
        // locked cell would give it zeros.
        if (!unlocked) return;

        _rarityBackground->SetSprite(sprites.GetItemRarityBackground(StoreConfiguration::GetAnimalRarity(animal.Id)));
        // A profile tells no experience, so the bar leads to the highest level.
        _levelBar->Set(animal.Level, animal.Level, 0, Config::Game().MaxAnimalLevel);
        // The lowest rank shown is 1: a record with rank 0 gives 1, one with rank 4 stays 4. Text
        // and trophy bar both use this value.
        const int rank = std::max(animal.Rank, 1);
        _rank->SetText(std::to_string(rank));
        _trophyBar->Set(rank, 0, 0, 0, playerId);
        _trophyBar->SetText(std::to_string(animal.Trophies));
    }

private:
    Ref<SceneObject> _filledView, _emptyView;
    std::vector<Ref<Image>> _portraits;
    Ref<Image> _rarityBackground;
    Ref<LocalizedText> _name;
    Ref<PlayerLevelBar> _levelBar;
    Ref<Text> _rank;
    Ref<PlayerTrophyBar> _trophyBar;
};
const ObjectType<ProfileAnimalElement> ProfileAnimalElement::Type{
    "ProfileAnimalElement",
    Required<&ProfileAnimalElement::_filledView>(),
    Required<&ProfileAnimalElement::_emptyView>(),
    Field<&ProfileAnimalElement::_portraits>(),
    Required<&ProfileAnimalElement::_rarityBackground>(),
    Required<&ProfileAnimalElement::_name>(),
    Required<&ProfileAnimalElement::_levelBar>(),
    Required<&ProfileAnimalElement::_rank>(),
    Required<&ProfileAnimalElement::_trophyBar>(),
};

// Walks the products of the store and not the owned list, so an owned animal whose product is
// hidden or absent gets no cell. If the owned list held an id twice, the first record would count.
std::vector<ProfileAnimalModel> AllAnimalsOwnFirst(const std::vector<ProfileData::AnimalData>& owned) {
    std::vector<ProfileAnimalModel> cells;
    for (const Product* product : StoreConfiguration::GetProducts(ProductKind::Animal)) {
        if (product->Hidden) continue;
        const auto animal = std::ranges::find(owned, product->ProductId, &ProfileData::AnimalData::Id);
        cells.push_back(animal == owned.end() ? ProfileAnimalModel{{product->ProductId}}
                                              : ProfileAnimalModel{*animal, true});
    }
    // False sorts before true, so the negated flag puts unlocked cells first, and the id orders
    // each group. With animals 1, 2, 5 and 7, of which 7 and 2 are owned, the keys give 2, 7, 1,
    // 5.
    std::ranges::sort(cells, {}, [](const auto& cell) { return std::pair(!cell.Unlocked, cell.Animal.Id); });
    return cells;
}

class ProfileAnimalsList final : public RecyclingList, public IProfileDataReceiver {
public:
    static const ObjectType<ProfileAnimalsList> Type;

    void Set(const ProfileData& data) override {
        // Stored before the cells are reset, because UpdateViewsHolder passes it on with each
        // cell; rows filled from the new cells must not get the former player's id.
        _playerId = data.PlayerId;
        if (_allowEmptySlots) return _cells.Reset(AllAnimalsOwnFirst(data.Animals));
        std::vector<ProfileAnimalModel> cells;
        // Without empty slots the record alone decides: its animals come in their own order,
        // unsorted, and neither hidden products nor the store are looked at.
        for (const ProfileData::AnimalData& animal : data.Animals) cells.push_back({animal, true});
        _cells.Reset(std::move(cells));
    }

private:
    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_cell); }
    void UpdateViewsHolder(RowView& view) override {
        const ProfileAnimalModel& cell = _cells[view.ItemIndex];
        // The object in _cell must carry a ProfileAnimalElement, for the result is used without a
        // test.
        view.Root->GetComponent<ProfileAnimalElement>()->Set(cell.Animal, cell.Unlocked, _playerId);
    }

    Ref<SceneObject> _cell;
    bool _allowEmptySlots = true;

    std::string _playerId;
    RowModels<ProfileAnimalModel> _cells{*this};
};
const ObjectType<ProfileAnimalsList> ProfileAnimalsList::Type{
    "ProfileAnimalsList",
    RecyclingList::Type,
    Required<&ProfileAnimalsList::_cell>(),
    Field<&ProfileAnimalsList::_allowEmptySlots>(),
};

}  // namespace

}  // namespace Vantrell::Game
