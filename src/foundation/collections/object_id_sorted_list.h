// Records from the server in the order of their dates, each object id once. A view follows OnInsert to add a single
// row. Apart from Set and TryInsert it is an ordinary vector, whose own operations announce nothing.
#pragma once

#include <algorithm>
#include <concepts>
#include <iterator>
#include <utility>
#include <vector>

#include "foundation/event.h"

namespace Vantrell::Utils {

template <class T>
concept IHasObjectIdAndDate = requires(const T& record) {
    { record.ObjectId() == record.ObjectId() } -> std::convertible_to<bool>;
    { record.Date() < record.Date() } -> std::convertible_to<bool>;
};

template <IHasObjectIdAndDate T>
class ObjectIdSortedList : public std::vector<T> {
public:
    // Appends a full load as it comes. The caller has sorted it and has emptied the list.
    void Set(std::vector<T> records) {
        IsSet = true;
        this->insert(this->end(), std::move_iterator(records.begin()), std::move_iterator(records.end()));
        OnSet.Raise();
    }

    // False when a record with this id is there already. A new record goes behind those of the same date.
    bool TryInsert(T record) {
        const auto hasSameId = [&](const T& other) { return other.ObjectId() == record.ObjectId(); };
        if (std::any_of(this->begin(), this->end(), hasSameId)) return false;

        const auto isLater = [&](const T& other) { return record.Date() < other.Date(); };
        const auto position = std::find_if(this->begin(), this->end(), isLater);
        const int index = static_cast<int>(position - this->begin());
        this->insert(position, record);
        OnInsert.Raise(index, std::move(record));
        return true;
    }

    bool IsSet = false;  // the first full load has arrived; clearing the list doesn't change that

    Event<> OnSet;
    Event<int, T> OnInsert;
};

}  // namespace Vantrell::Utils
