/*
 * Logs for the answers that grant or take things: unpacked contents go to the system log, spending
 * goes to analytics.
 */
#include "app/online/answers/granting.h"

#include "app/services/analytic_call.h"
#include "foundation/log.h"
#include "model/store/reward_map.h"

namespace Vantrell::Game {

void LogUnpacked(std::string_view heading, const std::vector<UnpackOperation>& unpacked) {
    if (!unpacked.empty()) Core::Log::Loggers::System.Info("{0}{1}", heading, WriteJson(unpacked));
}

void LogCurrencySpend(int currencyId, int amount, std::string_view sourceCategory, std::string_view sourceItem) {
    // An empty name marks an item that isn't a counted currency, and nothing is logged for it.
    const std::string_view currency = GetCountedCurrencyName(currencyId);
    if (!currency.empty()) BaseAnalyticCall::LogCurrencySpend(currency, amount, sourceCategory, sourceItem);
}

}  // namespace Vantrell::Game
