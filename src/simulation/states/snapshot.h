// The contract of snapshots. Whatever of an entity decides a frame lies in its snapshot, one a frame: a rollback takes
// an older one and computes the frames again, and the server sends snapshots in full or as the difference to an older
// one that both sides hold. What lies elsewhere must be the same on the second run by itself.
#pragma once

#include <string>
#include <string_view>

#include "simulation/states/wire_fields.h"

namespace Vantrell::Qelm {

struct BodyState;
struct TargetState;

class BaseState {
public:
    virtual ~BaseState() = default;

    // False for a snapshot of another class. A derived class equals its base when asked from the base's side.
    virtual bool StateEquals(const BaseState& other) const = 0;
    // The fields of the list. Warns and does nothing when the target is of another class.
    virtual void CopyStateTo(BaseState& target) const = 0;
    virtual void Encode(NOXBitStream& stream) const = 0;
    virtual int EncodeBitRequired() const = 0;
    virtual void EncodeDelta(NOXBitStream& stream, const BaseState& reference) const = 0;
    virtual int EncodeDeltaBitsRequired(const BaseState& reference) const = 0;
    virtual void Decode(NOXBitStream& stream) = 0;
    virtual void DecodeDelta(NOXBitStream& stream, const BaseState& reference) = 0;

    virtual bool DeltaFits(const BaseState& reference) const = 0;
    // Becomes the other snapshot, of the same class, with the values that belong to its frame only.
    virtual void Become(const BaseState& other) = 0;
    virtual std::string_view Name() const = 0;
    virtual std::string FirstDifference(const BaseState& other) const = 0;

protected:
    BaseState() = default;
    BaseState(const BaseState&) = default;
    BaseState& operator=(const BaseState&) = default;
};

// Fills the contract in from Self::Fields(), which begins with the fields of Base, and Self::name. The list of all
// snapshots at the end of snapshot.cpp has a row for each Self.
template <class Self, class Base = BaseState>
class Snapshot : public Base {
public:
    bool StateEquals(const BaseState& other) const override;
    void CopyStateTo(BaseState& target) const override;
    void Encode(NOXBitStream& stream) const override;
    int EncodeBitRequired() const override;
    void EncodeDelta(NOXBitStream& stream, const BaseState& reference) const override;
    int EncodeDeltaBitsRequired(const BaseState& reference) const override;
    void Decode(NOXBitStream& stream) override;
    void DecodeDelta(NOXBitStream& stream, const BaseState& reference) override;
    bool DeltaFits(const BaseState& reference) const override;
    void Become(const BaseState& other) override;
    std::string_view Name() const override;
    std::string FirstDifference(const BaseState& other) const override;

private:
    Self& This() { return static_cast<Self&>(*this); }
    const Self& This() const { return static_cast<const Self&>(*this); }
    static const Self& Same(const BaseState& other) { return static_cast<const Self&>(other); }
};

// What every entity's snapshot begins with.
class EntityState : public BaseState {
public:
    int DestroyFrame = 0;       // the frame at which the entity leaves the race; 0: none yet
    bool ForceDestroy = false;  // it leaves whatever that frame says

    static constexpr auto Fields() {
        return FieldList(Frame("DestroyFrame", &EntityState::DestroyFrame),
                         Flag("ForceDestroy", &EntityState::ForceDestroy));
    }

    // Parts that several kinds of entities have; null where this kind has none.
    virtual BodyState* FindBodyState() { return nullptr; }
    virtual TargetState* FindTargetState() { return nullptr; }

    // After decoding the state of a frame: puts back what travels cut short, and evens out lists that go in parallel.
    // The prediction is of the same class.
    virtual void CompleteReceived(const EntityState& /*predicted*/, int /*frame*/) {}
};

}  // namespace Vantrell::Qelm
