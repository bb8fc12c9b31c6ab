// Where the translations lie: a language is a folder below data/texts, named by its code ("en", "pt-BR"), with one file
// for each area. A term's area is what stands before its first slash: "MISC/OK" is in texts/en/misc.json.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Vantrell {

using TextsByTerm = std::map<std::string, std::string, std::less<>>;

std::vector<std::string> ListLanguages();
std::vector<std::string> ListTextFiles(std::string_view language);
std::string TextFileOf(std::string_view language, std::string_view term);

// A file that can't be read is logged and left out.
TextsByTerm ReadTexts(std::string_view language);

}  // namespace Vantrell
