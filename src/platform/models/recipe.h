// A model written as text: rounded solids that are bound to bones. The recipe "Animals/Fox" is data/animals/fox.txt;
// data/animals/README.md tells the format. Reading one is cheap, since its meshes are only made when they are drawn.
#pragma once

#include <map>
#include <memory>

#include "platform/models/palette.h"
#include "platform/models/recipe_text.h"
#include "platform/models/skinned_mesh.h"

namespace Vantrell {

class ModelRecipe final : public Asset {
public:
    static const ObjectType<ModelRecipe> Type;

    const Blueprint& GetBlueprint() const { return _blueprint; }
    // For clothes, whose text begins with "wearer": the wearer with them on. Where they can't be put on this one,
    // which is logged, it is the wearer alone.
    const Blueprint& FitTo(const ModelRecipe& wearer);

    Palette* GetPalette() const { return _palette.get(); }
    Palette* GetGlowPalette() const { return _glowPalette.get(); }  // null when nothing glows

private:
    static std::unique_ptr<Asset> Load(const std::string& name);
    void Read(std::vector<Statement> statements);

    std::vector<Statement> _statements;
    Blueprint _blueprint;
    std::map<int64_t, Blueprint> _fitted;  // by wearer
    std::unique_ptr<Palette> _palette, _glowPalette;
};

}  // namespace Vantrell
