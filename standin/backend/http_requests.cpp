/*
 * Reads one HTTP request from a connection, answers a GET with a file or a POST with JSON, and
 * closes. OneRequest pairs a function that measures whether the request is whole with one that
 * answers it. Both cut the same bytes with Cut and keep nothing in between.
 */
#include "standin/backend/http_requests.h"

#include <charconv>
#include <optional>

#include "foundation/format.h"
#include "foundation/text/unicode.h"
#include "net/sockets/serialize.h"

namespace Vantrell::Game::Backend {

namespace {

constexpr size_t longestRequest = 64 << 10;
constexpr std::string_view get = "GET ";

// "head" is in small letters.
size_t LengthOfPost(std::string_view head) {
    constexpr std::string_view lengthField = "\r\ncontent-length:";
    const size_t field = head.find(lengthField);
    if (!head.starts_with("post ") || field == head.npos) throw std::runtime_error("that is no POST of a known length");
    size_t length = 0;
    // Stays within the head where only blanks follow the field; from_chars then gets an empty
    // range and the request is refused.
    const size_t digits = std::min(head.find_first_not_of(" \t", field + lengthField.size()), head.size());
    if (std::from_chars(head.data() + digits, head.data() + head.size(), length).ec != std::errc()) {
        throw std::runtime_error("the length of a POST is no number");
    }
    return length;
}

std::string Describe(std::string_view status, std::string_view type, const std::string& body) {
    return Format("HTTP/1.1 {0}\r\nContent-Type: {1}\r\nContent-Length: {2}\r\nConnection: close\r\n\r\n{3}", status,
                  type, body.size(), body);
}

// Both are views into the received bytes and last no longer than these.
struct Parts {
    std::string_view Head, Body;
};

// Nothing while the request is incomplete.
std::optional<Parts> Cut(std::string_view received) {
    constexpr std::string_view endOfHead = "\r\n\r\n";
    const size_t headSize = received.find(endOfHead);
    if (headSize == received.npos) return {};
    const std::string_view head = received.substr(0, headSize), rest = received.substr(headSize + endOfHead.size());
    // Looks at the head as it came, since the path in it must keep its case. A GET has no body to
    // wait for.
    if (head.starts_with(get)) return Parts{head, {}};
    // The copy in small letters lives until the call has returned, which is as long as its view is
    // used.
    const size_t length = LengthOfPost(ToLowerAscii(std::string(head)));
    return length <= rest.size() ? std::optional(Parts{head, rest.substr(0, length)}) : std::nullopt;
}

std::string Answer(const HttpAnswers& answers, const Parts& request) {
    if (!request.Head.starts_with(get)) return Describe("200 OK", "application/json", answers.Post(request.Body));
    const std::string_view address = request.Head.substr(get.size());
    // From "GET /a.zip HTTP/1.1" this leaves "/a.zip". A line break ends the path too, where no
    // version follows it.
    const std::string* file = answers.Get(address.substr(0, address.find_first_of(" \r")));
    return file ? Describe("200 OK", "application/zip", *file) : Describe("404 Not Found", "text/plain", "");
}

std::string_view TextOf(Socket::ByteView bytes) { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }

}  // namespace

StandIn::Listener::Protocol OneRequest(HttpAnswers answers) {
    const auto measure = [](Socket::ByteView received) {
        // Takes all that has arrived, including bytes behind the body, as the connection serves no
        // second request.
        if (Cut(TextOf(received))) return received.size();
        // Applies to what is still incomplete, so a sender can't let the buffer grow without end.
        if (received.size() > longestRequest) throw std::runtime_error("a request is too long");
        return size_t{};
    };
    return {measure, [answers = std::move(answers)](StandIn::Connection& from, Socket::ByteView request) {
                // Cut is dereferenced unchecked: these must be bytes that "measure" has found
                // whole.
                from.Send(Socket::Serialize::StringToByteArray(Answer(answers, *Cut(TextOf(request)))));
                from.Close();
            }};
}

}  // namespace Vantrell::Game::Backend
