/*
 * Sends each HTTP request on a thread of its own with libcurl and brings progress and answer back
 * to the thread that called Send. There a Transfer sets up the request, runs it until it ends or
 * is told to stop, and collects the body. Failures come back as a text in the response with status
 * 0, not as exceptions. A status such as 404 is an answer like any other.
 */
#include "platform/device/web_client.h"

#include <curl/curl.h>
#include <memory>

#include "foundation/task.h"

namespace Vantrell {

namespace {

constexpr long ConnectSeconds = 30;
constexpr long SilentSeconds = 60;  // a request without a time-out of its own ends after so long without a byte
constexpr long MostRedirections = 5;

class Transfer {
public:
    Transfer(const HttpRequest& request, std::function<void(float)> onProgress)
        : _request(request), _onProgress(std::move(onProgress)) {}

    HttpResponse Run(std::stop_token stop) {
        for (const auto& [name, value] : _request.Headers) {
            // A line break inside a name or value would begin another header, so the request fails
            // before anything is sent.
            if ((name + value).find_first_of("\r\n") != std::string::npos) return {"a header has a line break", 0, {}};
            // To curl, "Name:" with nothing behind it means to leave the header out. "Name;" sends
            // it with an empty value.
            AddHeader(value.empty() ? name + ";" : name + ": " + value);
        }
        // An empty line takes back what would be sent unasked.
        for (const char* unasked : {"Accept:", "Content-Type:", "Expect:"}) AddHeader(unasked);
        SetOptions();

        const CURLcode result = Perform(stop);
        // This is asked first, because curl itself would report the stop in Receive just as a
        // failed write.
        if (_isTooLong) return {"the answer is too long", 0, {}};
        if (result != CURLE_OK) return {curl_easy_strerror(result), 0, {}};
        long status = 0;
        curl_easy_getinfo(_transfer.get(), CURLINFO_RESPONSE_CODE, &status);
        return {{}, static_cast<int>(status), std::move(_body)};
    }

private:
    // curl_slist_append returns the head of the list, so the pointer is released before the call
    // and owned again after it.
    void AddHeader(const std::string& line) { _headers.reset(curl_slist_append(_headers.release(), line.c_str())); }

    // A time-out of 0 means no limit to curl. Only then does the low speed limit apply, which ends
    // a transfer that stays below one byte a second for SilentSeconds; otherwise a limit of 0
    // turns that check off.
    void SetOptions() {
        const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(_transfer.get(), option, value); };
        set(CURLOPT_URL, _request.Url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_HTTPHEADER, _headers.get());
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_TIMEOUT, static_cast<long>(_request.Timeout.count()));
        set(CURLOPT_CONNECTTIMEOUT, ConnectSeconds);
        set(CURLOPT_LOW_SPEED_LIMIT, _request.Timeout.count() == 0 ? 1L : 0L);
        set(CURLOPT_LOW_SPEED_TIME, SilentSeconds);
        set(CURLOPT_WRITEFUNCTION, &Receive);
        set(CURLOPT_WRITEDATA, this);
        // curl doesn't copy the body, so the request must outlive the transfer, and the explicit
        // size lets it contain zero bytes. Only the other requests follow redirections, and one
        // that began with https can't be led to plain http.
        if (_request.Method == HttpRequest::Verb::Post) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.Body.size()));
            set(CURLOPT_POSTFIELDS, _request.Body.data());
        } else {
            set(CURLOPT_FOLLOWLOCATION, 1L);
            set(CURLOPT_MAXREDIRS, MostRedirections);
            set(CURLOPT_REDIR_PROTOCOLS_STR, _request.Url.starts_with("http:") ? "http,https" : "https");
        }
    }

    CURLcode Perform(std::stop_token stop) {
        const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> loop(curl_multi_init(), curl_multi_cleanup);
        // A stop wakes the poll below at once, so its 1000 milliseconds are no delay for whoever
        // cancels. Declared after the loop, this is gone before the loop is cleaned up.
        const std::stop_callback wake(stop, [&] { curl_multi_wakeup(loop.get()); });
        curl_multi_add_handle(loop.get(), _transfer.get());
        int running = 0;
        while (curl_multi_perform(loop.get(), &running) == CURLM_OK && running > 0 && !stop.stop_requested()) {
            curl_multi_poll(loop.get(), nullptr, 0, 1000, nullptr);
        }
        const CURLMsg* end = curl_multi_info_read(loop.get(), &running);
        // A transfer that was stopped has left no message and counts as aborted. The result is
        // copied here because the message doesn't survive the removal of the handle.
        const CURLcode result = end ? end->data.result : CURLE_ABORTED_BY_CALLBACK;
        curl_multi_remove_handle(loop.get(), _transfer.get());
        return result;
    }

    static size_t Receive(char* bytes, size_t, size_t count, void* transfer) {
        Transfer& self = *static_cast<Transfer*>(transfer);
        self._isTooLong = self._body.size() + count > self._request.LargestResponse;
        // Any number other than count makes curl end the transfer. With a limit of 1000, 900 bytes
        // held and 200 arriving, nothing of the 200 is kept.
        if (self._isTooLong) return 0;
        self._body.append(bytes, count);

        curl_off_t length = -1;
        curl_easy_getinfo(self._transfer.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        // 512 of 2048 bytes give 25, told as 0.25. While the length is unknown, curl says -1 and
        // the share stays 0. Progress is told only when the whole percent changes, so small pieces
        // don't flood the main thread.
        const int percent = length > 0 ? static_cast<int>(std::ssize(self._body) * 100 / length) : 0;
        if (std::exchange(self._toldPercent, percent) != percent) self._onProgress(static_cast<float>(percent) / 100);
        return count;
    }

    const HttpRequest& _request;
    std::function<void(float)> _onProgress;
    // The list is declared before the handle that uses it, so it is freed after it.
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> _headers{nullptr, curl_slist_free_all};
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> _transfer{curl_easy_init(), curl_easy_cleanup};
    std::string _body;
    bool _isTooLong = false;
    int _toldPercent = 0;
};

struct Callbacks {
    Http::OnFinished OnFinished;
    Http::OnProgress OnProgress;
};

}  // namespace

void WebClient::Send(HttpRequest request, OnFinished onFinished, OnProgress onProgress) {
    // The static makes this happen once, before the first thread uses curl.
    [[maybe_unused]] static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    // Removing an entry joins its thread, which has nothing left to do once IsOver is set.
    _running.remove_if([](const Running& running) { return running.IsOver.load(); });

    Running& running = _running.emplace_back();
    // The context is taken here, on the caller's thread, and not inside the new one. The thread
    // keeps a reference to its entry, so entries must not move while others come and go.
    running.Thread = std::jthread([&running, request = std::move(request), toMainThread = TaskContext::OfThisThread(),
                                   callbacks = std::make_shared<Callbacks>(Callbacks{
                                       std::move(onFinished), std::move(onProgress)})](std::stop_token stop) mutable {
        const auto tell = [&](float share) {
            if (callbacks->OnProgress) toMainThread([callbacks, share] { callbacks->OnProgress(share); });
        };
        HttpResponse response = Transfer(request, tell).Run(stop);
        // Moved, so that what the callbacks hold is also let go on the main thread.
        toMainThread([callbacks = std::move(callbacks), response = std::move(response)]() mutable {
            callbacks->OnFinished(std::move(response));
        });
        // This has to stay last, since from here on the next Send may remove the entry.
        running.IsOver = true;
    });
}

}  // namespace Vantrell
