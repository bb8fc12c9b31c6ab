/*
 * Turns UTF-8 text into characters that each know the byte where they began and the entry of
 * Changes that styles them, and turns characters back into UTF-8. FromMarkup walks the bytes once:
 * each tag that OpenTags accepts adds an entry to Changes, and the characters after it refer to
 * that newest entry. What is refused passes through AddCharacter like any other text. Both readers
 * close Sources with one more entry, so that a caret behind the last character has a byte too.
 */
#include "platform/text/markup.h"

#include <algorithm>
#include <unicode/utf8.h>

namespace Vantrell {

namespace {

constexpr size_t longestTag = 128;
constexpr std::string_view escape = "<char=";  // and one character, which stands for itself
constexpr float boldWeight = 0.018f;
constexpr std::pair<std::string_view, std::string_view> colorNames[] = {
    {"black", "#000"},     {"white", "#FFF"},  {"grey", "#808080"},   {"red", "#F00"},
    {"orange", "#FF8000"}, {"yellow", "#FF0"}, {"lime", "#0F0"},      {"green", "#00C000"},
    {"cyan", "#0FF"},      {"blue", "#00F"},   {"purple", "#A020F0"},
};

std::optional<TextStyle> ReadChange(std::string_view name, std::string_view value) {
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    if (name == "b" && value.empty()) return TextStyle{.Weight = boldWeight};
    if (name == "color") {
        for (const auto& [colorName, hex] : colorNames) {
            // A known name is swapped for its hex form, so names and hex values share the one
            // parser below.
            if (value == colorName) value = hex;
        }
        if (const auto color = Color::FromHex(value)) return TextStyle{.Color = color};
    } else if (name == "style") {
        if (const TextStyle* style = TextStyles::Find(value)) return *style;
    } else if (name == "material") {
        if (const auto* material = dynamic_cast<Material*>(FindAnyAsset(value, nullptr)))
            return TextStyle::FromMaterial(material);
    }
    return {};
}

class OpenTags {
public:
    // Whether it is a tag; it is given without its brackets.
    bool Take(std::string_view tag) {
        if (tag.starts_with('/')) {
            // The search runs from the newest tag back and takes out just that one, so after
            // <b><color=red></b> the colour stays open.
            const auto last =
                std::find_if(_open.rbegin(), _open.rend(), [&](auto& open) { return open.first == tag.substr(1); });
            if (last == _open.rend()) return false;
            _open.erase(std::next(last).base());
            return true;
        }
        const std::string_view name = tag.substr(0, tag.find('='));
        // A tag without '=' has no value: for "b" the start is min(2, 1) = 1, which gives an empty
        // value where 2 would make substr throw.
        const auto change = ReadChange(name, tag.substr(std::min(name.size() + 1, tag.size())));
        if (change) _open.emplace_back(name, *change);
        return change.has_value();
    }

    TextStyle GetChange() const {
        TextStyle all;
        for (const auto& [name, change] : _open) all.Apply(change);
        return all;
    }

private:
    // The names are views into the markup, which must outlive this object.
    std::vector<std::pair<std::string_view, TextStyle>> _open;
};

// Returns where the next character begins.
size_t AddCharacter(StyledText& styled, std::string_view text, size_t at) {
    const size_t begin = at;
    UChar32 character = 0;
    // Broken UTF-8 becomes U+FFFD and still moves on, so the loops of the callers end.
    U8_NEXT_OR_FFFD(text.data(), at, text.size(), character);
    // Dropped without an entry in Sources, so "\r\n" counts as one line break.
    if (character == '\r') return at;
    styled.Characters += character == '\t' ? U' ' : static_cast<char32_t>(character);
    styled.Sources.push_back({uint32_t(begin), uint32_t(styled.Changes.size() - 1)});
    return at;
}

}  // namespace

StyledText StyledText::FromMarkup(std::string_view markup) {
    StyledText styled;
    OpenTags tags;
    for (size_t at = 0; at < markup.size();) {
        const size_t length = markup[at] == '<' ? markup.substr(at, longestTag).find('>') : markup.npos;
        // In "<char=<>" the bracket that closes stands at 7, one byte behind the six of the
        // escape.
        if (length == escape.size() + 1 && markup.substr(at).starts_with(escape)) {
            AddCharacter(styled, markup, at + escape.size());
            at += length + 1;
        } else if (length != markup.npos && tags.Take(markup.substr(at + 1, length - 1))) {
            // An end tag adds an entry as well, with what remains open.
            styled.Changes.push_back(tags.GetChange());
            at += length + 1;
        } else {
            at = AddCharacter(styled, markup, at);
        }
    }
    styled.Sources.push_back({uint32_t(markup.size()), 0});
    return styled;
}

StyledText StyledText::FromPlain(std::string_view text) {
    StyledText styled;
    for (size_t at = 0; at < text.size();) at = AddCharacter(styled, text, at);
    styled.Sources.push_back({uint32_t(text.size()), 0});
    return styled;
}

std::string StyledText::GetPlain() const {
    // The macro below doesn't check the room, so each character gets the most bytes that UTF-8 can
    // need.
    std::string plain(Characters.size() * U8_MAX_LENGTH, 0);
    size_t length = 0;
    for (const char32_t character : Characters) U8_APPEND_UNSAFE(plain.data(), length, character);
    plain.resize(length);
    return plain;
}

}  // namespace Vantrell
