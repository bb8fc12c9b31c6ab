// Carries out the statements of a recipe; data/animals/README.md tells what each means.
#pragma once

#include <span>

#include "platform/models/blueprint.h"
#include "platform/models/palette.h"
#include "platform/models/recipe_text.h"

namespace Vantrell {

class RecipeReader {
public:
    // Both throw a RecipeError. What is worn is read after its wearer, and has colours of its own.
    void Read(std::span<const Statement> statements);
    void ReadWorn(std::span<const Statement> statements);

    Blueprint Made;
    std::vector<Swatch> Colors, WornColors;

private:
    void ReadColors(Statement& statement);
    void ReadGlow(Statement& statement);
    void ReadBone(Statement& statement);
    void ReadAttachment(Statement& statement);
    void ReadPart(Statement& statement);
    void ReadShell(Statement& statement);
    void ReadOn(Statement& statement);
    void ReadDrop(Statement& statement);
    void ReadPaint(Statement& statement);
    void ReadSolid(Statement& statement);
    void ReadCurve(Statement& statement);
    void ReadCopy(Statement& statement);
    void ReadDecal(Statement& statement);

    std::vector<Swatch>& GetOwnColors() { return _isWorn ? WornColors : Colors; }
    int TakeColor(Statement& statement) const;
    int GetBone(const std::string& name, const Statement& statement) const;
    int TakeBone(Statement& statement);  // the last one, unless the statement names another
    Shell& GetShell(const std::string& name, const Statement& statement);
    void Add(const Solid& solid, const Statement& statement);  // to the shell, or to what is painted on it
    void Drop(std::string name);

    bool _isWorn = false;
    std::string _part, _shell, _bone;
    bool _isPainting = false;
};

}  // namespace Vantrell
