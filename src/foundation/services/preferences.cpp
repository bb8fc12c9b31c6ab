/*
 * Keeps preferences and secrets in two separate maps in memory, so nothing here reaches the disk.
 * The getters of MemoryPreferences go through Find and its setters through Set, which together
 * settle how kinds of values are treated.
 */
#include "foundation/services/preferences.h"

#include <utility>

namespace Vantrell {
namespace {

class MemorySecrets : public ProtectedStore {
public:
    std::optional<std::string> Read(std::string_view name) override {
        const auto found = _secrets.find(name);
        if (found == _secrets.end()) return std::nullopt;
        return found->second;
    }

    void Write(std::string_view name, std::string_view secret) override {
        // Replaces an earlier secret of the same name.
        _secrets.insert_or_assign(std::string(name), std::string(secret));
    }

    void Delete(std::string_view name) override {
        // An unknown name is passed over, as erase must not be given end().
        if (const auto found = _secrets.find(name); found != _secrets.end()) _secrets.erase(found);
    }

private:
    // std::less<> lets find compare a string_view directly, without building a std::string for
    // each lookup.
    std::map<std::string, std::string, std::less<>> _secrets;
};

}  // namespace

Preferences& Preferences::Default() {
    static MemoryPreferences preferences;
    return preferences;
}

ProtectedStore& ProtectedStore::Default() {
    static MemorySecrets secrets;
    return secrets;
}

// Null both for an unknown key and for a value of another kind; numbers aren't converted. After
// SetInt("a", 3), GetFloat("a", 0.5f) gives 0.5. The pointer leads into the map, so use it before
// the entry is changed or erased.
template <class T>
const T* MemoryPreferences::Find(std::string_view key) const {
    const auto found = _values.find(key);
    return found == _values.end() ? nullptr : std::get_if<T>(&found->second);
}

int MemoryPreferences::GetInt(std::string_view key, int otherwise) const {
    const int* value = Find<int>(key);
    return value ? *value : otherwise;
}

float MemoryPreferences::GetFloat(std::string_view key, float otherwise) const {
    const float* value = Find<float>(key);
    return value ? *value : otherwise;
}

std::string MemoryPreferences::GetString(std::string_view key, std::string_view otherwise) const {
    const std::string* value = Find<std::string>(key);
    return value ? *value : std::string(otherwise);
}

void MemoryPreferences::DeleteKey(std::string_view key) {
    if (const auto found = _values.find(key); found != _values.end()) _values.erase(found);
}

// The whole variant is replaced, so a key may change its kind.
void MemoryPreferences::Set(std::string_view key, Value value) {
    _values.insert_or_assign(std::string(key), std::move(value));
}

}  // namespace Vantrell
