// What the forms of clans share. All three choose tags and a language; those that found and edit a clan also say who
// may join. Each has an overview, which gives way to the tag selector (Clans/TagSelect).
#pragma once

#include <string>
#include <vector>

#include "model/social/clan_records.h"
#include "platform/text/localized_text.h"
#include "platform/touch/text_field.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

class ClanSelectedTagsProvider : public Component {
public:
    static const ObjectType<ClanSelectedTagsProvider> Type;

    const std::vector<ClanTags>& GetClanTags() const { return _clanTags; }
    void OnSetTagsClicked() { ShowTagSelect(true); }
    void OnApplyTagsClicked(std::vector<ClanTags> selectedTags);
    void OnBackFromTagsSelectClicked() { ShowTagSelect(false); }
    void OnSetLanguageClicked();  // the next one, and after the last the first

protected:
    virtual void Refresh();  // shows what is chosen
    std::string GetLanguage() const;
    void OnEnable() override;

    Ref<SceneObject> _overview;
    std::vector<ClanTags> _clanTags;
    size_t _languageIndexSelected = 0;

private:
    void ShowTagSelect(bool isShown);

    Ref<SceneObject> _tagSelect;
    Ref<LocalizedText> _tagLine, _languageText;
};

class ClanTermsForm : public ClanSelectedTagsProvider {
public:
    static const ObjectType<ClanTermsForm> Type;

    void OnClanOpenStatusClicked();
    virtual void OnInputFieldChanged();

protected:
    virtual bool CanSubmit() const = 0;  // if not, the button is asleep, and tells why when it is pressed
    void Refresh() override;

    Ref<TextField> _trophyInput;
    bool _open = true;
    int _sumTrophiesRequirement = 0;

private:
    Ref<LocalizedText> _openText;
    Ref<QelmButton> _submitButton;
};

}  // namespace Vantrell::Game
