// All that the server knows: the records, who is signed in, and the news that wait to be told.
// Records change only within a transaction, and news leave only once it is saved.
// A row that can't be read is put aside in the table "unreadable", and everybody else plays on. It is tried again at
// each start, since a newer program may know more.
#pragma once

#include <deque>
#include <functional>
#include <map>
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

    // Saves all that the work has changed. When either throws, records and news are as they were.
    void Transact(const std::function<void()>& work);
    bool TryTransact(const std::function<void()>& work);  // logs instead of throwing

    template <class Record>
    void Tell(const std::string& playerId, Normal type, Record news) {
        _news.emplace_back(playerId, Response::Unasked(type, std::move(news)));
    }
    void DeliverNews();

    bool IsUnreadable(const std::string& playerId) const { return _unreadable.contains("accounts " + playerId); }

    // The damaged file of which this start could read nothing; usually there is none.
    std::filesystem::path LostWorld() const;

    void TidyUp() { _database.TidyUp(); }  // may take as long as the disk likes

    const Economy::Rules& EconomyRules() const { return Settings.Rules.Economy; }
    const Clan* ClanOf(const Player& player) const { return Clans.Find(player.ClanId); }
    std::optional<ClanState> ClanStateOf(const Player& player) const;

    const Backend::Settings Settings;

private:
    void ForEachTable(auto act);
    void SortOutUnreadableRows();
    void Save(std::span<const Database::Change> changes);

    Database _database;
    std::deque<std::pair<std::string, Response>> _news;
    std::map<std::string, std::string> _unreadable;  // JSON by table and id

public:
    Table<Player> Players;
    Table<Clan> Clans;
    Table<Duo> Duos;
    Table<Chronicle> Chronicles;              // has one
    Table<KeptReplay> Replays;                // the newest few
    std::map<std::string, Session> Sessions;  // by player
    PublishedSeason Season;

    Event<const std::string&, const Response&> OnNews;  // for this player, whether signed in or not
};

extern template class Table<Player>;
extern template class Table<Clan>;
extern template class Table<Duo>;
extern template class Table<Chronicle>;
extern template class Table<KeptReplay>;

}  // namespace Vantrell::Game::Backend
