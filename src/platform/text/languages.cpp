/*
 * Finds the text for a term, first in the current language and then in English. Each language has
 * a Table, read from its files when Find first needs it, which also chooses the plural form by
 * ICU's rules. SetLanguage and Reload raise OnChanged, after which texts fetched earlier are out
 * of date. CheckTermName throws for a term that neither language has.
 */
#include "platform/text/languages.h"

#include <algorithm>
#include <unicode/plurrule.h>

#include "foundation/format.h"
#include "foundation/text/misspelling.h"
#include "foundation/text/text_files.h"
#include "platform/frame/world.h"
#include "platform/text/term_name.h"

namespace Vantrell {

namespace {

std::string ToUtf8(const icu::UnicodeString& text) {
    std::string bytes;
    return text.toUTF8String(bytes);
}

}  // namespace

class Languages::Table {
public:
    explicit Table(std::string_view code) : _locale(std::string(code).c_str()), _texts(ReadTexts(code)) {}

    // A plain text wins over forms. For the number 1 in English, TERM#one is taken if it exists,
    // else TERM#other, which also serves when no number is given.
    std::optional<std::string> Find(std::string_view term, std::optional<int> number) {
        if (const auto plain = _texts.find(term); plain != _texts.end()) return plain->second;
        const auto other = _texts.find(std::string(term) + "#other");
        // Forms count only together with #other; without it the term is missing here, and the
        // search goes on in English.
        if (other == _texts.end()) return {};
        const auto fitting = number ? _texts.find(Format("{0}#{1}", term, GetForm(*number))) : other;
        return (fitting == _texts.end() ? other : fitting)->second;
    }

private:
    std::string GetForm(int number) {
        UErrorCode error = U_ZERO_ERROR;
        if (!_rules) _rules.reset(icu::PluralRules::forLocale(_locale, error));
        // When ICU has no rules to give, each number gets the form that Find requires anyway.
        return _rules ? ToUtf8(_rules->select(number)) : "other";
    }

    icu::Locale _locale;
    TextsByTerm _texts;
    std::unique_ptr<icu::PluralRules> _rules;
};

// It takes part in no stage of the frame, as its Run is empty.
const FrameSystemType<Languages> Languages::Type({});

Languages& Languages::Get() { return Current<World>().Get<Languages>(); }
Languages::Languages() = default;
Languages::~Languages() = default;

std::vector<std::string> Languages::GetCodes() const { return ListLanguages(); }

std::string Languages::GetOwnName(const std::string& code) {
    const icu::Locale locale(code.c_str());
    icu::UnicodeString name;
    return ToUtf8(locale.getDisplayName(locale, name));
}

std::string Languages::GetEnglishName(const std::string& code) {
    icu::UnicodeString name;
    // The language alone: pt_BR gives "Portuguese", where GetOwnName adds the region.
    return ToUtf8(icu::Locale(code.c_str()).getDisplayLanguage(icu::Locale::getEnglish(), name));
}

bool Languages::SetLanguage(const std::string& code) {
    if (code == _code) return true;
    const auto codes = GetCodes();
    if (std::find(codes.begin(), codes.end(), code) == codes.end()) return false;
    _code = code;
    _isRightToLeft = icu::Locale(code.c_str()).isRightToLeft();
    // Raised last, because those who listen read the new code and direction at once.
    OnChanged.Raise();
    return true;
}

void Languages::Reload() {
    // The tables must be gone before the event, or the listeners would get the old texts again.
    _tables.clear();
    OnChanged.Raise();
}

std::optional<std::string> Languages::Find(std::string_view term, std::optional<int> number) {
    // With English as the current language, a missing term is looked up twice in the same table,
    // which changes nothing.
    for (const std::string_view code : {std::string_view(_code), English}) {
        auto& table = _tables[std::string(code)];
        if (!table) table = std::make_unique<Table>(code);
        if (auto text = table->Find(term, number)) return text;
    }
    return {};
}

std::optional<std::string> Languages::Translate(std::string_view term) { return Find(term, {}); }

// The parameter's name plays no part; only its value chooses the form.
std::optional<std::string> Languages::Translate(std::string_view term, std::string_view, int value) {
    return Find(term, value);
}

bool IsKnownTerm(std::string_view term) { return Current<TextLookup>().Translate(term).has_value(); }

void CheckTermName(const std::string& term) {
    if (IsKnownTerm(term)) return;
    std::vector<std::string> known;
    // Forms are cut to their term, so TERM#one and TERM#other both give TERM; a name without #
    // stays whole.
    for (const auto& text : ReadTexts(Languages::English)) known.push_back(text.first.substr(0, text.first.find('#')));
    const std::string hint = term.find('/') == term.npos ? "; a term looks like MISC/OK" : DidYouMean(term, known);
    throw std::runtime_error(Format("there is no term \"{0}\" in texts/{1}{2}", term, Languages::English, hint));
}

}  // namespace Vantrell
