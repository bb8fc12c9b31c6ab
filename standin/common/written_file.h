// JSON files that a person writes. What is wrong with one is thrown as a std::runtime_error that names file and field.
#pragma once

#include <stdexcept>
#include <string>

#include "foundation/format.h"
#include "foundation/json/read_json.h"
#include "foundation/whole_file.h"

namespace Vantrell::StandIn {

template <class Record>
Record ReadWrittenFile(std::string_view path) {
    const auto text = ReadWholeFile(path);
    if (!text) throw std::runtime_error(Format("{0}: there is no such file", path));
    return ReadJson<Record>(*text, path);
}

inline void CheckField(bool holds, std::string_view path, std::string_view field, std::string_view problem) {
    if (!holds) throw std::runtime_error(Format("{0}: {1}: {2}", path, field, problem));
}

}  // namespace Vantrell::StandIn
