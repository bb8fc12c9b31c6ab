/*
 * Reads recipe files into one flat list of statements and supplies the methods that take a
 * statement apart. AppendStatements cuts off comments, splits lines at ";" and lets Split sort the
 * pieces by kind; a "use" is replaced on the spot by the statements of the recipe it names. The
 * Take methods remove what they return, so ExpectEnd can report the rest. Errors carry the path
 * and line stored in each statement.
 */
#include "platform/models/recipe_text.h"

#include <algorithm>
#include <sstream>

#include "foundation/format.h"
#include "foundation/services/data_files.h"
#include "foundation/text/numbers.h"
#include "platform/scenes/data_reader.h"

namespace Vantrell {

namespace {

// The first recipe has depth 0, and a "use" inside one of depth 8 fails. This is what ends the
// recursion when recipes name each other.
constexpr int deepestUse = 8;

float ToNumber(std::string_view text, const Statement& statement) {
    const auto number = ParseNumber<float>(text);
    if (!number) statement.Fail(Format("\"{0}\" is no number", text));
    return *number;
}

void Split(const std::string& text, Statement& statement) {
    std::istringstream parts(text);
    parts >> statement.Verb;
    for (std::string part; parts >> part;) {
        // Tested first, because "blend=3" begins with a letter as well and would pass for a word.
        if (const size_t equals = part.find('='); equals != part.npos) {
            statement.Options.emplace_back(part.substr(0, equals), part.substr(equals + 1));
        } else if (std::isalpha(static_cast<unsigned char>(part[0]))) {
            statement.Words.push_back(part);
        } else {
            statement.Numbers.push_back(ToNumber(part, statement));
        }
    }
}

bool AppendStatements(std::string_view name, int depth, std::vector<Statement>& statements) {
    const std::string path = RecipePath(name);
    const auto text = Current<DataFiles>().Read(path);
    // The outermost caller hands this on as an empty result, while a "use" turns it into an error.
    if (!text) return false;
    std::istringstream lines(*text);
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        // The comment goes before the split, so a ";" inside it starts no statement.
        std::istringstream pieces(line.substr(0, line.find('#')));
        for (std::string piece; std::getline(pieces, piece, ';');) {
            // Path and line are those of the file at hand, so a mistake in a used recipe is
            // reported there.
            Statement statement{path, number};
            Split(piece, statement);
            if (statement.Verb == "use") {
                const std::string used = statement.TakeWord("a recipe");
                statement.ExpectEnd();
                if (depth == deepestUse) statement.Fail("recipes use each other in a circle");
                if (!AppendStatements(used, depth + 1, statements)) statement.Fail("there is no " + RecipePath(used));
            } else if (!statement.Verb.empty()) {
                statements.push_back(std::move(statement));
            }
        }
    }
    return true;
}

}  // namespace

std::string Statement::TakeWord(const char* what) {
    if (Words.empty()) Fail(Format("{0} needs {1}", Verb, what));
    std::string word = std::move(Words.front());
    Words.pop_front();
    return word;
}

float Statement::TakeNumber() {
    if (Numbers.empty()) Fail(Verb + " needs more numbers");
    const float number = Numbers.front();
    Numbers.pop_front();
    return number;
}

// Braces evaluate from left to right, so X gets the first number. TakeThree relies on this too.
Vector2 Statement::TakeTwo() { return {TakeNumber(), TakeNumber()}; }

Vector3 Statement::TakeThree() { return {TakeNumber(), TakeNumber(), TakeNumber()}; }

// Finds the flag anywhere among the words and removes every repeat of it.
bool Statement::TakeFlag(std::string_view name) { return std::erase(Words, name) > 0; }

// Takes the first option of that name. A second one stays behind and is refused by ExpectEnd.
std::optional<std::string> Statement::TakeOption(std::string_view name) {
    const auto found = std::ranges::find_if(Options, [&](const auto& option) { return option.first == name; });
    if (found == Options.end()) return {};
    std::string value = std::move(found->second);
    Options.erase(found);
    return value;
}

float Statement::TakeOption(std::string_view name, float otherwise) {
    const auto value = TakeOption(name);
    return value ? ToNumber(*value, *this) : otherwise;
}

// Numbers that aren't given keep their fallback: "2,3" over (1, 1, 1) gives (2, 3, 1), and a
// missing option changes nothing.
Vector3 Statement::TakeOption(std::string_view name, Vector3 otherwise) {
    std::istringstream parts(TakeOption(name).value_or(""));
    std::string part;
    for (float* number : {&otherwise.X, &otherwise.Y, &otherwise.Z}) {
        if (std::getline(parts, part, ',')) *number = ToNumber(part, *this);
    }
    return otherwise;
}

void Statement::ExpectEnd() const {
    if (!Words.empty()) Fail(Format("{0} doesn't know \"{1}\"", Verb, Words.front()));
    if (!Options.empty()) Fail(Format("{0} doesn't know \"{1}=\"", Verb, Options.front().first));
    if (!Numbers.empty()) Fail(Verb + " has too many numbers");
}

std::string RecipePath(std::string_view name) { return DataPath("", name, ".txt").substr(1); }

std::optional<std::vector<Statement>> ReadStatements(std::string_view name) {
    std::vector<Statement> statements;
    if (!AppendStatements(name, 0, statements)) return {};
    return statements;
}

}  // namespace Vantrell
