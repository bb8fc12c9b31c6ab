// What a loot chest always holds, and what else it may hold and how likely that is. The figures are the server's.
#pragma once

#include "app/online/question.h"
#include "app/screens/base_scene.h"
#include "model/store/drop_chances.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

class ChestSetter;
class DropTableRow;

class DropTableInfo final : public BaseScene {
public:
    static const ObjectType<DropTableInfo> Type;

    static void Load(int productId);
    Scene GetScene() const override { return Scene::DropTableInfo; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }

private:
    void OnCreate() override;
    void OnStart() override;
    void SuccessCallback(const Request* request, const Response& response) override;
    void ErrorCallback(const Request* request, const Response&) override;
    DropTableRow& AddRow(const SceneObject& element);
    void ShowBlock(const GachaBoxUserFacingDescription& categories, GachaPoolPickerType picker, LocalizedText& header,
                   const SceneObject& element);

    Ref<ChestSetter> _chestSetter;
    Ref<LocalizedText> _titleParams;
    Ref<LocalizedText> _alwaysContainsHeader, _inAdditionHeader;
    Ref<SceneObject> _alwaysContainsElement, _inAdditionElement;  // inactive rows, after which their copies stand
    Ref<SceneObject> _waiting;

    std::vector<Ref<SceneObject>> _rows;
    Question _odds;
};

}  // namespace Vantrell::Game
