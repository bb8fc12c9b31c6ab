// Things of the outside world that a program has one of: the clock, timers, chance, translated texts, data files.
// Code asks Current<Clock>(); start-up and tests put another one in its place for as long as they keep a Use.
// Each of them has a static Default(), which serves until then. Replace them on the main thread only.
#pragma once

namespace Vantrell {

template <class Service>
class Use {
public:
    explicit Use(Service& service) : _before(current) { current = &service; }
    ~Use() { current = _before; }
    Use(const Use&) = delete;
    Use& operator=(const Use&) = delete;

private:
    template <class S>
    friend S& Current();

    static inline Service* current = nullptr;
    Service* _before;
};

template <class Service>
Service& Current() {
    return Use<Service>::current ? *Use<Service>::current : Service::Default();
}

}  // namespace Vantrell
