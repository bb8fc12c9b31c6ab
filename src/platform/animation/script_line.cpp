/*
 * Cuts a line into words once, then hands them out from left to right. The Skip and Try methods
 * move on only when the word fits, so a reader can test one form after another; the Take and
 * Expect methods throw through Refuse instead.
 */
#include "platform/animation/script_line.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/format.h"
#include "foundation/text/numbers.h"

namespace Vantrell {

namespace {

size_t FindClosing(std::string_view text, char closing, size_t opening) {
    const size_t found = text.find(closing, opening + 1);
    if (found == text.npos) throw std::runtime_error(std::string("a closing ") + closing + " is missing");
    return found;
}

}  // namespace

ScriptLine::ScriptLine(std::string_view text) {
    text = text.substr(0, text.find("//"));
    for (size_t begin; (begin = text.find_first_not_of(" \t\r")) != text.npos;) {
        text.remove_prefix(begin);
        if (text[0] == '"') {
            const size_t closing = FindClosing(text, '"', 0);
            _words.emplace_back(text.substr(1, closing - 1));
            text.remove_prefix(closing + 1);
            continue;
        }
        // A word has at least one character, so the loop always moves on. "Walk 0, Run" gives
        // Walk, 0, a comma and Run, while a bracket keeps its spaces and commas within one word up
        // to the first ")".
        size_t end = std::clamp<size_t>(text.find_first_of(" \t\r,:("), 1, text.size());
        if (end < text.size() && text[end] == '(') end = FindClosing(text, ')', end) + 1;
        if (text[0] == ',' || text[0] == ':') end = 1;
        _words.emplace_back(text.substr(0, end));
        text.remove_prefix(end);
    }
}

bool ScriptLine::Has(std::string_view word) const { return std::ranges::count(_words, word) > 0; }

bool ScriptLine::Skip(std::string_view word) {
    if (IsOver() || Peek() != word) return false;
    ++_next;
    return true;
}

void ScriptLine::Expect(std::string_view word) {
    if (!Skip(word)) Refuse(Format("\"{0}\"", word));
}

void ScriptLine::ExpectEnd() const {
    if (!IsOver()) Refuse("the end of the line");
}

std::string ScriptLine::TakeName() {
    // An empty pair of quotes makes an empty word, which is refused here as well.
    if (Peek().empty() || Peek() == "," || Peek() == ":") Refuse("a name");
    return _words[_next++];
}

std::optional<float> ScriptLine::TryNumber() {
    const auto number = ParseNumber<float>(Peek());
    if (number) ++_next;
    return number;
}

float ScriptLine::TakeNumber() {
    const auto number = TryNumber();
    if (!number) Refuse("a number");
    return *number;
}

std::optional<float> ScriptLine::TryPercent() {
    // "90%" gives 0.9; a number without the sign stays unread.
    const auto number = Peek().ends_with('%') ? ParseNumber<float>(Peek().substr(0, Peek().size() - 1)) : std::nullopt;
    if (!number) return {};
    ++_next;
    return *number / 100;
}

// It never returns, and callers count on that: TakeNumber reads its optional right after the
// check.
void ScriptLine::Refuse(std::string_view expected) const {
    throw std::runtime_error(
        Format(IsOver() ? "{0} was expected at the end" : "{0} was expected, not \"{1}\"", expected, Peek()));
}

}  // namespace Vantrell
