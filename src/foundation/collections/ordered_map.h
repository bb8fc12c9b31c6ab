// A map that keeps its entries in the order in which they were added, as configuration files mean it.
// Keys are texts, integers or enumerations; text keys are also found by a std::string_view. An entry stays at its place
// in memory until it is erased.
#pragma once

#include <concepts>
#include <initializer_list>
#include <list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>

#include "foundation/format.h"

namespace Vantrell {

template <class Key, class Value>
class OrderedMap {
    using Entries = std::list<std::pair<const Key, Value>>;
    using Lookup = std::conditional_t<std::same_as<Key, std::string>, std::string_view, Key>;

public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = typename Entries::value_type;
    using iterator = typename Entries::iterator;
    using const_iterator = typename Entries::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries) {
        for (const auto& [key, value] : entries) emplace(key, value);
    }
    OrderedMap(const OrderedMap& other) {
        for (const auto& [key, value] : other) emplace(key, value);
    }
    OrderedMap(OrderedMap&& other) noexcept { swap(other); }
    OrderedMap& operator=(OrderedMap other) noexcept {
        swap(other);
        return *this;
    }
    void swap(OrderedMap& other) noexcept {
        _entries.swap(other._entries);
        _places.swap(other._places);
    }

    iterator begin() { return _entries.begin(); }
    iterator end() { return _entries.end(); }
    const_iterator begin() const { return _entries.begin(); }
    const_iterator end() const { return _entries.end(); }
    size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }

    iterator find(const Lookup& key) {
        const auto place = _places.find(key);
        return place == _places.end() ? end() : place->second;
    }
    const_iterator find(const Lookup& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    bool contains(const Lookup& key) const { return _places.contains(key); }

    // Throws std::out_of_range.
    Value& at(const Lookup& key) {
        const auto entry = find(key);
        if (entry == end()) throw std::out_of_range("there is no entry " + ToText(key));
        return entry->second;
    }
    const Value& at(const Lookup& key) const { return const_cast<OrderedMap*>(this)->at(key); }

    // Adds an empty value when the key is new.
    Value& operator[](const Lookup& key) { return emplace(key).first->second; }

    // Leaves an entry that is there already as it is.
    template <class... Args>
    std::pair<iterator, bool> emplace(const Lookup& key, Args&&... args) {
        if (const auto entry = find(key); entry != end()) return {entry, false};
        _entries.emplace_back(std::piecewise_construct, std::forward_as_tuple(key),
                              std::forward_as_tuple(std::forward<Args>(args)...));
        const auto entry = std::prev(end());
        _places.emplace(entry->first, entry);
        return {entry, true};
    }

    iterator erase(const_iterator entry) {
        _places.erase(entry->first);
        return _entries.erase(entry);
    }
    size_t erase(const Lookup& key) {
        const auto entry = find(key);
        if (entry == end()) return 0;
        erase(entry);
        return 1;
    }
    void clear() {
        _places.clear();
        _entries.clear();
    }

    // The order counts.
    bool operator==(const OrderedMap& other) const { return _entries == other._entries; }

private:
    Entries _entries;
    std::unordered_map<Lookup, iterator> _places;  // a text key is a view of the one in its entry
};

}  // namespace Vantrell
