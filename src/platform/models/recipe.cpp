/*
 * Reads the text of a recipe into a blueprint and its palettes. Load gets the statements and Read
 * has a RecipeReader carry them out; they are kept because FitTo runs those of clothes again on
 * other wearers. Mistakes in a recipe come as a RecipeError and are reported: Load then gives
 * null, and FitTo the bare wearer.
 */
#include "platform/models/recipe.h"

#include <algorithm>

#include "foundation/format.h"
#include "platform/models/recipe_reader.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/data_check.h"

namespace Vantrell {

namespace {

void Report(const RecipeError& error) { ReportDataMistake(error.Path, Format("line {0}", error.Line), error.what()); }

}  // namespace

const ObjectType<ModelRecipe> ModelRecipe::Type{"ModelRecipe", LoadedBy{&ModelRecipe::Load}};

std::unique_ptr<Asset> ModelRecipe::Load(const std::string& name) try {
    auto statements = ReadStatements(name);
    if (!statements) return nullptr;
    auto recipe = std::make_unique<ModelRecipe>();
    recipe->Read(std::move(*statements));
    return recipe;
} catch (const RecipeError& error) {
    Report(error);
    return nullptr;
}

void ModelRecipe::Read(std::vector<Statement> statements) {
    RecipeReader reader;
    const bool isWorn = !statements.empty() && statements.front().Verb == "wearer";
    if (isWorn) {
        Statement& first = statements.front();
        const auto wearer = ReadStatements(first.TakeWord("a recipe"));
        if (!wearer) first.Fail("there is no such wearer");
        // The wearer has to be read first, since the clothes are put on what it made.
        reader.Read(*wearer);
        // What is kept for FitTo must hold the clothes alone.
        statements.erase(statements.begin());
        reader.ReadWorn(statements);
    } else {
        reader.Read(statements);
    }
    _statements = std::move(statements);
    _blueprint = std::move(reader.Made);

    std::vector<Swatch>& colors = isWorn ? reader.WornColors : reader.Colors;
    _palette = std::make_unique<Palette>(colors);
    if (std::ranges::none_of(colors, &Swatch::Glows)) return;
    for (Swatch& swatch : colors) {
        // Cleared rather than removed, so that each colour has the same column in both palettes.
        if (!swatch.Glows) swatch.Top = swatch.Bottom = Color::Clear;
    }
    _glowPalette = std::make_unique<Palette>(colors);
}

const Blueprint& ModelRecipe::FitTo(const ModelRecipe& wearer) {
    // Each wearer is tried once: a failure is kept too, and so reported only once. References
    // given out stay valid, as a map doesn't move its entries.
    const auto [fitted, isNew] = _fitted.try_emplace(wearer.GetInstanceId());
    if (!isNew) return fitted->second;
    try {
        RecipeReader reader;
        reader.Made = wearer._blueprint;
        reader.Colors = wearer._palette->GetSwatches();
        reader.ReadWorn(_statements);
        fitted->second = std::move(reader.Made);
    } catch (const RecipeError& error) {
        Report({error.Path, error.Line, Format("on {0}: {1}", wearer.GetName(), error.what())});
        fitted->second = wearer._blueprint;
    }
    return fitted->second;
}

}  // namespace Vantrell
