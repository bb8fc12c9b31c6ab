/*
 * A picker shows its selected option on its face, and on Unroll clones a list that it places under
 * the root canvas. The list reads the options straight from the picker, and a tap on a row closes
 * it and calls Select, which updates the face and tells listeners. The face and the rows are
 * filled by the same function.
 */
#include "devtools/controls/option_picker.h"

#include <algorithm>

#include "platform/canvas/canvas.h"
#include "platform/canvas/image.h"
#include "platform/lists/recycling_list.h"
#include "platform/objects/object_fields.h"
#include "platform/text/text.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

// The picker's face and the rows of its list are both a Testers/Option.
void ShowOption(SceneObject& place, const OptionPicker::Option& option) {
    place.GetComponentInChildren<Text>(Inactive::Include)->SetText(option.Text);
    Image* icon = place.GetComponentInChildren<Image>(Inactive::Include);
    icon->SetSprite(option.Icon);
    icon->GetObject()->SetActive(option.Icon != nullptr);
}

// Lies on a sheet that covers the screen, and takes it along when it closes.
class OptionList final : public RecyclingList {
public:
    static const ObjectType<OptionList> Type;

    void Show(OptionPicker& picker) {
        // Must come first, as HangBelow and the filling of rows read the options through it.
        _picker = &picker;
        HangBelow(picker.GetTransform());
        ResetItems(static_cast<int>(picker.GetOptions().size()));
        ScrollTo(picker.GetIndex(), 0.5f, 0.5f);
    }

    void Close() { _sheet->Destroy(); }

private:
    // Where there is no room below, it moves up as far as it must.
    void HangBelow(const Transform& button) {
        const Transform& sheet = _sheet->GetTransform();
        const Rect area = button.GetRect();
        const Vector3 corner = sheet.FromWorld(button.ToWorld(area.Min));
        const float rows = static_cast<float>(_picker->GetOptions().size()) * _row->GetTransform().GetSize().Y;
        // Twenty rows of 50 with a padding of 20 would need 1020, so the list stays at 620 and the
        // rest is reached by scrolling.
        const float height = std::min(rows + GetPadding().Total(Axis::Vertical), _tallest);
        // If the sheet ends at -400, the padding is 20 and the button's lower edge lies at -100, a
        // list of 300 would reach down to -400. It is put at -380 instead, and covers the lowest
        // 20 of the button.
        const float bottom = std::max(corner.Y - height, sheet.GetRect().Min.Y + GetPadding().Total(Axis::Vertical));
        GetTransform().SetLayout(
            {.Pivot = {0, 0}, .AnchoredPosition = {corner.X, bottom}, .SizeDelta = {area.Size.X, height}});
    }

    std::unique_ptr<RowView> CreateViewsHolder(int) override {
        auto view = MakeView(*_row);
        // The index is read at the tap and not when the view is made, because a recycled row
        // stands for other options as the list scrolls.
        view->Root->GetComponent<QelmButton>()->OnPointerUpCallback.Add([this, row = view.get()] {
            Close();
            if (_picker) _picker->Select(row->ItemIndex);
        });
        return view;
    }

    void UpdateViewsHolder(RowView& view) override {
        // The picker may have gone, or been given fewer options, since the list was opened. Such a
        // row is left as it was.
        if (!_picker || view.ItemIndex >= std::ssize(_picker->GetOptions())) return;
        const OptionPicker::Option& option = _picker->GetOptions()[view.ItemIndex];
        view.Root->Name = option.Text;
        ShowOption(*view.Root, option);
        view.Root->FindByName("Chosen")->SetActive(view.ItemIndex == _picker->GetIndex());
    }

    Ref<SceneObject> _sheet, _row;
    float _tallest = 620;

    Ref<OptionPicker> _picker;
};

const ObjectType<OptionList> OptionList::Type{
    "OptionList",
    RecyclingList::Type,
    Required<&OptionList::_sheet>(),
    Required<&OptionList::_row>(),
    Operation<&OptionList::Close>(),
};

}  // namespace

const ObjectType<OptionPicker> OptionPicker::Type{
    "OptionPicker",
    Field<&OptionPicker::_options>(),
    Required<&OptionPicker::_face>(),
    Required<&OptionPicker::_listTemplate>(),
    Field<&OptionPicker::OnValueChanged>(),
    Operation<&OptionPicker::Unroll>(),
};

// The options may have been filled in as a field before this. Without any, the face is blank and
// its icon hidden.
void OptionPicker::OnCreate() { ShowOption(*_face, _options.empty() ? Option() : _options[_index]); }

void OptionPicker::OnDisable() {
    // The list hangs under the root canvas and not under the picker, so it wouldn't vanish along
    // with it.
    if (_list) _list->Destroy();
}

void OptionPicker::SetOptions(std::vector<Option> options) {
    _options = std::move(options);
    _index = 0;
    ShowOption(*_face, _options.empty() ? Option() : _options.front());
}

void OptionPicker::SelectByText(std::string_view text) {
    const auto found = std::ranges::find(_options, text, &Option::Text);
    // Of options with the same text the first is taken. Without options even 0 is out of range,
    // and nothing changes.
    SelectWithoutNotify(found == _options.end() ? 0 : static_cast<int>(found - _options.begin()));
}

std::string OptionPicker::GetText() const { return _options.empty() ? "" : _options[_index].Text; }

void OptionPicker::SelectWithoutNotify(int index) {
    if (index < 0 || index >= std::ssize(_options)) return;
    _index = index;
    ShowOption(*_face, _options[index]);
}

void OptionPicker::Select(int index) {
    const int before = _index;
    SelectWithoutNotify(index);
    // Neither an index out of range nor the one already selected raises the event.
    if (_index != before) OnValueChanged.Raise(_index);
}

void OptionPicker::Unroll() {
    // A second call while the list is there would put another one on top.
    if (_list || _options.empty()) return;
    _list = _listTemplate->Clone(Canvas::FindRoot(GetObject())->GetObject());
    _list->GetComponentInChildren<OptionList>()->Show(*this);
}

}  // namespace Vantrell::Game
