#pragma once
// RadioStationService: what screens ask of the radio: the list of stations, and changes to it, each of which is
// reported.

#include "game/radio/RadioController.h"

namespace radio {

class RadioStationService {
public:
    static inline engine::Event<> StationsChanged;

    static const std::vector<Station>& GetAll() { return RadioController::Get()->GetStations(); }

    // Only a station that can be heard is added.
    static void Add(const std::string& name, const std::string& url, const RadioController::OnAdded& onAdded,
                    const RadioController::OnError& onError);
    // It isn't tried out, and what plays goes on. False when there is no such station or no address.
    static bool Edit(const std::string& id, const std::string& name, const std::string& url);
    static bool Delete(const std::string& id); // and stops it if it plays

    static std::string CleanName(const std::string& name); // "Station" when it has none
    static void SetVolume(float volume01);                 // kept in the settings
};

} // namespace radio
