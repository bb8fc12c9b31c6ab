/*
 * Finds the row for an answer by the class of its record and runs it. The table is built once, at
 * the first call of Instance, from the functions that each add the rows of one matter; after that
 * it is constant.
 */
#include "app/online/answer_table.h"

#include "foundation/log.h"
#include "model/messages/request_maps.h"

namespace Vantrell::Game {

namespace {

void WarnOfUnknown(Answer<UnknownResponse> answer) {
    Core::Log::Loggers::NetworkSocial.Warn("Unknown response received: {0}", answer.Envelope().RequestType);
}

}  // namespace

const AnswerTable& AnswerTable::Instance() {
    static const AnswerTable all = [] {
        AnswerTable table;
        // On keeps the first row for a record and ignores a later one, so the order of these calls
        // counts where two of them name the same record.
        table.On<UnknownResponse>({WarnOfUnknown});
        AddConnectionAnswers(table);
        AddSignInAnswers(table);
        AddAccountAnswers(table);
        AddInboxAnswers(table);
        AddStoreAnswers(table);
        AddAnimalAnswers(table);
        AddSeasonPassAnswers(table);
        AddRunnersRoadAnswers(table);
        AddCycleAnswers(table);
        AddFriendAnswers(table);
        AddClanAnswers(table);
        AddClanFeedAnswers(table);
        AddRaceAnswers(table);
        return table;
    }();
    return all;
}

void AnswerTable::Run(const Request* request, Response& response) const {
    const std::type_info* record = response.Body.GetClass();
    // An answer without a record has no class to look up and is treated like one without a row.
    const auto row = record ? _rows.find(*record) : _rows.end();
    if (row != _rows.end()) return row->second(request, response);
    // Without a row, a success passes in silence and a refusal is logged.
    if (!response.Success()) LogFailedResponse(response);
}

void AnswerTable::LogFailedResponse(const Response& response) {
    Core::Log::Loggers::NetworkSocial.Warn("Received message with error: T:{0}, M:{1} ErrorCode: {2}",
                                           response.GetClassName(), response.RequestType, response.ErrorCode);
}

}  // namespace Vantrell::Game
