#include "engine/net/WebRequest.h"

#include "engine/core/OwnThreads.h"
#include "engine/net/HttpLibrary.h"
#include "engine/net/ReceivedBytes.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <exception>
#include <mutex>
#include <string_view>
#include <thread>

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;

// The library limits each read, and a server that sends a byte now and then would hold us for ever; nor does it count
// headers. This limits the whole, and ends it for whoever no longer wants the answer.
class Deadline {
public:
    Deadline(httplib::Client& client, Clock::time_point end, std::uint64_t mostBytes,
             const std::atomic<bool>& isStopped)
        : _thread([this, &client, end, mostBytes, &isStopped] {
              std::unique_lock lock(_mutex);
              while (!_isDone && !isStopped && !IsEnding() && Clock::now() < end && !_isTooMuch) {
                  _changed.wait_until(lock, std::min(end, Clock::now() + std::chrono::milliseconds(5)));
                  _isTooMuch = CountReceivedBytes(client.socket()) > mostBytes;
              }
              _isOver = !_isDone;
              while (!_isDone) { // it may only be about to connect
                  client.stop();
                  _changed.wait_for(lock, std::chrono::milliseconds(20));
              }
          }) {}

    ~Deadline() { End(); }

    // Whether it was over before the answer had come.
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
    bool IsTooMuch() const { return _isTooMuch; } // once it has ended

private:
    std::mutex _mutex;
    std::condition_variable _changed;
    bool _isDone = false;
    bool _isOver = false;
    bool _isTooMuch = false;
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

bool IsForward(int status) { return status >= 301 && status <= 308 && status != 304; }

// One page. When it leads to another one, `next` says to which.
WebAnswer FetchPage(const WebRequest& request, const std::string& address, Clock::time_point end, std::string& next) {
    constexpr std::uint64_t mostHeaders = 100'000; // bytes, with what encryption takes
    const std::size_t pathStart = FindPath(address);
    httplib::Client client(address.substr(0, pathStart));
    const bool isPage = address.starts_with("http://") || address.starts_with("https://");
    if (!isPage || !client.is_valid()) {
        return MakeProblem("\"" + address + "\" is no address of a page.");
    }
    std::string path = address.substr(pathStart, address.find('#') - pathStart);
    path = path.starts_with('/') ? path : "/" + path;
    const auto limit = std::chrono::ceil<std::chrono::milliseconds>(std::max(end - Clock::now(), Clock::duration()));
    client.set_connection_timeout(limit);
    client.set_read_timeout(limit);
    client.set_write_timeout(limit);

    std::string body;
    bool isTooLarge = false;
    const auto takeSome = [&](const char* data, std::size_t size) {
        isTooLarge = body.size() + size > request.largestBody;
        if (!isTooLarge) {
            body.append(data, size);
            request.progress->received = body.size();
        }
        return !isTooLarge && !request.progress->isStopped && Clock::now() < end;
    };
    const auto noteLength = [&](std::uint64_t, std::uint64_t length) {
        request.progress->expected = length;
        return true;
    };
    Deadline deadline(client, end, mostHeaders + request.largestBody + request.largestBody / 8,
                      request.progress->isStopped);
    const httplib::Result result = request.wantsBody ? client.Get(path, takeSome, noteLength) : client.Head(path);
    const bool isOver = deadline.End();
    if (request.progress->isStopped) {
        return MakeProblem("Nobody wants the answer any more.");
    }
    if (isTooLarge || deadline.IsTooMuch()) {
        return MakeProblem("The server sent more than " + std::to_string(request.largestBody) + " bytes.");
    }
    if (isOver || (!result && Clock::now() >= end)) {
        return MakeProblem("The server took too long.");
    }
    if (!result) {
        return MakeProblem("The server can't be reached (" + httplib::to_string(result.error()) + ").");
    }
    if (IsForward(result->status) && result->has_header("Location")) {
        next = ResolveLink(address, result->get_header_value("Location"));
    }
    if (result->status >= 400) {
        return MakeProblem("The server answered " + std::to_string(result->status) + ".", result->status);
    }
    return {.status = result->status, .body = std::move(body), .contentType = result->get_header_value("Content-Type")};
}

} // namespace

std::string ResolveLink(const std::string& page, const std::string& link) {
    const std::size_t pathStart = FindPath(page);
    if (link.starts_with("http://") || link.starts_with("https://")) {
        return link;
    }
    if (link.starts_with("//")) {
        return page.substr(0, page.find(':') + 1) + link;
    }
    if (link.starts_with('/')) {
        return page.substr(0, pathStart) + link;
    }
    const std::string path = page.substr(pathStart, page.find_first_of("?#", pathStart) - pathStart);
    std::string folder = path.empty() ? "/" : path.substr(0, path.rfind('/') + 1);
    std::string_view rest = link;
    while (rest.starts_with("./") || rest.starts_with("../")) { // not every server knows what these mean
        const bool isUp = rest[1] == '.';
        folder.resize(isUp && folder.size() > 1 ? folder.rfind('/', folder.size() - 2) + 1 : folder.size());
        rest.remove_prefix(isUp ? 3 : 2);
    }
    return page.substr(0, pathStart) + folder + std::string(rest);
}

WebAnswer WebRequest::Fetch() const try {
    constexpr int mostForwards = 10;
    const auto end = Clock::now() + std::chrono::milliseconds(static_cast<int>(longestTime * 1000.0));
    std::string page = address;
    for (int i = 0; i < mostForwards; ++i) { // each by a client of its own, so that all of them are limited
        std::string next;
        WebAnswer answer = FetchPage(*this, page, end, next);
        if (next.empty()) {
            return answer;
        }
        page = std::move(next);
    }
    return MakeProblem("The server leads in a circle.");
} catch (const std::exception&) { // the library throws for ports and schemes that it doesn't know
    return MakeProblem("\"" + address + "\" is no address of a page.");
}

} // namespace engine
