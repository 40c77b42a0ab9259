#pragma once
// RadioCallbackLogger: writes into the log what the radio does and what was asked of it, once somebody switches it on.
// Errors are always written.

#include "engine/scene/Component.h"

#include <string>

namespace radio {

class RadioCallbackLogger : public engine::Component {
    COMPONENT(RadioCallbackLogger, Component)

public:
    bool logEnabled = false;
    std::string prefix = "[Radio]"; // of each line
    bool logStationChanged = true;
    bool logStateChanged = true;
    bool logNowPlaying = true;
    bool logErrors = true;
    bool logStationsChanged = true; // the list
    bool logCommands = true;

    FIELDS(logEnabled, prefix, logStationChanged, logStateChanged, logNowPlaying, logErrors, logStationsChanged,
           logCommands)

private:
    void WhenCreated();
    void Write(bool isWanted, const std::string& line) const;
};

} // namespace radio
