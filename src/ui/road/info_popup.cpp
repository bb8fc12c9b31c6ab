/*
 * Looks up an unlock by product id and fills a popup with its name, description and loop.
 */
#include "ui/road/info_popup.h"

#include "platform/objects/object_fields.h"
#include "ui/rewards/unlocks.h"
#include "widgets/popups/popup_window.h"

namespace Vantrell::Game {

const ObjectType<RunnersRoadInfoPopup> RunnersRoadInfoPopup::Type{
    "RunnersRoadInfoPopup",
    Popup::Type,
    Required<&RunnersRoadInfoPopup::_description>(),
    Required<&RunnersRoadInfoPopup::_demo>(),
};

void RunnersRoadInfoPopup::InitInfoPopup(int productId) {
    const Unlock* unlock = FindUnlock(productId);
    if (!unlock) return;
    GetComponent<PopupWindow>()->Open();
    // The name and not the news in TitleTerm, since this explains a feature instead of announcing
    // it.
    SetTitleTerm(unlock->NameTerm);
    _description->SetTerm(unlock->DescriptionTerm);
    _demo->SetDemoMedia(productId);
}

}  // namespace Vantrell::Game
