#include "engine/net/WebDownload.h"

#include "engine/core/FrameBudget.h"
#include "engine/core/OwnThreads.h"
#include "engine/core/Workers.h"

#include <algorithm>
#include <chrono>

namespace engine {

WebDownload::WebDownload(WebRequest request)
    : _progress(request.progress),
      _answer(BeginInBackground([request = std::move(request)] { return request.Fetch(); }, RunOnOwnThread)) {}

WebDownload::~WebDownload() { _progress->isStopped = true; }

bool WebDownload::IsDone() const {
    // Without a player frames take no time, and thousands of them would pass before a server can answer.
    const std::chrono::milliseconds patience(FrameBudget::HasLimit() ? 0 : 5);
    return _answer.wait_for(patience) == std::future_status::ready;
}

float WebDownload::GetShare() const {
    const auto expected = static_cast<float>(_progress->expected);
    const float share = expected > 0.0f ? static_cast<float>(_progress->received) / expected : 0.0f;
    return std::min(share, 1.0f); // a packed answer is longer than the server said
}

} // namespace engine
