#include "game/radio/RadioStationService.h"

#include "engine/core/Text.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/radio/RadioAnalytics.h"

using engine::IsBlank;
using engine::Trim;

namespace radio {

std::string RadioStationService::CleanName(const std::string& name) {
    return IsBlank(name) ? "Station" : std::string(Trim(name));
}

void RadioStationService::Add(const std::string& name, const std::string& url, const RadioController::OnAdded& onAdded,
                              const RadioController::OnError& onError) {
    const auto whenAdded = [url, onAdded](const Station& station) {
        StationsChanged.Raise();
        RadioAnalytics::LogStationChange("add", url, "");
        onAdded(station);
    };
    const auto whenNot = [url, onError](const std::string& problem) {
        RadioAnalytics::LogStationChange("add", url, IsBlank(url) ? "empty_url" : "validation_failed");
        onError(problem);
    };
    RadioController::Get()->AddStation(std::string(Trim(name)), url, whenAdded, whenNot);
}

bool RadioStationService::Edit(const std::string& id, const std::string& name, const std::string& url) {
    RadioStore& store = RadioController::Get()->GetStore();
    Station* station = store.Find(id);
    if (!station || IsBlank(url)) {
        RadioAnalytics::LogStationChange("edit", url, IsBlank(url) ? "empty_url" : "not_ready");
        return false;
    }
    station->Name = CleanName(name);
    station->Url = Trim(url);
    station->IsPlaylist = RadioController::IsPlaylistUrl(station->Url);
    store.Save();
    StationsChanged.Raise();
    RadioAnalytics::LogStationChange("edit", url, "");
    return true;
}

bool RadioStationService::Delete(const std::string& id) {
    const engine::Ref<RadioController> radio = RadioController::Get();
    const Station* station = radio->GetStore().Find(id);
    if (!station) {
        RadioAnalytics::LogStationChange("delete", "", "not_ready");
        return false;
    }
    const std::string url = station->Url;
    if (station == radio->GetCurrentStation() && !radio->GetCurrentTrack()) { // a song plays on
        radio->Stop();
    }
    radio->GetStore().RemoveStation(id);
    StationsChanged.Raise();
    RadioAnalytics::LogStationChange("delete", url, "");
    return true;
}

void RadioStationService::SetVolume(float volume01) {
    foundation::SettingsSaveData::Change(
        [=](foundation::SettingsSaveData& settings) { settings.radioVolume = volume01; });
    RadioAnalytics::MarkVolumeChanged();
}

} // namespace radio
