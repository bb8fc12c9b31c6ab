// What the device remembers for the player from one start to the next: numbers and texts by key.
// Secrets, such as the session token, lie in the ProtectedStore and nowhere else.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "foundation/services/service.h"

namespace Vantrell {

class Preferences {
public:
    virtual ~Preferences() = default;

    // The stored value, or the default when the key is unknown or holds another kind of value.
    virtual int GetInt(std::string_view key, int otherwise = 0) const = 0;
    virtual float GetFloat(std::string_view key, float otherwise = 0) const = 0;
    virtual std::string GetString(std::string_view key, std::string_view otherwise = {}) const = 0;

    virtual void SetInt(std::string_view key, int value) = 0;
    virtual void SetFloat(std::string_view key, float value) = 0;
    virtual void SetString(std::string_view key, std::string_view value) = 0;

    virtual bool HasKey(std::string_view key) const = 0;
    virtual void DeleteKey(std::string_view key) = 0;
    virtual void DeleteAll() = 0;

    // Begins at once to write what has changed, without waiting for the disk. Otherwise that happens some time later.
    virtual void Save() = 0;
    // Returns once the disk has everything, or has failed. For what an account hangs on.
    virtual void SaveAndWait() { Save(); }

    // Remembers until the program ends.
    static Preferences& Default();
};

class MemoryPreferences : public Preferences {
public:
    int GetInt(std::string_view key, int otherwise = 0) const override;
    float GetFloat(std::string_view key, float otherwise = 0) const override;
    std::string GetString(std::string_view key, std::string_view otherwise = {}) const override;
    void SetInt(std::string_view key, int value) override { Set(key, value); }
    void SetFloat(std::string_view key, float value) override { Set(key, value); }
    void SetString(std::string_view key, std::string_view value) override { Set(key, std::string(value)); }
    bool HasKey(std::string_view key) const override { return _values.contains(key); }
    void DeleteKey(std::string_view key) override;
    void DeleteAll() override { _values.clear(); }
    void Save() override {}

protected:
    using Value = std::variant<int, float, std::string>;
    std::map<std::string, Value, std::less<>> _values;

private:
    void Set(std::string_view key, Value value);
    template <class T>
    const T* Find(std::string_view key) const;
};

// Where the device keeps credentials from other users and programs.
class ProtectedStore {
public:
    virtual ~ProtectedStore() = default;
    virtual std::optional<std::string> Read(std::string_view name) = 0;
    virtual void Write(std::string_view name, std::string_view secret) = 0;
    virtual void Delete(std::string_view name) = 0;

    // Remembers until the program ends.
    static ProtectedStore& Default();
};

}  // namespace Vantrell
