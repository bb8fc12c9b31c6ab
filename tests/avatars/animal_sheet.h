// A sheet of paper with animals in rows, for previews of models and motions.
#pragma once

#include "avatars/presenter/ui_animal.h"
#include "model/items/outfit.h"
#include "model/store/store_configuration.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {

// Items are skins and things to wear, in any order.
inline Qelm::AnimalState Dressed(int animalId, std::initializer_list<int> items = {}) {
    Qelm::AnimalState state;
    state.id = animalId;
    for (const int item : items) Utils::Extensions::SetAccessory(state, item);
    return state;
}

// The catalogue's animals, skins or things to wear.
inline std::vector<int> SoldIds(bool (*isWanted)(int)) {
    std::vector<int> ids;
    for (const Product* product : StoreConfiguration::GetProducts(ProductKind::Store)) {
        if (isWanted(product->ProductId)) ids.push_back(product->ProductId);
    }
    std::ranges::sort(ids);
    return ids;
}
inline std::vector<int> SoldAnimals() {
    return SoldIds([](int id) { return ItemKinds::IsAnimal(id); });
}
inline std::vector<int> SoldSkins() {
    return SoldIds([](int id) { return ItemKinds::IsSkin(id); });
}

class AnimalSheet {
public:
    static int ColumnsFor(size_t cells, int rows) { return (static_cast<int>(cells) + rows - 1) / rows; }

    AnimalSheet(TestGame& game, int columns, int rows) : _columns(columns), _cell(1880.0f / columns, 1060.0f / rows) {
        game.Files["scenes/animalsheet.json"] = R"({"name": "AnimalSheet", "objects": [{"name": "Sheet",
            "components": [{"component": "Canvas"}], "look": {"component": "Shape", "_fill": ["$cream", "$biscuit"]}}]})";
        game.Open("AnimalSheet");
        _paper = game.Find("Sheet");
    }

    // The next cell, from left to right and then down.
    SceneObject& AddCell(const SceneObject* original = nullptr) {
        SceneObject& object = original ? *original->Clone(_paper) : *SceneObject::Create("Cell", _paper);
        const Vector2 corner = Vector2(float(_count % _columns), float(_count / _columns)) * _cell;
        const float side = std::min(_cell.X * 1.25f, _cell.Y * 0.84f);
        const Vector2 feet{corner.X + _cell.X / 2 - 940, 530 - corner.Y - _cell.Y * 0.94f};
        object.GetTransform().SetLayout({.Pivot = {0.5f, 0}, .AnchoredPosition = feet, .SizeDelta = {side, side}});
        ++_count;
        return object;
    }

    // It faces the viewer at 180 degrees, and the right edge at 90.
    UIAnimal& Add(const Qelm::AnimalState& state, float degrees = 158) {
        UIAnimal& animal = *AddCell(FindTemplate("Avatars/Animal")).GetComponent<UIAnimal>();
        animal.EulerStartRotation.Y = degrees;
        animal.Show(state);
        return animal;
    }

private:
    int _columns, _count = 0;
    Vector2 _cell;
    Ref<SceneObject> _paper;
};

}  // namespace Vantrell::Game
