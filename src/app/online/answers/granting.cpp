#include "app/online/answers/granting.h"

#include "app/online/answer_events.h"
#include "app/services/analytic_call.h"
#include "foundation/log.h"
#include "model/store/reward_map.h"

namespace Vantrell::Game {

void ShowRewards(int containerId, const ItemCounts& rewards) { ShowUnpacked({}, containerId, rewards); }

void ShowUnpacked(const std::vector<UnpackOperation>& unpacked, int containerId, const ItemCounts& rewards) {
    AnswerEvents::OnRewards.Raise(GetReveals(unpacked, containerId, rewards), rewards.size() > 1);
}

std::vector<UnpackOperation> GetReveals(const std::vector<UnpackOperation>& unpacked, int containerId,
                                        const ItemCounts& rewards) {
    if (unpacked.size() > 1) return unpacked;
    return {{containerId, unpacked.empty() ? UnpackOperation::Normal : unpacked.front().StatusCode, rewards}};
}

void LogUnpacked(std::string_view heading, const std::vector<UnpackOperation>& unpacked) {
    if (!unpacked.empty()) Core::Log::Loggers::System.Info("{0}{1}", heading, WriteJson(unpacked));
}

void LogCurrencySpend(int currencyId, int amount, std::string_view sourceCategory, std::string_view sourceItem) {
    const std::string_view currency = GetCountedCurrencyName(currencyId);
    if (!currency.empty()) BaseAnalyticCall::LogCurrencySpend(currency, amount, sourceCategory, sourceItem);
}

}  // namespace Vantrell::Game
