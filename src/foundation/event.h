// An event that any number of handlers can follow.
// Raising works on the handlers that are there at that moment: one that is added or removed meanwhile counts from the
// next time on. Only a handler whose Subscription ended is never called again, not even by a raise under way.
// A handler that throws keeps the event from nobody; who raises it hears of the first failure once all have been
// called. Handlers can be added and removed from any thread; they run on the thread that raises.
#pragma once

#include <atomic>
#include <concepts>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Vantrell {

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

// What handlers and events of all kinds have in common, so that the compiler builds it once and not for each kind.
class AnyHandler {
public:
    bool operator==(const AnyHandler& other) const { return _object == other._object && _method == other._method; }

private:
    template <class... Args>
    friend class Handler;

    struct Function {
        virtual ~Function() = default;
    };
    explicit AnyHandler(Function* function) : _function(function), _object(function) {}

    std::shared_ptr<Function> _function;
    const void* _object;
    const void* _method = nullptr;
};

class AnyEvent {
public:
    AnyEvent() = default;
    AnyEvent(const AnyEvent&) = delete;
    AnyEvent& operator=(const AnyEvent&) = delete;

    void Clear() { _entries.store(nullptr); }
    bool HasHandlers() const;

protected:
    struct Entry {
        AnyHandler handler;
        std::shared_ptr<std::atomic<bool>> alive;  // none: the handler lives until it is removed
        bool IsAlive() const { return !alive || alive->load(); }
    };
    using Entries = std::vector<Entry>;

    void AddEntry(AnyHandler handler);
    void RemoveEntry(const AnyHandler& handler);
    Subscription SubscribeEntry(AnyHandler handler);
    std::shared_ptr<const Entries> GetEntries() const { return _entries.load(); }

private:
    template <class Edit>
    void Change(Edit edit);

    std::atomic<std::shared_ptr<const Entries>> _entries;
};

template <class... Args>
class Event;

// What an event calls. Copies of one handler are equal, and so are handlers of the same method of the same object.
// Two lambdas are never equal: to take one off again keep the handler, or use Event::Subscribe.
template <class... Args>
class Handler : public AnyHandler {
public:
    template <class Callable>
    requires std::invocable<Callable&, Args...> &&
        (!std::derived_from<std::remove_cvref_t<Callable>, AnyHandler>)Handler(Callable&& callable)
        : AnyHandler(new FunctionOf<std::decay_t<Callable>>(std::forward<Callable>(callable))) {}

    template <auto Method, class Object>
    static Handler Of(Object* object) {
        Handler handler([object](Args... args) { std::invoke(Method, object, std::forward<Args>(args)...); });
        handler._object = object;
        handler._method = &methodKey<Method>;
        return handler;
    }

    void operator()(Args... args) const { Call(*this, std::forward<Args>(args)...); }

private:
    friend class Event<Args...>;

    static void Call(const AnyHandler& handler, Args... args) {
        static_cast<FunctionWith&>(*handler._function).Call(std::forward<Args>(args)...);
    }

    struct FunctionWith : Function {
        virtual void Call(Args... args) = 0;
    };
    template <class Callable>
    struct FunctionOf final : FunctionWith {
        explicit FunctionOf(auto&& callable) : callable(std::forward<decltype(callable)>(callable)) {}
        void Call(Args... args) override { std::invoke(callable, std::forward<Args>(args)...); }
        Callable callable;
    };
    template <auto Method>
    static inline const char methodKey = 0;
};

template <class... Args>
class Event : public AnyEvent {
public:
    using Handler = Vantrell::Handler<Args...>;

    // Adding an equal handler twice makes it run twice.
    void Add(Handler handler) { AddEntry(std::move(handler)); }

    template <auto Method, class Object>
    void Add(Object* object) {
        AddEntry(Handler::template Of<Method>(object));
    }

    // Takes off the equal handler that was added last.
    void Remove(const Handler& handler) { RemoveEntry(handler); }

    template <auto Method, class Object>
    void Remove(Object* object) {
        RemoveEntry(Handler::template Of<Method>(object));
    }

    // The handler runs for as long as the subscription is kept.
    [[nodiscard]] Subscription Subscribe(Handler handler) { return SubscribeEntry(std::move(handler)); }

    template <auto Method, class Object>
    [[nodiscard]] Subscription Subscribe(Object* object) {
        return SubscribeEntry(Handler::template Of<Method>(object));
    }

    void Raise(Args... args) const {
        const auto entries = GetEntries();
        if (!entries) return;
        std::exception_ptr failure;
        for (const Entry& entry : *entries) {
            try {
                if (entry.IsAlive()) Handler::Call(entry.handler, args...);
            } catch (...) {
                if (!failure) failure = std::current_exception();
            }
        }
        if (failure) std::rethrow_exception(failure);
    }
};

}  // namespace Vantrell
