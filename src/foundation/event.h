// An event that any number of handlers can follow.
// Raising works on the handlers that are there at that moment: one that is added or removed meanwhile counts from the
// next time on. Only a handler whose Subscription ended is never called again, not even by a raise under way.
// A handler that throws keeps the event from nobody; who raises it hears of the first failure once all have been
// called. Handlers can be added and removed from any thread; they run on the thread that raises.
#pragma once

#include <algorithm>
#include <atomic>
#include <concepts>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Vantrell {

// What an event calls. Copies of one handler are equal, and so are handlers of the same method of the same object.
// Two lambdas are never equal: to take one off again keep the handler, or use Event::Subscribe.
template <class... Args>
class Handler {
public:
    template <class Function>
    requires std::invocable<Function&, Args...> &&
        (!std::same_as<std::remove_cvref_t<Function>, Handler>)Handler(Function&& function)
        : _function(std::make_shared<std::function<void(Args...)>>(std::forward<Function>(function))),
          _object(_function.get()) {}

    template <auto Method, class Object>
    static Handler Of(Object* object) {
        Handler handler([object](Args... args) { std::invoke(Method, object, std::forward<Args>(args)...); });
        handler._object = object;
        handler._method = &methodKey<Method>;
        return handler;
    }

    void operator()(Args... args) const { (*_function)(std::forward<Args>(args)...); }
    bool operator==(const Handler& other) const { return _object == other._object && _method == other._method; }

private:
    template <auto Method>
    static inline const char methodKey = 0;

    std::shared_ptr<std::function<void(Args...)>> _function;
    const void* _object;
    const void* _method = nullptr;
};

// Ends a handler when it goes out of scope. May outlive the event.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::shared_ptr<std::atomic<bool>> alive) : _alive(std::move(alive)) {}
    Subscription(Subscription&&) = default;
    Subscription& operator=(Subscription&& other) noexcept {
        End();
        _alive = std::move(other._alive);
        return *this;
    }
    ~Subscription() { End(); }

    void End() {
        if (_alive) _alive->store(false);
        _alive.reset();
    }

private:
    std::shared_ptr<std::atomic<bool>> _alive;
};

template <class... Args>
class Event {
public:
    using Handler = Vantrell::Handler<Args...>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    // Adding an equal handler twice makes it run twice.
    void Add(Handler handler) {
        Change([&](Entries& entries) { entries.push_back({handler, nullptr}); });
    }

    template <auto Method, class Object>
    void Add(Object* object) {
        Add(Handler::template Of<Method>(object));
    }

    // Takes off the equal handler that was added last.
    void Remove(const Handler& handler) {
        Change([&](Entries& entries) {
            auto last = std::find_if(entries.rbegin(), entries.rend(),
                                     [&](const Entry& entry) { return !entry.alive && entry.handler == handler; });
            if (last != entries.rend()) entries.erase(std::next(last).base());
        });
    }

    template <auto Method, class Object>
    void Remove(Object* object) {
        Remove(Handler::template Of<Method>(object));
    }

    // The handler runs for as long as the subscription is kept.
    [[nodiscard]] Subscription Subscribe(Handler handler) {
        auto alive = std::make_shared<std::atomic<bool>>(true);
        Change([&](Entries& entries) { entries.push_back({handler, alive}); });
        return Subscription(std::move(alive));
    }

    template <auto Method, class Object>
    [[nodiscard]] Subscription Subscribe(Object* object) {
        return Subscribe(Handler::template Of<Method>(object));
    }

    void Clear() { _entries.store(nullptr); }

    bool HasHandlers() const {
        auto entries = _entries.load();
        return entries &&
               std::any_of(entries->begin(), entries->end(), [](const Entry& entry) { return entry.IsAlive(); });
    }

    void Raise(Args... args) const {
        auto entries = _entries.load();
        if (!entries) return;
        std::exception_ptr failure;
        for (const Entry& entry : *entries) {
            try {
                if (entry.IsAlive()) entry.handler(args...);
            } catch (...) {
                if (!failure) failure = std::current_exception();
            }
        }
        if (failure) std::rethrow_exception(failure);
    }

private:
    struct Entry {
        Handler handler;
        std::shared_ptr<std::atomic<bool>> alive;  // none: the handler lives until it is removed
        bool IsAlive() const { return !alive || alive->load(); }
    };
    using Entries = std::vector<Entry>;

    // Puts a changed copy of the list in place of the list. When another thread was faster, the edit runs once more on
    // what that one has left.
    template <class Edit>
    void Change(Edit edit) {
        auto current = _entries.load();
        std::shared_ptr<const Entries> changed;
        do {
            auto entries = std::make_shared<Entries>();
            if (current) {
                std::copy_if(current->begin(), current->end(), std::back_inserter(*entries),
                             [](const Entry& entry) { return entry.IsAlive(); });
            }
            edit(*entries);
            changed = std::move(entries);
        } while (!_entries.compare_exchange_weak(current, changed));
    }

    std::atomic<std::shared_ptr<const Entries>> _entries;
};

}  // namespace Vantrell
