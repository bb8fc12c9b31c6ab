/*
 * Builds named poses and clips from the lines of a script. A pose or a clip is begun, further
 * lines continue it, and Close ends it; that has to happen before the next one begins, because an
 * open clip makes numbers count as times. Items are written through _values, which points to the
 * pose or to the key that is being filled. Poses stay known for later lines, while the keys of a
 * clip are turned into one curve for each part and channel and then cleared.
 */
#include "platform/animation/clip_reader.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "foundation/format.h"
#include "foundation/json/document.h"
#include "foundation/json/write_json.h"
#include "foundation/text/misspelling.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/data_check.h"
#include "platform/scenes/style_values.h"

namespace Vantrell {

namespace {

// Red, Green, Blue and Active have no row: a colour sets the first three, and "on" or "off" the
// last.
constexpr std::pair<std::string_view, Channel> channelNames[] = {
    {"x", Channel::X},       {"y", Channel::Y},         {"z", Channel::Z},       {"rx", Channel::TurnX},
    {"ry", Channel::TurnY},  {"rz", Channel::TurnZ},    {"sx", Channel::ScaleX}, {"sy", Channel::ScaleY},
    {"sz", Channel::ScaleZ}, {"alpha", Channel::Alpha},
};

// Relies on the order of Channel, where the three axes of a place, a turn or a scale, and the
// three colours, follow each other.
Channel After(Channel first, int steps) { return static_cast<Channel>(static_cast<int>(first) + steps); }

// Takes a word from the line only if it names an approach, so callers can fall back to their own
// default.
std::optional<Approach> TryApproach(ScriptLine& line) {
    if (line.Skip("Smooth")) return Approach{};
    if (line.Skip("Step")) return Approach{Approach::Kind::Step};
    for (const auto& [ease, name] : DeclaredNames(Ease())) {
        if (line.Skip(name)) return Approach{Approach::Kind::Eased, ease};
    }
    return {};
}

// Who answers is only known when it is made, so it is enough that some class could.
void CheckCall(const Motion::Call& call) {
    if (call.Operation == "SetActive" || call.Operation == "Destroy") return;
    for (const std::string& name : AnyObjectType::GetAllNames()) {
        const OperationEntry* operation = AnyObjectType::Find(name)->FindOperation(call.Operation);
        // A class counts only if it agrees on whether there is an argument at all.
        if (!operation || call.Argument.empty() != (operation->argument == ArgumentKind::None)) continue;
        // Numbers, other JSON values, an empty argument and references that begin with "#" are
        // checked no further. Other texts are names that can be looked up now.
        if (!call.Argument.starts_with('"') || call.Argument.starts_with("\"#")) return;
        const auto text = ReadJson<std::string>(call.Argument, call.Operation);
        RunNameCheck(operation->checkName, text);
        if (operation->argument == ArgumentKind::Object) {
            FindReferred(text, {true, true, operation->assetType, operation->fits});
        }
        return;
    }
    throw std::runtime_error(Format("no class has an operation {0} {1} an argument", call.Operation,
                                    call.Argument.empty() ? "without" : "with"));
}

}  // namespace

void ClipReader::ReadSides(ScriptLine& line) {
    _sides[0] = line.TakeName();
    _sides[1] = line.TakeName();
    line.Expect("along");
    _across = line.Skip("x") ? 0 : line.Skip("y") ? 1 : line.Skip("z") ? 2 : -1;
    if (_across >= 0) return;
    // A valid axis is set before the line is refused, because After would turn -1 into the channel
    // before: TurnX would become Z.
    _across = 2;
    line.Refuse("x, y or z");
}

void ClipReader::BeginPose(ScriptLine& line) {
    // A name that is used again starts from an empty pose.
    _values = &(_poses[line.TakeName()] = {});
    line.Expect(":");
    Continue(line);
}

void ClipReader::BeginClip(ScriptLine& line) {
    // The clip exists, with its default length, before the length is checked.
    _clip = Motion{line.TakeName()};
    const float length = line.TakeNumber();
    if (length <= 0) throw std::runtime_error("a clip must last longer than 0 seconds");
    _clip->Length = length;
    _clip->Loops = line.Skip("loop");
    _usualWay = TryApproach(line).value_or(Approach());
}

std::optional<float> ClipReader::TryTime(ScriptLine& line) const {
    // Outside of a clip nothing is taken for a time, so the numbers of a pose stay for its parts.
    if (!_clip) return {};
    const auto share = line.TryPercent();
    // A percentage counts from the clip's length: 25% of 2 seconds is 0.5.
    const auto time = share ? *share * _clip->Length : line.TryNumber();
    if (time && (*time < 0 || *time > _clip->Length)) throw std::runtime_error("this time lies outside of the clip");
    return time;
}

void ClipReader::Continue(ScriptLine& line) {
    if (const auto time = TryTime(line)) {
        _time = *time;
        // A second line with the same time adds to the key that is there. Its approach stays too,
        // unless the new line names another.
        KeyPose& key = _keys.try_emplace(_time, KeyPose{_usualWay}).first->second;
        _values = &key.values;
        key.way = TryApproach(line).value_or(key.way);
        if (!line.Skip(":")) line.Refuse("an ease or \":\"");
    }
    // Close has cleared the pointer, so the first line of a clip must name a time before it can
    // set values.
    if (!_values) line.Refuse("the time of a key");
    while (!line.IsOver()) {
        ReadItem(line);
        if (!line.IsOver()) line.Expect(",");
    }
}

void ClipReader::ReadItem(ScriptLine& line) {
    if (_clip && line.Skip("rest")) {
        // Just a mark: which channels need a key at rest is not known before Close has seen all
        // keys.
        _keys.at(_time).isOtherwiseAtRest = true;
    } else if (line.Skip("mirror")) {
        Add(Mirrored(TakeKnownPose(line)));
    } else if (line.Skip("like") || _poses.contains(line.Peek())) {
        // Poses are asked for before parts, so a word that names both is read as the pose.
        Add(TakeKnownPose(line));
    } else if (const std::string word = line.TakeName(); word.ends_with(')')) {
        ReadCall(word);
    } else {
        ReadPart(word, line);
    }
}

// A pose by its name or a key by its time, and perhaps how much of it.
ClipReader::Values ClipReader::TakeKnownPose(ScriptLine& line) const {
    Values values;
    if (const auto time = TryTime(line)) {
        // Times from percentages are rounded, so a key within 0.0001 seconds counts as the one
        // that is meant.
        const auto key = _keys.lower_bound(*time - 1e-4f);
        if (key == _keys.end() || key->first > *time + 1e-4f) throw std::runtime_error("no key above has this time");
        // A copy, so that the source stays as it is when the share below changes the values.
        values = key->second.values;
    } else {
        const std::string name = line.TakeName();
        if (!_poses.contains(name)) throw std::runtime_error("there is no pose " + name + DidYouMeanKey(name, _poses));
        values = _poses.at(name);
    }
    if (const auto share = line.TryNumber()) {
        for (auto& [what, value] : values) {
            // Places are scaled from their rest: half of a turn of 40 is 20, and half of a scale
            // of 2 is 1.5. Colours and Active are taken whole.
            if (IsPlace(what.second)) value = std::lerp(RestOf(what.second), value, *share);
        }
    }
    return values;
}

void ClipReader::ReadCall(const std::string& word) {
    if (!_clip) throw std::runtime_error("a pose makes no calls");
    // The last dot before the bracket parts the two names, so dots in the argument don't count.
    // "Door.Ring(2)" calls Ring on Door with 2; without a dot the part is ".".
    const size_t bracket = word.find('('), dot = word.rfind('.', bracket);
    const size_t operation = dot == word.npos ? 0 : dot + 1;
    Motion::Call call{_time, operation == 0 ? "." : word.substr(0, dot), word.substr(operation, bracket - operation),
                      word.substr(bracket + 1, word.size() - bracket - 2)};
    // Plain text becomes a JSON string, while numbers, true and text in quotes stay as written.
    if (!call.Argument.empty() && !Json::Node::accept(call.Argument)) call.Argument = WriteJson(call.Argument);
    if (IsCheckingData()) CheckCall(call);
    _clip->Calls.push_back(std::move(call));
}

void ClipReader::ReadPart(const std::string& name, ScriptLine& line) {
    const std::vector<std::string> parts = SpellOut(name);
    // Values are read once, for the first side; the second gets their mirror image. With sides L
    // and R along x, "Leg* x 2" puts LegL at 2 and LegR at -2.
    const Values values = ReadChannels(parts[0], line);
    if (values.empty()) {
        throw std::runtime_error(
            Format("{0} is no pose, and as a part it lacks values{1}", name, DidYouMeanKey(name, _poses)));
    }
    Add(values);
    if (parts.size() > 1) Add(Mirrored(values));
}

ClipReader::Values ClipReader::ReadChannels(const std::string& part, ScriptLine& line) const {
    Values values;
    const auto setThree = [&](Channel first, std::array<float, 3> numbers) {
        for (int i = 0; i < 3; ++i) values[{part, After(first, i)}] = numbers[i];
    };
    if (const auto first = line.TryNumber()) {
        if (const auto second = line.TryNumber()) {
            setThree(Channel::TurnX, {*first, *second, line.TakeNumber()});
        } else {
            // A single number turns the part around the axis along which the sides lie. That is
            // the turn which Mirrored leaves alone, so both sides turn the same way.
            values[{part, After(Channel::TurnX, _across)}] = *first;
        }
    }
    while (!line.IsOver() && line.Peek() != ",") {
        // Skip takes the word as soon as it matches, so the search also moves the line on to the
        // number.
        const auto named = std::ranges::find_if(channelNames, [&](const auto& row) { return line.Skip(row.first); });
        if (named != std::end(channelNames)) {
            values[{part, named->second}] = line.TakeNumber();
        } else if (line.Skip("s")) {
            const float scale = line.TakeNumber();
            setThree(Channel::ScaleX, {scale, scale, scale});
        } else if (line.Skip("squash")) {
            // The width makes up for the height and keeps the volume: a height of 0.25 gives a
            // width of 2, and 2 * 0.25 * 2 is 1. The limit keeps the width at 10 or less, also for
            // a height of 0 or below.
            const float height = line.TakeNumber(), width = 1 / std::sqrt(std::max(height, 0.01f));
            setThree(Channel::ScaleX, {width, height, width});
        } else if (line.Peek() == "on" || line.Peek() == "off") {
            values[{part, Channel::Active}] = line.TakeName() == "on";
        } else if (line.Peek().starts_with('#') || line.Peek().starts_with('$')) {
            const auto color = ReadJson<Color>(FillInStyle(WriteJson(line.TakeName())), part);
            setThree(Channel::Red, {color.R, color.G, color.B});
        } else {
            line.Refuse("x, y, z, rx, ry, rz, s, sx, sy, sz, squash, alpha, a colour, on, off or a comma");
        }
    }
    return values;
}

std::vector<std::string> ClipReader::SpellOut(const std::string& part) const {
    const size_t star = part.find('*');
    if (star == part.npos) return {part};
    return {std::string(part).replace(star, 1, _sides[0]), std::string(part).replace(star, 1, _sides[1])};
}

ClipReader::Values ClipReader::Mirrored(const Values& values) const {
    // A side's word counts where no small letter follows: "LegL" and "RigREar" have a side, "RigRibs" has none.
    const auto otherSide = [&](std::string_view part) {
        const auto comesNext = [&](const std::string& word) {
            return part.starts_with(word) && (part.size() == word.size() || !std::islower(uint8_t(part[word.size()])));
        };
        std::string other;
        // Goes through the name from the left: a side's word is exchanged for the other, and where
        // none stands one letter is copied.
        while (!part.empty()) {
            const int side = comesNext(_sides[0]) ? 0 : comesNext(_sides[1]) ? 1 : -1;
            other += side < 0 ? part.substr(0, 1) : _sides[1 - side];
            part.remove_prefix(side < 0 ? 1 : _sides[side].size());
        }
        return other;
    };
    // Results go into a new map, so a pose with both LegL and LegR swaps them without one
    // overwriting the other.
    Values mirrored;
    for (const auto& [what, value] : values) {
        const auto& [part, channel] = what;
        // A mirror turns round the position along its axis and the turns around the other two.
        // Along x these are x, ry and rz, while y, z, rx, scales and colours stay.
        const bool flips =
            channel == After(Channel::X, _across) || (IsTurn(channel) && channel != After(Channel::TurnX, _across));
        mirrored[{otherSide(part), channel}] = flips ? -value : value;
    }
    return mirrored;
}

void ClipReader::Add(const Values& values) {
    // Later items win channel by channel, so a part written after a pose changes just what it
    // names.
    for (const auto& [what, value] : values) (*_values)[what] = value;
}

std::optional<Motion> ClipReader::Close() {
    _values = nullptr;
    // A pose needs no more work and stays in _poses.
    if (!_clip) return {};
    Values moved;
    // Gathers which channels the clip moves; the values that come along are not used.
    for (const auto& [time, key] : _keys) moved.insert(key.values.begin(), key.values.end());
    for (const auto& entry : moved) {
        MotionCurve curve{entry.first.first, entry.first.second};
        for (const auto& [time, key] : _keys) {
            // On and off have nothing between them, so the key's approach is passed over.
            const Approach way = curve.Channel == Channel::Active ? Approach{Approach::Kind::Step} : key.way;
            // A key that doesn't name this channel adds nothing, and the curve runs on to the next
            // that does, unless the key puts the remaining places at rest.
            if (const auto value = key.values.find(entry.first); value != key.values.end()) {
                curve.Keys.push_back({time, value->second, way});
            } else if (key.isOtherwiseAtRest && IsPlace(curve.Channel)) {
                curve.Keys.push_back({time, RestOf(curve.Channel), way});
            }
        }
        // The keys are in order of time, and there is at least one because the channel came from a
        // key, as Complete requires.
        curve.Complete(_clip->Length, _clip->Loops);
        _clip->Curves.push_back(std::move(curve));
    }
    _keys.clear();
    // Leaves no clip open, so that the next block starts fresh.
    return std::exchange(_clip, {});
}

}  // namespace Vantrell
