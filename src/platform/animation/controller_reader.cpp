/*
 * Builds an AnimationController from the lines of an animation file and of the files it uses. A
 * first pass goes through the text in order: parameters and layers are made at once, clip and pose
 * lines go to the ClipReader, and state and transition lines are stored with the layer, fade and
 * state count in force at that point. Finish then turns the stored lines into states and
 * transitions, so it must run after ReadFile. A mistake throws a std::runtime_error up to Try, and
 * what the faulty line had made by then stays in the controller.
 */
#include "platform/animation/controller_reader.h"

#include <algorithm>
#include <set>

#include "foundation/format.h"
#include "foundation/services/data_files.h"
#include "foundation/text/misspelling.h"
#include "platform/animation/animation_controller.h"
#include "platform/animation/clip_reader.h"
#include "platform/scenes/data_check.h"
#include "platform/scenes/data_reader.h"

namespace Vantrell {

namespace {

using Comparison = ControllerTransition::Condition::Test;

constexpr float usualFade = 0.1f;

constexpr std::pair<std::string_view, ParameterType> parameterWords[] = {{"float", ParameterType::Float},
                                                                         {"int", ParameterType::Integer},
                                                                         {"bool", ParameterType::Bool},
                                                                         {"trigger", ParameterType::Trigger}};
constexpr std::pair<std::string_view, Comparison> comparisonWords[] = {
    {"=", Comparison::Equal},   {"!=", Comparison::Unequal}, {"<", Comparison::Less},
    {">", Comparison::Greater}, {"<=", Comparison::AtMost},  {">=", Comparison::AtLeast}};

// Takes the next word if it is in the list, otherwise leaves the line as it was. Skip compares
// whole words, so "<" doesn't match "<=" and the order of a list doesn't matter.
template <class Value, size_t count>
std::optional<Value> TryOneOf(ScriptLine& line, const std::pair<std::string_view, Value> (&words)[count]) {
    for (const auto& [word, value] : words) {
        if (line.Skip(word)) return value;
    }
    return {};
}

template <class Named>
int IndexOfName(const std::vector<Named>& list, const std::string& name, std::string_view kind) {
    const auto found = std::ranges::find(list, name, &Named::Name);
    if (found != list.end()) return static_cast<int>(found - list.begin());
    std::vector<std::string> names;
    for (const Named& entry : list) names.push_back(entry.Name);
    throw std::runtime_error(Format("there is no {0} {1}{2}", kind, name, DidYouMean(name, names)));
}

// States are read after all clips, and transitions after all states, so that a line may name what comes later.
class ControllerReader {
public:
    explicit ControllerReader(AnimationController& controller) : _made(controller) {}

    bool ReadFile(const std::string& name);
    void Finish();

private:
    // A state or transition line with what surrounded it. The layer is kept as an index because
    // Layers can still grow while files are read.
    struct WaitingLine {
        std::string path;
        int number;
        ScriptLine line;
        size_t layer;
        float fade;
        size_t stateAbove;  // counts from 1
    };

    void ReadLine(const std::string& path, int number, ScriptLine line);
    void CloseClip();
    void ReadParameters(ParameterType type, ScriptLine& line);
    void ReadLayer(ScriptLine& line);
    void ReadState(WaitingLine& waiting);
    void ReadTransition(WaitingLine& waiting);
    ControllerTransition::Condition ReadCondition(ScriptLine& line) const;
    static ControllerState& AddState(ControllerLayer& layer, const std::string& name);
    static void Try(const std::string& path, int number, auto read);

    AnimationController& _made;
    ClipReader _clips;
    std::set<std::string> _files;
    // Pairs of path and clip name: the same name in two files replaces the clip, twice in one file
    // is a mistake.
    std::set<std::pair<std::string, std::string>> _clipsOfFiles;
    std::vector<WaitingLine> _states, _transitions;
    float _fade = usualFade;
    size_t _statesOfLayer = 0;
};

// Only std::runtime_error is caught; other exceptions go on to the caller. The lines of a used
// file run in their own Try, so a mistake there is reported with that file's path and line.
void ControllerReader::Try(const std::string& path, int number, auto read) try {
    read();
} catch (const std::runtime_error& error) {
    ReportDataMistake(path, Format("line {0}", number), error.what());
}

bool ControllerReader::ReadFile(const std::string& name) {
    const std::string path = DataPath("animations", name, ".anim");
    const auto content = Current<DataFiles>().Read(path);
    if (!content) return false;
    // The path is noted before its lines are read, so files that use each other don't recurse
    // without end, and none is read twice.
    if (!_files.insert(path).second) return true;
    int number = 0;
    for (std::string_view rest = *content; !rest.empty();) {
        const std::string_view text = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(text.size() + 1, rest.size()));
        // The ScriptLine is built inside of Try because a missing closing quote or bracket already
        // throws there.
        Try(path, ++number, [&] { ReadLine(path, number, ScriptLine(text)); });
    }
    // The last clip has no opener after it, and it mustn't stay open for further lines of the file
    // that uses this one.
    CloseClip();
    return true;
}

void ControllerReader::ReadLine(const std::string& path, int number, ScriptLine line) {
    constexpr std::string_view openers[] = {"use",   "sides", "pose", "clip", "layer",
                                            "state", "float", "int",  "bool", "trigger"};
    if (line.IsOver()) return;
    if (std::ranges::count(openers, line.Peek()) > 0 || line.Has("->")) CloseClip();

    if (line.Skip("use")) {
        const std::string name = line.TakeName();
        if (!ReadFile(name)) throw std::runtime_error("there is no file " + DataPath("animations", name, ".anim"));
    } else if (line.Skip("sides")) {
        _clips.ReadSides(line);
    } else if (line.Skip("pose")) {
        _clips.BeginPose(line);
    } else if (line.Skip("clip")) {
        // The name is noted before BeginClip takes it from the line. A repeated clip is still
        // begun before the error is thrown, so that the lines below have a clip to go to.
        const bool isNew = _clipsOfFiles.emplace(path, line.Peek()).second;
        _clips.BeginClip(line);
        if (!isNew) throw std::runtime_error("the file has a clip of this name already");
    } else if (const auto type = TryOneOf(line, parameterWords)) {
        ReadParameters(*type, line);
    } else if (line.Skip("layer")) {
        ReadLayer(line);
    } else if (const bool isState = line.Skip("state"); isState || line.Has("->")) {
        if (_made.Layers.empty()) _made.Layers.push_back({"Base"});
        // Counted before the line is stored, so a state gets its own number and a transition that
        // of the state above: after two states, "-> Run" is stored with 2.
        _statesOfLayer += isState;
        (isState ? _states : _transitions)
            .push_back({path, number, line, _made.Layers.size() - 1, _fade, _statesOfLayer});
        return;
    } else if (_clips.IsOpen()) {
        _clips.Continue(line);
    } else {
        line.Refuse("clip, pose, state, layer, a transition or parameters");
    }
    line.ExpectEnd();
}

// It takes the place of a clip of the same name from a used file.
void ControllerReader::CloseClip() {
    auto clip = _clips.Close();
    if (!clip) return;
    const int known = _made.FindClip(clip->Name);
    (known < 0 ? _made.Clips.emplace_back() : _made.Clips[known]) = std::move(*clip);
}

// One line can hold several: "float Speed = 2 Height" makes Speed with 2 and Height with 0. The
// "=" must stand apart, since ScriptLine doesn't split words there.
void ControllerReader::ReadParameters(ParameterType type, ScriptLine& line) {
    while (!line.IsOver()) {
        const std::string name = line.TakeName();
        if (std::ranges::count(_made.Parameters, name, &ControllerParameter::Name) > 0) {
            throw std::runtime_error(Format("there is a parameter {0} already", name));
        }
        _made.Parameters.push_back({name, ParameterHash(name), type, line.Skip("=") ? line.TakeNumber() : 0});
    }
}

void ControllerReader::ReadLayer(ScriptLine& line) {
    // The layer is added before its line is checked, so that after a mistake the states below
    // don't end up in the previous layer.
    ControllerLayer& layer = _made.Layers.emplace_back();
    _fade = usualFade;
    _statesOfLayer = 0;
    layer.Name = line.TakeName();
    std::vector<std::string>* parts = nullptr;
    while (!line.IsOver()) {
        if (line.Skip("additive")) {
            layer.IsAdditive = true;
        } else if (line.Skip("weight")) {
            layer.Weight = line.TakeNumber();
        } else if (line.Skip("fade")) {
            _fade = line.TakeNumber();
        } else if (line.Skip("mask")) {
            parts = &layer.Mask;
        } else if (line.Skip("except")) {
            parts = &layer.Excepted;
        } else if (parts) {
            std::ranges::copy(_clips.SpellOut(line.TakeName()), std::back_inserter(*parts));
        } else {
            line.Refuse("additive, weight, fade, mask or except");
        }
    }
}

ControllerState& ControllerReader::AddState(ControllerLayer& layer, const std::string& name) {
    return layer.States.emplace_back(
        ControllerState{.Name = name, .Hash = ParameterHash(name), .FullHash = ParameterHash(layer.Name + '.' + name)});
}

void ControllerReader::ReadState(WaitingLine& waiting) {
    ScriptLine& line = waiting.line;
    ControllerLayer& layer = _made.Layers[waiting.layer];
    // The state is added before its line is checked, even if the name is missing or taken.
    // Transitions find the state above by its number, which would be off if a faulty line added
    // none.
    ControllerState& state = AddState(layer, std::string(line.Peek()));
    if (std::ranges::count(layer.States, line.TakeName(), &ControllerState::Name) > 1) {
        throw std::runtime_error("the layer has a state of this name already");
    }
    const auto takeParameter = [&] { return IndexOfName(_made.Parameters, line.TakeName(), "parameter"); };
    if (line.Skip("tag")) state.Tag = line.TakeName();
    if (line.Skip("speed")) {
        const auto factor = line.TryNumber();
        // "speed 2" sets the factor 2, "speed Pace" the factor 1 and a parameter, "speed 2 * Pace"
        // both.
        state.Speed = factor.value_or(1);
        if (!factor || line.Skip("*")) state.SpeedParameter = takeParameter();
    }
    if (line.Skip("by")) {
        state.MixedBy[0] = takeParameter();
        if (line.Peek() != ":") state.MixedBy[1] = takeParameter();
    }
    if (line.IsOver()) return state.Clips.push_back({IndexOfName(_made.Clips, state.Name, "clip")});
    if (!line.Skip(":")) line.Refuse("tag, speed, by (in this order) or \":\"");
    if (line.Skip("nothing")) return line.ExpectEnd();
    // Each clip has one number for each parameter after "by": "by Speed : Walk 1, Run 3" puts Walk
    // at X 1 and Run at X 3. Without "by", the loop ends after one clip.
    do {
        ControllerState::Ingredient ingredient{IndexOfName(_made.Clips, line.TakeName(), "clip")};
        if (state.MixedBy[0] >= 0) ingredient.Place.X = line.TakeNumber();
        if (state.MixedBy[1] >= 0) ingredient.Place.Y = line.TakeNumber();
        state.Clips.push_back(ingredient);
    } while (state.MixedBy[0] >= 0 && line.Skip(","));
    line.ExpectEnd();
}

// A bare name asks for a value other than 0, "!Name" for 0, and "Name > 2" compares with the
// number.
ControllerTransition::Condition ControllerReader::ReadCondition(ScriptLine& line) const {
    const std::string word = line.TakeName();
    const bool isDenied = word.starts_with('!');
    const int parameter = IndexOfName(_made.Parameters, word.substr(isDenied), "parameter");
    if (isDenied) return {parameter, Comparison::Equal, 0};
    if (const auto test = TryOneOf(line, comparisonWords)) return {parameter, *test, line.TakeNumber()};
    return {parameter, Comparison::Unequal, 0};
}

void ControllerReader::ReadTransition(WaitingLine& waiting) {
    ScriptLine& line = waiting.line;
    ControllerLayer& layer = _made.Layers[waiting.layer];
    std::vector<std::vector<ControllerTransition>*> sources;
    while (!line.Skip("->")) {
        const std::string name = line.TakeName();
        const size_t known = sources.size();
        if (name == "any") sources.push_back(&layer.FromAny);
        for (ControllerState& state : layer.States) {
            if (state.Tag == name || state.Name == name) sources.push_back(&state.Transitions);
        }
        // No state has this name, so the call is made just for the error it throws, with its
        // suggestions.
        if (sources.size() == known) IndexOfName(layer.States, name, "state or tag");
    }
    if (sources.empty()) {
        if (waiting.stateAbove == 0) throw std::runtime_error("there is no state above to start from");
        sources.push_back(&layer.States[waiting.stateAbove - 1].Transitions);
    }

    ControllerTransition common{.To = IndexOfName(layer.States, line.TakeName(), "state"), .Fade = waiting.fade};
    std::vector<std::vector<ControllerTransition::Condition>> cases(1);
    for (bool takesConditions = false; !line.IsOver();) {
        if (line.Skip("fade")) {
            common.Fade = line.TakeNumber();
        } else if (line.Skip("at")) {
            common.ExitTime = line.TryPercent();
            if (!common.ExitTime) line.Refuse("a share such as 90%");
        } else if (takesConditions || line.Skip("if")) {
            // The exchange gives false the first time, so "or" is looked for only after a
            // condition. "if A B or C" makes two cases, A with B and C alone. Later conditions
            // need no "if" of their own.
            if (std::exchange(takesConditions, true) && line.Skip("or")) cases.emplace_back();
            cases.back().push_back(ReadCondition(line));
        } else {
            line.Refuse("if, at or fade");
        }
    }
    // A bare "Walk -> Run" gets the same exit time as one "at 100%".
    if (cases[0].empty() && !common.ExitTime) common.ExitTime = 1;
    // Nothing is added until the whole line has been read, so a faulty line leaves no transition.
    // Two sources and two cases make four transitions.
    for (auto* source : sources) {
        for (const auto& conditions : cases) source->emplace_back(common).Conditions = conditions;
    }
}

// States that are made here without a line, from clips or as "Default", come before the
// transitions are read, so that a transition can name them.
void ControllerReader::Finish() {
    if (_made.Layers.empty()) _made.Layers.push_back({"Base"});
    for (WaitingLine& waiting : _states) Try(waiting.path, waiting.number, [&] { ReadState(waiting); });
    if (_states.empty()) {
        for (const Motion& clip : _made.Clips) {
            AddState(_made.Layers[0], clip.Name).Clips = {{_made.FindClip(clip.Name)}};
        }
    }
    for (ControllerLayer& layer : _made.Layers) {
        if (layer.States.empty()) AddState(layer, "Default");
    }
    for (WaitingLine& waiting : _transitions) Try(waiting.path, waiting.number, [&] { ReadTransition(waiting); });
}

}  // namespace

std::unique_ptr<Asset> ReadController(const std::string& name) {
    auto controller = std::make_unique<AnimationController>();
    ControllerReader reader(*controller);
    if (!reader.ReadFile(name)) return nullptr;
    reader.Finish();
    return controller;
}

}  // namespace Vantrell
