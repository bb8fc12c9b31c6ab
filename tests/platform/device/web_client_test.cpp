/*
 * Runs a WebClient against a small server on the loopback address and checks both the bytes it
 * sends and the responses it gives back. A test sends a request, lets the server answer on the
 * test's own thread, which blocks until a connection comes, and then runs the main thread's
 * waiting tasks until the callback has stored a response. The callbacks and the test share the
 * fixture's response and progress.
 */
#include "platform/device/web_client.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include "foundation/format.h"
#include "foundation/task.h"

namespace Vantrell {
namespace {

using namespace std::chrono_literals;

// Listens on this machine. Whoever connects waits until the test answers.
class Server {
public:
    Server() {
        // Keeps a proxy named in the environment from being put between the client and this
        // server.
        setenv("no_proxy", "*", 1);
        // Port 0 lets the system pick a free port, so the address is read back after bind to learn
        // which one it became.
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(_socket, reinterpret_cast<sockaddr*>(&address), size), 0);
        // From here on the system takes connections by itself, so a test may send before it calls
        // Answer.
        listen(_socket, 1);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        Host = Format("127.0.0.1:{0}", ntohs(address.sin_port));
    }
    ~Server() { close(_socket); }

    // Gives the request, which it reads up to its given ending.
    std::string Answer(std::string_view answer, std::string_view ending = "\r\n\r\n") {
        const int client = accept(_socket, nullptr, nullptr);
        std::string request;
        // Reading letter by letter stops exactly at the ending. It also stops if the client hangs
        // up.
        for (char letter; !request.ends_with(ending) && read(client, &letter, 1) == 1;) request += letter;
        send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
        close(client);
        return request;
    }

    std::string Host;

private:
    int _socket = socket(AF_INET, SOCK_STREAM, 0);
};

struct Web : testing::Test {
    void Send(HttpRequest request) {
        // Without this, Wait would return at once with the response to the previous request.
        response.reset();
        client->Send(
            std::move(request),
            [this, thread = std::this_thread::get_id()](HttpResponse answer) {
                EXPECT_EQ(std::this_thread::get_id(), thread);
                response = std::move(answer);
            },
            [this](float share) { progress.push_back(share); });
    }
    HttpRequest Get() const { return {HttpRequest::Verb::Get, "http://" + server.Host + "/file", {}, {}}; }
    HttpResponse Wait() {
        for (; !response; std::this_thread::sleep_for(1ms)) mainThread.RunWaiting();
        return *response;
    }

    TaskContext mainThread;
    Server server;
    std::optional<WebClient> client{std::in_place};
    std::optional<HttpResponse> response;
    std::vector<float> progress;
};

TEST_F(Web, APostSendsExactlyItsHeadersAndAStatusIsNoTransportError) {
    // The "!" occurs only at the very end, so Answer reads on past the headers through all 2001
    // bytes.
    const std::string body = std::string(2000, 'x') + "!";
    Send({HttpRequest::Verb::Post, "http://" + server.Host + "/a", {{"Content-Type", "application/json"}}, body});
    EXPECT_EQ(server.Answer("HTTP/1.1 503 Busy\r\nContent-Length: 5\r\n\r\nlater", "!"),
              "POST /a HTTP/1.1\r\nHost: " + server.Host +
                  "\r\nContent-Type: application/json\r\nContent-Length: 2001\r\n\r\n" + body);
    EXPECT_EQ(Wait().TransportError, "");
    EXPECT_EQ(response->Status, 503);
    EXPECT_EQ(response->Body, "later");
}

TEST_F(Web, AGetFollowsARedirectionAndTellsItsProgress) {
    Send(Get());
    // Answer takes one connection for each call, so the client is told to open a new one for the
    // redirected request.
    server.Answer("HTTP/1.1 302 Found\r\nLocation: /other\r\nConnection: close\r\nContent-Length: 0\r\n\r\n");
    EXPECT_THAT(server.Answer("HTTP/1.1 200 OK\r\nContent-Length: 100000\r\n\r\n" + std::string(100000, 'x')),
                testing::StartsWith("GET /other "));
    EXPECT_TRUE(Wait().IsOk());
    EXPECT_EQ(response->Body.size(), 100000u);
    ASSERT_GT(progress.size(), 1u);
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    EXPECT_EQ(progress.back(), 1);
}

TEST_F(Web, WhatIsNoWholeAnswerIsATransportError) {
    for (const char* answer : {"", "HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf",
                               "HTTP/1.1 200 OK\r\nContent-Length: 11\r\n\r\none too many",
                               "HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\nContent-Length: 0\r\n\r\n"}) {
        HttpRequest request = Get();
        request.LargestResponse = 10;
        Send(request);
        server.Answer(answer);
        EXPECT_NE(Wait().TransportError, "") << answer;
    }
    // Nobody answers this request or the next, so the client has to turn both down by itself.
    Send({HttpRequest::Verb::Get, "file:///etc/passwd", {}, {}});
    EXPECT_NE(Wait().TransportError, "");
    Send({HttpRequest::Verb::Get, Get().Url, {{"Name", "a\r\nOther: b"}}, {}});
    EXPECT_NE(Wait().TransportError, "");
}

TEST_F(Web, ASilentServerEndsInTheTimeOutOrWithTheClient) {
    HttpRequest request = Get();
    request.Timeout = 1s;
    Send(request);
    EXPECT_THAT(Wait().TransportError, testing::HasSubstr("Timeout"));

    Send(Get());
    // The callback still has to come after the client is gone, as Wait has no limit of its own.
    client.reset();
    EXPECT_NE(Wait().TransportError, "");
}

}  // namespace
}  // namespace Vantrell
