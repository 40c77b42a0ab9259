#pragma once
// WebRequest: one question to a server. Size and time of the answer are limited, whatever the server does. It waits for
// the answer, so ask on another thread:
//
//   const WebAnswer answer = co_await OnOwnThread([] { return WebRequest{.address = "https://..."}.Fetch(); });
//   if (answer.IsGood()) { Read(answer.body); }

#include <atomic>
#include <cstddef>
#include <memory>
#include <string>

namespace engine {

struct WebAnswer {
    int status = 0;               // 0 when there was none
    std::string body = {};        // empty unless all of it came
    std::string contentType = {}; // "audio/x-mpegurl"
    std::string problem = {};     // one sentence, when there was no answer or one of failure

    bool IsGood() const { return problem.empty(); }
};

// How far an answer has come, for another thread, which may also end the request. WebDownload does both.
struct WebProgress {
    std::atomic<std::size_t> received = 0; // bytes of the body
    std::atomic<std::size_t> expected = 0; // 0 while the server hasn't said how many there are
    std::atomic<bool> isStopped = false;
};

struct WebRequest {
    std::string address; // http or https; forwards to others are followed
    bool wantsBody = true;
    double longestTime = 10.0; // seconds, for all of it
    std::size_t largestBody = 1'000'000;
    std::shared_ptr<WebProgress> progress = std::make_shared<WebProgress>();

    WebAnswer Fetch() const;
};

// Where a link leads that stands on this page: "next" on "http://a.example/list/first" is "http://a.example/list/next".
std::string ResolveLink(const std::string& page, const std::string& link);

} // namespace engine
