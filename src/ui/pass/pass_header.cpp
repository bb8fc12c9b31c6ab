// What stands around the track: the time that is left, the way to the next tier, and the buttons that come and go.
// Below it, what gives any screen the season's title, picture and number.
#include <algorithm>

#include "app/screens/scene_manager.h"
#include "app/services/kv_analytics.h"
#include "avatars/players/rewards/pass_preview.h"
#include "model/season/battle_pass_state.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "ui/buying/cost_currency.h"
#include "ui/pass/advance_tiers.h"
#include "ui/pass/reward_track.h"
#include "widgets/bars/lag_progress_bar.h"
#include "widgets/labels/time_labels.h"

namespace Vantrell::Game {

// Redraws at three paces: the countdown's visibility and colour each frame, the buttons when
// another reward is previewed, and all the rest when the track raises its refresh event or a tab
// is clicked. Everything is computed anew from _pass and the last preview; the one thing
// remembered between redraws is which tab is open.
class RunnerPassTop final : public Component {
public:
    static const ObjectType<RunnerPassTop> Type;

    void OnRewardTabClicked() { ShowTab("Pass_Reward_Tab", true); }
    void OnQuestTabClicked() { ShowTab("Pass_Quest_Tab", false); }
    void OpenTierPurchase() { SceneManager::Load(Scene::PassPurchaseTier); }

private:
    void OnCreate() override {
        _pass = ShownPass::Active();
        // Has to come before the subscriptions, because Refresh, UpdateButtons and OnFrame use
        // _pass without a check.
        if (!_pass) return SetEnabled(false);
        // Kept before OnFrame first sets a colour, or the label's own one would be lost.
        _timeLeftDefaultColor = _timeLeft->GetColor();
        _refreshes = RunnerPassRewardListAdapter::RefreshActiveElements.Subscribe([this] { Refresh(); });
        // The track also chooses rewards by itself, and the price must be that of the one that is shown.
        _previews = PassPreview::OnShowPreviewRunnerPass.Subscribe(
            [this](PreviewType, const PassPreview::Request&) { UpdateButtons(); });
    }

    void OnStart() override { Refresh(); }

    // The countdown tells a hundred days at most, so it waits until that is true.
    void OnFrame() override {
        const BattlePass& season = *_pass->Config;
        const int64_t remaining = season.GetRemainingSeconds();
        // A season of 70 days lasts 6,048,000 seconds, so its last tenth begins with 604,800
        // seconds, or 7 days, remaining. At exactly that value the colour has already changed.
        const auto lastTenth = static_cast<int64_t>((season.endTime - season.startTime).TotalSeconds()) / 10;
        _timer->SetActive(remaining <= LocalizationTimeManager::ONE_HUNDRED_DAYS_IN_SECONDS);
        _timeLeft->SetColor(remaining > lastTenth ? _timeLeftDefaultColor : _littleTimeLeft);
    }

    void ShowTab(std::string_view analyticsName, bool isRewardTab) {
        KVAnalytics::LoadScene(analyticsName);
        _isInRewardTab = isRewardTab;
        // A tab can be clicked when there is no season, and Refresh would then read an empty
        // _pass.
        if (_pass) Refresh();
    }

    void Refresh() {
        // The header is about the slot that comes next, not the active one that the counts of
        // tiers start from.
        const BattlePassSlot& next = _pass->NextSlot();
        const ShownPass::Way way = _pass->WayToNextTier();
        _endsIn->SetSecondsRemaining(_pass->Config->GetRemainingSeconds());
        _nextBar->Initialize(0, way.Required, way.Current, 0, way.Share);
        _repeatableTierIcon->SetActive(next.IsRepeatingTier());
        // The repeating tier shows its icon in place of a number; any other next slot shows its
        // step, such as 12.
        _currentTier->SetText(next.IsRepeatingTier() ? "" : std::to_string(next.StepId));
        UpdateButtons();
    }

    // Also runs alone when the preview changes, so it must not rely on anything that Refresh has
    // worked out.
    void UpdateButtons() {
        // A single reward that can be claimed doesn't bring up the button; it takes two, and the
        // reward tab.
        ClaimAllButton->SetActive(_isInRewardTab && _pass->CountClaimable() >= 2);

        // Tiers are offered on the reward tab, to who has upgraded, and if the pass has a product
        // for them.
        const bool sellsTiers = _isInRewardTab && _pass->HasPremium() && _pass->TierProduct();
        // Null when the pass has no slot with the previewed step; then there is no jump to offer.
        const BattlePassSlot* previewed = _pass->Config->GetSlotByKey(PassPreview::LastPreviewed().StepId);
        const int distance = CountTiersToPreviewed(*_pass);
        // With active step 10, a preview of step 14 offers a jump of 4 tiers. A preview of step 11
        // is a distance of 1, which is too short, so the button for choosing a number may show
        // instead.
        const bool offersJump = sellsTiers && previewed && !previewed->IsRepeatingTier() && distance >= 2;
        _purchaseTierButton->SetActive(offersJump);
        // Asked for a visible button alone, so the number here is at least 2.
        if (offersJump) ShowCostOfTiers(*_advanceTiersCost, *_pass, distance);
        // With 100 slots and active step 98 the count is 0, and the note below takes the button's
        // place.
        _chooseTiersButton->SetActive(sellsTiers && !offersJump && CountTiersForSale(*_pass) > 0);
        // Reads the state that the line above has just set, so the order matters. On the quest tab
        // both buttons are off, and who has upgraded sees the note.
        _upgradedNote->SetActive(_pass->HasPremium() && !offersJump && !_chooseTiersButton->IsActiveSelf());
    }

    Ref<SceneObject> _timer;
    Ref<LocalizationTimeManager> _endsIn;
    Ref<Text> _timeLeft;
    // Red unless the object's own data gives another colour.
    Color _littleTimeLeft{1, 0, 0, 1};
    Ref<LagProgressBar> _nextBar;
    Ref<Text> _currentTier;
    Ref<SceneObject> _repeatableTierIcon;
    Ref<SceneObject> ClaimAllButton;
    // For who has upgraded, one of three: up to the previewed tier, any number of tiers, or nothing to buy.
    Ref<SceneObject> _purchaseTierButton, _chooseTiersButton, _upgradedNote;
    Ref<CostCurrency> _advanceTiersCost;

    std::optional<ShownPass> _pass;
    Color _timeLeftDefaultColor;
    bool _isInRewardTab = true;
    Subscription _refreshes, _previews;
};

const ObjectType<RunnerPassTop> RunnerPassTop::Type{
    "RunnerPassTop",
    Required<&RunnerPassTop::_timer>(),
    Required<&RunnerPassTop::_endsIn>(),
    Required<&RunnerPassTop::_timeLeft>(),
    Field<&RunnerPassTop::_littleTimeLeft>(),
    Required<&RunnerPassTop::_nextBar>(),
    Required<&RunnerPassTop::_currentTier>(),
    Required<&RunnerPassTop::_repeatableTierIcon>(),
    Required<&RunnerPassTop::ClaimAllButton>(),
    Required<&RunnerPassTop::_purchaseTierButton>(),
    Required<&RunnerPassTop::_chooseTiersButton>(),
    Required<&RunnerPassTop::_upgradedNote>(),
    Required<&RunnerPassTop::_advanceTiersCost>(),
    Operation<&RunnerPassTop::OnRewardTabClicked>(),
    Operation<&RunnerPassTop::OnQuestTabClicked>(),
    Operation<&RunnerPassTop::OpenTierPurchase>(),
};

// The label beside it names the season, also one that this version has no words for.
class RunnerPassTitleSetter final : public Component {
public:
    static const ObjectType<RunnerPassTitleSetter> Type;

private:
    // Tries three sources in turn: the season's term if it is known, the general label if the
    // season brings no title, and else the title as plain text.
    void OnCreate() override {
        const std::optional<ShownPass> pass = ShownPass::Active();
        auto* label = GetComponent<LocalizedText>();
        if (!pass || !label) return;
        if (IsKnownTerm(pass->TitleTerm())) return label->SetTerm(pass->TitleTerm());
        if (pass->Config->title.empty()) return label->SetTerm("PASS/LABEL");
        // The term is emptied before the text is set, so that the label isn't left with a term
        // that contradicts its title.
        label->SetTerm("");
        label->SetText(pass->Config->title);
    }
};

const ObjectType<RunnerPassTitleSetter> RunnerPassTitleSetter::Type{"RunnerPassTitleSetter"};

// The image beside it shows a picture of the season, such as Pass/Season007/BannerS7, or nothing.
class RunnerPassSpriteSetter final : public Component {
public:
    static const ObjectType<RunnerPassSpriteSetter> Type;

private:
    // The season may have changed while nothing was subscribed, so the picture is also set at
    // once.
    void OnEnable() override {
        _seasons = BattlePassState::OnActiveBattlePassChanged.Subscribe([this] { SetImage(); });
        SetImage();
    }
    void OnDisable() override { _seasons.End(); }

    void SetImage() {
        auto* image = GetComponent<Image>();
        if (!image) return;
        const std::optional<ShownPass> pass = ShownPass::Active();
        const int id = pass ? pass->Config->GetFirstId() : 0;
        // The id is padded to three digits in the folder but not in the file name: prefix Banner
        // and id 12 give Pass/Season012/BannerS12.
        image->SetSprite(pass ? FindAsset<Sprite>(Format("Pass/Season{0:000}/{1}S{0}", id, _filenamePrefix)) : nullptr);
        // Switched off when no picture is found, and on again when a later season has one.
        image->SetEnabled(image->GetSprite() != nullptr);
    }

    // Set on each object, so that one class can serve several pictures of a season.
    std::string _filenamePrefix;

    Subscription _seasons;
};

const ObjectType<RunnerPassSpriteSetter> RunnerPassSpriteSetter::Type{
    "RunnerPassSpriteSetter", Field<&RunnerPassSpriteSetter::_filenamePrefix>()};

// One season's id and the term that replaces the label's usual one.
struct SeasonNumberOverride {
    int SeasonId = 0;
    TermName Term;

    static constexpr auto Fields() {
        return FieldList(Field<&SeasonNumberOverride::SeasonId>(), Field<&SeasonNumberOverride::Term>());
    }
};

// Fills SEASON_NUMBER of the label beside it. Some seasons have words of their own.
class RunnerPassSeasonNumberSetter final : public Component {
public:
    static const ObjectType<RunnerPassSeasonNumberSetter> Type;

private:
    void OnCreate() override {
        const std::optional<ShownPass> pass = ShownPass::Active();
        auto* label = GetComponent<LocalizedText>();
        if (!pass || !label) return;
        // Set before the term is chosen and for all seasons, so a special term can use the number
        // too. This is the pass's id, whereas the picture goes by GetFirstId.
        label->SetParameter("SEASON_NUMBER", pass->Config->id);
        // The first entry with this id wins if there are several; with none, the label keeps its
        // own term.
        const auto special = std::ranges::find(_overrides, pass->Config->id, &SeasonNumberOverride::SeasonId);
        if (special != _overrides.end()) label->SetTerm(special->Term);
    }

    std::vector<SeasonNumberOverride> _overrides;
};

const ObjectType<RunnerPassSeasonNumberSetter> RunnerPassSeasonNumberSetter::Type{
    "RunnerPassSeasonNumberSetter", Field<&RunnerPassSeasonNumberSetter::_overrides>()};

}  // namespace Vantrell::Game
