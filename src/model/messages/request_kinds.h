// Some classes of requests, for those that the device keeps as texts until they are settled.
#pragma once

#include <string>
#include <type_traits>

#include "foundation/json/read_json.h"
#include "model/messages/message.h"

namespace Vantrell::Game {

template <class... Records>
struct RequestKinds {
    static bool Include(const Request& request) { return (request.As<Records>() || ...); }

    // Bare if it is none of these.
    static Request Read(const std::string& text) try {
        Request request = ReadJson<Request>(text, "a kept request");
        const auto readAs = [&]<class Record>(std::type_identity<Record>) {
            if (!request.Is(Record::RequestType)) return;
            const std::optional<int> number = request.SequenceNumber;
            request = ReadJson<Record>(text, "a kept request");
            request.SequenceNumber = number;
        };
        (readAs(std::type_identity<Records>()), ...);
        return request;
    } catch (const JsonError&) {
        return {};
    }
};

}  // namespace Vantrell::Game
