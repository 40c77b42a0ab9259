#pragma once
// StreamDecoder: turns a station or a file into sound, on the thread that calls it. Stations may be of any kind that is
// sent by http or https; what they send never opens a file. Lists of addresses lead to the first one that they name.

#include "engine/net/WebRequest.h"

#include <atomic>
#include <functional>
#include <memory>
#include <string>

namespace engine {
class AudioFeed;
}

namespace radio {

struct StreamRequest {
    std::string address;
    bool isStream = true;      // else it is a file on this machine, which the player chose
    bool isEndless = true;     // of a stream: a song on a page has an end
    double fromSecond = 0.0;   // of what has one
    double longestWait = 10.0; // seconds until it is open, and later without a sign of life
    std::shared_ptr<engine::WebProgress> progress = std::make_shared<engine::WebProgress>(); // where it can be stopped
};

struct StationCheck {
    std::string problem = {}; // in a sentence; none when sound would come
    std::string name = {};    // as the station calls itself; often it doesn't
};

class StreamDecoder {
public:
    // The title of what is sent, and at which second of the sound it begins.
    using TellTitle = std::function<void(double second, const std::string& title)>;

    // Until its end, or until it is told to stop. Returns what went wrong, in a sentence; nothing at a natural end.
    static std::string Play(const StreamRequest& request, engine::AudioFeed& feed, const TellTitle& tellTitle);
    // Whether sound would come from there.
    static StationCheck Check(const StreamRequest& request);

    // As broadcasters write them: one line of whole characters.
    static std::string CleanTitle(const std::string& title);
};

} // namespace radio
