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
    PutUnreadableRowsAside();
}

void World::ForEachTable(auto act) { act(Players), act(Clans), act(Duos), act(Chronicles), act(Replays); }

void World::PutUnreadableRowsAside() {
    std::vector<Database::Change> changes;
    ForEachTable([&](const auto& table) {
        for (const auto& row : table.Unreadable) {
            Core::Log::Loggers::System.Warn("Put aside what can't be read: {0}", row.Problem);
            const std::string key = Format("{0} {1}", table.Name, row.Id);
            _unreadable[key] = row.Json;
            changes.push_back({"unreadable", key, row.Json});
            changes.push_back({table.Name, row.Id, {}});
        }
    });
    if (!changes.empty()) _database.Write(changes);
}

void World::Transact(const std::function<void()>& work) {
    const size_t newsBefore = _news.size();
    std::vector<Database::Change> changes;
    try {
        work();
        ForEachTable([&](auto& table) { table.ListChanges(changes); });
        if (!changes.empty()) _database.Write(changes);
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

void World::DeliverNews() {
    for (const auto& [playerId, news] : std::exchange(_news, {})) OnNews.Raise(playerId, news);
}

std::optional<ClanState> World::ClanStateOf(const Player& player) const {
    const Clan* clan = ClanOf(player);
    return clan ? std::optional(clan->State) : std::nullopt;
}

}  // namespace Vantrell::Game::Backend
