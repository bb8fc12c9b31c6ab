// A scene for a test: a canvas with these objects, written as in a scene file and parted by commas.
#pragma once

#include "support/screens/test_stage.h"

namespace Vantrell::Game {

inline void OpenCanvasWith(TestStage& stage, const std::string& children) {
    stage.Files["scenes/parts.json"] =
        R"({"objects": [{"components": [{"component": "Canvas"}], "children": [)" + children + "]}]}";
    stage.Open("Parts");
    stage.RunFrames(3);
}

}  // namespace Vantrell::Game
