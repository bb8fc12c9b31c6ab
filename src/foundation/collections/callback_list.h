// An observable list: it announces every item added or removed and, once for each operation, that it changed.
// Handlers run inside the operation that raises them. Functions that the list runs on its items (predicates, actions,
// comparers, and handlers of OnItemRemoved while the list is cleared) may read it; changing it throws
// CollectionModifiedError. Items are equal when == says so. Main thread only.
#pragma once

#include <algorithm>
#include <concepts>
#include <functional>
#include <initializer_list>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "foundation/event.h"

namespace Vantrell::Utils {

class CollectionModifiedError : public std::logic_error {
public:
    CollectionModifiedError() : logic_error("A list can't be changed by a function that it runs on its items") {}
};

// CallbackList<> is any observable list, whatever it holds.
template <class T = void>
class CallbackList;

template <>
class CallbackList<void> {
public:
    virtual ~CallbackList() = default;

    virtual int Count() const = 0;

    // Announces a change inside an item, which the list can't see.
    virtual void ForceNotifyChanged() { NotifyChanged(); }

    Event<> OnChangedEvent;

protected:
    virtual void NotifyChanged() { OnChangedEvent.Raise(); }
};

// Whole sequences are taken by value, so a list can be given its own items.
template <class T>
class CallbackList : public CallbackList<> {
public:
    CallbackList() = default;
    explicit CallbackList(int capacity) { _items.reserve(capacity); }
    CallbackList(std::initializer_list<T> items) : _items(items) {}
    explicit CallbackList(std::vector<T> items) : _items(std::move(items)) {}
    CallbackList(const CallbackList& other) : CallbackList<>(), _items(other._items) {}  // handlers stay with the other

    int Count() const override { return static_cast<int>(_items.size()); }
    const T& operator[](int index) const { return _items.at(index); }
    const std::vector<T>& GetItems() const { return _items; }
    std::vector<T> ToArray() const { return _items; }
    auto begin() const { return _items.begin(); }
    auto end() const { return _items.end(); }

    void Add(T item) {
        Append(std::move(item));
        NotifyChanged();
    }

    bool AddUnique(T item) {
        if (Contains(item)) return false;
        Add(std::move(item));
        return true;
    }

    void AddRange(std::vector<T> items) {
        if (!items.empty()) AddRange_AlwaysNotifyChanged(std::move(items));
    }

    void AddRange_AlwaysNotifyChanged(std::vector<T> items) {
        for (T& item : items) Append(std::move(item));
        NotifyChanged();
    }

    void AddRangeUnique(std::vector<T> items) {
        bool changed = false;
        for (T& item : items) {
            if (Contains(item)) continue;
            Append(std::move(item));
            changed = true;
        }
        if (changed) NotifyChanged();
    }

    // Removes the first equal item.
    bool Remove(T item) {
        auto found = std::find(_items.begin(), _items.end(), item);
        if (found == _items.end()) return false;
        ItemsToChange().erase(found);
        OnItemRemoved.Raise(std::move(item));
        NotifyChanged();
        return true;
    }

    // Removes the last match only.
    template <std::predicate<const T&> Predicate>
    bool Remove(Predicate predicate) {
        const int index = FindIndex(predicate);
        if (index < 0) return false;
        RemoveAt(index);
        return true;
    }

    void RemoveAt(int index) {
        Take(index);
        NotifyChanged();
    }

    // Removes from the end to the start and returns how many.
    template <std::predicate<const T&> Predicate>
    int RemoveAll(Predicate predicate) {
        const auto matches = [&](const T& item) {
            Walk walk(_walks);
            return std::invoke(predicate, item);
        };
        int removed = 0;
        for (int index = Count(); index-- > 0;) {
            // A handler may have removed further items.
            if (index >= Count() || !matches(_items[index])) continue;
            Take(index);
            ++removed;
        }
        if (removed > 0) NotifyChanged();
        return removed;
    }

    void Clear() {
        TakeAll();
        NotifyChanged();
    }

    // Replaces all items, with a single OnChangedEvent.
    void ClearWith(std::vector<T> items) {
        TakeAll();
        AddRange_AlwaysNotifyChanged(std::move(items));
    }

    // Replaces all items as well, but announces only those that have come or gone.
    void ChangeTo(std::vector<T> items) {
        const std::vector<T> before = std::exchange(ItemsToChange(), items);
        const auto announce = [](const std::vector<T>& ones, const std::vector<T>& others, Event<T>& event) {
            for (const T& item : ones) {
                if (std::find(others.begin(), others.end(), item) == others.end()) event.Raise(item);
            }
        };
        announce(before, items, OnItemRemoved);
        announce(items, before, OnItemAdded);
        NotifyChanged();
    }

    template <class Less = std::less<>>
    void Sort(Less less = {}) {
        Sort(0, Count(), less);
    }

    template <class Less>
    void Sort(int index, int count, Less less) {
        if (index < 0 || count < 0 || count > Count() - index) throw std::out_of_range("CallbackList::Sort");
        const auto first = ItemsToChange().begin() + index;
        {
            Walk walk(_walks);
            std::stable_sort(first, first + count, less);
        }
        NotifyChanged();
    }

    // The action may change what is inside the items; OnChangedEvent follows in any case.
    template <std::invocable<T&> Action>
    void ForEach(Action action) {
        {
            Walk walk(_walks);
            for (T& item : _items) std::invoke(action, item);
        }
        NotifyChanged();
    }

    bool Contains(const T& item) const { return std::find(begin(), end(), item) != end(); }

    template <std::predicate<const T&> Predicate>
    bool Contains(Predicate predicate) const {
        Walk walk(_walks);
        return std::any_of(begin(), end(), std::ref(predicate));
    }

    // The first match, or else T's default value.
    template <std::predicate<const T&> Predicate>
    T Find(Predicate predicate) const {
        return TryFind(predicate).value_or(T());
    }

    template <std::predicate<const T&> Predicate>
    std::optional<T> TryFind(Predicate predicate) const {
        Walk walk(_walks);
        for (const T& item : _items) {
            if (std::invoke(predicate, item)) return item;
        }
        return std::nullopt;
    }

    // The index of the last match, or else -1.
    template <std::predicate<const T&> Predicate>
    int FindIndex(Predicate predicate) const {
        return TryFindIndex(predicate).value_or(-1);
    }

    template <std::predicate<const T&> Predicate>
    std::optional<int> TryFindIndex(Predicate predicate) const {
        Walk walk(_walks);
        for (int index = Count(); index-- > 0;) {
            if (std::invoke(predicate, _items[index])) return index;
        }
        return std::nullopt;
    }

    template <std::predicate<const T&> Predicate>
    bool TrueForAll(Predicate predicate) const {
        Walk walk(_walks);
        return std::all_of(begin(), end(), std::ref(predicate));
    }

    template <std::predicate<const T&> Predicate>
    int CountAll(Predicate predicate) const {
        Walk walk(_walks);
        return static_cast<int>(std::count_if(begin(), end(), std::ref(predicate)));
    }

    Event<T> OnItemAdded;
    Event<T> OnItemRemoved;

private:
    // Keeps the list unchanged while the items are walked.
    class Walk {
    public:
        explicit Walk(int& walks) : _walks(++walks) {}
        ~Walk() { --_walks; }

    private:
        int& _walks;
    };

    // Every change of the list begins here.
    std::vector<T>& ItemsToChange() {
        if (_walks > 0) throw CollectionModifiedError();
        return _items;
    }

    void Append(T item) {
        ItemsToChange().push_back(item);
        OnItemAdded.Raise(std::move(item));
    }

    void Take(int index) {
        T item = _items.at(index);
        ItemsToChange().erase(_items.begin() + index);
        OnItemRemoved.Raise(std::move(item));
    }

    void TakeAll() {
        std::vector<T>& items = ItemsToChange();
        {
            Walk walk(_walks);
            for (const T& item : items) OnItemRemoved.Raise(item);
        }
        items.clear();
    }

    std::vector<T> _items;
    mutable int _walks = 0;
};

}  // namespace Vantrell::Utils
