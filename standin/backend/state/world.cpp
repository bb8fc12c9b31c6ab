/*
 * Keeps the tables in step with their database and with a copy on disk. Work changes records in
 * memory through Transact; SaveChanges then collects what differs from the saved rows, Save writes
 * it, and only after that do the tables take it as saved. A throw on this way puts records and
 * news back. KeepCopy hands the saved rows to another thread once its interval is over, and
 * _isCopyOutdated tells whether a further copy is due.
 */
#include "standin/backend/state/world.h"

#include <chrono>

#include "foundation/log.h"

namespace Vantrell::Game::Backend {

// The members that table.h defines outside its class are compiled here. A new kind of record needs
// its line here and in world.h, and a place in ForEachTable, or its changes would be neither saved
// nor undone.
template class Table<Player>;
template class Table<Clan>;
template class Table<Duo>;
template class Table<Chronicle>;
template class Table<KeptReplay>;

World::World(Backend::Settings settings)
    : Settings(std::move(settings)),
      _database(Settings.DataFolder),
      Players(_database, "accounts"),
      Clans(_database, "clans"),
      Duos(_database, "teams"),
      Chronicles(_database, "world"),
      Replays(_database, "replays") {
    // Comes before the save, so that listeners hear of the damage even when SaveChanges throws and
    // ends the constructor.
    TellOfDamage();
    SaveChanges();  // what the tables have taken from the copy
}

World::~World() {
    AwaitCopy();
    // The future comes from std::async, so its destructor waits for the thread, and this last copy
    // is finished before the World is gone.
    if (_isCopyOutdated) StartCopying();
}

void World::ForEachTable(auto act) { act(Players), act(Clans), act(Duos), act(Chronicles), act(Replays); }

void World::TellOfDamage() const {
    const auto& rescue = _database.Rescued;
    if (!rescue) return;
    Core::Log::Loggers::System.Warn(
        "The world was damaged. {0} rows could still be read. {1} come from the copy, which is {2} minutes old",
        rescue->Newest, rescue->FromCopy, static_cast<int>(rescue->AgeOfCopy.TotalSeconds() / 60));
    if (!rescue->Lost.empty()) Core::Log::Loggers::System.Warn("{0} rows are lost", rescue->Lost.size());
    if (!rescue->HasCopy) Core::Log::Loggers::System.Warn("There was no copy, so nobody knows what else is missing");
    if (!rescue->Aside.empty()) Core::Log::Loggers::System.Warn("The damaged file is {0}", rescue->Aside.string());
    OnRescued.Raise(*rescue);
}

std::vector<Database::Change> World::ListAll() {
    std::vector<Database::Change> rows;
    rows.reserve(Players.All().size() + Clans.All().size() + Duos.All().size());
    ForEachTable([&](const auto& table) { table.ListAll(rows); });
    return rows;
}

void World::KeepCopy() {
    constexpr TimeSpan interval = TimeSpan::FromMinutes(15);
    const TimeSpan now = Current<Clock>().Steady();
    if (now < _nextCopyAt) return;
    if (_copying.valid() && _copying.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    AwaitCopy();
    if (!_isCopyOutdated) return;
    _nextCopyAt = now + interval;
    StartCopying();
}

void World::AwaitCopy() {
    if (_copying.valid() && !_copying.get()) _isCopyOutdated = true;
}

void World::StartCopying() {
    const std::filesystem::path file = _database.CopyFile();
    if (file.empty()) return;
    const auto tell = [](const std::exception& failure) {
        Core::Log::Loggers::System.Warn("The world's copy couldn't be written: {0}", failure.what());
        return false;
    };
    try {
        // The lambda owns the file name, the number and the rows, so the thread doesn't touch the
        // World, which may change meanwhile.
        auto write = [file, tell, number = _database.NumberNextCopy(), rows = ListAll()] {
            try {
                Database::WriteCopy(file, rows, number);
                return true;
            } catch (const std::exception& failure) {
                return tell(failure);
            }
        };
        _copying = std::async(std::launch::async, std::move(write));
        _isCopyOutdated = false;
    } catch (const std::exception& failure) {
        tell(failure);
    }
}

// Memory has every row, so damage under way costs none.
void World::Save(std::span<const Database::Change> changes) try {
    _database.Write(changes);
    _isCopyOutdated = true;
} catch (const Database::Damage& damage) {
    // These are the rows as last saved, without the changes at hand, since MarkAsSaved hasn't run
    // yet. That is why the changes are written once more, into the new file.
    const std::vector<Database::Change> rows = ListAll();
    const std::filesystem::path aside = _database.Renew(rows);
    Core::Log::Loggers::System.Warn("{0}. All {1} records are in a new file; the damaged one is kept as {2}",
                                    damage.what(), rows.size(), aside.string());
    _database.Write(changes);
}

void World::SaveChanges() {
    std::vector<Database::Change> changes;
    ForEachTable([&](auto& table) { table.ListChanges(changes); });
    if (!changes.empty()) Save(changes);
    // Needed even when nothing differs: a record touched but equal to its row would still count as
    // being changed, and the next Transact would throw.
    ForEachTable([&](auto& table) { table.MarkAsSaved(changes); });
}

void World::Transact(const std::function<void()>& work) {
    ForEachTable([](const auto& table) {
        if (table.IsBeingChanged()) throw std::logic_error(Format("{0} are being changed already", table.Name));
    });
    const size_t newsBefore = _news.size();
    try {
        work();
        SaveChanges();
    } catch (...) {
        ForEachTable([](auto& table) { table.Undo(); });
        // With 2 news waiting and 3 more told by the work, a failure cuts the queue back to the
        // first 2.
        _news.resize(newsBefore);
        throw;
    }
}

bool World::TryTransact(const std::function<void()>& work) try {
    Transact(work);
    return true;
} catch (const std::exception& failure) {
    Core::Log::Loggers::System.Error("A change couldn't be saved:", failure);
    return false;
}

void World::DeliverNews() {
    // The queue is emptied first, so news that a handler tells wait for the next call.
    for (const auto& [playerId, news] : std::exchange(_news, {})) OnNews.Raise(playerId, news);
}

std::optional<ClanState> World::ClanStateOf(const Player& player) const {
    const Clan* clan = ClanOf(player);
    return clan ? std::optional(clan->State) : std::nullopt;
}

std::vector<ExperimentDTO> World::ExperimentsOf(const Player& player) const {
    std::vector<ExperimentDTO> experiments;
    for (const Experiment& experiment : Settings.Rules.Experiments) {
        const auto forced = player.ForcedGroups.find(experiment.Id);
        // An index beyond the experiment's groups is ignored: with 2 groups, a forced 2 falls back
        // to GetGroup.
        const bool isForced = Settings.ObeysTesters && forced != player.ForcedGroups.end() &&
                              forced->second < std::ssize(experiment.Groups);
        const Group& group = isForced ? experiment.Groups[forced->second] : experiment.GetGroup(player.Id);
        experiments.push_back({experiment.Id, group, experiment.HasConfigChanges});
    }
    return experiments;
}

}  // namespace Vantrell::Game::Backend
