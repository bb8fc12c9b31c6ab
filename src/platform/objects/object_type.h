// What is known about a class of components or data assets: its name in scene files, its fields and its operations.
// The header of the class only declares the type; its source names the members (object_fields.h).
// Types register themselves, so a new class is known by name as soon as its source is in the build.
#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/objects/ref.h"

namespace Vantrell {

class Asset;
class JsonMistakes;
struct CheckEntry;
struct FieldEntry;
struct OperationEntry;
struct TypeMember;
template <class T>
struct MemberOf;

class AnyObjectType {
public:
    AnyObjectType(const AnyObjectType&) = delete;
    AnyObjectType& operator=(const AnyObjectType&) = delete;

    std::string_view GetName() const { return _name; }
    bool IsOrDerivesFrom(const AnyObjectType& type) const;

    // Of this class and its bases, those of the first base in front.
    std::vector<const FieldEntry*> GetFields() const;
    // Null when there is none of that name.
    const FieldEntry* FindField(std::string_view name) const;
    const OperationEntry* FindOperation(std::string_view name) const;

    // Runs what this class and its bases name as CheckedBy.
    void Check(const Referable& object, JsonMistakes& mistakes) const;

    // Of assets that aren't files of fields; null for all others.
    using AssetLoader = std::unique_ptr<Asset> (*)(const std::string& name);
    AssetLoader GetLoader() const { return _load; }

    bool IsComponent() const { return _hooks & AnyComponent; }  // a data asset otherwise
    bool CanBeMade() const { return _make != nullptr; }
    std::unique_ptr<Referable> Make() const { return _make(); }

    enum Hook : uint8_t { FixedStep = 1, Frame = 2, LateFrame = 4, AnyComponent = 8 };
    bool HasHook(Hook hook) const { return _hooks & hook; }  // whether the class fills it in
    bool HasFrameHooks() const { return _hooks & (FixedStep | Frame | LateFrame); }

    // By the name's exact letters; null when there is none.
    static const AnyObjectType* Find(std::string_view name);
    static std::vector<std::string> GetAllNames();

    // What the compiler can't see in the types of this program: a base that isn't named, a name that is given twice.
    static std::vector<std::string> FindMistakes();

protected:
    using Maker = std::unique_ptr<Referable> (*)();
    // C++ lists no bases, but a thrown pointer to a class is caught as a pointer to any of them.
    struct Kinship {
        void (*throwPointer)();
        bool (*catchesPointer)(void (*throwPointer)());  // null for a final class
    };

    AnyObjectType(Maker make, uint8_t hooks, Kinship kinship);
    ~AnyObjectType();
    void Add(const TypeMember& member);

private:
    const AnyObjectType* FindNearestBase() const;  // as the classes have it, whatever the types say

    std::string_view _name;
    const AnyObjectType* _base = nullptr;
    std::vector<FieldEntry> _fields;
    std::vector<OperationEntry> _operations;
    std::vector<CheckEntry> _checks;
    Maker _make;
    Kinship _kinship;
    AssetLoader _load = nullptr;
    uint8_t _hooks;
};

//   const ObjectType<Greeter> Greeter::Type{
//       "Greeter",
//       Field<&Greeter::_label>(),
//   };
// A class that derives from another one with a type names that one's type after its own name:
//   const ObjectType<Shop> Shop::Type{"Shop", BaseScene::Type, Field(...)};
template <class T>
class ObjectType final : public AnyObjectType {
public:
    ObjectType(std::initializer_list<MemberOf<T>> members) : AnyObjectType(GetMaker(), FilledHooks(), GetKinship()) {
        for (const MemberOf<T>& member : members) Add(member);
    }

private:
    static Kinship GetKinship() {
        Kinship kinship{[] { throw static_cast<T*>(nullptr); }, nullptr};
        if constexpr (!std::is_final_v<T>) {
            kinship.catchesPointer = [](void (*throwPointer)()) {
                try {
                    throwPointer();
                } catch (T*) {
                    return true;
                } catch (...) {
                }
                return false;
            };
        }
        return kinship;
    }

    static Maker GetMaker() {
        if constexpr (std::is_abstract_v<T>) {
            return nullptr;
        } else {
            return [] { return std::unique_ptr<Referable>(new T()); };
        }
    }

    // A hook that isn't filled in still has the type of the base's; one filled in privately can't be named from here.
    static constexpr uint8_t FilledHooks() {
        uint8_t hooks = 0;
        if constexpr (requires { typename T::HookOwner; }) {
            hooks |= AnyComponent;
            using Unfilled = void (T::HookOwner::*)();
            if (!requires { requires std::is_same_v<decltype(&T::OnFixedStep), Unfilled>; }) hooks |= FixedStep;
            if (!requires { requires std::is_same_v<decltype(&T::OnFrame), Unfilled>; }) hooks |= Frame;
            if (!requires { requires std::is_same_v<decltype(&T::OnLateFrame), Unfilled>; }) hooks |= LateFrame;
        }
        return hooks;
    }
};

}  // namespace Vantrell
