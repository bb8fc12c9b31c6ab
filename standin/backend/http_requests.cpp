#include "standin/backend/http_requests.h"

#include <charconv>
#include <optional>

#include "foundation/format.h"
#include "foundation/text/unicode.h"
#include "net/sockets/serialize.h"

namespace Vantrell::Game::Backend {

namespace {

constexpr size_t longestRequest = 64 << 10;

// "head" is in small letters.
size_t LengthOfPost(std::string_view head) {
    constexpr std::string_view lengthField = "\r\ncontent-length:";
    const size_t field = head.find(lengthField);
    if (!head.starts_with("post ") || field == head.npos) throw std::runtime_error("that is no POST of a known length");
    size_t length = 0;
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

// Nothing while the request is incomplete.
std::optional<std::string> Answer(const HttpAnswers& answers, std::string_view request) {
    constexpr std::string_view endOfHead = "\r\n\r\n", get = "GET ";
    const size_t headSize = request.find(endOfHead);
    if (headSize == request.npos) return {};
    if (request.starts_with(get)) {
        const std::string_view address = request.substr(get.size());
        const std::string* file = answers.Get(address.substr(0, address.find_first_of(" \r")));
        return file ? Describe("200 OK", "application/zip", *file) : Describe("404 Not Found", "text/plain", "");
    }
    const size_t length = LengthOfPost(ToLowerAscii(std::string(request.substr(0, headSize))));
    const std::string_view body = request.substr(headSize + endOfHead.size());
    if (body.size() < length) return {};
    return Describe("200 OK", "application/json", answers.Post(body.substr(0, length)));
}

}  // namespace

Listener::Reader ReadOneRequest(HttpAnswers answers) {
    return [answers = std::move(answers), received = std::string()](Connection& from, Socket::ByteView bytes) mutable {
        received.append(bytes.begin(), bytes.end());
        if (received.size() > longestRequest) throw std::runtime_error("a request is too long");
        const auto answer = Answer(answers, received);
        if (!answer) return;
        from.Send(Socket::Serialize::StringToByteArray(*answer));
        from.Close();
    };
}

}  // namespace Vantrell::Game::Backend
