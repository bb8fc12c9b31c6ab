// Makes an animal that can be drawn out of the ids of what it is and wears. Every animal of the game comes from here:
//   SceneObject* animal = AnimalBuilder(state).Build();
// What the catalogue lacks is left out with a warning. Building makes no triangles; they come with the first picture.
#pragma once

#include "avatars/builder/animal_mesh.h"

namespace Vantrell::Game {

enum class BodyPart : int { None, Body, Eyes, Feet, Head };
constexpr auto DeclaredNames(BodyPart) {
    using enum BodyPart;
    return std::array{std::pair{None, "None"}, std::pair{Body, "Body"}, std::pair{Eyes, "Eyes"},
                      std::pair{Feet, "Feet"}, std::pair{Head, "Head"}};
}

class AnimalBuilder {
public:
    // What a rig's animator plays until it is given another, as the menus do.
    static constexpr std::string_view RaceController = "Race/Runner";

    AnimalBuilder() = default;
    explicit AnimalBuilder(const Qelm::AnimalState& state) : _rigConfig(AnimalRigConfig::Of(state)) {}
    explicit AnimalBuilder(const AnimalRigConfig& config) : _rigConfig(config) {}

    AnimalBuilder& SetRigConfig(const Qelm::AnimalState& state) { return SetRigConfig(AnimalRigConfig::Of(state)); }
    AnimalBuilder& SetRigConfig(const AnimalRigConfig& config);
    AnimalBuilder& SetAnimal(int id);
    AnimalBuilder& SetSkin(int id);
    AnimalBuilder& SetAccessory(BodyPart part, int id);
    AnimalBuilder& DisableMeshCombine();

    // A new root object with an AnimalMesh, at the origin. Null when even the default animal is missing.
    SceneObject* Build();
    // Dresses a rig anew; its bones and its animator stay. False, and nothing changes, when the outfit is the same or
    // needs another rig.
    bool Update(SceneObject& target, AnimalRigConfig config);

    static bool IsInMenu();

private:
    AnimalRigConfig _rigConfig;
    bool _disableMeshCombine = false;
};

}  // namespace Vantrell::Game
