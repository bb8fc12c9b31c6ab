// For scene files: the form that changes who may join the player's clan, its tags and its language. It begins anew
// whenever it is shown.
#include <set>

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "model/messages/clans.h"
#include "model/social/clans.h"
#include "model/storage.h"
#include "platform/objects/authored_event.h"
#include "platform/objects/object_fields.h"
#include "ui/social/clans/clan_words.h"
#include "ui/social/clans/clans_screen.h"
#include "ui/social/clans/forms/clan_form.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

class ClanEdit final : public ClanTermsForm {
public:
    static const ObjectType<ClanEdit> Type;

    void OnClickEdit() {
        if (!CanSubmit())
            return ModalDialogue::Show("CLANS/MODAL_UNABLE_TO_EDIT_CLAN_HEADER",
                                       "CLANS/MODAL_UNABLE_TO_EDIT_CLAN_DESC");
        if (!NetworkWarning::RequireConnection()) return;
        SocialServer::Instance().SendRequest(
            EditClanRequest{_open, _sumTrophiesRequirement, _clanTags, {GetLanguage()}});
        _onSent.Raise();
    }

private:
    // Details that come while it is shown don't take back what the player has changed, unless they are another clan's.
    void OnEnable() override {
        _changes = BaseScene::TryGetScene<ClansScreen>()->DetailsRouter.OnDataChanged.Subscribe([this] {
            if (!IsEdited() || !Storage::Clan->SameClan(_saved->ClanState.Id)) SetDefaultData();
        });
        SetDefaultData();
        ClanTermsForm::OnEnable();
    }
    void OnDisable() override { _changes.End(); }

    void SetDefaultData() {
        _saved = Storage::Clan->MyClanDetails;
        if (!_saved) return;
        _open = _saved->Open;
        _clanTags = _saved->Tags;
        _sumTrophiesRequirement = _saved->TrophiesRequiredToJoin;
        const auto language = std::ranges::find(Clans::LANGUAGE_LIST, GetSavedLanguage());
        _languageIndexSelected =
            (language - Clans::LANGUAGE_LIST) % std::size(Clans::LANGUAGE_LIST);  // unknown: the first
        _trophyInput->SetTextWithoutNotify(std::to_string(_sumTrophiesRequirement));
        Refresh();
    }

    std::string_view GetSavedLanguage() const {
        return _saved->Languages.empty() ? Clans::LANGUAGE_LIST[0] : _saved->Languages[0];
    }
    bool IsEdited() const {
        const auto asSet = [](const std::vector<ClanTags>& tags) { return std::set(tags.begin(), tags.end()); };
        return _saved &&
               (_open != _saved->Open || _sumTrophiesRequirement != _saved->TrophiesRequiredToJoin ||
                (!_clanTags.empty() && asSet(_clanTags) != asSet(_saved->Tags)) || GetLanguage() != GetSavedLanguage());
    }
    bool CanSubmit() const override {
        return AreValidClanTags(_clanTags) && _sumTrophiesRequirement >= 0 && IsEdited();
    }

    AuthoredEvent<> _onSent;

    std::optional<ClanDetails> _saved;
    Subscription _changes;
};

const ObjectType<ClanEdit> ClanEdit::Type{
    "ClanEdit",
    ClanTermsForm::Type,
    Field<&ClanEdit::_onSent>(),
    Operation<&ClanEdit::OnClickEdit>(),
};

}  // namespace Vantrell::Game
