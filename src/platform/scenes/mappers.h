// Authored tables from a key to a value, such as the colours of clan banners by their ids:
//   {"asset": "IntColorMapper", "_list": [{"Key": 0, "Value": "#E8503A"}, {"Key": 1, "Value": "#2F9E6B"}]}
// The first pair with the key holds. Callers count through integer keys until one is missing, so these have no gaps.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/enum_flags.h"
#include "foundation/json/fields.h"
#include "platform/objects/asset.h"
#include "platform/objects/geometry.h"

namespace Vantrell {
class Sprite;
}

namespace Vantrell::Core::Utils::Mappers {

template <class TKey, class TValue>
struct Pair {
    TKey Key{};
    TValue Value{};
    static constexpr auto Fields() { return FieldList(Field<&Pair::Key>(), Field<&Pair::Value>()); }
};

// One that is no asset. A pair is any record with the members Key and Value.
template <class TKey, class TValue, class TPair = Pair<TKey, TValue>>
class RuntimeMapper {
public:
    std::optional<TValue> TryGet(const TKey& key) const { return Find(_list, key); }
    TValue Get(const TKey& key) const { return TryGet(key).value_or(TValue{}); }

    static std::optional<TValue> Find(const std::vector<TPair>& pairs, const TKey& key) {
        for (const TPair& pair : pairs) {
            if (pair.Key == key) return pair.Value;
        }
        return std::nullopt;
    }

protected:
    std::vector<TPair> _list;
};

template <class TKey, class TValue>
class Mapper : public Asset {
public:
    virtual std::optional<TValue> TryGet(const TKey&) const { return std::nullopt; }
    TValue Get(const TKey& key) const { return TryGet(key).value_or(TValue{}); }
};

// A class on top of it names the list in its type: Field<&Own::_list>().
template <class TPair, class TKey, class TValue>
class CustomMapper : public Mapper<TKey, TValue> {
public:
    std::optional<TValue> TryGet(const TKey& key) const override {
        return RuntimeMapper<TKey, TValue, TPair>::Find(_list, key);
    }

protected:
    std::vector<TPair> _list;
};

template <class TKey, class TValue>
using BasicMapper = CustomMapper<Pair<TKey, TValue>, TKey, TValue>;

template <class TKey, class TValue>
class EnumMapper : public BasicMapper<TKey, TValue> {
public:
    // A pair with an empty value for each of the enumeration's DeclaredValues, ascending.
    void Reset() {
        this->_list.clear();
        for (const TKey key : Vantrell::Utils::Extensions::GetValues<TKey>()) this->_list.push_back({key, {}});
    }
};

class IntColorMapper final : public BasicMapper<int, Color> {
public:
    static const ObjectType<IntColorMapper> Type;
};

class IntSpriteMapper final : public BasicMapper<int, Ref<Sprite>> {
public:
    static const ObjectType<IntSpriteMapper> Type;
};

class StringColorMapper final : public BasicMapper<std::string, Color> {
public:
    static const ObjectType<StringColorMapper> Type;
};

class StringSpriteMapper final : public BasicMapper<std::string, Ref<Sprite>> {
public:
    static const ObjectType<StringSpriteMapper> Type;
};

}  // namespace Vantrell::Core::Utils::Mappers
