// How the shop is laid out, as data/assets/shop/layout.json says: a section has a tab, and each of its categories a
// stall with the items that carry one of its tags.
#pragma once

#include "app/screens/open_screen.h"
#include "platform/art/sprite.h"
#include "platform/objects/object_fields.h"
#include "platform/text/term_name.h"
#include "ui/shop/shop_data.h"

namespace Vantrell::Game {

struct ShopCategory {
    ShopData::ItemCollection GetData(const ShopData& shop) const;
    bool IsShown(const ShopData& shop) const;

    std::vector<std::string> TagList;
    ShopScrollTarget ScrollTarget = ShopScrollTarget::None;
    bool HideItemsIfNotPurchasable = false;  // the stall goes once all in it is sold
    TermName Title;
    Vantrell::Color Color = Color::White;  // of its awning
    Ref<SceneObject> CategoryTemplate;
    Ref<SceneObject> ItemTemplate;  // none: that of the stall

    static constexpr auto Fields() {
        using Self = ShopCategory;
        return FieldList(Field<&Self::TagList>(), Field<&Self::ScrollTarget>(),
                         Field<&Self::HideItemsIfNotPurchasable>(), Field<&Self::Title>(), Field<&Self::Color>(),
                         Field<&Self::CategoryTemplate>(), Field<&Self::ItemTemplate>());
    }
};

struct ShopSection {
    std::string Name;  // of its tab's object
    TermName Caption;
    Ref<Sprite> Icon;
    std::vector<ShopCategory> Categories;

    static constexpr auto Fields() {
        using Self = ShopSection;
        return FieldList(Field<&Self::Name>(), Field<&Self::Caption>(), Field<&Self::Icon>(),
                         Field<&Self::Categories>());
    }
};

class ShopLayoutController final : public Asset {
public:
    static const ObjectType<ShopLayoutController> Type;

    std::vector<ShopSection> ShopSections;
    Ref<SceneObject> TabTemplate;

private:
    void Check(JsonMistakes& mistakes) const;
};

}  // namespace Vantrell::Game
