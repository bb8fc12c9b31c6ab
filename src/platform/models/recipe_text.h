// The text of a recipe as a list of statements. A statement ends at a line's end or a ";", and a "#" begins a comment:
//   ball RigHead 0 23 0 29 25 25 blend=3 mirror
// Reading one takes its parts away, so that whatever is left over is a mistake.
#pragma once

#include <deque>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "foundation/float_vectors.h"

namespace Vantrell {

struct RecipeError : std::runtime_error {
    RecipeError(std::string path, int line, const std::string& problem)
        : runtime_error(problem), Path(std::move(path)), Line(line) {}
    std::string Path;
    int Line;
};

struct Statement {
    std::string Path;
    int Line = 0;
    std::string Verb;
    std::deque<std::string> Words;
    std::deque<float> Numbers;
    std::vector<std::pair<std::string, std::string>> Options;

    // All throw a RecipeError when the part is missing or of the wrong kind.
    std::string TakeWord(const char* what);
    float TakeNumber();
    Vector2 TakeTwo();
    Vector3 TakeThree();
    bool TakeFlag(std::string_view name);
    std::optional<std::string> TakeOption(std::string_view name);
    float TakeOption(std::string_view name, float otherwise);
    Vector3 TakeOption(std::string_view name, Vector3 otherwise);
    void ExpectEnd() const;
    [[noreturn]] void Fail(const std::string& problem) const { throw RecipeError(Path, Line, problem); }
};

std::string RecipePath(std::string_view name);  // "animals/fox.txt" for "Animals/Fox"

// With the statements of other recipes in the place of each "use". Nothing when there is no such file.
std::optional<std::vector<Statement>> ReadStatements(std::string_view name);

}  // namespace Vantrell
