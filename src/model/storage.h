// All that the client knows about the player outside a race, as 23 objects and a set of flags:
//   Storage::Account->Level()
// The first use builds them. Storage::Clear replaces them all, as a soft restart does: the device's preferences stay,
// the next login brings the rest again. An object that somebody Keeps lives on, but hears no more news; only static
// events, such as Clans::OnJoinedClan, keep their handlers. Main thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

namespace Vantrell::Game {

class Abba;
class Animals;
class AppState;
class BattlePassState;
class Clans;
struct DevSettings;
class DeviceSettings;
class DirectMessages;
class Events;
class FriendReferralManager;
class FriendsState;
class GameModeStorage;
class GameSessionData;
class GameSettings;
class Inventory;
class MapPoolStatus;
struct NetworkStatus;
class PartyState;
class PlayerAccount;
class Progression;
class Statistics;
class Store;
class TeamsState;

// An object that was replaced lives on until the next one is too, for who still works on it.
template <class T>
class StorageSlot {
public:
    T* operator->() const { return Keep().get(); }
    T& operator*() const { return *Keep(); }
    const std::shared_ptr<T>& Keep() const;

private:
    friend class Storage;
    void Renew() {
        _before = std::move(_object);
        _object = std::make_shared<T>();
    }

    std::shared_ptr<T> _object;
    std::shared_ptr<T> _before;
};

class Storage {
public:
    // What the server has released for this account.
    enum class FeatureFlag : int64_t { None = 0, ElitesGameMode = 1 };

    static inline StorageSlot<Game::PlayerAccount> Account;
    static inline StorageSlot<Game::Animals> Animals;
    static inline StorageSlot<Game::AppState> AppState;
    static inline StorageSlot<Game::BattlePassState> BattlePass;
    static inline StorageSlot<Game::Clans> Clan;
    static inline StorageSlot<Game::DirectMessages> DirectMessages;
    static inline StorageSlot<Game::FriendsState> Friends;
    static inline StorageSlot<Game::Inventory> Inventory;
    static inline StorageSlot<Game::PartyState> Party;
    static inline StorageSlot<Game::Progression> Progression;
    static inline StorageSlot<Game::Statistics> Statistics;
    static inline StorageSlot<Game::Store> Store;
    static inline StorageSlot<Game::TeamsState> Teams;
    static inline StorageSlot<Game::GameSessionData> GameSessionData;
    static inline StorageSlot<Game::GameSettings> GameSettings;
    static inline StorageSlot<Game::Events> Events;
    static inline StorageSlot<Game::DeviceSettings> DeviceSettings;
    static inline StorageSlot<Game::NetworkStatus> NetworkStatus;
    static inline StorageSlot<Game::MapPoolStatus> MapPoolStatus;
    static inline StorageSlot<Game::DevSettings> DevSettings;
    static inline StorageSlot<Game::FriendReferralManager> FriendReferralManager;
    static inline StorageSlot<Game::Abba> Abba;
    static inline StorageSlot<Game::GameModeStorage> GameModeStorage;
    static inline FeatureFlag FeatureFlags = FeatureFlag::None;

    static std::string DeviceUniqueIdentifier();

    static void Clear();
    static void Reset() { Clear(); }
    static void ClearGameSessionData();  // for the next match

    // Leaves nothing of the player on this device. The preferences alone go where another player moves in.
    static void Delete();
    static void DeletePreferences();
};

template <class T>
const std::shared_ptr<T>& StorageSlot<T>::Keep() const {
    if (!_object) Storage::Clear();
    return _object;
}

constexpr Storage::FeatureFlag operator|(Storage::FeatureFlag a, Storage::FeatureFlag b) {
    return static_cast<Storage::FeatureFlag>(static_cast<int64_t>(a) | static_cast<int64_t>(b));
}

}  // namespace Vantrell::Game
