// Pages of which one is shown, each with its tab. It begins on the first whenever its object is shown.
//   {"component": "TabbedPages", "_tabs": ["#mapsTab", "#rulesTab"], "_pages": ["#maps", "#rules"]}
#pragma once

#include "ui/common/button/qelm_button.h"

namespace Vantrell::Game {

class TabbedPages final : public Component {
public:
    static const ObjectType<TabbedPages> Type;

    void Show(int index);  // none for an index that has no page
    void SetIsInteractable(bool interactable);

private:
    void OnCreate() override;
    void OnEnable() override { Show(0); }
    void Check(JsonMistakes& mistakes) const;

    std::vector<Ref<QelmButton>> _tabs;
    std::vector<Ref<SceneObject>> _pages;
    std::vector<Subscription> _clicks;
};

}  // namespace Vantrell::Game
