// A history of fixed length. Its owner fills it once and then turns it: Pop the oldest element, overwrite it, Put it
// back as the newest. So the elements are reused, and nothing is allocated while the race runs. From the oldest to the
// newest they lie in the slots Head, Head + 1, ..., going on at slot 0 after the last.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "foundation/log.h"

namespace Vantrell::NOX {

template <class T>
class RingBuffer {
public:
    explicit RingBuffer(int capacity) : Buffer(capacity) {}

    int GetCapacity() const { return static_cast<int>(Buffer.size()); }
    int GetSize() const { return Size; }

    // With overflow, an element put into a full buffer replaces the oldest one; without, it is dropped.
    void SetOverflow(bool allowOverflow) { _allowOverflow = allowOverflow; }

    void Put(T item) {
        if (Size == GetCapacity()) {
            if (!_allowOverflow || Size == 0) {
                Core::Log::Loggers::Engine.Error("[ERROR] RingBuffer is full");
                return;
            }
            Head = Wrapped(Head + 1);
            --Size;
        }
        Buffer[Tail] = std::move(item);
        Tail = Wrapped(Tail + 1);
        ++Size;
    }

    // Moves the element out; a pointer or number also stays in its slot.
    T Pop() {
        if (Size == 0) return std::move(NoElement());
        T& oldest = Buffer[Head];
        Head = Wrapped(Head + 1);
        --Size;
        return std::move(oldest);
    }

    // The slot that lies offset places before the newest element, whether or not it holds one.
    T& PeekTail(int offset) {
        if (Size == 0) return NoElement();
        if (offset < 0 || offset >= GetCapacity()) throw std::out_of_range("The ring buffer has no slot that far back");
        const int slot = Tail - 1 - offset;
        return Buffer[slot < 0 ? slot + GetCapacity() : slot];
    }

    // The slot that lies offset places after the oldest element, going round as often as needed.
    T& PeekHead(int offsetBackwards) {
        if (Size == 0) return NoElement();
        return Buffer.at(Wrapped(int64_t{Head} + offsetBackwards));
    }

    const T& PeekTail(int offset) const { return const_cast<RingBuffer*>(this)->PeekTail(offset); }
    const T& PeekHead(int offsetBackwards) const { return const_cast<RingBuffer*>(this)->PeekHead(offsetBackwards); }

    void Clear() {
        for (T& slot : Buffer) slot = T();
        Head = Tail = Size = 0;
    }

    // For messages.
    std::vector<T> GetRawCopy() const { return Buffer; }
    std::string GetArrayString(bool raw) const {
        std::string text = "[";
        for (int slot = 0; slot < (raw ? GetCapacity() : Size); ++slot) {
            if (slot > 0) text += ",";
            text += ElementText(Buffer[slot]);
        }
        return text + "]";
    }
    void DebugPrintStateBuffer() const {
        Core::Log::Loggers::Engine.Info("Ringbuffer has {0} elements", Size);
        for (int i = 0; i < Size; ++i) {
            Core::Log::Loggers::Engine.Info("Head {0}, Tail: {1} at step: {2}", PeekHead(i), PeekTail(i), i);
        }
    }

private:
    // Divides only where a compare doesn't do.
    int Wrapped(int64_t slot) const {
        const int64_t capacity = GetCapacity();
        if (slot >= capacity) slot -= capacity;
        return static_cast<int>(slot < capacity ? slot : slot % capacity);
    }

    // A caller may have written into the last one that it got.
    [[gnu::cold]] T& NoElement() const {
        Core::Log::Loggers::Engine.Error("[ERROR] Ringbuffer size is 0");
        return _noElement = T();
    }

    static std::string ElementText(const T& element) {
        if constexpr (requires { *element; }) {
            if (!element) return "null";
        }
        return ToText(element);
    }

    int Head = 0;  // slot of the oldest element
    int Tail = 0;  // slot that the next Put writes
    int Size = 0;
    std::vector<T> Buffer;
    bool _allowOverflow = false;
    mutable T _noElement{};
};

}  // namespace Vantrell::NOX
