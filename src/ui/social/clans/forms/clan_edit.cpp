// For scene files: the form that changes who may join the player's clan, its tags and its language. It begins anew
// whenever it is shown, from what the server says by then. What the player leaves alone goes on following the clan,
// since a save sends all of it, and would undo what somebody else has changed meanwhile.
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
    void OnEnable() override {
        _changes = BaseScene::TryGetScene<ClansScreen>()->DetailsRouter.OnDataChanged.Subscribe([this] { Follow(); });
        _saved.reset();
        Follow();
        AskForOwnClan(TimeSpan());
        ClanTermsForm::OnEnable();
    }
    void OnDisable() override { _changes.End(); }

    void Follow() {
        const std::optional<ClanDetails> before = std::exchange(_saved, Storage::Clan->MyClanDetails);
        if (!_saved) return;
        const bool isAnew = !before || before->ClanState.Id != _saved->ClanState.Id;
        if (isAnew || _open == before->Open) _open = _saved->Open;
        if (isAnew || _clanTags == before->Tags) _clanTags = _saved->Tags;
        if (isAnew || _languageIndexSelected == LanguageOf(*before)) _languageIndexSelected = LanguageOf(*_saved);
        const int trophies = _saved->TrophiesRequiredToJoin;
        if (isAnew ||
            (_sumTrophiesRequirement == before->TrophiesRequiredToJoin && trophies != _sumTrophiesRequirement)) {
            _sumTrophiesRequirement = trophies;
            _trophyInput->SetTextWithoutNotify(std::to_string(trophies));
        }
        Refresh();
    }

    static size_t LanguageOf(const ClanDetails& clan) {
        const auto* known = std::ranges::find(Clans::LANGUAGE_LIST, clan.Languages.empty() ? "" : clan.Languages[0]);
        return (known - Clans::LANGUAGE_LIST) % std::size(Clans::LANGUAGE_LIST);  // none, or an unknown one: the first
    }
    bool IsEdited() const {
        const auto asSet = [](const std::vector<ClanTags>& tags) { return std::set(tags.begin(), tags.end()); };
        return _saved && (_open != _saved->Open || _sumTrophiesRequirement != _saved->TrophiesRequiredToJoin ||
                          (!_clanTags.empty() && asSet(_clanTags) != asSet(_saved->Tags)) ||
                          _languageIndexSelected != LanguageOf(*_saved));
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
