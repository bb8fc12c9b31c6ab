// The answer to a login as it stands on the wire, with every key that it can have.
#pragma once

#include <string_view>

namespace Vantrell::Game {

// Holds one JSON object as a raw string, so its quotes need no escapes; the line breaks are part
// of the text, and JSON takes them as blanks between members. Several values ask something
// particular of a reader: "z" and "pwt" don't fit into 32 bits, "hd" mixes a word and a number
// among its keys, one name in "f" carries markup, and "ma" is an empty list. The view points at a
// literal, so it stays valid for the whole run.
constexpr std::string_view SampleLogin = R"({"m": 1, "r": 0, "sq": 1, "sv": "3.0.0", "smv": "2.4.2", "ch": "abc",
    "u": "Tansy", "t": 4711, "i": {"102": 5, "101": 250}, "id": 10002, "ic": [10002, 10003], "fk": 7, "fl": 30,
    "hj": [{"id": 1001, "level": 2, "trophies": 90}], "hi": 1001,
    "f": [{"p": "ben", "n": "<b>Ben</b>", "t": 1}], "q": [{"p": "cy"}], "fc": 12, "fd": 3, "fh": {"fe": 2}, "ii": 4,
    "ft": {"_id": "c1", "name": "Burrow", "emblem": {"a": 1}}, "fr": [{"c": {"_id": "c2"}, "p": {"p": "ben"}}], "fu": 4,
    "cm": [{"p": "ann", "r": 90, "cr": 4}], "fv": {"c": {"_id": "c0"}, "p": {"n": "Rex"}}, "fy": 1,
    "fg": [{"i": 1, "s": 10, "e": -10, "p": {"BattlePassId": 1, "totalProgression": 120}}],
    "gb": "apple", "gc": "google", "ib": 49, "z": 9000000000,
    "sto": [{"_id": "o1", "category": "skins", "product": {"Contents": {"2001": 1}, "Costs": {"102": 80}}}],
    "pwt": 1700000000000, "pwb": 40, "hd": {"Account": 2, "4": 257}, "clrr": ["step1"],
    "cmp": [{"GameMode": 2, "CycleKey": "k", "Groups": [{"mapPoolId": 1, "maps": [1, 2]}]}],
    "jg": {"e": true, "c": 5, "f": 1}, "jj": [{"id": "x", "group": {"index": 1, "parameters": {"speed": 2}}}],
    "ev": [{"key": "try", "tags": ["TryOut"], "animals": [{"animalId": 1003}]}], "ji": [{"_id": "d1", "f": {"101": 50}}],
    "epcd": {"tickets": 3}, "epw": {"startTimeMillisUtc": 1000, "endTimeMillisUtc": 5000, "sentTimeMillisUtc": 0},
    "elitesReigningChampion": "Velvet", "epc": {"elitesCycleNumber": 8}, "ma": []})";

}  // namespace Vantrell::Game
