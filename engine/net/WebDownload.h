#pragma once
// WebDownload: a request whose answer is watched while it comes. It ends with this object, wherever it is by then.
//
//   const WebDownload file({.address = "https://...", .longestTime = 120.0});
//   while (!file.IsDone()) {
//       bar.SetFillAmount(file.GetShare());
//       co_await NextFrame();
//   }
//   Read(file.GetAnswer().body);

#include "engine/net/WebRequest.h"

#include <future>

namespace engine {

class WebDownload {
public:
    explicit WebDownload(WebRequest request);
    ~WebDownload();
    WebDownload(const WebDownload&) = delete;
    WebDownload& operator=(const WebDownload&) = delete;

    // Once a frame.
    bool IsDone() const;
    float GetShare() const; // 0..1; stays 0 while the server hasn't said how long the answer is
    std::size_t GetReceived() const { return _progress->received; }
    const WebAnswer& GetAnswer() const { return _answer.get(); } // waits until it is done

private:
    std::shared_ptr<WebProgress> _progress;
    std::shared_future<WebAnswer> _answer;
};

} // namespace engine
