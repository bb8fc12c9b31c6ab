/*
 * Both searches walk a parsed document depth first and build each place from the steps taken.
 * VisitFields uses up its pattern one step at a time and calls visit where that ends at a plain
 * value or asks for keys; FindDoubleKeys needs no pattern and looks at every object.
 */
#include "foundation/json/search.h"

#include <algorithm>
#include <map>

#include "foundation/format.h"
#include "foundation/json/document.h"

namespace Vantrell::Json {

namespace {

void VisitFrom(const Node& node, std::string_view fields, const std::string& path, const FieldVisit& visit) {
    if (fields.empty()) {
        if (!node.is_structured() && !node.is_null()) {
            visit(path, node.is_string() ? node.get<std::string>() : ToJson(node));
        }
        return;
    }
    const size_t end = std::min(fields.find('.'), fields.size());
    const std::string_view name = fields.substr(0, end);
    // "Skins.*.AnimalId" gives the name "Skins" and the rest "*.AnimalId". The last step finds no
    // dot, so both limits stop at the end and the rest is empty.
    const std::string_view rest = fields.substr(std::min(end + 1, fields.size()));
    const std::string prefix = path.empty() ? "" : path + ".";
    if (node.is_object()) {
        for (const auto& [key, value] : node.items()) {
            if (name == "#") {
                // A # ends the walk here: whatever follows it in the pattern is ignored.
                visit(prefix + key, key);
            } else if (name == "*" || EqualInAnyCase(name, key)) {
                VisitFrom(value, rest, prefix + key, visit);
            }
        }
    } else if (node.is_array() && name == "*") {
        for (size_t i = 0; i < node.size(); ++i) VisitFrom(node[i], rest, Format("{0}{1}", prefix, i), visit);
    }
}

void CollectDoubleKeys(const Node& node, const std::string& prefix, std::vector<std::string>& places) {
    if (!node.is_structured()) return;
    std::map<std::string, int> uses;
    for (const auto& [key, value] : node.items()) {
        // Counting to exactly 2 lists a key once, even if the object has it three times.
        if (++uses[key] == 2) places.push_back(prefix + key);
        const auto name = node.is_array() ? value.find("name") : value.end();
        CollectDoubleKeys(value, prefix + (name != value.end() && name->is_string() ? ReadText(*name) : key) + '.',
                          places);
    }
}

}  // namespace

void VisitFields(const Node& root, std::string_view fields, const FieldVisit& visit) {
    VisitFrom(root, fields, "", visit);
}

std::vector<std::string> FindDoubleKeys(const Node& root) {
    std::vector<std::string> places;
    CollectDoubleKeys(root, "", places);
    return places;
}

}  // namespace Vantrell::Json
