// Requests to real web servers, each on a thread of its own. Certificates are always checked. A GET follows a few
// redirections, never from a secure address to an open one; a POST follows none.
#pragma once

#include <atomic>
#include <list>
#include <thread>

#include "foundation/services/http.h"

namespace Vantrell {

// What is still under way when it ends is cut off, with a transport error.
class WebClient final : public Http {
public:
    void Send(HttpRequest request, OnFinished onFinished, OnProgress onProgress) override;

private:
    struct Running {
        std::atomic<bool> IsOver = false;
        std::jthread Thread;
    };
    std::list<Running> _running;
};

}  // namespace Vantrell
