/*
 * Gathers the bytes of a connection until a whole POST is there, passes its body to the given
 * function and sends the result back as JSON before it closes. BodyOf looks at the whole buffer
 * anew whenever bytes arrive, and what it can't accept throws out of the reader.
 */
#include "standin/backend/http_post.h"

#include <charconv>
#include <optional>

#include "foundation/format.h"
#include "foundation/text/unicode.h"
#include "net/sockets/serialize.h"

namespace Vantrell::Game::Backend {

namespace {

constexpr size_t longestPost = 64 << 10;

// Nothing while it is incomplete.
std::optional<std::string_view> BodyOf(std::string_view post) {
    // The line break in front keeps the field from matching the end of a longer name, such as
    // x-content-length.
    constexpr std::string_view endOfHead = "\r\n\r\n", lengthField = "\r\ncontent-length:";
    const size_t headSize = post.find(endOfHead);
    if (headSize == post.npos) return {};
    const std::string head = ToLowerAscii(std::string(post.substr(0, headSize)));
    const size_t field = head.find(lengthField);
    if (!head.starts_with("post ") || field == head.npos) throw std::runtime_error("that is no POST of a known length");

    size_t length = 0;
    // Without a value the search finds nothing; the end of the head then leaves an empty range,
    // which from_chars reports as an error.
    const size_t digits = std::min(head.find_first_not_of(" \t", field + lengthField.size()), head.size());
    if (std::from_chars(head.data() + digits, head.data() + head.size(), length).ec != std::errc()) {
        throw std::runtime_error("the length of a POST is no number");
    }
    const std::string_view body = post.substr(headSize + endOfHead.size());
    // With a length of 5, three bytes yield nothing yet, and of seven the last two are dropped.
    return body.size() < length ? std::nullopt : std::optional(body.substr(0, length));
}

}  // namespace

Listener::Reader ReadOnePost(std::function<std::string(std::string_view)> answer) {
    // The buffer lives in the lambda, so connections that shared one reader would mix their bytes.
    return [answer, received = std::string()](Connection& from, Socket::ByteView bytes) mutable {
        received.append(bytes.begin(), bytes.end());
        if (received.size() > longestPost) throw std::runtime_error("a POST is too long");
        const auto body = BodyOf(received);
        if (!body) return;
        const std::string json = answer(*body);
        from.Send(Socket::Serialize::StringToByteArray(Format(
            "HTTP/1.1 200 OK\r\nContent-Type: application/json\r\nContent-Length: {0}\r\nConnection: close\r\n\r\n{1}",
            json.size(), json)));
        from.Close();
    };
}

}  // namespace Vantrell::Game::Backend
