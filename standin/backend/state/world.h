// All that the server knows: the records, who is signed in, and the news that wait to be told.
// Records change only within a transaction, and news leave only once it is saved.
// Another thread keeps a copy of it all, out of memory, so that no damage to the file gets into the copy.
#pragma once

#include <deque>
#include <functional>
#include <future>
#include <map>
#include <set>
#include <string>

#include "economy/calendar.h"
#include "foundation/event.h"
#include "model/messages/message.h"
#include "standin/backend/settings.h"
#include "standin/backend/state/published_season.h"
#include "standin/backend/state/records.h"
#include "standin/backend/state/table.h"

namespace Vantrell::Game::Backend {

using Economy::Codes;
using Economy::Require;
using Normal = RequestTypes::Normal;

struct Session {
    std::string TokenHash;
    std::string Version;  // of the app
    std::string Address;
    TimeSpan Since;  // on the steady clock
    PlayerOnlineState State = PlayerOnlineState::Online;
};

class World {
public:
    explicit World(Backend::Settings settings);
    ~World();

    // Saves all that the work has changed. When either throws, records and news are as they were. One within another
    // throws where that one has changed something already: it would be saved or undone with these changes.
    void Transact(const std::function<void()>& work);
    bool TryTransact(const std::function<void()>& work);  // logs instead of throwing

    template <class Record>
    void Tell(const std::string& playerId, Normal type, Record news) {
        _news.emplace_back(playerId, Response::Unasked(type, std::move(news)));
    }
    void DeliverNews();

    // What this start has found damaged; usually nothing. The event comes at once, whatever becomes of the start.
    const std::optional<Database::Rescue>& Rescued() const { return _database.Rescued; }
    static inline Event<const Database::Rescue&> OnRescued;

    void TidyUp() { _database.TidyUp(); }  // may take as long as the disk likes
    void KeepCopy();                       // a quarter of an hour after the last one, if something has changed

    const Economy::Rules& EconomyRules() const { return Settings.Rules.Economy; }
    const Clan* ClanOf(const Player& player) const { return Clans.Find(player.ClanId); }
    std::optional<ClanState> ClanStateOf(const Player& player) const;
    std::vector<ExperimentDTO> ExperimentsOf(const Player& player) const;  // each with that player's group

    const Backend::Settings Settings;

private:
    void ForEachTable(auto act);
    std::vector<Database::Change> ListAll();
    void Save(std::span<const Database::Change> changes);
    void SaveChanges();
    void TellOfDamage() const;
    void StartCopying();
    void AwaitCopy();

    Database _database;
    std::deque<std::pair<std::string, Response>> _news;
    std::future<bool> _copying;  // whether it has been written
    bool _isCopyOutdated = true;
    TimeSpan _nextCopyAt = TimeSpan::MinValue;

public:
    Table<Player> Players;
    Table<Clan> Clans;
    Table<Duo> Duos;
    Table<Chronicle> Chronicles;              // has one
    Table<KeptReplay> Replays;                // the newest few
    std::map<std::string, Session> Sessions;  // by player
    std::set<std::string> InParties;          // whose connection to a party stands, whether signed in or not
    PublishedSeason Season;

    Event<const std::string&, const Response&> OnNews;  // for this player, whether signed in or not
};

extern template class Table<Player>;
extern template class Table<Clan>;
extern template class Table<Duo>;
extern template class Table<Chronicle>;
extern template class Table<KeptReplay>;

}  // namespace Vantrell::Game::Backend
