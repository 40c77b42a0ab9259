#include "engine/net/WebRequest.h"

#include "engine/core/OwnThreads.h"
#include "engine/net/HttpLibrary.h"

#include <chrono>
#include <condition_variable>
#include <exception>
#include <mutex>
#include <thread>

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;

// The library limits each read, and a server that sends a byte now and then would hold us for ever: this limits the
// whole, and ends it for who no longer wants the answer.
class Deadline {
public:
    Deadline(httplib::Client& client, Clock::time_point end, const std::atomic<bool>& isStopped)
        : _thread([this, &client, end, &isStopped] {
              std::unique_lock lock(_mutex);
              while (!_isDone && !isStopped && !IsEnding() && Clock::now() < end) {
                  _changed.wait_until(lock, std::min(end, Clock::now() + std::chrono::milliseconds(50)));
              }
              _isOver = !_isDone;
              while (!_isDone) { // it may be between two connections
                  client.stop();
                  _changed.wait_for(lock, std::chrono::milliseconds(20));
              }
          }) {}

    ~Deadline() { End(); }

    // Whether the time was up before.
    bool End() {
        {
            const std::scoped_lock lock(_mutex);
            _isDone = true;
        }
        _changed.notify_all();
        if (_thread.joinable()) {
            _thread.join();
        }
        return _isOver;
    }

private:
    std::mutex _mutex;
    std::condition_variable _changed;
    bool _isDone = false;
    bool _isOver = false;
    std::thread _thread; // the last one, as it uses the others
};

// "https://host:80/path?query" begins its path at the slash.
std::size_t FindPath(const std::string& address) {
    const std::size_t scheme = address.find("://");
    const std::size_t start = scheme == std::string::npos ? 0 : scheme + 3;
    return std::min(address.find_first_of("/?#", start), address.size());
}

WebAnswer MakeProblem(std::string sentence, int status = 0) {
    return {.status = status, .problem = std::move(sentence)};
}

} // namespace

WebAnswer WebRequest::Fetch() const try {
    const std::size_t pathStart = FindPath(address);
    httplib::Client client(address.substr(0, pathStart));
    const bool isPage = address.starts_with("http://") || address.starts_with("https://");
    if (!isPage || !client.is_valid()) {
        return MakeProblem("\"" + address + "\" is no address of a page.");
    }
    std::string path = address.substr(pathStart, address.find('#') - pathStart);
    path = path.starts_with('/') ? path : "/" + path;
    const auto limit = std::chrono::milliseconds(static_cast<int>(longestTime * 1000.0));
    client.set_connection_timeout(limit);
    client.set_read_timeout(limit);
    client.set_write_timeout(limit);
    client.set_follow_location(true);

    std::string body;
    bool isTooLarge = false;
    const auto end = Clock::now() + limit; // after a forward another client reads
    const auto takeSome = [&](const char* data, std::size_t size) {
        isTooLarge = body.size() + size > largestBody;
        if (!isTooLarge) {
            body.append(data, size);
            progress->received = body.size();
        }
        return !isTooLarge && !progress->isStopped && Clock::now() < end;
    };
    const auto noteLength = [this](std::uint64_t, std::uint64_t length) {
        progress->expected = length;
        return true;
    };
    Deadline deadline(client, end, progress->isStopped);
    const httplib::Result result = wantsBody ? client.Get(path, takeSome, noteLength) : client.Head(path);
    const bool isOver = deadline.End();
    if (progress->isStopped) {
        return MakeProblem("Nobody wants the answer any more.");
    }
    if (isOver || (!result && Clock::now() >= end)) {
        return MakeProblem("The server took too long.");
    }
    if (isTooLarge) {
        return MakeProblem("The server sent more than " + std::to_string(largestBody) + " bytes.");
    }
    if (!result) {
        return MakeProblem("The server can't be reached (" + httplib::to_string(result.error()) + ").");
    }
    if (result->status >= 400) {
        return MakeProblem("The server answered " + std::to_string(result->status) + ".", result->status);
    }
    return {.status = result->status, .body = std::move(body), .contentType = result->get_header_value("Content-Type")};
} catch (const std::exception&) { // the library throws for ports and schemes that it doesn't know
    return MakeProblem("\"" + address + "\" is no address of a page.");
}

} // namespace engine
