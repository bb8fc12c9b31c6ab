// The little code behind the scene "Gallery": samples of how a screen opens a dialogue, asks with a
// bubble and fills a list. Only scene files name these classes.
#include <algorithm>

#include "app/screens/modal_dialogue.h"
#include "platform/lists/row_models.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/text_field.h"
#include "widgets/popups/popup_factory.h"

namespace Vantrell::Game {

namespace {

// Opens a dialogue with the title, text and answers that the scene sets, when its operation Show
// is called.
class GalleryDialogue final : public Component {
public:
    static const ObjectType<GalleryDialogue> Type;

    void Show() {
        ModalDialogue::Show(_title, _description, Choose(0), Choose(1), Choose(2), {}, {},
                            _isWhite ? ModalDialogue::Style::White : ModalDialogue::Style::Normal);
    }

private:
    ModalDialogue::Choice Choose(size_t index) const {
        // A scene may list fewer than three answers: with two, the third choice is left empty.
        if (index >= _answers.size()) return {};
        return ModalDialogue::Option(_answers[index]);
    }

    std::string _title, _description;
    std::vector<std::string> _answers;  // accept, cancel, option
    bool _isWhite = false;
};
const ObjectType<GalleryDialogue> GalleryDialogue::Type{
    "GalleryDialogue",
    Field<&GalleryDialogue::_title>(),
    Field<&GalleryDialogue::_description>(),
    Field<&GalleryDialogue::_answers>(),
    Field<&GalleryDialogue::_isWhite>(),
    Operation<&GalleryDialogue::Show>(),
};

// A bubble with two buttons.
class GalleryQuestion final : public Component {
public:
    static const ObjectType<GalleryQuestion> Type;

    void Ask() {
        PopupBubble* bubble = PopupFactory::CreateFor(*GetObject(), {.Icon = _icon, .Title = _title});
        // Without a bubble there is nothing to answer, so the event is not raised.
        if (!bubble) return;
        // Both buttons raise the same event, true for accept and false for reject. They get their
        // actions before the bubble is shown, so it never stands there without them.
        bubble->SetAcceptAction([this] { _onAnswer.Raise(true); }).SetRejectAction([this] { _onAnswer.Raise(false); });
        bubble->ShowAt(GetObject());
    }

private:
    Ref<Sprite> _icon;
    std::string _title;
    AuthoredEvent<bool> _onAnswer;
};
const ObjectType<GalleryQuestion> GalleryQuestion::Type{
    "GalleryQuestion",
    Field<&GalleryQuestion::_icon>(),
    Field<&GalleryQuestion::_title>(),
    Field<&GalleryQuestion::_onAnswer>(),
    Operation<&GalleryQuestion::Ask>(),
};

// A long ranking of made-up runners, which the player may enter at the top.
class GalleryRanking final : public RecyclingList {
public:
    static const ObjectType<GalleryRanking> Type;

    void Enter() {
        if (_newName->GetText().empty()) return;
        // The newcomer gets 3 trophies more than the present leader, 30003 above 30000 at first,
        // so the ranking stays in falling order.
        _runners.Insert(0, {_newName->GetText(), _faces.at(0), _runners[0].trophies + trophiesApart});
        // The emptied field also keeps a second tap from entering the same name again, because an
        // empty name is turned away above.
        _newName->SetText("");
        // The new row is at index 0, which may be far out of sight.
        GlideToTop();
    }
    void GlideToTop() { SmoothScrollTo(0, glideSeconds); }
    void GlideToEnd() { SmoothScrollTo(_runners.GetCount() - 1, glideSeconds); }

private:
    static constexpr int runnerCount = 10000, trophiesApart = 3;
    static constexpr float glideSeconds = 0.8f;

    struct Runner {
        std::string name;
        Ref<Sprite> face;
        int trophies;
    };

    void OnStart() override {
        std::vector<Runner> runners;
        // With no names or no faces the loop ends before its first pass, which also keeps the
        // remainders below from dividing by zero.
        for (int i = 0; i < runnerCount && !_names.empty() && !_faces.empty(); ++i) {
            // Names and faces repeat, each at its own length: with 3 names and 2 faces, the runner
            // at index 4 gets name 1 and face 0. The trophies fall in steps of 3, from 30000 for
            // the first to 3 for the last.
            runners.push_back(
                {_names[i % _names.size()], _faces[i % _faces.size()], (runnerCount - i) * trophiesApart});
        }
        // The runners are built aside and handed over in one step instead of 10000 single inserts.
        _runners.Reset(std::move(runners));
    }
    // All rows look alike, so the index does not matter here.
    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_row); }
    // A row is used again for other runners as the list scrolls. Each of its four parts is
    // therefore written every time, or the last runner's would remain.
    void UpdateViewsHolder(RowView& view) override {
        const Runner& runner = _runners[view.ItemIndex];
        SceneObject& row = *view.Root;
        // The index counts from 0 and the place from 1. It is not stored with the runner, so an
        // insert at the top needs no renumbering. The row template must have these four ids with
        // their components, as the lookups are used directly.
        row.FindById("place")->GetComponent<Text>()->SetText(std::to_string(view.ItemIndex + 1));
        row.FindById("portrait")->GetComponent<Image>()->SetSprite(runner.face);
        row.FindById("runner")->GetComponent<Text>()->SetText(runner.name);
        row.FindById("trophies")->GetComponent<Text>()->SetText(std::to_string(runner.trophies));
    }

    Ref<SceneObject> _row;
    Ref<TextField> _newName;
    std::vector<std::string> _names;
    std::vector<Ref<Sprite>> _faces;
    RowModels<Runner> _runners{*this};
};
const ObjectType<GalleryRanking> GalleryRanking::Type{
    "GalleryRanking",
    RecyclingList::Type,
    Required<&GalleryRanking::_row>(),
    Required<&GalleryRanking::_newName>(),
    Required<&GalleryRanking::_names>(),
    Required<&GalleryRanking::_faces>(),
    Operation<&GalleryRanking::Enter>(),
    Operation<&GalleryRanking::GlideToTop>(),
    Operation<&GalleryRanking::GlideToEnd>(),
};

}  // namespace

}  // namespace Vantrell::Game
