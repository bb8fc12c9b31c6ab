// Values that the device remembers for the player, by key. A state object has a Preference for each:
//   Preference<std::string> Username{"username", "Runner"};
//   Preference<bool, TrueOrFalse> Music{"musicEnabled", true};
//   Preference<int> Level{"level", 1, Unread::BelowOne};
// The first read fetches the value, later ones use memory, and every change is written at once. A new model fetches
// again. Values of a list's records are read and written each time: ReadPreference<bool>("SeenBattlePass3").
// Keys and forms are on players' devices already, so they stay as they are.
#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "foundation/json/read_json.h"
#include "foundation/json/write_json.h"
#include "foundation/log.h"
#include "foundation/services/preferences.h"

namespace Vantrell::Game {

// How a value stands in the preferences. What can't be read counts as absent.
// Numbers and enumerations are numbers, and so are bools: 1 or 0, and everything above 0 is true. Texts are texts,
// dates texts such as "02/29/2024 18:30:00", and everything else is JSON.
template <class T>
struct PreferenceForm {
    static T Read(const Preferences& preferences, std::string_view key, const T& otherwise) {
        if constexpr (std::same_as<T, bool>) {
            return preferences.GetInt(key, otherwise) > 0;
        } else if constexpr (std::is_enum_v<T> || std::same_as<T, int>) {
            return static_cast<T>(preferences.GetInt(key, static_cast<int>(otherwise)));
        } else if constexpr (std::same_as<T, std::string>) {
            return preferences.GetString(key, otherwise);
        } else if constexpr (std::same_as<T, DateTime>) {
            return DateTime::Parse(preferences.GetString(key)).value_or(otherwise);
        } else {
            const std::string json = preferences.GetString(key);
            if (json.empty()) return otherwise;
            try {
                return ReadJson<T>(json, "the preference " + std::string(key));
            } catch (const JsonError& error) {
                Core::Log::Loggers::Player.Error("What the device remembers is broken and starts anew:", error);
                return otherwise;
            }
        }
    }
    static void Write(Preferences& preferences, std::string_view key, const T& value) {
        if constexpr (std::is_enum_v<T> || std::same_as<T, int> || std::same_as<T, bool>) {
            preferences.SetInt(key, static_cast<int>(value));
        } else if constexpr (std::same_as<T, std::string>) {
            preferences.SetString(key, value);
        } else if constexpr (std::same_as<T, DateTime>) {
            preferences.SetString(key, value.ToString());
        } else {
            preferences.SetString(key, WriteJson(value));
        }
    }
};

// Bools of which only 1 is true.
struct OneOrZero {
    static bool Read(const Preferences& preferences, std::string_view key, bool otherwise) {
        return preferences.GetInt(key, otherwise) == 1;
    }
    static void Write(Preferences& preferences, std::string_view key, bool value) { preferences.SetInt(key, value); }
};

// Bools that stand as the texts "true" and "false".
struct TrueOrFalse {
    static bool Read(const Preferences& preferences, std::string_view key, bool otherwise) {
        return preferences.GetString(key, otherwise ? "true" : "false") == "true";
    }
    static void Write(Preferences& preferences, std::string_view key, bool value) {
        preferences.SetString(key, value ? "true" : "false");
    }
};

template <class T, class Form = PreferenceForm<T>>
T ReadPreference(std::string_view key, const T& otherwise = {}) {
    return Form::Read(Current<Preferences>(), key, otherwise);
}

template <class T, class Form = PreferenceForm<T>>
void WritePreference(std::string_view key, const T& value) {
    Form::Write(Current<Preferences>(), key, value);
}

// Which values in memory count as not read yet, so that the next read fetches them again.
enum class Unread { None, BelowZero, BelowOne, Empty };

template <class T, class Form = PreferenceForm<T>>
class Preference {
public:
    explicit Preference(std::string key, T otherwise = {}, Unread unread = Unread::None)
        : _key(std::move(key)), _otherwise(std::move(otherwise)), _unread(unread) {}

    const T& Value() const { return ValueOr(_otherwise); }
    operator const T&() const { return Value(); }

    // For a default that isn't known beforehand. It is kept like a value that was read.
    const T& ValueOr(const T& otherwise) const {
        if (!IsRead()) _value = ReadPreference<T, Form>(_key, otherwise);
        return *_value;
    }

    void Set(T value) {
        _value = std::move(value);
        WritePreference<T, Form>(_key, *_value);
    }

    // Also has everything written to the disk, beginning at once.
    void SetAndSave(T value) {
        Set(std::move(value));
        Current<Preferences>().Save();
    }

    // Changes the value in memory alone, until it is saved.
    T& Edit() {
        Value();
        return *_value;
    }
    void Save() {
        WritePreference<T, Form>(_key, Value());
        Current<Preferences>().Save();
    }

    bool IsStored() const { return Current<Preferences>().HasKey(_key); }
    const std::optional<T>& InMemory() const { return _value; }  // nothing before the first read or change
    const std::string& Key() const { return _key; }

private:
    bool IsRead() const {
        if (!_value) return false;
        if constexpr (std::same_as<T, int>) {
            if (_unread == Unread::BelowZero) return *_value >= 0;
            if (_unread == Unread::BelowOne) return *_value >= 1;
        } else if constexpr (std::same_as<T, std::string>) {
            if (_unread == Unread::Empty) return !_value->empty();
        }
        return true;
    }

    std::string _key;
    T _otherwise;
    Unread _unread;
    mutable std::optional<T> _value;
};

}  // namespace Vantrell::Game
