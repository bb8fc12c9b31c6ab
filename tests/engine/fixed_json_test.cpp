/*
 * Reads a struct of fixed-point fields from JSON and writes it back, which holds the format to raw
 * integers without any rounding.
 */
#include "engine/fixed_json.h"

#include <gtest/gtest.h>

#include "foundation/json/read_json.h"
#include "foundation/json/write_json.h"

namespace Vantrell::NOX {

namespace {

struct Chunk {
    Fixed Friction = 3_raw;
    Vector2D Center{1, 2};
    std::vector<Vector2D> Points;
    static constexpr auto Fields() {
        return FieldList(Field<&Chunk::Friction>(), Field<&Chunk::Center>(), Field<&Chunk::Points>());
    }
};

TEST(FixedJson, HoldsRawNumbers) {
    // The Y of 131072 stands for 2.0, and Friction has more digits than a double can hold.
    const std::string json =
        R"({"Friction":-9223372036854775807,"Center":{"X":5,"Y":131072},"Points":[{"X":1,"Y":-1}]})";
    const Chunk chunk = ReadJson<Chunk>(json, "chunk");
    EXPECT_EQ(chunk.Friction.raw, -9223372036854775807);
    EXPECT_EQ(chunk.Center, Vector2D(5_raw, 131072_raw));
    EXPECT_EQ(WriteJson(chunk), json);
    EXPECT_EQ(FirstDifference(chunk, Chunk()), "Friction: -9223372036854775807, 3");
    // Fields that equal the struct's own initial values drop out, but an empty vector is still
    // written.
    EXPECT_EQ(WriteJson(Chunk(), Omit::Defaults), R"({"Points":[]})");
}

}  // namespace

}  // namespace Vantrell::NOX
