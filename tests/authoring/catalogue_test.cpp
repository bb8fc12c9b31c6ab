/*
 * Adds an animal, 1099, and its skin, 2099, to a copy of the shipped files and follows
 * CompleteCatalogue from refusal to success. Each refusal names what an author still has to
 * supply, and the test then supplies it. At the end the generated files are put back into the set,
 * which has to pass CheckData as a whole.
 */
#include "authoring/catalogue.h"

#include <gmock/gmock.h>

#include "foundation/text/text_files.h"
#include "support/shipped_files.h"

namespace Vantrell::Authoring {

namespace {

using testing::Contains;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;

const std::string store = "Config/Dynamic/storeConfig.json", avatars = "Config/Static/avatars.json";

TEST(Catalogue, AsksForWhatANewAnimalNeedsAndAddsTheRest) {
    ShippedFiles files;
    files.Change(store, R"("1000": {)", R"("1099": {"Rarity": 3}, "1000": {)");
    // Starts with empty AuthoredData, so only the present state of the files counts. While
    // anything is missing, CompleteCatalogue must return no files at all, not even those it could
    // already make.
    const auto expectRefusal = [](const std::string& problem) {
        AuthoredData data;
        EXPECT_THAT(CompleteCatalogue(data), IsEmpty()) << problem;
        EXPECT_THAT(data.Problems, Contains(EndsWith(problem)));
    };
    expectRefusal("Animals.1099: there is no PRODUCTS/1099_DESC in texts/de/products.json");
    expectRefusal("Animals.1099: there is no 1099 in " + avatars);
    expectRefusal("Animals.1099: needs a skin to earn: one of the Skins with its AnimalId, and not Purchasable");

    files.Change(store, R"("2001": {)", R"("2099": {"AnimalId": 1099, "Rarity": 2, "Currency": 101}, "2001": {)");
    for (const std::string& language : ListLanguages()) {
        files.Change(TextFileOf(language, "PRODUCTS/"), "{", R"({"PRODUCTS/1099": "Yeti", "PRODUCTS/1099_DESC": "Wise.",
            "PRODUCTS/2099": "Night's Yeti", "PRODUCTS/2099_DESC": "Dark.",)");
    }
    // Cuts out the entry of 1001, up to the key 1002, and doubles it; one of the two becomes 1099.
    // It also gets another Passive, since no two animals may share the same pair of Ability and
    // Passive.
    std::string runner = files.Files.at(avatars);
    runner = runner.substr(runner.find(R"("1001": {)"), runner.find(R"("1002": {)") - runner.find(R"("1001": {)"));
    files.Change(avatars, R"("1001": {)", runner + R"("1001": {)");
    files.Change(avatars, R"("1001": {)", R"("1099": {)");
    files.Change(avatars, R"("id": 1001)", R"("id": 1099)");
    files.Change(avatars, R"("Ability": 7602, "Passive": 7802)", R"("Ability": 7602, "Passive": 7803)");
    // The path comes from the English name in small letters, without the apostrophe and with an
    // underscore for the space: "Night's Yeti" gives nights_yeti.
    expectRefusal("Animals.1099: its model was expected in animals/yeti.txt");
    expectRefusal("Skins.2099: its model was expected in animals/skins/nights_yeti.txt");

    expectRefusal("Animals.1099: its icon was expected in sprites/icons/yeti.json");

    files.Files["sprites/icons/yeti.json"] = R"({"size": [64, 64], "shapes": [{"use": "Icons/Fox"}]})";
    // The SkinColor expected below is the middle of these two fur colours: 255 and 0 give 127.5,
    // rounded to 128, which is 80 in hexadecimal.
    files.Files["animals/yeti.txt"] = "use Animals/Penguin; colors fur=FF0000/0000FF";
    files.Files["animals/skins/nights_yeti.txt"] = "use Animals/Yeti";
    AuthoredData data;
    for (const auto& [path, text] : CompleteCatalogue(data)) files.Files[path] = text;
    EXPECT_THAT(data.Problems, IsEmpty());
    EXPECT_THAT(CheckData(), IsEmpty());
    EXPECT_THAT(files.Files["assets/objects/animals/1099.json"], HasSubstr(R"("Animals/Yeti", "SkinIds": [2099])"));
    EXPECT_THAT(files.Files["assets/objects/skins/1099/2099.json"], HasSubstr(R"("SkinColor": "#800080")"));
    EXPECT_THAT(files.Files["sprites/icons/portraits/11099.json"], HasSubstr(R"("Icons/Yeti")"));
    EXPECT_THAT(files.Files["sprites/icons/items/8099.json"], HasSubstr(R"("Icons/Yeti")"));
    EXPECT_EQ(ReadTexts("en")["PRODUCTS/12099"], "Night's Yeti's Portrait");
}

}  // namespace

}  // namespace Vantrell::Authoring
