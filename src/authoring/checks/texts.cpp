// The texts of every language: each file is a map from the terms of its area to texts. A text may hold parameters,
// written {[NAME]}. Where a number decides about the form, each form is a text of its own: TERM#one, TERM#other.
#include "authoring/checks/data_check.h"
#include "foundation/format.h"
#include "foundation/json/document.h"
#include "foundation/text/text_files.h"
#include "model/config/quests_configuration.h"

namespace Vantrell::Authoring {

namespace {

// The plural categories of Unicode CLDR. They must be written in lower case, since the suffix of a
// term is compared exactly.
constexpr std::string_view pluralForms[] = {"zero", "one", "two", "few", "many", "other"};

bool HasBrokenParameter(std::string_view text) {
    // Looks for either brace, so a closing one without its opening is found as well. In "{[NAME]}
    // wins" the parameter starts at 0 and "]}" at 6; the name between them is checked, and at
    // moves to the closing brace at 7, so that the search goes on from 8.
    for (size_t at = text.find_first_of("{}"); at != text.npos; at = text.find_first_of("{}", at + 1)) {
        const size_t end = text.find("]}", at);
        if (!text.substr(at).starts_with("{[") || end == text.npos) return true;
        if (text.substr(at + 2, end - at - 2).find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_ ") !=
            text.npos) {
            return true;
        }
        at = end + 1;
    }
    return false;
}

bool HasEnglishText(AuthoredData& data, const std::string& term) {
    const Json::Node* texts = data.Read(TextFileOf("en", term));
    // A term with plural forms counts through its #other form; #one alone isn't enough.
    return texts && (texts->contains(term) || texts->contains(term + "#other"));
}

void CheckQuestTexts(AuthoredData& data) {
    static constexpr std::string_view questFile = "Config/Static/quests.json";
    const Json::Node* written = data.Read(questFile);
    if (!written) return;
    const auto quests = ReadJson<Game::QuestsConfiguration>(Json::ToJson(*written), questFile);
    for (const auto& [pool, days] : quests.BattlePass) {
        for (size_t day = 0; day < days.size(); ++day) {
            for (const Qelm::QuestDefinition& quest : days[day]) {
                const auto term = quest.TryGetLocalizationTerm();
                // Two cases get past this line, and the message below tells them apart: a quest
                // that yields no term, and a term without an English text.
                if (term && HasEnglishText(data, *term)) continue;
                data.Report(questFile, Format("BattlePass.{0}.{1}", pool, day),
                            term ? Format("there is no {0} in {1}", *term, TextFileOf("en", *term))
                                 : "players have no text for such a quest");
            }
        }
    }
}

void CheckTextFile(AuthoredData& data, const std::string& language, const std::string& file) {
    const Json::Node* texts = data.Read(file);
    if (!texts) return;
    for (const auto& [term, text] : texts->items()) {
        // A misplaced term is also looked up in its proper file, to tell a duplicate from one that
        // must be moved. The checks below still run on it.
        if (const std::string home = TextFileOf(language, term); home != file) {
            const Json::Node* others = data.Read(home);
            data.Report(file, term,
                        Format(others && others->contains(term) ? "stands in {0} already" : "belongs in {0}", home));
        }
        // The type is tested first, because get_ref throws when the value isn't a string.
        if (!text.is_string() || text.get_ref<const std::string&>().empty()) {
            data.Report(file, term, "a text was expected");
        } else if (HasBrokenParameter(text.get_ref<const std::string&>())) {
            data.Report(file, term, "parameters are written {[NAME]}");
        }
        const size_t suffix = term.find('#');
        if (suffix == term.npos) continue;
        if (std::find(std::begin(pluralForms), std::end(pluralForms), term.substr(suffix + 1)) ==
            std::end(pluralForms)) {
            // COINS#several is reported here. COINS#few passes only if the same file also holds
            // COINS#other; a term without a # never gets this far.
            data.Report(file, term, "there is no such plural form");
        } else if (!texts->contains(term.substr(0, suffix) + "#other")) {
            data.Report(file, term, "the form #other is missing");
        }
    }
}

}  // namespace

void CheckTexts(AuthoredData& data) {
    for (const std::string& language : ListLanguages()) {
        for (const std::string& file : ListTextFiles(language)) CheckTextFile(data, language, file);
    }
    // Quests are checked once, against the English texts, and not for each language.
    CheckQuestTexts(data);
}

}  // namespace Vantrell::Authoring
