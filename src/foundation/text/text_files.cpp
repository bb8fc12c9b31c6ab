/*
 * Finds and reads the texts of a language, which lie in one folder per language, as JSON files
 * named after the first part of their terms.
 */
#include "foundation/text/text_files.h"

#include "foundation/format.h"
#include "foundation/json/read_json.h"
#include "foundation/log.h"
#include "foundation/services/data_files.h"
#include "foundation/text/unicode.h"

namespace Vantrell {

std::vector<std::string> ListLanguages() {
    std::vector<std::string> codes = Current<DataFiles>().ListFolders("texts");
    // "texts/en" becomes "en". Without a slash, npos + 1 is 0 and nothing is erased.
    for (std::string& path : codes) path.erase(0, path.find('/') + 1);
    return codes;
}

std::vector<std::string> ListTextFiles(std::string_view language) {
    std::vector<std::string> paths = Current<DataFiles>().List(Format("texts/{0}", language));
    std::erase_if(paths, [](const std::string& path) { return !path.ends_with(".json"); });
    return paths;
}

std::string TextFileOf(std::string_view language, std::string_view term) {
    // "TIME/DAY" belongs to time.json; a term without / or # names its file as a whole.
    const std::string area = ToLowerAscii(std::string(term.substr(0, term.find_first_of("/#"))));
    return Format("texts/{0}/{1}.json", language, area);
}

TextsByTerm ReadTexts(std::string_view language) {
    TextsByTerm texts;
    for (const std::string& path : ListTextFiles(language)) {
        try {
            // A JsonError costs just this one file: it is logged and the loop goes on. A file
            // without content to read counts as empty.
            texts.merge(ReadJson<TextsByTerm>(Current<DataFiles>().Read(path).value_or("{}"), path));
        } catch (const JsonError& error) {
            Core::Log::Loggers::Engine.Error("{0}", error.what());
        }
    }
    return texts;
}

}  // namespace Vantrell
