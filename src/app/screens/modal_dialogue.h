// The one dialogue of the game: a title, a description and up to three buttons. Anybody may ask for one at any time;
// requests wait in a queue and are shown one after another, until a button is pressed on the last.
//   ModalDialogue::Show("SOCIAL/LEAVE_HEADER", "SOCIAL/LEAVE_BODY", Option("MISC/OK", [] { Leave(); }),
//                       Option("MISC/CANCEL"));
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "app/screens/base_scene.h"
#include "app/screens/widget_bases.h"
#include "platform/scenes/scene_list.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

class ModalDialogue final : public BaseScene {
public:
    static const ObjectType<ModalDialogue> Type;

    // A button. Its action runs before the dialogue moves on, so one that asks for another dialogue sees it next.
    struct Option {
        explicit Option(std::string term, std::function<void()> action = {})
            : Term(std::move(term)), Action(std::move(action)) {}
        std::string Term;
        std::function<void()> Action;
        bool EndsGame = false;
    };
    using Choice = std::optional<Option>;  // none: no such button
    static Option DefaultAcceptButton() { return Option("MISC/OK"); }
    static Option QuitButton(std::string term = "MISC/QUIT", std::function<void()> quit = &QuitGame);

    enum class Style : int { Normal, White };

    // Over the screens that are open.
    static void Show(std::string titleTerm, std::string descriptionTerm, Choice accept = DefaultAcceptButton(),
                     Choice cancel = {}, Choice option = {}, TermParameters titleParams = {},
                     TermParameters descriptionParams = {}, Style style = Style::Normal);
    // For what is fatal: closes all other screens, unless a dialogue is open already.
    static void Load(std::string titleTerm, std::string descriptionTerm, Choice accept = DefaultAcceptButton(),
                     Choice cancel = {}, Choice option = {}, TermParameters titleParams = {},
                     TermParameters descriptionParams = {}, Style style = Style::Normal);
    // At once, in that scene or else in the active one, and off the record of screens. Null without the template.
    static ModalDialogue* ShowInScene(std::string titleTerm, std::string descriptionTerm, Choice accept, Choice cancel,
                                      Choice option, LoadedScene* scene, Style style = Style::Normal);
    static ModalDialogue* ShowInScene(std::string titleTerm, std::string descriptionTerm, LoadedScene* scene);

    static bool IsShowing();
    static void Unload();     // ends the request that is shown, without any action
    static void ForceHide();  // and drops those that wait

    // For who asked for one and may no longer need it. It is known by its description.
    static bool IsAsked(std::string_view descriptionTerm);   // it is shown, or waits for its turn
    static void TakeBack(std::string_view descriptionTerm);  // without any action; all others stay

    static SceneObject* GetModalPrefab();
    static void PrewarmModalDialoguePrefab() { GetModalPrefab(); }

    void SetTitle(const std::string& term);
    void SetDescription(const std::string& term);
    void SetTitleParams(const TermParameters& pairs);
    void SetDescriptionParams(const TermParameters& pairs);
    void HideAllButtons();
    void ApplyReportSkin();

    Scene GetScene() const override { return Scene::ModalDialogue; }
    int DrawOrderPriority() const override { return DrawPriority::ModalDialogue; }
    bool FullScreenBlocker() const override { return false; }

private:
    struct View {
        std::string titleTerm, descriptionTerm;
        std::array<Choice, 3> options;  // accept, cancel, option
        TermParameters titleParams{}, descriptionParams{};
        Style style = Style::Normal;
    };
    struct Requests;
    static ModalDialogue* FindShown(std::string_view descriptionTerm);

    // What it shows when its scene is opened without a request, as in the viewer.
    struct TestData {
        int _type = 1;  // the sum of its buttons: accept 1, cancel 2, option 4
        TermName _titleTerm, _descriptionTerm;
        View ToView() const;
        static constexpr auto Fields();
    };

    static void QuitGame();
    static void Queue(View view, LoadMode mode);
    void OnCreate() override;
    void Set(const View& view);
    void Answer(const Option& option);
    void MoveOn();
    void Close();
    std::array<Clickable*, 3> GetButtons() const { return {_acceptButton, _cancelButton, _optionButton}; }

    Ref<Graphic> _overlay;
    Ref<LocalizedText> _titleText, _descriptionText;
    Ref<Clickable> _acceptButton, _cancelButton, _optionButton;
    Ref<Skin> _normalSkin, _whiteReportSkin;
    TestData _testData;

    std::array<Subscription, 3> _clicks;
    std::string _shownDescription;  // its term
    bool _interactable = false;
};

}  // namespace Vantrell::Game
