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
struct FieldEntry;
struct OperationEntry;
struct TypeMember;

class AnyObjectType {
public:
    AnyObjectType(const AnyObjectType&) = delete;
    AnyObjectType& operator=(const AnyObjectType&) = delete;

    std::string_view GetName() const { return _name; }
    const AnyObjectType* GetBase() const { return _base; }
    bool IsOrDerivesFrom(const AnyObjectType& type) const;

    // Of this class and its bases, those of the first base in front.
    std::vector<const FieldEntry*> GetFields() const;
    // Null when there is none of that name.
    const FieldEntry* FindField(std::string_view name) const;
    const OperationEntry* FindOperation(std::string_view name) const;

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

protected:
    using Maker = std::unique_ptr<Referable> (*)();
    AnyObjectType(std::initializer_list<TypeMember> members, Maker make, uint8_t hooks);
    ~AnyObjectType();

private:
    std::string_view _name;
    const AnyObjectType* _base = nullptr;
    std::vector<FieldEntry> _fields;
    std::vector<OperationEntry> _operations;
    Maker _make;
    AssetLoader _load = nullptr;
    uint8_t _hooks;
};

//   const ObjectType<Greeter> Greeter::Type{
//       "Greeter",
//       Field<&Greeter::_label>(),
//   };
// A class that derives from another one with members names that one's type after its own name:
//   const ObjectType<Shop> Shop::Type{"Shop", BaseScene::Type, Field(...)};
template <class T>
class ObjectType final : public AnyObjectType {
public:
    ObjectType(std::initializer_list<TypeMember> members) : AnyObjectType(members, GetMaker(), FilledHooks()) {}

private:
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
