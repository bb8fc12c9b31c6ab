// Files below data/ that a command of `author` makes from what people have written. They are kept in the repository,
// so that the game needs no step of its own to build them; the data check tells when they are out of date.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "authoring/checks/data_check.h"

namespace Vantrell::Authoring {

struct GeneratedFile {
    std::string path;  // below data/
    std::string text;
};

std::string WriteJsonLine(const Json::Node& document);
// As a person would write it: what fits into a line stands in one.
std::string LayOutJson(const Json::Node& document);

// command: the one of `author` that writes these files.
void CheckUpToDate(AuthoredData& data, std::span<const GeneratedFile> files, std::string_view command);

}  // namespace Vantrell::Authoring
