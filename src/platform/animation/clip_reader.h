// Reads the poses and clips of an animation file, line by line.
#pragma once

#include "platform/animation/animation_clip.h"
#include "platform/animation/script_line.h"

namespace Vantrell {

class ClipReader {
public:
    // Each takes what follows the first word of its line.
    void ReadSides(ScriptLine& line);
    void BeginPose(ScriptLine& line);
    void BeginClip(ScriptLine& line);
    // A key, or more of the key or pose above.
    void Continue(ScriptLine& line);

    bool IsOpen() const { return _values != nullptr || _clip; }
    std::optional<Motion> Close();  // the clip that was being read

    // "Arm*" stands for both arms, the left one first.
    std::vector<std::string> SpellOut(const std::string& part) const;

private:
    using Values = std::map<std::pair<std::string, Channel>, float>;
    struct KeyPose {
        Approach way;
        Values values{};
        bool isOtherwiseAtRest = false;
    };

    void ReadItem(ScriptLine& line);
    void ReadCall(const std::string& word);
    void ReadPart(const std::string& name, ScriptLine& line);
    Values ReadChannels(const std::string& part, ScriptLine& line) const;
    std::optional<float> TryTime(ScriptLine& line) const;
    Values TakeKnownPose(ScriptLine& line) const;
    Values Mirrored(const Values& values) const;
    void Add(const Values& values);

    std::array<std::string, 2> _sides{"L", "R"};
    int _across = 2;  // the axis from one side to the other
    std::map<std::string, Values, std::less<>> _poses;

    std::optional<Motion> _clip;
    Approach _usualWay;
    std::map<float, KeyPose> _keys;
    float _time = 0;
    Values* _values = nullptr;  // of the pose or key that is being read
};

}  // namespace Vantrell
