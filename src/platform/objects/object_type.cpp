#include "platform/objects/object_type.h"

#include <cassert>
#include <unordered_map>

#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

// Filled while the program starts, so it has to exist before any type.
auto& TypesByName() {
    static std::unordered_map<std::string_view, const AnyObjectType*> types;
    return types;
}

}  // namespace

AnyObjectType::AnyObjectType(std::initializer_list<TypeMember> members, Maker make, uint8_t hooks)
    : _make(make), _hooks(hooks) {
    for (const TypeMember& member : members) {
        if (member.name) _name = member.name;
        if (member.base) _base = member.base;
        if (member.field.operations) _fields.push_back(member.field);
        if (member.operation.call) _operations.push_back(member.operation);
        if (member.loader.load) _load = member.loader.load;
    }
    [[maybe_unused]] const bool isNew = TypesByName().emplace(_name, this).second;
    assert(isNew && "two classes have the same name in scene files");
}

AnyObjectType::~AnyObjectType() = default;

bool AnyObjectType::IsOrDerivesFrom(const AnyObjectType& type) const {
    return this == &type || (_base && _base->IsOrDerivesFrom(type));
}

std::vector<const FieldEntry*> AnyObjectType::GetFields() const {
    std::vector<const FieldEntry*> fields;
    if (_base) fields = _base->GetFields();
    for (const FieldEntry& field : _fields) fields.push_back(&field);
    return fields;
}

const FieldEntry* AnyObjectType::FindField(std::string_view name) const {
    for (const FieldEntry& field : _fields) {
        if (field.name == name) return &field;
    }
    return _base ? _base->FindField(name) : nullptr;
}

const OperationEntry* AnyObjectType::FindOperation(std::string_view name) const {
    for (const OperationEntry& operation : _operations) {
        if (operation.name == name) return &operation;
    }
    return _base ? _base->FindOperation(name) : nullptr;
}

const AnyObjectType* AnyObjectType::Find(std::string_view name) {
    const auto type = TypesByName().find(name);
    return type == TypesByName().end() ? nullptr : type->second;
}

}  // namespace Vantrell
