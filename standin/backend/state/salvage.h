// Gets the rows out of a damaged database. A leaf of a table can be read whatever has happened to all other pages, and
// the table's index says which rows there should be. So one damaged page costs no more than the rows on it.
#pragma once

#include <filesystem>

#include "standin/backend/state/database.h"

namespace Vantrell::Game::Backend {

// A row without JSON is lost. The sound one is any database of ours: all have the same first page, which names the
// tables.
std::vector<Database::Change> Salvage(const std::filesystem::path& damaged, const std::filesystem::path& sound);

}  // namespace Vantrell::Game::Backend
