// What stands in the brackets behind a word of a track: `w=6 to=0,4 once`. Whoever builds the word asks for the options
// that it knows; one that nobody has asked for is a mistake. Mistakes throw std::runtime_error.
#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Vantrell::Authoring {

std::vector<double> ReadNumbers(std::string_view text);  // "20,-4.5"

class Options {
public:
    explicit Options(std::string_view text);

    bool Flag(std::string_view key);
    std::string Text(std::string_view key, std::string_view otherwise = {});
    std::vector<std::string> Texts(std::string_view key);
    double Number(std::string_view key, double otherwise);
    int Count(std::string_view key, int otherwise);  // a whole number from 0 on
    std::vector<double> Numbers(std::string_view key) { return ReadNumbers(Text(key)); }
    // The value whose name is given, or else the first.
    template <class Value, size_t count>
    Value OneOf(std::string_view key, const std::pair<std::string_view, Value> (&choices)[count]) {
        const std::string given = Text(key, choices[0].first);
        for (const auto& [name, value] : choices) {
            if (name == given) return value;
        }
        Refuse(key, given);
    }

    void RefuseUnknown() const;

private:
    [[noreturn]] static void Refuse(std::string_view key, std::string_view value);

    std::map<std::string, std::string, std::less<>> _unread;
};

}  // namespace Vantrell::Authoring
