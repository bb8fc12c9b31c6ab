// What each answer of the entry point does before the screens hear of it. A row names the record, and what differs from
// doing nothing and logging a refusal; the rows stand in answers/, one file a matter:
//   table.On<LeaveClanResponse>({.Execute = LeaveClan, .ExecuteFailed = ExplainWhyNot});
#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <typeindex>
#include <vector>

#include "model/messages/message.h"

namespace Vantrell::Game {

// An answer's record, with what belongs to it.
template <class Record>
class Answer {
public:
    Answer(const Request* request, Response& response) : _request(request), _response(response) {}

    Record& operator*() const { return *_response.As<Record>(); }
    Record* operator->() const { return _response.As<Record>(); }
    const Response& Envelope() const { return _response; }
    int ErrorCode() const { return _response.ErrorCode; }

    // Null for a request of another class, for news that came unasked, and for an answer that came too late.
    template <class Asked>
    const Asked* To() const {
        return _request ? _request->As<Asked>() : nullptr;
    }

private:
    const Request* _request;
    Response& _response;
};

class AnswerTable {
public:
    template <class Record>
    struct Row {
        using Effect = void (*)(Answer<Record> answer);
        Effect Execute = nullptr;
        Effect ExecuteFailed = nullptr;
        std::vector<int> ExpectedCodes;      // refusals that aren't worth a warning
        Effect LogFailedResponse = nullptr;  // in place of the warning
    };

    static const AnswerTable& Instance();

    template <class Record>
    void On(Row<Record> row) {
        _rows.emplace(typeid(Record), [row](const Request* request, Response& response) {
            const Answer<Record> answer(request, response);
            if (response.Success()) return row.Execute ? row.Execute(answer) : void();
            if (row.LogFailedResponse) {
                row.LogFailedResponse(answer);
            } else if (std::ranges::count(row.ExpectedCodes, response.ErrorCode) == 0) {
                LogFailedResponse(response);
            }
            if (row.ExecuteFailed) row.ExecuteFailed(answer);
        });
    }

    void Run(const Request* request, Response& response) const;
    static void LogFailedResponse(const Response& response);

private:
    std::map<std::type_index, std::function<void(const Request*, Response&)>> _rows;
};

void AddConnectionAnswers(AnswerTable& table);
void AddSignInAnswers(AnswerTable& table);
void AddAccountAnswers(AnswerTable& table);
void AddInboxAnswers(AnswerTable& table);
void AddStoreAnswers(AnswerTable& table);
void AddAnimalAnswers(AnswerTable& table);
void AddSeasonPassAnswers(AnswerTable& table);
void AddRunnersRoadAnswers(AnswerTable& table);
void AddCycleAnswers(AnswerTable& table);
void AddFriendAnswers(AnswerTable& table);
void AddClanAnswers(AnswerTable& table);
void AddClanFeedAnswers(AnswerTable& table);
void AddRaceAnswers(AnswerTable& table);

}  // namespace Vantrell::Game
