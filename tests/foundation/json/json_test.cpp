/*
 * Reads and writes records through the field lists they declare, and compares them field by field.
 * `ReadJson` starts from a constructed object and overwrites what the text contains; `WriteJson`
 * goes through the same list in order and can omit values. Failures carry the name of the source
 * and the path to the value. The types up front combine nesting, inheritance, private fields,
 * enums and a family of records, and the tests share them.
 */
#include <gmock/gmock.h>

#include "foundation/collections/ordered_map.h"
#include "foundation/json/read_json.h"
#include "foundation/json/write_json.h"

namespace Vantrell {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

// Stands for a number type of a higher room.
struct Fraction {
    int64_t raw = 0;
    bool operator==(const Fraction&) const = default;
};

// `Trap` is missing from the declared names, so as a key it appears as its number, "3".
enum class Category : int8_t { None = -1, Aggressive, Trap = 3 };
constexpr auto DeclaredNames(Category) {
    return std::array{std::pair{Category::None, "None"}, std::pair{Category::Aggressive, "Aggressive"}};
}

struct Jump {
    Fraction Force{5};
    int Penalty = 2;
    static constexpr auto Fields() { return FieldList(Field<&Jump::Force>(), Field<&Jump::Penalty>()); }
};

struct Base {
    std::string name = "none";
    static constexpr auto Fields() { return FieldList(Field<&Base::name>()); }
};

class Avatar : public Base {
public:
    // Penalty is 7 here but 2 in a `Jump` alone. This tells apart whether the default comes from
    // the surrounding object or from the type.
    Jump JumpConfig{.Penalty = 7};
    std::unique_ptr<Jump> DoubleJump;
    std::optional<int> Version;
    std::vector<int> Outfit{1, 2};
    std::array<float, 2> Aim{};
    OrderedMap<Category, int> Weights;
    Category Kind = Category::None;
    uint64_t Seed = 0;
    bool Hidden = false;
    DateTime Since;
    RawJson Value;

    // The order here is the order of writing, with the fields of the base first. A key is the
    // member's name unless another is given, as "v" for `Version`. The private field can be listed
    // because the list is made inside the class.
    static constexpr auto Fields() {
        return FieldList(Base::Fields(), Field<&Avatar::JumpConfig>(), Field<&Avatar::DoubleJump>(),
                         Field("v", &Avatar::Version), Field<&Avatar::Outfit>(), Field<&Avatar::Aim>(),
                         Field<&Avatar::Weights>(), Field<&Avatar::Kind>(), Field<&Avatar::Seed>(),
                         Field<&Avatar::Hidden>(), Field<&Avatar::Since>(), Field<&Avatar::Value>(),
                         Field<&Avatar::_secret>());
    }
    int Secret() const { return _secret; }

private:
    int _secret = 0;
};

struct GameEvent {
    virtual ~GameEvent() = default;
    int id = 0;
    static constexpr auto Fields() { return FieldList(Field<&GameEvent::id>()); }
};
struct AnimalEvent : GameEvent {
    std::vector<int> animals;
    static constexpr auto Fields() { return FieldList(GameEvent::Fields(), Field<&AnimalEvent::animals>()); }
};

}  // namespace

// A specialization must stand in a namespace that encloses its template, so the unnamed namespace
// is closed before and opened again after. A `Fraction` travels as its raw number: `Force` with
// raw 5 is written as 5.
template <>
struct JsonForm<Fraction> {
    static int64_t To(Fraction value) { return value.raw; }
    static Fraction From(int64_t raw) { return {raw}; }
};

// The key "animals" marks an `AnimalEvent`. The kind without a key takes the records that lack it.
template <>
inline constexpr auto JsonKinds<GameEvent> = KindList(JsonKind<AnimalEvent>("animals"), JsonKind<GameEvent>());

namespace {

Avatar ReadAvatar(std::string_view json) { return ReadJson<Avatar>(json, "avatar.json"); }

// The keys follow the order of `Avatar::Fields`, so that writing gives the same text back. `Force`
// and `Seed` sit at the ends of their 64-bit ranges, where a detour through double would lose
// digits for `Seed`. The keys inside `Value` are unsorted and must stay so.
const char* const everyField =
    R"({"name":"Fox \"\u00e9\"","JumpConfig":{"Force":-9223372036854775808,"Penalty":1},"DoubleJump":{"Force":5,"Penalty":2},)"
    R"("v":3,"Outfit":[4],"Aim":[0.1,-2e+30],"Weights":{"3":1,"Aggressive":2},"Kind":0,"Seed":18446744073709551615,)"
    R"("Hidden":true,"Since":"2024-02-29T18:30:00.5Z","Value":{"b":[1,null],"a":"x"},"_secret":9})";

TEST(Json, WritesWhatItReads) {
    const Avatar avatar = ReadAvatar(everyField);
    EXPECT_EQ(avatar.name, "Fox \"é\"");
    EXPECT_EQ(avatar.JumpConfig.Force.raw, INT64_MIN);
    EXPECT_EQ(avatar.DoubleJump->Penalty, 2);
    EXPECT_THAT(avatar.Weights, ElementsAre(Pair(Category::Trap, 1), Pair(Category::Aggressive, 2)));
    EXPECT_EQ(avatar.Seed, UINT64_MAX);
    EXPECT_EQ(avatar.Since, DateTime(2024, 2, 29, 18, 30, 0, 500));
    EXPECT_EQ(avatar.Secret(), 9);
    // As a value an enum is written as its number ("Kind":0), as a key by its name ("Aggressive").
    EXPECT_EQ(IndentJson(WriteJson(avatar)), IndentJson(everyField));
}

TEST(Json, KeepsWhatTheConstructorGaveForAbsentKeys) {
    // Keys match regardless of case and unknown ones are skipped. An absent key keeps the default,
    // whereas null empties: `Outfit` loses its 1 and 2.
    const Avatar avatar = ReadAvatar(R"({"jumpconfig": {"force": 1}, "unknown": [{}], "V": null, "outfit": null})");
    EXPECT_EQ(avatar.JumpConfig.Force.raw, 1);
    EXPECT_EQ(avatar.JumpConfig.Penalty, 7);
    EXPECT_EQ(avatar.name, "none");
    EXPECT_THAT(avatar.Outfit, ElementsAre());
}

TEST(Json, LeavesOutWhatAReaderHasAnyway) {
    Avatar avatar;
    EXPECT_THAT(WriteJson(avatar), HasSubstr(R"("DoubleJump":null,"v":null,"Outfit":[1,2])"));
    EXPECT_THAT(WriteJson(avatar, Omit::Absent), HasSubstr(R"("JumpConfig":{"Force":5,"Penalty":7},"Outfit":[1,2])"));
    // `Outfit` and `Weights` are written though they hold their defaults; the plain values and
    // `Aim` are left out.
    EXPECT_EQ(WriteJson(avatar, Omit::Defaults), R"({"Outfit":[1,2],"Weights":{}})");

    // 2 is the default of `Jump` but not of the one inside an avatar, so it must be written, or a
    // reader would end up with 7.
    avatar.JumpConfig.Penalty = 2;
    // The new `Jump` equals a default one and shrinks to {}, but it must appear, since its absence
    // would read as null. `Version` 0 is likewise different from no version.
    avatar.DoubleJump = std::make_unique<Jump>();
    avatar.Version = 0;
    avatar.Outfit.clear();
    const std::string json = WriteJson(avatar, Omit::Defaults);
    EXPECT_EQ(json, R"({"JumpConfig":{"Penalty":2},"DoubleJump":{},"v":0,"Outfit":[],"Weights":{}})");
    EXPECT_EQ(FirstDifference(ReadAvatar(json), avatar), "");
}

TEST(Json, NamesWhatItCannotRead) {
    // Limits are tested one step beyond: 2147483648 for int, 128 for the int8_t behind `Category`,
    // and 1e39 for a float, which ends near 3.4e38. Problems with the whole value have no path.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"JumpConfig": {"Force": "1"}})", "JumpConfig.Force: a number was expected"},
        {R"({"JumpConfig": {"Penalty": 2147483648}})",
         "JumpConfig.Penalty: a whole number from -2147483648 to 2147483647 was expected"},
        {R"({"Outfit": [1, 2.5]})", "Outfit[1]: a whole number from -2147483648 to 2147483647 was expected"},
        {R"({"Seed": -1})", "Seed: a whole number from 0 to 18446744073709551615 was expected"},
        {R"({"Seed": null})", "Seed: a number was expected"},
        {R"({"Kind": "3abc"})", "Kind: one of the names None, Aggressive was expected"},
        {R"({"Kind": 128})", "Kind: a whole number from -128 to 127 was expected"},
        {R"({"Aim": [1e39]})", "Aim[0]: a smaller number was expected"},
        {R"({"Aim": [1, 2, 3]})", "Aim[2]: the list is too long"},
        {R"({"Weights": {"Trip": 1}})", "Weights.Trip: one of the names None, Aggressive was expected"},
        {R"({"Since": "soon"})", "Since: a date was expected"},
        {R"({"name": 1})", "name: a text was expected"},
        {R"([])", "an object was expected"},
        {R"(null)", "an object was expected"},
    };
    for (const auto& [json, problem] : cases) {
        try {
            ReadAvatar(json);
            // Reached only if nothing was thrown. It records a failure without throwing, so the
            // remaining cases still run.
            ADD_FAILURE() << json;
        } catch (const JsonError& error) {
            EXPECT_EQ(error.what(), std::string("avatar.json: ") + problem);
        }
    }
}

TEST(Json, NamesTheLineOfBrokenTexts) {
    const auto problem = [](const std::string& json) -> std::string {
        try {
            ReadAvatar(json);
            return "none";
        } catch (const JsonError& error) {
            return error.what();
        }
    };
    EXPECT_THAT(problem("{\n\"name\": \"secret"), HasSubstr("avatar.json: parse error at line 2"));
    // Messages may end up in logs, so they must not quote the content.
    EXPECT_THAT(problem("{\n\"name\": \"secret"), Not(HasSubstr("secret")));
    EXPECT_THAT(problem(""), HasSubstr("line 1"));
    // The number is beyond a double, and the text is refused even though its key is unknown.
    EXPECT_THAT(problem(R"({"unknown": 1e999})"), HasSubstr("number overflow"));
    // A reader that recursed for each bracket could run out of stack here, so the depth must be
    // limited.
    EXPECT_EQ(problem(std::string(1'000'000, '[')), "avatar.json: the values are nested too deeply");
}

TEST(Json, ReadsAndWritesTheKindOfRecordThatAnObjectIs) {
    const std::string json = R"([{"id":1},{"id":2,"animals":[1000]}])";
    const auto events = ReadJson<std::vector<std::shared_ptr<const GameEvent>>>(json, "events");
    // The cast to a reference throws `std::bad_cast` if the record was read as a plain
    // `GameEvent`.
    EXPECT_THAT(dynamic_cast<const AnimalEvent&>(*events.at(1)).animals, ElementsAre(1000));
    EXPECT_EQ(WriteJson(events), json);
}

TEST(Json, NamesTheFirstFieldThatDiffers) {
    const Avatar first = ReadAvatar(everyField);
    Avatar second = ReadAvatar(everyField);
    EXPECT_EQ(FirstDifference(first, second), "");
    second.Hidden = false;
    second.Weights[Category::Aggressive] = 3;
    // `Hidden` differs too, but `Weights` comes earlier in the field list. Once `Outfit` differs,
    // it comes before both.
    EXPECT_EQ(FirstDifference(first, second), "Weights.Aggressive: 2, 3");
    second.Outfit.push_back(5);
    EXPECT_EQ(FirstDifference(first, second), "Outfit: [4], [4,5]");
}

TEST(RawJson, KeepsAnOpenValue) {
    // A JSON text loses its quotes and escapes here, while other values stay as written.
    EXPECT_EQ(ToText(RawJson{R"("a \"text\"")"}), "a \"text\"");
    EXPECT_EQ(ToText(RawJson{"1.5"}), "1.5");
    EXPECT_EQ(ToText(RawJson()), "");
    EXPECT_EQ(ReadJson<float>(RawJson{"1.5"}.json, "value"), 1.5f);
}

}  // namespace

}  // namespace Vantrell
