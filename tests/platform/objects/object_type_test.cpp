/*
 * Registers a small family of component types, some of which contradict their C++ classes, and
 * checks what FindMistakes says about them. The test passes it no types, so defining a Type
 * constant is enough to have it checked. ElementsAre fixes the order of the messages too, which
 * here is alphabetical by class.
 */
#include <gmock/gmock.h>

#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

struct Beast : Component {
    static const ObjectType<Beast> Type;
    virtual void Roar() = 0;
    int Legs = 4;
};
struct Feline : Beast {  // needs no type, since it has no members
    void Roar() override {}
};
struct Cat : Feline {
    static const ObjectType<Cat> Type;
};
struct Stray final : Feline {
    static const ObjectType<Stray> Type;
};
struct Kitten final : Cat {
    static const ObjectType<Kitten> Type;
    int Paws = 4;
};
struct Twin final : Component {
    static const ObjectType<Twin> Type;
};
const ObjectType<Beast> Beast::Type{"Beast", Field<&Beast::Legs>()};
const ObjectType<Cat> Cat::Type{"Cat", Beast::Type};
const ObjectType<Stray> Stray::Type{"Stray"};
// Two mistakes in one constant: Legs already comes in through Beast::Type, and the nearest base
// with a type is Cat, not Beast. Cat itself may name Beast::Type, because Feline between them has
// no type.
const ObjectType<Kitten> Kitten::Type{"Kitten", Beast::Type, Field("Legs", &Kitten::Paws)};
const ObjectType<Twin> Twin::Type{"Cat"};

TEST(ObjectType, NoticesWhatTheCompilerCannot) {
    EXPECT_THAT(AnyObjectType::FindMistakes(),
                testing::ElementsAre("Cat::Type: another class has the same name, or the name is missing",
                                     "Kitten::Type: it has the field Legs already",
                                     "Kitten::Type: the class derives from Cat, so Cat::Type must follow its name",
                                     "Stray::Type: the class derives from Beast, so Beast::Type must follow its name"));
}

}  // namespace

}  // namespace Vantrell
