/*
 * Checks a text label from its markup to the letters it places: tags and styles, line breaks,
 * shrinking and overflow, reading direction, carets and translation. The fixture writes a style
 * and the terms of three languages into a test stage and makes one label of size 40 in a box of
 * 1000 by 100. Tests change the label and then ask for its placed letters, lines or mesh, which
 * must reflect the latest text, size and language.
 */
#include "platform/text/text.h"

#include <gmock/gmock.h>
#include <random>
#include <sstream>

#include "foundation/text/terms.h"
#include "platform/scenes/data_check.h"
#include "platform/text/languages.h"
#include "platform/text/localized_text.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using testing::Contains;
using testing::ElementsAre;

class TextTest : public testing::Test {
protected:
    TextTest() {
        stage.Files["assets/text/styles.json"] =
            R"({"asset": "TextStyles", "_styles": {"Big Red": {"size": 80, "color": "#F00"}}})";
        stage.Files["texts/en/pets.json"] =
            R"({"PETS#one": "{[WHO]} has {[N]} pet", "PETS#other": "{[WHO]} has {[N]} pets", "FOX": "Fox", "BYE": "Bye"})";
        stage.Files["texts/pl/pets.json"] =
            R"({"PETS#few": "{[WHO]}: {[N]} pupile", "PETS#other": "{[WHO]}: {[N]} pupili", "FOX": "Lis"})";
        stage.Files["texts/ar/pets.json"] = R"({"FOX": "ثعلب", "BYE": "وداعا {[WHO]}"})";
        label = SceneObject::Create("Label")->AddComponent<LocalizedText>();
        label->SetSize(40);
        Resize(1000, 100);
    }
    void Resize(float width, float height) { label->GetTransform().SetSize({width, height}); }
    float WidthOf(const std::string& text) {
        label->SetText(text);
        return label->GetPreferredWidth();
    }
    std::vector<int> CountLettersOfLines() {
        std::vector<int> counts(label->GetPlaced().Lines.size());
        for (const auto& letter : label->GetPlaced().Letters) ++counts[letter.Line];
        return counts;
    }

    TestStage stage;
    LocalizedText* label;
};

TEST_F(TextTest, ShowsWhatIsNoKnownTag) {
    // Null means that the markup is shown as it stands. This befalls a colour of two digits, an
    // unknown style and a colour tag without a value.
    const std::pair<const char*, const char*> cases[] = {
        {"<color=#F00>a</color><color=#F008>b</color><color=\"#FF0000\">c<color=#FF000080>d", "abcd"},
        {"<style=Big Red>a</style><style=\"Big Red\">b</style><b>c</b><color=lime>d", "abcd"},
        {"<material=\"Text/Plain\">#12</material>", "#12"},
        {"<i>a</i> 1 < 2 <3 > <>", nullptr},
        {"<color=#F0>a</color><style=None><material=Text/Font><color>", nullptr},
        {"a\r\nb\xFF", "a\nb\uFFFD"},
    };
    for (const auto& [markup, plain] : cases) {
        label->SetText(markup);
        EXPECT_EQ(label->GetPlainText(), plain ? plain : markup);
        EXPECT_EQ(label->GetText(), markup);
    }
    label->SetText("<b>a</b>");
    label->SetRich(false);
    EXPECT_EQ(label->GetPlainText(), "<b>a</b>");
}

TEST_F(TextTest, MarkupColoursTakeOnlyTheLabelsAlpha) {
    label->SetColor({0, 0, 1, 0.5f});
    label->SetText("a<color=#0F0>b<style=Big Red>c</color>d</style><color=#FFF0>e");
    const auto& vertices = label->GetMesh(1).Vertices;
    std::vector<Rgba> colors;
    for (size_t i = 0; i < vertices.size(); i += 4) colors.push_back(vertices[i].Tint);
    // Half of 255 rounds to 128. The letter d stays red, because the closing colour tag ends the
    // colour outside the style and leaves the style on. The letter e has an alpha of 0, and half
    // of that is still 0.
    EXPECT_THAT(colors, ElementsAre(Rgba{0, 0, 255, 128}, Rgba{0, 255, 0, 128}, Rgba{255, 0, 0, 128},
                                    Rgba{255, 0, 0, 128}, Rgba{255, 255, 255, 0}));
    // The largest size sets the height of the line: 80 from the style, not the label's own 40.
    EXPECT_FLOAT_EQ(label->GetPreferredHeight(), 80 * 1.2f);
}

TEST_F(TextTest, AGradientTakesThePlaceOfTheStylesColour) {
    label->SetText("a");
    label->SetStyle({"Big Red"});
    label->SetGradient(Gradient({0, 1, 0, 1}));
    EXPECT_EQ(label->GetMesh(1).Vertices.front().Tint, (Rgba{0, 255, 0, 255}));
    label->SetGradient({});
    EXPECT_EQ(label->GetMesh(1).Vertices.front().Tint, (Rgba{255, 0, 0, 255}));
}

TEST_F(TextTest, BreaksLinesWhereTheScriptAllows) {
    // The box is as wide as widest, and letters holds the count for each line. The space at a
    // break is not counted, so 11 characters give 7 and 3. A hyphen is a better place to break
    // than a full line, a no-break space binds its words, and a Chinese full stop may not begin a
    // line, so it takes the character before it along.
    const struct {
        const char *text, *widest;
        std::vector<int> letters;
    } cases[] = {
        {"run run run", "run run", {7, 3}},
        {"run\n\nrun", "run run", {3, 0, 3}},
        {"well-known", "well-kno", {5, 5}},
        {"oooooooo", "ooo", {3, 3, 2}},
        {"run run\u00A0run", "run run", {3, 7}},
        {"你好你。好", "你好你", {2, 3}},
        {"", "a", {0}},
    };
    for (const auto& [text, widest, letters] : cases) {
        // WidthOf leaves its own text in the label, so it must come before SetText. The 2 units
        // are room for rounding.
        Resize(WidthOf(widest) + 2, 100);
        label->SetText(text);
        EXPECT_EQ(CountLettersOfLines(), letters) << text;
        // A line is 40 * 1.2 = 48 high. Empty text has one line too, but asks for no height.
        EXPECT_FLOAT_EQ(label->GetPreferredHeight(), *text ? 48.0f * letters.size() : 0) << text;
    }
}

TEST_F(TextTest, LeavesNoWordAloneBelowCentredLines) {
    // Three words fit into the box. Filling the first line would leave one word below, 11 and 3
    // letters, as happens when aligned to the left; centred text is shared out evenly instead.
    Resize(WidthOf("run run run") + 2, 100);
    label->SetText("run run run run");
    EXPECT_THAT(CountLettersOfLines(), ElementsAre(7, 7));
    label->SetHorizontalAlignment(HorizontalAlignment::Left);
    EXPECT_THAT(CountLettersOfLines(), ElementsAre(11, 3));
}

TEST_F(TextTest, ShrinksBeforeItOverflows) {
    const float width = WidthOf("Championship");
    label->SetMinSize(10);
    Resize(width, 48);
    EXPECT_EQ(label->GetShownSize(), 40);
    // Half the width gives half the size. The word is shrunk and not broken, although a height of
    // 500 has room for more lines.
    Resize(width / 2, 500);
    EXPECT_NEAR(label->GetShownSize(), 20, 0.2f);
    EXPECT_THAT(CountLettersOfLines(), ElementsAre(12));
    EXPECT_FALSE(label->GetPlaced().Overflows);
    // An eighth of the width would need size 5, which is below the least size of 10, so the text
    // overflows.
    Resize(width / 8, 12);
    EXPECT_EQ(label->GetShownSize(), 10);
    EXPECT_TRUE(label->GetPlaced().Overflows);
}

TEST_F(TextTest, OverflowsAsItIsTold) {
    // The box is lower than one line of 48, and yet Truncate keeps the first line.
    Resize(WidthOf("run run") + 2, 10);
    label->SetText("run run run");
    EXPECT_THAT(CountLettersOfLines(), ElementsAre(7, 3));
    label->SetOverflow(TextOverflow::Truncate);
    EXPECT_THAT(CountLettersOfLines(), ElementsAre(7));
    label->SetOverflow(TextOverflow::Ellipsis);
    for (const bool wraps : {true, false}) {
        label->SetWraps(wraps);
        const PlacedText& placed = label->GetPlaced();
        EXPECT_EQ(placed.Letters.back().Glyph.Index, Font::GetStandard()->Shape(U"…", Direction::LeftToRight)[0].Index);
        EXPECT_LE(placed.Lines.back().Area.Size.X, label->GetTransform().GetSize().X);
    }
    // Wrapping is off since the loop above. A cut through joined letters changes the shape of the
    // last one, so the width must be right after the cut, not before.
    label->SetText("سسسسسسسس");
    Resize(67, 50);
    EXPECT_LE(label->GetPlaced().Lines[0].Area.Size.X, 67) << "a letter that ends a word is wider than within it";
    Resize(1, 1);
    EXPECT_THAT(CountLettersOfLines(), ElementsAre(1));
}

TEST_F(TextTest, HasLettersForEveryScriptAndOrdersThemAsTheyAreRead) {
    label->SetText("Aệ Жλ بא 你あ한 ★🦊");
    // Glyph 0 is what a font gives for a character it lacks.
    for (const auto& letter : label->GetPlaced().Letters) EXPECT_NE(letter.Glyph.Index, 0u) << letter.Glyph.Character;

    label->SetText("אב 12 cd!");
    std::vector<uint32_t> order;
    for (const auto& letter : label->GetPlaced().Letters) order.push_back(letter.Glyph.Character);
    // The places in the text, from left to right on the screen. Hebrew comes first and makes the
    // line run from the right, so the exclamation mark (8) ends up leftmost, while "cd" (6, 7) and
    // "12" (3, 4) keep their own order.
    EXPECT_THAT(order, ElementsAre(8, 6, 7, 5, 3, 4, 2, 1, 0));
    EXPECT_LT(WidthOf("ببب"), 3 * WidthOf("ب") * 0.7f) << "the letters join";

    label->SetHorizontalAlignment(HorizontalAlignment::Left);
    Utils::StringUtils::RightAdjustTextIfContainsArabic("ب", label);
    EXPECT_EQ(label->GetHorizontalAlignment(), HorizontalAlignment::Right);
}

TEST_F(TextTest, FindsEachCaretAgainWhereItStands) {
    // Carets are byte offsets. The é takes two bytes, so there is no caret at 2, and each Hebrew
    // letter takes two as well.
    const std::pair<const char*, std::vector<size_t>> cases[] = {
        {"aé b\n\nc", {0, 1, 3, 4, 5, 6, 7, 8}}, {"אב", {0, 2, 4}}, {"", {0}}};
    for (const auto& [text, carets] : cases) {
        label->SetText(text);
        for (const size_t caret : carets)
            EXPECT_EQ(label->FindCaretAt(label->GetCaretRect(caret).Center()), caret) << text;
    }
    label->SetText("אב");
    // 99 lies past the end and counts as the end, which in Hebrew is left of the beginning.
    EXPECT_GT(label->GetCaretRect(0).Min.X, label->GetCaretRect(99).Min.X);
}

// Players may write what they like.
TEST_F(TextTest, KeepsItsCaretsWithinItsLinesWhateverIsWritten) {
    std::istringstream words(
        "a W 12 3. ( … e\u0301 ﬁ لا مُحَمَّد שָׁ ٣٤ กำ क्षि 你。 한 ﷽ <b> </b> <char=<> <color=red> "
        "👨‍👩‍👧 🇩🇪 \u200d \u202e \u202c \u2066 \u2069 \u2028 \xFF \xED\xA0\x80 \U0010FFFF");
    const std::vector<std::string> pieces{std::istream_iterator<std::string>(words), {}};
    // The default seed gives the same numbers in each run, so a failure can be repeated.
    std::minstd_rand numbers;
    const auto pick = [&](size_t count) { return (numbers() >> 5) % count; };
    for (int i = 0; i < 200; ++i) {
        std::string text;
        for (size_t length = pick(20); length > 0; --length) {
            text += pieces[pick(pieces.size())];
            if (pick(4) == 0) text += std::string_view(" \n\t\0", 4)[pick(4)];
        }
        Languages::Get().SetLanguage(pick(2) ? "en" : "ar");
        label->SetText(text);
        label->SetOverflow(TextOverflow(pick(3)));
        label->SetMinSize(pick(2) ? 10 : 0);
        Resize(float(pick(400)), float(pick(200)));
        const PlacedText& placed = label->GetPlaced();
        for (const auto& [x, line] : placed.Carets) {
            const Rect area = placed.Lines.at(line).Area;
            EXPECT_TRUE(x >= area.Min.X - 0.5f && x <= area.Max().X + 0.5f) << text;
        }
        // Goes over each byte, also those in the middle of a character, and wants an offset within
        // the text back.
        for (size_t caret = 0; caret <= text.size(); ++caret)
            EXPECT_LE(label->FindCaretAt(label->GetCaretRect(caret).Center()), text.size()) << text;
        EXPECT_EQ(label->GetMesh(1).Vertices.size() % 4, 0);
    }
}

TEST_F(TextTest, AnUnknownStyleInAFileIsAMistake) {
    stage.Files["scenes/wrong.json"] =
        R"({"objects": [{"name": "A", "look": {"component": "Text", "_style": "Tilte"}}]})";
    EXPECT_THAT(FindDataMistakes(), Contains("scenes/wrong.json: A: Text._style: there is no style Tilte"));
}

TEST_F(TextTest, FollowsTermParametersAndLanguage) {
    label->SetTerm("PETS");
    label->SetParameter("WHO", "FOX");
    // FOX is a term itself and is translated. N is not set yet, so its mark stays and the form
    // "other" is used.
    EXPECT_EQ(label->GetText(), "Fox has {[N]} pets");
    label->SetParameter("N", 1);
    EXPECT_EQ(label->GetText(), "Fox has 1 pet");
    label->SetParameter("N", 3);

    label->GetObject()->SetActive(false);
    EXPECT_FALSE(Languages::Get().SetLanguage("xx"));
    EXPECT_TRUE(Languages::Get().SetLanguage("pl"));
    // An inactive label follows the language too, and in Polish 3 takes the form "few".
    EXPECT_EQ(label->GetText(), "Lis: 3 pupile");
    label->SetParameter("WHO", "{[N]}");
    label->SetParameter("N", 5);
    // A mark that comes in with the value of WHO is not filled in again. Polish has a form "many"
    // for 5, which the file lacks, so "other" serves.
    EXPECT_EQ(label->GetText(), "{[N]}: 5 pupili");
    EXPECT_EQ(Utils::StringUtils::GetTranslatedTermVerbose("PETS", "N", 2), "{[WHO]}: 2 pupile");

    label->SetTerm("BYE");
    // The Polish file has no BYE, so the English one is shown. A term found nowhere shows its own
    // name.
    EXPECT_EQ(label->GetText(), "Bye");
    label->SetTerm("NO/SUCH");
    EXPECT_EQ(label->GetText(), "NO/SUCH");
    EXPECT_FALSE(label->HasTranslation());
    EXPECT_EQ(Languages::GetOwnName("pl"), "polski");
}

TEST_F(TextTest, APlaceInAListEndsOnTheSideToWhichPeopleRead) {
    const auto findFirst = [&](const char* text) {
        label->SetText(text);
        return label->GetPlaced().Letters.front().Glyph.Character;
    };
    // Digits and signs alone do not decide the direction, so the language does. In Arabic the full
    // stop of "12." goes to the left end, but the plus sign stays to the left of its number.
    EXPECT_EQ(findFirst("3."), 0u);
    Languages::Get().SetLanguage("ar");
    EXPECT_EQ(findFirst("12."), 2u);
    EXPECT_EQ(findFirst("+3"), 0u);
}

TEST_F(TextTest, ANameInAnotherScriptLeavesTheSentenceAsItIs) {
    const auto readFromLeft = [&](const char* name) {
        label->SetParameter("WHO", name);
        std::u32string seen;
        for (const auto& letter : label->GetPlaced().Letters) {
            if (letter.Glyph.Advance > 0)
                seen += StyledText::FromMarkup(label->GetText()).Characters[letter.Glyph.Character];
        }
        return seen;
    };
    label->SetTerm("PETS");
    label->SetParameter("N", 2);
    EXPECT_EQ(readFromLeft("Ada"), U"Ada has 2 pets");
    // Seen from the left the Hebrew name is reversed, as its readers expect, but the English
    // sentence still runs from the left although the name begins it.
    EXPECT_EQ(readFromLeft("דנה"), U"הנד has 2 pets");
    Languages::Get().SetLanguage("ar");
    label->SetTerm("BYE");
    EXPECT_TRUE(readFromLeft("C++").starts_with(U"C++ "));
}

TEST_F(TextTest, ChangesSidesWithTheLanguage) {
    label->SetTerm("FOX");
    label->SetHorizontalAlignment(HorizontalAlignment::Left);
    Languages::Get().SetLanguage("ar");
    // The box is 1000 wide around 0, so its sides are at -500 and 500. In Arabic, Left means the
    // right side.
    EXPECT_NEAR(label->GetPlaced().Lines[0].Area.Max().X, 500, 0.01f);
    Languages::Get().SetLanguage("en");
    EXPECT_EQ(label->GetPlaced().Lines[0].Area.Min.X, -500);
}

}  // namespace

}  // namespace Vantrell
