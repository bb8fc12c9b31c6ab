// One line of an animation file, taken word by word. Spaces part the words, and "," and ":" are words of their own;
// what stands in quotes or brackets stays together, and "//" begins a comment. Mistakes are thrown.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Vantrell {

class ScriptLine {
public:
    explicit ScriptLine(std::string_view text);

    bool IsOver() const { return _next == _words.size(); }
    bool Has(std::string_view word) const;
    std::string_view Peek() const { return IsOver() ? std::string_view() : _words[_next]; }

    bool Skip(std::string_view word);  // whether it came next
    void Expect(std::string_view word);
    void ExpectEnd() const;
    std::string TakeName();
    std::optional<float> TryNumber();
    float TakeNumber();
    std::optional<float> TryPercent();  // "50%" is 0.5

    [[noreturn]] void Refuse(std::string_view expected) const;

private:
    std::vector<std::string> _words;
    size_t _next = 0;
};

}  // namespace Vantrell
