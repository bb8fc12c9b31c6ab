/*
 * Keeps one queue of dialogue requests per world and lets the dialogue screen, or a copy placed in
 * a scene, work through it. A request is pushed first and the screen loaded after, so OnCreate
 * finds a view waiting. MoveOn takes the front view and hands it to Set; a press reaches Answer,
 * which runs the action and calls MoveOn again, until the queue is empty and Close ends the
 * dialogue. Set makes _interactable true and Close makes it false, and presses and searches go by
 * it.
 */
#include "app/screens/modal_dialogue.h"

#include <algorithm>
#include <deque>

#include "app/screens/scene_manager.h"
#include "foundation/plain_log.h"
#include "platform/frame/world.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"
#include "platform/tweens/look_tweens.h"

namespace Vantrell::Game {

namespace {

constexpr float overlayFadeSeconds = 1;

}  // namespace

struct ModalDialogue::Requests {
    // The screen was asked for and is not there yet. The first view in the queue is meant for it.
    bool IsScreenOpening() const { return awaitsScreen && SceneManager::IsSceneLoaded(Scene::ModalDialogue); }

    // Gives the earliest match when several requests share a description, and end() when none
    // does.
    auto FindWaiting(std::string_view descriptionTerm) {
        return std::ranges::find(waiting, descriptionTerm, &View::descriptionTerm);
    }

    std::deque<View> waiting;
    // Queue sets it and OnCreate clears it. An unload before OnCreate leaves it true, which is why
    // IsScreenOpening asks the record of screens as well.
    bool awaitsScreen = false;
    Ref<ModalDialogue> placed;  // by ShowInScene
};

constexpr auto ModalDialogue::TestData::Fields() {
    return FieldList(Field<&TestData::_type>(), Field<&TestData::_titleTerm>(), Field<&TestData::_descriptionTerm>());
}

const ObjectType<ModalDialogue> ModalDialogue::Type{
    "ModalDialogue",
    BaseScene::Type,
    Field<&ModalDialogue::_overlay>(),
    Field<&ModalDialogue::_titleText>(),
    Field<&ModalDialogue::_descriptionText>(),
    Required<&ModalDialogue::_acceptButton>(),
    Required<&ModalDialogue::_cancelButton>(),
    Required<&ModalDialogue::_optionButton>(),
    Field<&ModalDialogue::_normalSkin>(),
    Field<&ModalDialogue::_whiteReportSkin>(),
    Field<&ModalDialogue::_testData>(),
};

// Asking for one

ModalDialogue::Option ModalDialogue::QuitButton(std::string term, std::function<void()> quit) {
    Option button(std::move(term), std::move(quit));
    button.EndsGame = true;
    return button;
}

void ModalDialogue::QuitGame() { Current<World>().Quit(); }

void ModalDialogue::Show(std::string titleTerm, std::string descriptionTerm, Choice accept, Choice cancel,
                         Choice option, TermParameters titleParams, TermParameters descriptionParams, Style style) {
    Queue({titleTerm, descriptionTerm, {accept, cancel, option}, titleParams, descriptionParams, style},
          LoadMode::Additive);
}

void ModalDialogue::Load(std::string titleTerm, std::string descriptionTerm, Choice accept, Choice cancel,
                         Choice option, TermParameters titleParams, TermParameters descriptionParams, Style style) {
    Queue({titleTerm, descriptionTerm, {accept, cancel, option}, titleParams, descriptionParams, style},
          LoadMode::Single);
}

void ModalDialogue::Queue(View view, LoadMode mode) {
    Requests& requests = InWorld<Requests>();
    requests.waiting.push_back(std::move(view));
    // A screen on record, even one still opening, gets to the new view through OnCreate or MoveOn.
    // The mode then has no effect, so Load doesn't close the other screens.
    if (SceneManager::IsSceneLoaded(Scene::ModalDialogue)) return;
    requests.awaitsScreen = true;
    SceneManager::Load(Scene::ModalDialogue, mode);
}

ModalDialogue* ModalDialogue::ShowInScene(std::string titleTerm, std::string descriptionTerm, Choice accept,
                                          Choice cancel, Choice option, LoadedScene* scene, Style style) {
    Requests& requests = InWorld<Requests>();
    const View view{titleTerm, descriptionTerm, {accept, cancel, option}, {}, {}, style};
    if (requests.placed) {
        requests.waiting.push_back(view);
        requests.placed->GetObject()->SetActive(true);
        return requests.placed;
    }
    const SceneObject* prefab = GetModalPrefab();
    // Tested before the queue is touched, so that a failure leaves no view behind.
    if (!prefab) return nullptr;

    // It shows its caller's view, for which that may set parameters next, and is not the screen that others wait for.
    requests.waiting.push_front(view);
    // OnCreate of the copy clears awaitsScreen. Unless it is put back, a screen that is still
    // opening no longer counts as such, and the copy's next MoveOn would take the view meant for
    // it.
    const bool awaitedScreen = requests.awaitsScreen;
    SceneObject* object = prefab->Clone();
    requests.awaitsScreen = awaitedScreen;
    if (scene) object->MoveToScene(*scene);
    return requests.placed = object->GetComponent<ModalDialogue>();
}

ModalDialogue* ModalDialogue::ShowInScene(std::string titleTerm, std::string descriptionTerm, LoadedScene* scene) {
    return ShowInScene(std::move(titleTerm), std::move(descriptionTerm), DefaultAcceptButton(), {}, {}, scene);
}

SceneObject* ModalDialogue::GetModalPrefab() { return FindTemplate("Prefabs/UI/ModalDialogue"); }

bool ModalDialogue::IsShowing() {
    // True from a successful load on, since the screen is put on record before its scene is there.
    return InWorld<Requests>().placed || SceneManager::IsSceneLoaded(Scene::ModalDialogue);
}

// Showing it

void ModalDialogue::OnCreate() {
    Requests& requests = InWorld<Requests>();
    // Has to come before MoveOn, which would otherwise find the screen still opening and close it.
    requests.awaitsScreen = false;
    // Guarantees MoveOn a view, so a scene opened without a request doesn't close at once.
    if (requests.waiting.empty()) requests.waiting.push_back(_testData.ToView());
    MoveOn();
    if (_overlay) TweenAlpha(*_overlay, 0, overlayFadeSeconds).SetEase(Ease::InOutSine).From();
}

ModalDialogue::View ModalDialogue::TestData::ToView() const {
    // Each button is one bit of _type. With 5, both 5 & 1 and 5 & 4 are not zero and give accept
    // and option, while 5 & 2 is 0 and gives no cancel.
    const auto choice = [this](int flag, const char* word) -> Choice {
        if ((_type & flag) == 0) return {};
        return Option(word, [word] { Core::Log::WriteLine(Core::Log::Severity::Information, word); });
    };
    return {_titleTerm, _descriptionTerm, {choice(1, "Accept"), choice(2, "Cancel"), choice(4, "Option")}};
}

void ModalDialogue::Set(const View& view) {
    TouchInput::Get().KeepDoublePressFrom(*GetObject());  // who answered the last one hasn't read this one
    SetTitle(view.titleTerm);
    // Keeps the term of the request for FindShown. A later call of SetDescription changes the text
    // but not this key.
    SetDescription(_shownDescription = view.descriptionTerm);
    SetDescriptionParams(view.descriptionParams);
    SetTitleParams(view.titleParams);

    // The loop below only turns buttons on, so those of the last view must go first.
    HideAllButtons();
    for (size_t i = 0; i < view.options.size(); ++i) {
        Clickable* button = GetButtons()[i];
        const Choice& choice = view.options[i];
        if (!button || !choice) continue;
        // Takes the place of the last view's listener only: the button's sound is a listener too.
        _clicks[i] = button->OnPointerUpCallback.Subscribe([this, option = *choice] { Answer(option); });
        // The button is still hidden here, so the search must include inactive objects to find its
        // label.
        auto* label = button->GetObject()->GetComponentInChildren<LocalizedText>(Inactive::Include);
        if (label) label->SetTerm(choice->Term);
        button->EndsGame = choice->EndsGame;
        button->GetObject()->SetActive(true);
    }

    // Normal applies its skin too, because the view before it may have left the report skin on.
    if (view.style != Style::Normal) {
        ApplyReportSkin();
    } else if (_normalSkin) {
        _normalSkin->SkinAllElements();
    }
    _interactable = true;
}

void ModalDialogue::SetTitle(const std::string& term) {
    if (_titleText) _titleText->SetTerm(term);
}

void ModalDialogue::SetDescription(const std::string& term) {
    if (_descriptionText) _descriptionText->SetTerm(term);
}

void ModalDialogue::SetTitleParams(const TermParameters& pairs) {
    if (_titleText) _titleText->SetParameters(pairs);
}

void ModalDialogue::SetDescriptionParams(const TermParameters& pairs) {
    if (_descriptionText) _descriptionText->SetParameters(pairs);
}

void ModalDialogue::HideAllButtons() {
    for (Clickable* button : GetButtons()) {
        if (button) button->GetObject()->SetActive(false);
    }
}

void ModalDialogue::ApplyReportSkin() {
    if (_whiteReportSkin) _whiteReportSkin->SkinAllElements();
}

// Ending it

void ModalDialogue::Answer(const Option& option) {
    // After Close the scene may still be there until the next frame, and a press in that time must
    // not run an action.
    if (!_interactable) return;
    if (option.Action) option.Action();
    if (_interactable) MoveOn();  // unless the action has closed it
}

// The screen and a placed dialogue may both be there; each closes itself only. While a new screen is opening, the old
// one is on its way out already, and the record is the new one's.
void ModalDialogue::MoveOn() {
    Requests& requests = InWorld<Requests>();
    if (requests.waiting.empty() || requests.IsScreenOpening()) return Close();
    const View view = std::move(requests.waiting.front());
    requests.waiting.pop_front();
    Set(view);
}

void ModalDialogue::Close() {
    Requests& requests = InWorld<Requests>();
    // From here on Answer, FindShown and Unload pass this dialogue over.
    _interactable = false;
    if (requests.placed == this) {
        requests.placed = nullptr;
        GetObject()->Destroy();
    } else if (!requests.IsScreenOpening()) {
        // This goes by the screen and not by the instance. While a new screen is opening it would
        // strike that one off the record, so the old one leaves it alone.
        SceneManager::Unload(Scene::ModalDialogue);
    }
}

void ModalDialogue::Unload() {
    ModalDialogue* newest = nullptr;
    for (BaseScene* screen : Scenes()) {
        auto* dialogue = dynamic_cast<ModalDialogue*>(screen);
        if (dialogue && dialogue->_interactable) newest = dialogue;
    }
    if (newest) {
        newest->MoveOn();
    } else if (!InWorld<Requests>().waiting.empty()) {
        // Requests wait but no dialogue shows one, as between Show and OnCreate.
        Core::Log::Loggers::Scene.Error("Couldn't find ModalDialogue instance?");
    }
}

void ModalDialogue::ForceHide() {
    InWorld<Requests>().waiting.clear();
    for (BaseScene* screen : Scenes()) {
        if (auto* dialogue = dynamic_cast<ModalDialogue*>(screen)) dialogue->Close();
    }
    // Close passes over a screen that is opening. When the screen is off the record already, this
    // call returns false and does nothing.
    SceneManager::Unload(Scene::ModalDialogue);  // one that is not there yet
}

ModalDialogue* ModalDialogue::FindShown(std::string_view descriptionTerm) {
    for (BaseScene* screen : Scenes()) {
        auto* dialogue = dynamic_cast<ModalDialogue*>(screen);
        if (dialogue && dialogue->_interactable && dialogue->_shownDescription == descriptionTerm) return dialogue;
    }
    return nullptr;
}

bool ModalDialogue::IsAsked(std::string_view descriptionTerm) {
    Requests& requests = InWorld<Requests>();
    return FindShown(descriptionTerm) || requests.FindWaiting(descriptionTerm) != requests.waiting.end();
}

void ModalDialogue::TakeBack(std::string_view descriptionTerm) {
    // A shown request goes first; a second one with the same description stays in the queue.
    if (ModalDialogue* dialogue = FindShown(descriptionTerm)) return dialogue->MoveOn();
    Requests& requests = InWorld<Requests>();
    const auto view = requests.FindWaiting(descriptionTerm);
    if (view == requests.waiting.end()) return;
    requests.waiting.erase(view);
    // Otherwise OnCreate would find the queue empty and show _testData.
    if (requests.waiting.empty() && requests.IsScreenOpening()) SceneManager::Unload(Scene::ModalDialogue);
}

}  // namespace Vantrell::Game
