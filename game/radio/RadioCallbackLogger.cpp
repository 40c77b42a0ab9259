#include "game/radio/RadioCallbackLogger.h"

#include "engine/core/Format.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/radio/RadioController.h"
#include "game/radio/RadioStationService.h"

using engine::Format;
using foundation::GameDebug;

namespace radio {

COMPONENT_CODE(RadioCallbackLogger)

void RadioCallbackLogger::WhenCreated() {
    RadioController& radio = *GetComponent<RadioController>();
    radio.StationChanged.Add(this, [this](const Station& station) {
        Write(logStationChanged, Format("StationChanged -> '{0}'  url={1}", station.Name, station.Url));
    });
    radio.StateChanged.Add(this, [this](PlaybackState state) {
        Write(logStateChanged, Format("StateChanged -> {0}", engine::ToText(state)));
    });
    radio.NowPlayingChanged.Add(
        this, [this](const std::string& title) { Write(logNowPlaying, "NowPlayingChanged -> '" + title + "'"); });
    radio.CommandIssued.Add(this, [this](const std::string& command) { Write(logCommands, "CALL  " + command); });
    RadioStationService::StationsChanged.Add(this, [this, &radio] {
        Write(logStationsChanged, Format("StationsChanged -> {0} station(s) saved", radio.GetStations().size()));
    });
    radio.Error.Add(this, [this](const std::string& problem) {
        if (logErrors) {
            GameDebug::LogWarning(prefix + " Error -> " + problem);
        }
    });
}

void RadioCallbackLogger::Write(bool isWanted, const std::string& line) const {
    if (logEnabled && isWanted) {
        GameDebug::Log(prefix + " " + line);
    }
}

} // namespace radio
