#include "game/liveops/experiments/ExperimentReports.h"

#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/LiveOpsEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/device/RenderFeatureGate.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/services/remote/RemoteConfigReceiver.h"

#include <algorithm>
#include <array>

using engine::StoredSettings;
using services::RemoteConfigReceiver;

namespace liveops {

// These are no experiments.
static constexpr std::array<std::string_view, 7> pinnedLocallyKeys = {
    "quick_job_experiment_variant", "gps_arrow_navigation", "Vehicle_physics",     "bus_sell_option_enable",
    "intersitial_ads_ridecomplete", "max_quick_job_count",  "radio_system_enabled"};

// Switches that are asked before there can be remote values: what they say is kept for the next start.
static void KeepRenderGates() {
    bool isFestive = true;
    services::ABTestingManager::Instance().TryGetValue("zel_ff_festive_dressing_enabled", isFestive, true);
    StoredSettings::SetInt("zel_render_gate_zel_ff_festive_dressing_enabled", isFestive);
    foundation::RenderFeatureGate::ApplyRemote(
        [](std::string_view key) { return RemoteConfigReceiver::Get().TryGetText(std::string(key)).value_or(""); });
}

void ExperimentReports::Listen() {
    [[maybe_unused]] static const engine::Token listener = RemoteConfigReceiver::OnValuesReady.Add([] {
        KeepRenderGates();
        FireExperimentAssignedEvents();
    });
}

std::string ExperimentReports::SanitizeAnalyticsToken(const std::string& text) {
    std::string token = engine::ToLower(text);
    std::ranges::replace_if(token, [](char c) { return (c < 'a' || c > 'z') && (c < '0' || c > '9'); }, '_');
    const std::size_t first = token.find_first_not_of('_');
    return first == std::string::npos ? "unknown" : token.substr(first, token.find_last_not_of('_') - first + 1);
}

void ExperimentReports::FireExperimentAssignedEvents() {
    for (const auto& [key, value] : RemoteConfigReceiver::Get().GetAll()) {
        const bool isRemote = value.source == services::ValueSource::Remote;
        const std::string setting = "zel_exp_assignment_" + SanitizeAnalyticsToken(key);
        if (!isRemote || std::ranges::find(pinnedLocallyKeys, key) != pinnedLocallyKeys.end()) {
            StoredSettings::DeleteKey(setting); // it may have been one
            continue;
        }
        const std::string variant = value.text.empty() ? "false" : value.text;
        if (StoredSettings::GetText(setting) == variant) {
            continue;
        }
        StoredSettings::SetText(setting, variant);
        analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
            analytics::ExperimentAssignedEventArgs{.experimentId = key,
                                                   .variant = variant,
                                                   .flagType = key.starts_with("zel_ff_") ? "ff" : "ab",
                                                   .masterLevel = career::PlayerData::Instance()->gameLevel,
                                                   .sessionNumber = career::PlayerData::GetSessionNumber()});
    }
    StoredSettings::Save();
}

} // namespace liveops
