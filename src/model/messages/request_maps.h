// Which record an answer of each type holds, on either channel.
//   const Response response = RequestMaps::Normal.Parse(text);
#pragma once

#include <span>
#include <string_view>

#include "model/messages/message.h"

namespace Vantrell::Game {

// Of a type that has no row.
struct UnknownResponse {};

class RequestMapping {
public:
    struct Row {
        MessageType Type;
        MessageBody (*Read)(std::string_view json);  // null where the envelope is all
    };
    constexpr explicit RequestMapping(std::span<const Row> rows) : _rows(rows) {}

    // Throws JsonError, which repeats nothing of the text.
    Response Parse(std::string_view json) const;

    std::span<const Row> GetRows() const { return _rows; }

private:
    std::span<const Row> _rows;
};

struct RequestMaps {
    static const RequestMapping Normal;
    static const RequestMapping Secure;
};

}  // namespace Vantrell::Game
