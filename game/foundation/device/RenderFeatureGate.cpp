/*
 * Keeps remote on/off decisions in the stored settings and applies what the device profile demands
 * of drawing. ApplyRemote stores what was fetched, and Read finds it there later, at the next
 * start too. The switch of the draw batcher comes from the profile alone and lives in DrawList.
 */
#include "game/foundation/device/RenderFeatureGate.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "engine/render/DrawList.h"
#include "game/foundation/device/DeviceProfiles.h"

using engine::StoredSettings;
using foundation::profiles::DeviceProfiles;

namespace foundation {

static std::string GetKey(std::string_view key) { return "zel_render_gate_" + std::string(key); }

bool RenderFeatureGate::Read(std::string_view key, bool otherwise) {
    // The default counts only while no entry is stored; a stored number other than 1 means off.
    return StoredSettings::GetInt(GetKey(key), otherwise ? 1 : 0) == 1;
}

bool RenderFeatureGate::IsOnCrashingDevice() { return DeviceProfiles::GetCurrent().Has("road_lite"); }

void RenderFeatureGate::SetDrawBatcher(bool on) { engine::DrawList::gathersAlike = on; }

void RenderFeatureGate::ApplyDrawBatcherFlag() {
    const bool isOff = DeviceProfiles::GetCurrent().Has("draw_batcher_off");
    // Set in both cases, so a profile without the flag turns the batcher on again.
    SetDrawBatcher(!isOff);
    if (isOff) {
        engine::Log::Info("[RenderFeatureGate] draw batcher off (draw_batcher_off).");
    }
}

void RenderFeatureGate::ApplyRemote(const Values& valueOf) {
    Store("zel_ff_windshield_rain_enabled", valueOf);
    StoredSettings::Save();
    DeviceProfiles::StoreRemoteRules(valueOf("zel_device_profile_rules"));
}

void RenderFeatureGate::Store(std::string_view key, const Values& valueOf) {
    const std::string text = engine::ToLower(engine::Trim(valueOf(key)));
    if (text == "true" || text == "false") {
        StoredSettings::SetInt(GetKey(key), text == "true" ? 1 : 0);
    } else {
        // Empty or unknown text removes the earlier decision, and Read falls back to its caller's
        // default. " TRUE " still counts as true, since the text was trimmed and lowered.
        StoredSettings::DeleteKey(GetKey(key));
    }
}

void RenderFeatureGate::ReportProfileToCrashReporter(
    const std::function<void(std::string_view key, const std::string& value)>& setKey) {
    const profiles::DeviceProfileResult& device = DeviceProfiles::GetCurrent();
    setKey("device_profile", device.Profile.id);
    setKey("device_rule", engine::Format("{0}@{1}:{2}", device.RuleId, device.Source, device.Revision));
    setKey("device_gpu", device.Facts.gpuName);
    // Tells the state of the switch at this moment, so the profile's flag has to be applied before
    // this report.
    setKey("draw_batcher", engine::DrawList::gathersAlike ? "on" : "off");
}

} // namespace foundation
