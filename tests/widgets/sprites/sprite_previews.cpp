// A sheet for each family of sprites, to judge them side by side: each one large, and at 48 pixels on paper and on
// colour.
#include <algorithm>

#include "foundation/format.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

// The places worked out below fit these counts: eight columns, 236 apart, reach from -856 to 796,
// and five rows, 212 apart, from 424 to -424.
constexpr size_t sheetColumns = 8, sheetRows = 5;

// The text begins with a comma, so it can only follow another object in the list. Doubled braces
// come out of Format as single ones.
std::string ImageOnSheet(const std::string& sprite, int x, int y, int size) {
    return Format(R"(,{{"rectangle": {{"position": [{0}, {1}], "size": [{2}, {2}]}},
                        "look": {{"component": "Image", "_sprite": "{3}"}}}})",
                  x, y, size, sprite);
}

// The sprites in these folders, forty to a page.
auto SpriteSheet(std::vector<std::string> folders, size_t page = 0) {
    // The folders and the page are captured by copy, because the sheet is drawn long after this
    // function has returned.
    return [=](TestGame& game) {
        std::vector<std::string> sprites;
        for (const std::string& folder : folders) {
            for (const std::string& file : game.Files.List("sprites/" + folder)) {
                // Cuts off the path and the ending, then puts the folder in front again: a file
                // 101 in icons/items becomes icons/items/101.
                const size_t begin = file.rfind('/') + 1;
                sprites.push_back(folder + '/' + file.substr(begin, file.rfind('.') - begin));
            }
        }
        std::string looks =
            R"({"rectangle": {"size": [4000, 4000]}, "look": {"component": "Shape", "_fill": "$biscuit"}})";
        constexpr size_t perPage = sheetColumns * sheetRows;
        // The last page may be partly filled, and a page beyond the sprites shows only the
        // background.
        for (size_t i = page * perPage; i < std::min(sprites.size(), (page + 1) * perPage); ++i) {
            // Rows start anew on each page: sprite 49 is tenth on page 1, so it goes to the second
            // column and row, at -620 and 212. The casts come before the subtraction, which would
            // wrap around in size_t.
            const int x = int(i % sheetColumns) * 236 - 856, y = 424 - int(i % perPage / sheetColumns) * 212;
            looks += Format(R"(,{{"rectangle": {{"position": [{0}, {1}], "size": [58, 58]}},
                                 "look": {{"component": "Shape", "_radius": 16, "_fill": "$lagoon"}}}})",
                            x + 114, y - 34);
            // The last of the three lies on the lagoon square at the same place, so the square has
            // to be added before it.
            looks += ImageOnSheet(sprites[i], x, y, 164) + ImageOnSheet(sprites[i], x + 114, y + 30, 48) +
                     ImageOnSheet(sprites[i], x + 114, y - 34, 48);
        }
        game.Files["scenes/spritesheet.json"] =
            R"({"name": "SpriteSheet", "objects": [{"components": [{"component": "Canvas"}], "children": [)" + looks +
            "]}]}";
        game.Open("SpriteSheet");
    };
}

// A folder with more than forty sprites needs another entry with the next page, or the rest are
// never seen.
const Previews spritePreviews{
    {"Sprites/Powerups", SpriteSheet({"icons/powerups"})},
    {"Sprites/Abilities", SpriteSheet({"icons/powerups"}, 1)},
    {"Sprites/Items", SpriteSheet({"icons/items"})},
    {"Sprites/MoreItems", SpriteSheet({"icons/items"}, 1)},
    {"Sprites/Portraits", SpriteSheet({"icons/portraits"})},
    {"Sprites/Ranks", SpriteSheet({"icons/ranks", "icons/ranks/duos", "icons/leagues", "icons/modes", "icons/maps"})},
    {"Sprites/Menu", SpriteSheet({"icons/menu", "icons/quests", "icons/chat"})},
    {"Sprites/Road", SpriteSheet({"icons/road", "icons/categories", "icons/currencies"})},
    {"Sprites/Categories",
     SpriteSheet({"backgrounds/race", "backgrounds/feed", "backgrounds/card", "backgrounds/shelf"})},
    {"Sprites/Rarities", SpriteSheet({"backgrounds/items", "backgrounds/looks", "backgrounds/rewards"})},
    {"Sprites/Buttons", SpriteSheet({"backgrounds/buttons"})},
    {"Sprites/Clans", SpriteSheet({"clans/shapes", "clans/patterns", "clans/cutouts", "clans/icons"})},
    {"Sprites/Everyday", SpriteSheet({"icons"})},
    {"Sprites/Parts", SpriteSheet({"parts"})},
};

}  // namespace

}  // namespace Vantrell::Game
