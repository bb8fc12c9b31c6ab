/*
 * Builds the table of a chest's contents from two sources: the server's categories with their
 * likelihoods, and the catalogue for certain contents that have no category. The screen shows the
 * chest and its name at once, asks for the odds when it starts, and fills in the rows when the
 * answer comes. Each block clones its rows from an inactive element, and its header is hidden if
 * the server names no category for it. A new answer replaces the old rows.
 */
#include "ui/rewards/drop_table_info.h"

#include <algorithm>

#include "app/online/social_server.h"
#include "app/screens/open_screen.h"
#include "foundation/text/unicode.h"
#include "model/items/item_kinds.h"
#include "model/messages/purchases.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "simulation/player_data/item_terms.h"
#include "ui/rewards/chest.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

struct DropTableArguments {
    static constexpr Scene Screen = Scene::DropTableInfo;
    int ProductId = Items::BronzeChest;
};

// What a chest holds for certain but the server has no category for, such as sparks. The catalogue knows of it. Who has
// nothing left to buy for sparks gets coins instead.
std::vector<int> GetContentsWithoutCategory(int chestId) {
    std::vector<int> ids;
    const Product* chest = StoreConfiguration::GetProduct(chestId, ProductKind::LootChest);
    if (!chest) return ids;
    for (const auto& [id, count] : chest->Contents) {
        // Sparks count as having a category only when every powerup is owned, since coins then
        // take their place. For a chest of coins, sparks and a doubler, a player with powerups
        // left to buy gets rows for the sparks and the doubler; one who has them all gets the
        // doubler alone.
        const bool hasCategory =
            id == Items::Coins || id == Items::Gems || (id == Items::Sparks && Store::HasEveryPowerup());
        if (!hasCategory && (ItemKinds::IsCurrency(id) || ItemKinds::IsPawTokenDoubler(id))) ids.push_back(id);
    }
    return ids;
}

std::string GetCategoryTerm(const GachaCategoryUserFacingDescription& category) {
    // The result must match a key of the translations: a category text of Abc with rarity 2 gives
    // DROP_TABLE/CATEGORY_ABC_2, and without a rarity the suffix is left off.
    const std::string term = "DROP_TABLE/CATEGORY_" + ToUpperAscii(ToText(category.Category));
    return category.Rarity ? Format("{0}_{1}", term, *category.Rarity) : term;
}

// What is seldom drawn looks precious, also where the server tells no rarity.
int GetRarityToShow(const GachaCategoryUserFacingDescription& category) {
    if (category.Rarity) return *category.Rarity;
    constexpr float leastChances[] = {50, 20, 8, 3};  // in percent; below the last it is epic
    // Counts the limits that lie above the likelihood, less one. 60 is below none and gives -1,
    // the value that rows without a category use too; 10 is below 50 and 20 and gives 1; 2 is
    // below all four and gives 3. A likelihood of exactly 50 still gives -1.
    return static_cast<int>(
               std::ranges::count_if(leastChances, [&](float least) { return category.Likelihood < least; })) -
           1;
}

}  // namespace

// One line of the table. Its template is Rewards/DropRow.
class DropTableRow final : public Component {
public:
    static const ObjectType<DropTableRow> Type;

    void Set(const GachaCategoryUserFacingDescription& category) {
        _category->SetParameter("CATEGORY", GetCategoryTerm(category));
        if (_percentage) _percentage->SetParameter("PERCENTAGE", Format("{0:0.00}", category.Likelihood));
        const auto kind = static_cast<size_t>(category.Category);
        // The category's number is the index into _icons, so the list must keep the order of the
        // enum. A category beyond its end gets no sprite.
        _icon->SetSprite(kind < _icons.size() ? _icons[kind].Get() : nullptr);
        ShowRarity(GetRarityToShow(category));
    }

    // For contents known from the catalogue. There is no likelihood to tell, so the percentage
    // label is left as the template has it.
    void Set(int productId) {
        _category->SetParameter("CATEGORY", NameTermOf(productId));
        _icon->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(productId));
        ShowRarity(-1);
    }

private:
    void ShowRarity(int rarity) {
        if (_rarityBg) _rarityBg->SetSprite(QelmSpriteMapper::Instance().GetItemRarityBackground(rarity));
    }

    Ref<LocalizedText> _category, _percentage;
    Ref<Image> _icon, _rarityBg;
    std::vector<Ref<Sprite>> _icons;  // by category
};

const ObjectType<DropTableRow> DropTableRow::Type{
    "DropTableRow",
    Required<&DropTableRow::_category>(),
    Field<&DropTableRow::_percentage>(),
    Required<&DropTableRow::_icon>(),
    Field<&DropTableRow::_rarityBg>(),
    Field<&DropTableRow::_icons>(),
};

const ObjectType<DropTableInfo> DropTableInfo::Type{
    "DropTableInfo",
    BaseScene::Type,
    Required<&DropTableInfo::_chestSetter>(),
    Required<&DropTableInfo::_titleParams>(),
    Required<&DropTableInfo::_alwaysContainsHeader>(),
    Required<&DropTableInfo::_alwaysContainsElement>(),
    Required<&DropTableInfo::_inAdditionHeader>(),
    Required<&DropTableInfo::_inAdditionElement>(),
    Required<&DropTableInfo::_waiting>(),
};

void DropTableInfo::Load(int productId) { OpenScreen(DropTableArguments{productId}); }

void DropTableInfo::OnCreate() {
    const int productId = ArgumentsOf<DropTableArguments>().ProductId;
    for (LocalizedText* label : {_titleParams.Get(), _alwaysContainsHeader.Get()})
        label->SetParameter("PRODUCT", NameTermOf(productId));
    _chestSetter->Set(productId);
}

void DropTableInfo::OnStart() {
    _waiting->SetActive(true);
    _odds.Ask(GetLootChestLikelihoodsRequest{ArgumentsOf<DropTableArguments>().ProductId});
}

void DropTableInfo::SuccessCallback(const Request* request, const Response& response) {
    const auto* odds = response.As<GetLootChestLikelihoodsResponse>();
    const auto* asked = request ? request->As<GetLootChestLikelihoodsRequest>() : nullptr;
    // An answer to a question about another chest is dropped. One that comes without its request
    // can't be checked and is taken.
    if (!odds || (asked && asked->LootChestProductId != ArgumentsOf<DropTableArguments>().ProductId)) return;

    _waiting->SetActive(false);
    // The list is emptied before the rows are destroyed, so AddRow starts afresh and a second
    // answer doesn't double the table.
    for (SceneObject* row : std::exchange(_rows, {})) row->DestroyNow();
    // Sort works in place and the response is const, hence the copy.
    GachaBoxUserFacingDescription categories = odds->LikelihoodDescriptor;
    categories.Sort();
    _inAdditionHeader->SetParameter("AMOUNT", odds->Pulls);
    ShowBlock(categories, GachaPoolPickerType::Guaranteed, *_alwaysContainsHeader, *_alwaysContainsElement);
    ShowBlock(categories, GachaPoolPickerType::Weighted, *_inAdditionHeader, *_inAdditionElement);
}

void DropTableInfo::ErrorCallback(const Request* request, const Response&) {
    // Only the waiting sign goes; no rows are added.
    if (request && request->As<GetLootChestLikelihoodsRequest>()) _waiting->SetActive(false);
}

// Each row goes before the earlier ones, so the likeliest stands first.
DropTableRow& DropTableInfo::AddRow(const SceneObject& element) {
    SceneObject* row = _rows.emplace_back(element.Clone(element.GetParent()));
    // Always directly behind the element: adding A, B and C leaves the order element, C, B, A.
    // Sort therefore has to put the likeliest last.
    row->SetSiblingIndex(element.GetSiblingIndex() + 1);
    row->SetActive(true);
    return *row->GetComponent<DropTableRow>();
}

void DropTableInfo::ShowBlock(const GachaBoxUserFacingDescription& categories, GachaPoolPickerType picker,
                              LocalizedText& header, const SceneObject& element) {
    const bool hasRows = std::ranges::count(categories, picker, &GachaCategoryUserFacingDescription::PickerType) > 0;
    header.GetObject()->SetActive(hasRows);
    if (hasRows && picker == GachaPoolPickerType::Guaranteed) {
        // Added before the categories, these end up at the bottom of the block. They appear only
        // if the server names at least one guaranteed category.
        for (const int id : GetContentsWithoutCategory(ArgumentsOf<DropTableArguments>().ProductId))
            AddRow(element).Set(id);
    }
    for (const GachaCategoryUserFacingDescription& category : categories) {
        if (category.PickerType == picker) AddRow(element).Set(category);
    }
}

}  // namespace Vantrell::Game
