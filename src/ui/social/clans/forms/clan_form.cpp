/*
 * Keeps what the player chooses in a clan form and redraws the form after each change. A handler
 * alters a field and then calls the virtual Refresh, which runs from the most derived form down to
 * the shared labels; forms with terms also ask CanSubmit there whether the button may be pressed.
 * The tag selector finds its form among its parents, copies the form's tags whenever it is shown,
 * and hands the copy back only on apply, so going back drops the changes.
 */
#include "ui/social/clans/forms/clan_form.h"

#include "foundation/format.h"
#include "model/social/clans.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/mappers.h"
#include "ui/social/clans/clan_words.h"
#include "ui/social/clans/forms/clan_choice.h"

namespace Vantrell::Game {

const ObjectType<ClanSelectedTagsProvider> ClanSelectedTagsProvider::Type{
    "ClanSelectedTagsProvider",
    Required<&ClanSelectedTagsProvider::_overview>(),
    Required<&ClanSelectedTagsProvider::_tagSelect>(),
    Required<&ClanSelectedTagsProvider::_tagLine>(),
    Required<&ClanSelectedTagsProvider::_languageText>(),
    Operation<&ClanSelectedTagsProvider::OnSetTagsClicked>(),
    Operation<&ClanSelectedTagsProvider::OnSetLanguageClicked>(),
};

// However the form was left, it opens on its overview and not on the tag selector. The choices
// themselves are kept, and Refresh shows them again.
void ClanSelectedTagsProvider::OnEnable() {
    ShowTagSelect(false);
    Refresh();
}

// The one place that switches the two panels, so that exactly one of them is active.
void ClanSelectedTagsProvider::ShowTagSelect(bool isShown) {
    _tagSelect->SetActive(isShown);
    _overview->SetActive(!isShown);
}

// Takes its own list by value, because the selector keeps using the one that it passed. The tags
// have to be stored before Refresh, which writes them to the label.
void ClanSelectedTagsProvider::OnApplyTagsClicked(std::vector<ClanTags> selectedTags) {
    _clanTags = std::move(selectedTags);
    ShowTagSelect(false);
    Refresh();
}

void ClanSelectedTagsProvider::OnSetLanguageClicked() {
    // The remainder leads from the last language back to the first: with 4 languages, index 3
    // becomes (3 + 1) % 4 = 0. It also keeps the index inside the list, which GetLanguage relies
    // on without checking.
    _languageIndexSelected = (_languageIndexSelected + 1) % std::size(Clans::LANGUAGE_LIST);
    Refresh();
}

std::string ClanSelectedTagsProvider::GetLanguage() const {
    return std::string(Clans::LANGUAGE_LIST[_languageIndexSelected]);
}

void ClanSelectedTagsProvider::Refresh() {
    _languageText->SetTerm(ClanLanguageTerm(GetLanguage()));
    // Without tags the line shows a translated term; with tags it gets ready-made text, which must
    // be set after the term.
    _tagLine->SetTerm(_clanTags.empty() ? "CLANS/TAGS_SET" : "");
    if (!_clanTags.empty()) _tagLine->SetText(ClanTagLine(_clanTags));
}

const ObjectType<ClanTermsForm> ClanTermsForm::Type{
    "ClanTermsForm",
    ClanSelectedTagsProvider::Type,
    Required<&ClanTermsForm::_trophyInput>(),
    Required<&ClanTermsForm::_openText>(),
    Required<&ClanTermsForm::_submitButton>(),
    Operation<&ClanTermsForm::OnClanOpenStatusClicked>(),
    Operation<&ClanTermsForm::OnInputFieldChanged>(),
};

void ClanTermsForm::OnClanOpenStatusClicked() {
    _open = !_open;
    Refresh();
}

// A field is only written to when that changes it, since the caret would jump to its end.
void ClanTermsForm::OnInputFieldChanged() {
    // Text that gives no number counts as 0 but is left as it stands, so the player can empty the
    // field and type anew. If "050" is read as 50, then "50" differs from the text and is written
    // back; a plain "50" is left alone. The write doesn't notify, or it would call this handler
    // again.
    const std::optional<int> typed = ReadTrophyRequirement(_trophyInput->GetText());
    _sumTrophiesRequirement = typed.value_or(0);
    if (typed && std::to_string(*typed) != _trophyInput->GetText())
        _trophyInput->SetTextWithoutNotify(std::to_string(*typed));
    Refresh();
}

// CanSubmit is left to each form and is asked after every change, so a form that overrides Refresh
// has to call this one for its button to keep up.
void ClanTermsForm::Refresh() {
    ClanSelectedTagsProvider::Refresh();
    _openText->SetTerm(ClanTypeTerm(_open));
    _submitButton->SetIsInteractable(CanSubmit());
}

// Works on a copy of the tags of the form that it lies in.
class ClanCreateTagsSelect final : public Component {
public:
    static const ObjectType<ClanCreateTagsSelect> Type;

    void OnApplyClicked() { GetProvider().OnApplyTagsClicked(_selectedTags); }
    void OnBackClicked() { GetProvider().OnBackFromTagsSelectClicked(); }

private:
    ClanSelectedTagsProvider& GetProvider() const {
        // Not checked for null: the selector must lie somewhere below a form.
        return *GetObject()->GetComponentInParent<ClanSelectedTagsProvider>();
    }
    bool IsMaxNumberOfTagsSelected() const { return std::ssize(_selectedTags) >= Clans::MAX_NUMBER_OF_TAGS; }

    void OnCreate() override {
        // The buttons are made once, in the order in which the tags are declared. The tags must be
        // numbered from 0 without gaps in that same order, because the rest of this class uses a
        // tag's number as the index of its button.
        for (const auto& named : DeclaredNames(ClanTags())) {
            const ClanTags tag = named.first;
            ClanChoice* button =
                ClanChoice::Create(*_tagButton, *_container, named.second, [this, tag] { OnTagButtonClicked(tag); });
            button->SetCaption(ClanTagTerm(tag));
            button->SetSprite(_icons->Get(static_cast<int>(tag)));
            _tagButtons.emplace_back(button);
        }
    }
    // A tag that this version doesn't know would take a place that the player can't free.
    void OnEnable() override {
        _selectedTags = GetProvider().GetClanTags();
        // With 12 buttons, tag 11 stays and tag 12 is dropped.
        std::erase_if(_selectedTags, [this](ClanTags tag) { return static_cast<size_t>(tag) >= _tagButtons.size(); });
        RefreshButtons();
    }

    void OnTagButtonClicked(ClanTags tag) {
        // A toggle: erase returns how many it removed, so 0 means that the tag wasn't chosen and
        // may be added if there is room. Removing works even at the limit.
        if (std::erase(_selectedTags, tag) == 0 && !IsMaxNumberOfTagsSelected()) _selectedTags.push_back(tag);
        RefreshButtons();
    }
    void RefreshButtons() {
        for (size_t i = 0; i < _tagButtons.size(); ++i) {
            const bool isSelected = std::ranges::count(_selectedTags, static_cast<ClanTags>(i)) > 0;
            _tagButtons[i]->SetSelected(isSelected);
            // At the limit only the chosen tags can still be pressed. If 3 are allowed and 3 are
            // chosen, the others sleep until one of the 3 is given up.
            _tagButtons[i]->GetComponent<QelmButton>()->SetIsInteractable(isSelected || !IsMaxNumberOfTagsSelected());
        }
    }

    Ref<SceneObject> _tagButton;  // a template
    Ref<SceneObject> _container;
    Ref<Core::Utils::Mappers::IntSpriteMapper> _icons;

    std::vector<Ref<ClanChoice>> _tagButtons;  // by the tag's number
    std::vector<ClanTags> _selectedTags;
};

const ObjectType<ClanCreateTagsSelect> ClanCreateTagsSelect::Type{
    "ClanCreateTagsSelect",
    Required<&ClanCreateTagsSelect::_tagButton>(),
    Required<&ClanCreateTagsSelect::_container>(),
    Required<&ClanCreateTagsSelect::_icons>(),
    Operation<&ClanCreateTagsSelect::OnApplyClicked>(),
    Operation<&ClanCreateTagsSelect::OnBackClicked>(),
};

}  // namespace Vantrell::Game
