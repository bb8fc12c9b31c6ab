// One line over all screens that goes by itself and takes no touches: "Copied!", or why a button did nothing.
//   FloatMessageScene::Load("SHOP/NEEDS_LEVEL", {{"AMOUNT", "5"}});
// The newest one is read: it takes the place of one that is shown. A parameter keeps the value that any earlier message
// gave it.
#pragma once

#include <string>
#include <vector>

#include "app/screens/base_scene.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

struct Hooks;

class FloatMessageScene final : public BaseScene {
public:
    static const ObjectType<FloatMessageScene> Type;

    static void Load(std::string_view messageTerm, const TermParameters& params = {});
    void UnloadScene();  // its animation ends with this

    Scene GetScene() const override { return Scene::FloatMessage; }
    int DrawOrderPriority() const override { return DrawPriority::FloatMessage; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnCreate() override;

    Ref<LocalizedText> _floatMessage;
};

// Bind a button's click to OnClick.
class FloatMessageSpawner final : public Component {
public:
    static const ObjectType<FloatMessageSpawner> Type;
    void OnClick();

private:
    TermName _messageTerm;
    ByName<std::string> _localizationParams;
};

// For the game's start.
void ConnectWidgetsToModel(Hooks& hooks);

}  // namespace Vantrell::Game
