/*
 * Compares each language with English in both directions and reports every difference, without
 * stopping at the first. Missing translations are looked for by term, surplus entries and
 * parameters by each key.
 */
#include "platform/text/translation_check.h"

#include <algorithm>
#include <set>

#include "foundation/format.h"
#include "foundation/text/text_files.h"
#include "platform/scenes/data_check.h"
#include "platform/text/languages.h"

namespace Vantrell {

namespace {

std::set<std::string> FindParameters(std::string_view text) {
    std::set<std::string> names;
    // "{[a]} of {[b]}" yields "{[a]}" and "{[b]}". Being a set, it ignores order and repeats; an
    // opening without its end stops the search.
    for (size_t begin, end; (begin = text.find("{[")) != text.npos && (end = text.find("]}", begin)) != text.npos;) {
        names.emplace(text.substr(begin, end + 2 - begin));
        text.remove_prefix(end + 2);
    }
    return names;
}

// "race#one" becomes "race"; a key without '#' stays whole, since substr takes npos as the rest.
std::string TermOf(const std::string& key) { return key.substr(0, key.find('#')); }

// The text that serves any number. Null: there is none.
const std::string* FindGeneral(const TextsByTerm& texts, const std::string& term) {
    auto found = texts.find(term);
    if (found == texts.end()) found = texts.find(term + "#other");
    return found == texts.end() ? nullptr : &found->second;
}

void CheckLanguage(const std::string& code, const TextsByTerm& english) {
    const TextsByTerm texts = ReadTexts(code);
    for (const auto& [key, original] : english) {
        const std::string term = TermOf(key);
        // Asks by term, not by key, so a language may have other plural forms than English.
        if (!FindGeneral(texts, term)) ReportDataMistake(TextFileOf(code, term), term, "has no translation");
    }
    for (const auto& [key, text] : texts) {
        const std::string* original = FindGeneral(english, TermOf(key));
        if (!original) {
            ReportDataMistake(TextFileOf(code, key), key, "isn't in English, so nobody asks for it");
            continue;
        }
        const auto wanted = FindParameters(*original), used = FindParameters(text);
        // With "{[n]} races" as the English text, "#one" may read "One race", as the empty set is
        // included in any other. A plain key or "#other" serves any number and must match exactly.
        const bool isForm = key.find('#') != key.npos && !key.ends_with("#other");
        if (isForm ? std::ranges::includes(wanted, used) : wanted == used) continue;
        ReportDataMistake(TextFileOf(code, key), key, Format("has other parameters than \"{0}\"", *original));
    }
}

}  // namespace

void CheckTranslations() {
    const TextsByTerm english = ReadTexts(Languages::English);
    for (const std::string& code : ListLanguages()) {
        if (code != Languages::English) CheckLanguage(code, english);
    }
}

}  // namespace Vantrell
