/*
 * Derives the order of the introduction from one table of rules. A step with a priority is
 * independent, a step with a rule but no priority belongs to the sequence, and a step without a
 * rule is deprecated. The step lists are built at first use and kept, so callers may hold on to
 * the references. To decide on a prompt, the lists are walked and the hooks are asked which steps
 * qualify at that moment.
 */
#include "model/account/onboarding_steps.h"

#include <algorithm>

#include "foundation/json/read_json.h"
#include "model/account/player_account.h"
#include "model/hooks.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

using enum OnboardingSetting;
using Steps = OnboardingSettingUtils::Steps;

struct Rule {
    OnboardingSetting step;
    OnboardingSetting required;
    // Having a value at all makes a step independent, so 0 is a real priority and differs from
    // none.
    std::optional<int> independentPriority = {};
};

// A step without a line is no longer in use.
constexpr Rule rules[] = {
    {TryFirstRace, None},
    {ClaimFirstRunnersRoadReward, TryFirstRace},
    {KeepPlayingToLevelAnimal, ClaimFirstRunnersRoadReward},
    {LevelUpToLvl2, KeepPlayingToLevelAnimal},
    {PurchaseFirstPowerup, LevelUpToLvl2},
    {LevelUpToLvl3, PurchaseFirstPowerup},
    {LevelUpToLvl4, LevelUpToLvl3},
    {PurchaseSecondPowerupMagnet, LevelUpToLvl4},
    {ClaimFreeOfferInShop, PurchaseSecondPowerupMagnet},
    {PromptSpecialPowerupSlotUnlocked, PurchaseSecondPowerupMagnet},
    {GotFirstCosmeticAccessory, None, 51},
    {SetUsername, None, 50},
    {PromptTryFARTAnimalDetails, None, 0},
};

// Null for None as well as for deprecated steps, so callers that treat the two differently must
// check for None themselves.
const Rule* RuleOf(OnboardingSetting step) {
    for (const Rule& rule : rules) {
        if (rule.step == step) return &rule;
    }
    return nullptr;
}

Steps StepsWhere(auto&& isWanted) {
    Steps steps;
    for (const auto& [step, name] : DeclaredNames(None)) {
        if (isWanted(step)) steps.push_back(step);
    }
    return steps;
}

}  // namespace

const Steps& OnboardingSettingUtils::AllSteps() {
    static const Steps steps = StepsWhere([](OnboardingSetting) { return true; });
    return steps;
}

const Steps& OnboardingSettingUtils::SequentialSteps() {
    // None has no rule and so drops out here, together with the deprecated steps.
    static const Steps steps = StepsWhere([](auto step) { return RuleOf(step) && !IsIndependentStep(step); });
    return steps;
}

const Steps& OnboardingSettingUtils::IndependentSteps() {
    static const Steps steps = [] {
        Steps independent = StepsWhere(IsIndependentStep);
        // The priorities 51, 50 and 0 put GotFirstCosmeticAccessory first, then SetUsername, then
        // PromptTryFARTAnimalDetails. IndependentStepHasPriority relies on this descending order.
        std::sort(independent.begin(), independent.end(),
                  [](auto a, auto b) { return GetIndependentPriority(a) > GetIndependentPriority(b); });
        return independent;
    }();
    return steps;
}

OnboardingSetting OnboardingSettingUtils::GetAll(bool filterOutDeprecatedSteps) {
    OnboardingSetting all = None;
    for (const OnboardingSetting step : AllSteps()) {
        if (!filterOutDeprecatedSteps || !DeprecatedStep(step)) all = all | step;
    }
    return all;
}

Steps OnboardingSettingUtils::Split(OnboardingSetting steps) {
    return StepsWhere([&](OnboardingSetting step) { return step != None && HasAll(steps, step); });
}

bool OnboardingSettingUtils::DeprecatedStep(OnboardingSetting step) { return step != None && !RuleOf(step); }

Steps OnboardingSettingUtils::GetRequiredSteps(OnboardingSetting step) {
    const Rule* rule = RuleOf(step);
    // Gives only the direct requirement, not the chain behind it: LevelUpToLvl3 yields
    // PurchaseFirstPowerup alone. The list is empty both for a step that requires None and for one
    // without a rule.
    return Split(rule ? rule->required : None);
}

std::optional<int> OnboardingSettingUtils::GetIndependentPriority(OnboardingSetting step) {
    const Rule* rule = RuleOf(step);
    return rule ? rule->independentPriority : std::nullopt;
}

// "Runner" is also the default of the stored username, so a name not yet received counts as not
// chosen.
bool HasChosenUsername() { return !Json::EqualInAnyCase(Storage::Account->Username(), "Runner"); }

bool OnboardingSettingUtils::IndependentStepHasPriority(OnboardingSetting step) {
    const auto& qualifies = Current<Hooks>().QualifiesForPrompt;
    // One qualifying step of the sequence holds back all independent ones, whatever their
    // priority.
    if (std::any_of(SequentialSteps().begin(), SequentialSteps().end(), std::cref(qualifies))) return false;
    for (const OnboardingSetting other : IndependentSteps()) {
        // Reaching the step means that nothing more urgent qualified. Whether the step itself
        // qualifies isn't asked, so that remains for the caller. For SetUsername only
        // GotFirstCosmeticAccessory can stand in the way.
        if (other == step) return true;
        if (qualifies(other)) return false;
    }
    // A step that isn't independent ends here.
    return false;
}

}  // namespace Vantrell::Game
