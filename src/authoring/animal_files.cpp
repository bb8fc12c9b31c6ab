/*
 * Derives an animal's files and texts from the catalogue, and reports what a person still has to
 * supply. The English name is the link between them: it yields the names of the recipe and the
 * icon, so CompleteAnimalFiles must be given the English texts. Its helpers either append to a
 * list of generated files or extend a JSON document in memory, and they skip entries that are
 * already there. Nothing is written to disk here; the callers get the files and texts back.
 */
#include "authoring/animal_files.h"

#include <algorithm>

#include "foundation/color.h"
#include "foundation/format.h"
#include "foundation/json/document.h"
#include "foundation/services/data_files.h"
#include "foundation/text/text_files.h"
#include "foundation/text/unicode.h"
#include "model/items/item_kinds.h"
#include "platform/models/recipe_text.h"
#include "simulation/player_data/animal_state.h"
#include "simulation/player_data/item_terms.h"

namespace Vantrell::Authoring {

namespace {

using Game::ItemKinds;
using Json::Node;

constexpr std::string_view menuAnimationFile = "Config/Settings/SceneAnimationConfig.json";
constexpr std::string_view avatarsFile = "Config/Static/avatars.json";

std::string AnimalAsset(const std::string& animal) { return Format("assets/objects/animals/{0}.json", animal); }
// The animal has to be a JSON number: 7 with skin 12 gives assets/objects/skins/7/12.json, while a
// JSON string would bring its quotes into the path.
std::string SkinAsset(const Node& animal, const std::string& skin) {
    return Format("assets/objects/skins/{0}/{1}.json", Json::ToJson(animal), skin);
}
// Files are looked up in lower case, though references to icons inside the assets keep the case of
// the name.
std::string IconFile(const std::string& name) { return Format("sprites/icons/{0}.json", ToLowerAscii(name)); }
bool Exists(std::string_view path) { return Current<DataFiles>().Read(path).has_value(); }

// "Baker's Rabbit" has the recipe Bakers_Rabbit.
std::string RecipeNameOf(int id, const Node& englishTexts) {
    std::string name;
    for (const char letter : englishTexts.at(NameTermOf(id)).get<std::string>()) {
        // Hyphens become underscores like spaces, and letter case is kept: "Snow-Fox" gives
        // Snow_Fox.
        if (letter != '\'') name += letter == ' ' || letter == '-' ? '_' : letter;
    }
    return name;
}

// The skin's colour, which hats and the like take over: between both tones of its fur.
std::string FurOf(std::string_view recipe) {
    // White stays when the recipe can't be read or names no fur; if several statements name one,
    // the last counts.
    std::string fur = "FFFFFF";
    for (const Statement& statement : ReadStatements(recipe).value_or(std::vector<Statement>())) {
        for (const auto& [name, tones] : statement.Options) {
            if (statement.Verb == "colors" && name == "fur") fur = tones;
        }
    }
    // With one tone there is no slash and find gives npos. The first substr then takes the whole
    // text, and so does the second, because npos + 1 wraps round to 0: both tones are the same.
    const size_t border = fur.find('/');
    const Color top = Color::FromHex('#' + fur.substr(0, border)).value_or(Color::White);
    const Color bottom = Color::FromHex('#' + fur.substr(border + 1)).value_or(top);  // there may be one tone alone
    // Keeps '#' and six digits, dropping whatever ToHex may add behind them.
    return Color::Mix(top, bottom, .5f).ToHex().substr(0, 7);
}

// The field says what the recipe is for: "Template" when the skin has a model of its own, "Colors"
// when it is the animal's basic look. A file that exists is left alone, so changes made by hand
// last.
void AddSkin(std::vector<GeneratedFile>& files, const Node& animal, const std::string& id, const char* field,
             const std::string& recipe) {
    const std::string path = SkinAsset(animal, id);
    if (Exists(path)) return;
    const Node skin{{"asset", "AnimalSkinObject"},
                    {"Id", std::stoi(id)},
                    {field, recipe},
                    {"SkinColor", FurOf(recipe)},
                    {"OutlineColor", "$ink"}};
    files.push_back({path, WriteJsonLine(skin) + '\n'});
}

// An animal's portrait and the picture of its experience show its icon as the first animal's show that one's.
void AddPictures(std::vector<GeneratedFile>& files, int animal, const std::string& icon, int firstAnimal,
                 const std::string& firstIcon) {
    const auto path = [](std::string_view folder, int id) { return Format("sprites/icons/{0}/{1}.json", folder, id); };
    const std::pair<std::string, std::string> pictures[] = {
        {path("portraits", ItemKinds::AnimalIdToIconId(animal)),
         path("portraits", ItemKinds::AnimalIdToIconId(firstAnimal))},
        {path("items", ItemKinds::GetAnimalExperienceProductId(animal)),
         path("items", ItemKinds::GetAnimalExperienceProductId(firstAnimal))}};
    for (const auto& [picture, firstPicture] : pictures) {
        std::string text = Current<DataFiles>().Read(firstPicture).value_or("");
        // The quotes belong to the search, so that an icon "Cat" isn't found inside "Cat_Red".
        const std::string firstName = Format("\"Icons/{0}\"", firstIcon);
        const size_t at = text.find(firstName);
        // A first picture that is missing reads as empty text, in which the name isn't found, so
        // no file is made from it.
        if (Exists(picture) || at == text.npos) continue;
        files.push_back({picture, text.replace(at, firstName.size(), Format("\"Icons/{0}\"", icon))});
    }
}

// Until an animal has idle clips of its own, it passes its time like the first one.
void AddAnimator(Node& animators, int animal, const std::string& name) {
    // An entry that exists is kept as it is, even if the animal has got its own clips since.
    if (std::ranges::any_of(animators, [&](const Node& one) { return one.at("AnimalId") == animal; })) return;
    // Copies the first entry of the map, which therefore must not be empty.
    Node animator = animators.front();
    animator["AnimalId"] = animal;
    // For Bakers_Rabbit the file sought is animations/menu/bakers_rabbit.anim, but the entry says
    // Menu/Bakers_Rabbit. Without that file the copied Animator stays.
    if (Exists(Format("animations/menu/{0}.anim", ToLowerAscii(name)))) animator["Animator"] = "Menu/" + name;
    animators.push_back(std::move(animator));
}

// The texts of an item that belongs to owner, in the words that the first owner's has. They stand behind those of the
// item before.
void AddTextsLikeTheFirst(Node& texts, int owner, int firstOwner, int item) {
    // The name alone decides: where it exists, the description isn't looked at.
    if (texts.contains(NameTermOf(item))) return;
    // Needs items that lie equally far from their owners. If owner 12 has item 1012, the pattern
    // for first owner 5 is item 1005.
    const int firstItem = item - owner + firstOwner;
    const std::string name = texts.at(NameTermOf(owner)), firstName = texts.at(NameTermOf(firstOwner));
    Node added = Node::object();
    for (auto* term : {&NameTermOf, &DescriptionTermOf}) {
        std::string text = texts.at(term(firstItem));
        // Replaces the first mention only; a text that doesn't mention the first owner is taken
        // over unchanged.
        if (const size_t at = text.find(firstName); at != text.npos) text.replace(at, firstName.size(), name);
        added[term(item)] = text;
    }
    // The object is built anew because the added terms belong in the middle, right after the
    // description of item - 1.
    Node all = Node::object();
    for (const auto& [term, text] : texts.items()) {
        all[term] = text;
        if (term == DescriptionTermOf(item - 1)) all.update(added);
    }
    // Puts the terms at the end when the item before has no description; otherwise they are
    // already in and this changes nothing.
    all.update(added);
    texts = std::move(all);
}

}  // namespace

std::string FindSkinToEarn(const Node& store, const std::string& animal) {
    for (const auto& [id, skin] : store.at("Skins").items()) {
        // A skin without Purchasable counts as one to earn, and one without AnimalId as belonging
        // to animal 0. The first match in the catalogue's order wins.
        if (skin.value("AnimalId", 0) == std::stoi(animal) && !skin.value("Purchasable", false)) return id;
    }
    return {};
}

void CheckAnimalsAreComplete(AuthoredData& data, const Node& store) {
    const Node* texts = data.Read(TextFileOf("en", NameTermOf(0)));
    const auto expect = [&](const std::string& field, const std::string& id, std::string_view what, auto&& pathOf) {
        // The expected file is named after the English name, so without that name there is no path
        // to report and the check is passed over.
        if (!texts || !texts->contains(NameTermOf(std::stoi(id)))) return;
        const std::string file = pathOf(RecipeNameOf(std::stoi(id), *texts));
        if (!Exists(file)) data.Report(storeFile, field, Format("its {0} was expected in {1}", what, file));
    };
    const auto recipeIn = [](std::string_view folder) {
        return [folder](const std::string& name) { return RecipePath(std::string(folder) + name); };
    };
    const Node* runners = data.Read(avatarsFile);
    for (const auto& [id, animal] : store.at("Animals").items()) {
        const std::string field = "Animals." + id;
        // A recipe is asked for only while the animal has no asset, since the asset may point to
        // another model. The icon is expected in either case.
        if (!Exists(AnimalAsset(id))) expect(field, id, "model", recipeIn("Animals/"));
        expect(field, id, "icon", IconFile);
        if (!animal.contains("Rarity")) data.Report(storeFile, field, "has no Rarity");
        // If the avatars file can't be read, this check is left out for all animals.
        if (runners && !runners->contains(id))
            data.Report(storeFile, field, Format("there is no {0} in {1}", id, avatarsFile));
        if (FindSkinToEarn(store, id).empty())
            data.Report(storeFile, field,
                        "needs a skin to earn: one of the Skins with its AnimalId, and not Purchasable");
    }
    for (const auto& [id, skin] : store.at("Skins").items()) {
        const std::string field = "Skins." + id;
        if (!skin.contains("AnimalId")) {
            data.Report(storeFile, field, "has no AnimalId");
        } else if (!Exists(SkinAsset(skin.at("AnimalId"), id))) {
            expect(field, id, "model", recipeIn("Animals/Skins/"));
        }
        if (!skin.contains("Rarity")) data.Report(storeFile, field, "has no Rarity");
    }
}

Node CompleteProductTexts(const Node& store, Node texts) {
    for (const char* table : {"Animals", "Skins"}) {
        const Node& owners = store.at(table);
        // Each table finds its own pattern, so skins are worded like the first skin that has its
        // portrait's name and animals like the first such animal. 0 means none found yet.
        int first = 0;  // that has its texts
        for (const auto& [key, product] : owners.items()) {
            const int id = std::stoi(key);
            if (first == 0 && texts.contains(NameTermOf(ItemKinds::AnimalIdToIconId(id)))) first = id;
        }
        for (const auto& [key, product] : owners.items()) {
            const int id = std::stoi(key);
            AddTextsLikeTheFirst(texts, id, first, ItemKinds::AnimalIdToIconId(id));
            // Only animals have an experience product; the ids of skins stop at the portrait.
            if (ItemKinds::IsAnimal(id))
                AddTextsLikeTheFirst(texts, id, first, ItemKinds::GetAnimalExperienceProductId(id));
        }
    }
    return texts;
}

std::vector<GeneratedFile> CompleteAnimalFiles(AuthoredData& data, const Node& store, const Node& texts) {
    std::vector<GeneratedFile> files;
    Node menu = *data.Read(menuAnimationFile);
    // The animal that a newly made state holds serves as the pattern for the pictures.
    const int first = Qelm::AnimalState().id;
    for (const auto& [key, product] : store.at("Animals").items()) {
        const int id = std::stoi(key);
        const std::string name = RecipeNameOf(id, texts);
        AddPictures(files, id, name, first, RecipeNameOf(first, texts));
        const Node* written = data.Read(AnimalAsset(key));
        // An asset that exists keeps its other fields, so a Template chosen by hand isn't replaced
        // by the one that follows from the name.
        Node animal = written ? *written : Node{{"asset", "AnimalObject"}, {"Id", id}, {"Template", "Animals/" + name}};
        // Emptied at each run and filled from the catalogue, so skins added to the list by hand
        // don't stay.
        Node& skins = animal["SkinIds"] = Node::array();
        for (const auto& [skin, its] : store.at("Skins").items()) {
            // Every skin must have an AnimalId here, because at throws without one;
            // CheckAnimalsAreComplete reports such skins.
            if (its.at("AnimalId") != id) continue;
            skins.push_back(std::stoi(skin));
            AddSkin(files, id, skin, "Template", "Animals/Skins/" + RecipeNameOf(std::stoi(skin), texts));
        }
        // The animal's basic look is a skin too, under the animal's own id and coloured by the
        // recipe in its Template.
        AddSkin(files, id, key, "Colors", animal.at("Template"));
        AddAnimator(menu.at("AnimatorMap"), id, name);
        files.push_back({AnimalAsset(key), LayOutJson(animal)});
    }
    // Follows the loop, as each animal may have added its animator to the one shared document.
    files.push_back({std::string(menuAnimationFile), LayOutJson(menu)});
    return files;
}

}  // namespace Vantrell::Authoring
