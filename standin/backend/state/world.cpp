#include "standin/backend/state/world.h"

#include "foundation/log.h"

namespace Vantrell::Game::Backend {

template class Table<Player>;
template class Table<Clan>;
template class Table<Duo>;
template class Table<Chronicle>;
template class Table<KeptReplay>;

World::World(Backend::Settings settings)
    : Settings(std::move(settings)),
      _database(Settings.DataFolder),
      _unreadable(_database.Load("unreadable")),
      Players(_database, "accounts"),
      Clans(_database, "clans"),
      Duos(_database, "teams"),
      Chronicles(_database, "world"),
      Replays(_database, "replays") {
    SortOutUnreadableRows();
}

void World::ForEachTable(auto act) { act(Players), act(Clans), act(Duos), act(Chronicles), act(Replays); }

void World::SortOutUnreadableRows() {
    std::vector<Database::Change> changes;
    const auto putAside = [&](std::string_view table, const std::string& id, const std::string& json) {
        const std::string key = Format("{0} {1}", table, id);
        _unreadable[key] = json;
        changes.push_back({"unreadable", key, json});
        changes.push_back({table, id, {}});
    };
    const auto takeBack = [&](auto& table) {
        const std::string start = Format("{0} ", table.Name);
        std::erase_if(_unreadable, [&](const auto& row) {
            const auto& [key, json] = row;
            if (!key.starts_with(start) || !table.TakeBack(key.substr(start.size()), json)) return false;
            Core::Log::Loggers::System.Info("Can read {0} again", key);
            changes.push_back({"unreadable", key, {}});
            changes.push_back({table.Name, key.substr(start.size()), json});
            return true;
        });
    };
    ForEachTable(takeBack);
    ForEachTable([&](const auto& table) {
        for (const auto& row : table.Unreadable) {
            Core::Log::Loggers::System.Warn("Put aside what can't be read: {0}", row.Problem);
            putAside(table.Name, row.Id, row.Json);
        }
    });
    if (const auto& rescue = _database.Rescued) {
        for (const Database::Change& row : rescue->Lost) {
            if (row.Table != "unreadable") putAside(row.Table, row.Id, "");  // so that its player is told
        }
        Core::Log::Loggers::System.Warn(
            "The world was damaged. {0} of {1} records came over into a new file, and so did {2} accounts; the damaged "
            "one is kept as {3}",
            rescue->Saved, rescue->Saved + rescue->Lost.size(), Players.All().size(), rescue->Aside.string());
    }
    if (!changes.empty()) _database.Write(changes);
}

// Memory has every row, so damage under way costs none.
void World::Save(std::span<const Database::Change> changes) try {
    _database.Write(changes);
} catch (const Database::Damage& damage) {
    std::vector<Database::Change> rows;
    for (const auto& [key, json] : _unreadable) rows.push_back({"unreadable", key, json});
    ForEachTable([&](const auto& table) { table.ListAll(rows); });
    const std::filesystem::path aside = _database.Renew(rows);
    Core::Log::Loggers::System.Warn("{0}. All {1} records are in a new file; the damaged one is kept as {2}",
                                    damage.what(), rows.size(), aside.string());
    _database.Write(changes);
}

void World::Transact(const std::function<void()>& work) {
    const size_t newsBefore = _news.size();
    std::vector<Database::Change> changes;
    try {
        work();
        ForEachTable([&](auto& table) { table.ListChanges(changes); });
        if (!changes.empty()) Save(changes);
    } catch (...) {
        ForEachTable([](auto& table) { table.Undo(); });
        _news.resize(newsBefore);
        throw;
    }
    ForEachTable([&](auto& table) { table.MarkAsSaved(changes); });
}

bool World::TryTransact(const std::function<void()>& work) try {
    Transact(work);
    return true;
} catch (const std::exception& failure) {
    Core::Log::Loggers::System.Error("A change couldn't be saved:", failure);
    return false;
}

std::filesystem::path World::LostWorld() const {
    const auto& rescue = _database.Rescued;
    return rescue && rescue->Saved == 0 ? rescue->Aside : std::filesystem::path();
}

void World::DeliverNews() {
    for (const auto& [playerId, news] : std::exchange(_news, {})) OnNews.Raise(playerId, news);
}

std::optional<ClanState> World::ClanStateOf(const Player& player) const {
    const Clan* clan = ClanOf(player);
    return clan ? std::optional(clan->State) : std::nullopt;
}

}  // namespace Vantrell::Game::Backend
