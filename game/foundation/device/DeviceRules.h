#pragma once
// DeviceRuleSet: a document that says how single kinds of devices are treated: of all rules for a platform the first
// one that matches the device names its profile. It comes with the game, or from afar.
//
//   {"fallback": "default",
//    "profiles": [{"id": "default"}, {"id": "old", "shader": "lite", "flags": ["low_ram_budget"]}],
//    "android": [{"id": "weak cards", "family": "Adreno", "modelMax": 510, "profile": "old"}]}

#include "engine/core/Enum.h"
#include "engine/core/Fields.h"

#include <string>
#include <string_view>
#include <vector>

namespace foundation::profiles {

GAME_ENUM(DevicePlatform, int, Other, Android, iOS)
GAME_ENUM(GpuFamily, int, Unknown, Adreno, Mali, Immortalis, PowerVR, Xclipse, Maleoon, Apple, AppleM)

// What rules ask about. Numbers are 0 when nobody knows them.
struct DeviceFacts {
    DevicePlatform platform = DevicePlatform::Other;
    std::string gpuName;
    GpuFamily gpuFamily = GpuFamily::Unknown;
    int gpuModel = 0;
    int ramMB = 0;
    int osVersion = 0; // on Android the level of its interface
    std::string graphicsApi;
    std::string soc; // the chip that holds it all
    std::string deviceModel;
    bool is32Bit = false;

    static DeviceFacts ReadCurrent();
    void ParseGpu(); // family and model, from the name
    std::string ToString() const;
};

// Texts are searched for as regular expressions; empty texts and numbers up to 0 ask nothing.
struct DeviceRule {
    std::string id;
    std::string note;
    bool disabled = false;
    std::string family;
    std::string gpu;
    int modelMin = 0;
    int modelMax = 0;
    int ramMinMB = 0;
    int ramMaxMB = 0;
    int osMin = 0;
    int osMax = 0;
    std::string api;
    std::string soc;
    std::string device;
    bool is32Bit = false;
    std::string profile;
    RECORD(DeviceRule, id, note, disabled, family, gpu, modelMin, modelMax, ramMinMB, ramMaxMB, osMin, osMax, api, soc,
           device, is32Bit, profile)

    bool Matches(const DeviceFacts& facts) const;
};

// Adds its flags to whatever profile a device has.
struct DeviceOverlay : DeviceRule {
    std::vector<std::string> flags;
    RECORD(DeviceOverlay, id, note, disabled, family, gpu, modelMin, modelMax, ramMinMB, ramMaxMB, osMin, osMax, api,
           soc, device, is32Bit, profile, flags)
};

struct DeviceOverlaySet {
    std::vector<DeviceOverlay> android;
    std::vector<DeviceOverlay> ios;
    RECORD(DeviceOverlaySet, android, ios)
};

struct DeviceProfileSpec {
    std::string id;
    std::string note;
    std::string shader; // "lite" or the full ones
    std::string qualityCap;
    std::vector<std::string> flags;
    RECORD(DeviceProfileSpec, id, note, shader, qualityCap, flags)

    bool HasLiteShaders() const;
    bool Has(std::string_view flag) const;
    // A copy with those that it doesn't have yet.
    DeviceProfileSpec WithFlags(const std::vector<std::string>& extra) const;
};

struct DeviceRuleSet {
    int schema = 1;
    std::string revision;
    std::string fallback = "default";
    std::vector<DeviceRule> android;
    std::vector<DeviceRule> ios;
    std::vector<DeviceProfileSpec> profiles;
    DeviceOverlaySet overlays;
    RECORD(DeviceRuleSet, schema, revision, fallback, android, ios, profiles, overlays)

    // `rules` stays as it was when this is false.
    static bool TryParse(std::string_view json, DeviceRuleSet& rules, std::string& error);
    bool Validate(std::string& error) const;

    const DeviceProfileSpec* FindProfile(std::string_view id) const; // null for none
    const std::vector<DeviceRule>* RulesFor(DevicePlatform platform) const;
    const std::vector<DeviceOverlay>* OverlaysFor(DevicePlatform platform) const;
};

} // namespace foundation::profiles
