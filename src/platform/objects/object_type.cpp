/*
 * Registers types and answers questions about their fields, operations and checks by following
 * _base. The constructor enters a type in the list of all; Add then fills it member by member and
 * enters its name in the map. FindMistakes compares these statements with the real C++ bases.
 */
#include "platform/objects/object_type.h"

#include <algorithm>
#include <unordered_map>

#include "foundation/format.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

// Filled while the program starts, so it has to exist before any type.
auto& TypesByName() {
    static std::unordered_map<std::string_view, const AnyObjectType*> types;
    return types;
}

auto& AllTypes() {
    static std::vector<const AnyObjectType*> types;
    return types;
}

}  // namespace

AnyObjectType::AnyObjectType(Maker make, uint8_t hooks, Kinship kinship)
    : _make(make), _kinship(kinship), _hooks(hooks) {
    AllTypes().push_back(this);
}

AnyObjectType::~AnyObjectType() = default;

void AnyObjectType::Add(const TypeMember& member) {
    // The map keeps the first type of a name, so a later one is not found by it; FindMistakes
    // notices that. Keys only view the text, which must therefore outlive the map.
    if (member.name) TypesByName().emplace(_name = member.name, this);
    if (member.base) _base = member.base;
    if (member.field.operations) _fields.push_back(member.field);
    if (member.operation.call) _operations.push_back(member.operation);
    if (member.check.run) _checks.push_back(member.check);
    if (member.loader.load) _load = member.loader.load;
}

bool AnyObjectType::IsOrDerivesFrom(const AnyObjectType& type) const {
    return this == &type || (_base && _base->IsOrDerivesFrom(type));
}

std::vector<const FieldEntry*> AnyObjectType::GetFields() const {
    std::vector<const FieldEntry*> fields;
    // The pointers lead into the _fields of each type, so they hold only once no more members are
    // added.
    if (_base) fields = _base->GetFields();
    for (const FieldEntry& field : _fields) fields.push_back(&field);
    return fields;
}

const FieldEntry* AnyObjectType::FindField(std::string_view name) const {
    // The class itself is asked before its base, so its own entry wins over one of the same name
    // there.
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

void AnyObjectType::Check(const Referable& object, JsonMistakes& mistakes) const {
    if (_base) _base->Check(object, mistakes);
    for (const CheckEntry& check : _checks) check.run(object, mistakes);
}

const AnyObjectType* AnyObjectType::Find(std::string_view name) {
    const auto type = TypesByName().find(name);
    return type == TypesByName().end() ? nullptr : type->second;
}

std::vector<std::string> AnyObjectType::GetAllNames() {
    std::vector<std::string> names;
    for (const AnyObjectType* type : AllTypes()) names.emplace_back(type->_name);
    // Types register in an order that depends on how the program's sources are initialised;
    // sorting makes the result steady.
    std::ranges::sort(names);
    return names;
}

const AnyObjectType* AnyObjectType::FindNearestBase() const {
    const auto derives = [](const AnyObjectType* type, const AnyObjectType* base) {
        return type != base && base->_kinship.catchesPointer &&
               base->_kinship.catchesPointer(type->_kinship.throwPointer);
    };
    const AnyObjectType* nearest = nullptr;
    for (const AnyObjectType* other : AllTypes()) {
        // Take C derived from B, and B from A. If A is met first, B replaces it, because B derives
        // from A; if B is met first, A can't replace it. The order of the list doesn't matter.
        if (derives(this, other) && (!nearest || derives(other, nearest))) nearest = other;
    }
    return nearest;
}

std::vector<std::string> AnyObjectType::FindMistakes() {
    std::vector<std::string> mistakes;
    for (const AnyObjectType* type : AllTypes()) {
        const auto report = [&](const std::string& problem) {
            mistakes.push_back(Format("{0}::Type: {1}", type->_name, problem));
        };
        if (Find(type->_name) != type) report("another class has the same name, or the name is missing");
        if (const AnyObjectType* base = type->FindNearestBase(); base && base != type->_base) {
            report(Format("the class derives from {0}, so {0}::Type must follow its name", base->_name));
        }
        for (const FieldEntry& field : type->_fields) {
            // A field passes if the look-up by name leads back to itself, so none before it in the
            // class has that name, and no base has it either.
            if (type->FindField(field.name) == &field && !(type->_base && type->_base->FindField(field.name))) continue;
            report(Format("it has the field {0} already", field.name));
        }
    }
    std::ranges::sort(mistakes);
    return mistakes;
}

}  // namespace Vantrell
