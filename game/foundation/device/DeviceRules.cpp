#include "game/foundation/device/DeviceRules.h"

#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/Pattern.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"

#include <algorithm>
#include <optional>

using engine::EqualsIgnoringCase;
using engine::Format;
using engine::IsBlank;
using engine::Pattern;

namespace foundation::profiles {

namespace {

int ToNumber(const std::optional<std::string>& digits) {
    return engine::ParseNumber<int>(digits.value_or("")).value_or(0);
}

DevicePlatform FindPlatform(const std::string& system) {
    static const Pattern apple("^i(Pad)?OS");
    return system.find("Android") != std::string::npos ? DevicePlatform::Android
           : apple.IsIn(system)                        ? DevicePlatform::iOS
                                                       : DevicePlatform::Other;
}

// Whoever writes rules may think of plain text.
bool IsFound(const std::string& pattern, const std::string& text) {
    if (pattern.empty() || text.empty()) {
        return pattern.empty();
    }
    const Pattern search(pattern, true);
    return search.IsValid() ? search.IsIn(text)
                            : engine::ToLower(text).find(engine::ToLower(pattern)) != std::string::npos;
}

// A number that nobody knows is never below a limit.
bool IsWithin(int value, int least, int most) {
    return (least <= 0 || value >= least) && (most <= 0 || (value > 0 && value <= most));
}

} // namespace

// --- What the device is ---

DeviceFacts DeviceFacts::ReadCurrent() {
    static const Pattern androidLevel("API-(\\d+)");
    static const Pattern firstNumber("(\\d+)(?:\\.\\d+)*");
    const engine::DeviceFacts& device = engine::Device::Get();
    DeviceFacts facts;
    facts.platform = FindPlatform(device.system);
    const bool isAndroid = facts.platform == DevicePlatform::Android;
    facts.gpuName = device.graphicsName;
    facts.ParseGpu();
    facts.ramMB = device.memoryMegabytes;
    facts.osVersion = ToNumber((isAndroid ? androidLevel : firstNumber).FindGroup(device.system));
    facts.graphicsApi = device.graphicsApi;
    facts.soc = isAndroid ? device.processor : "";
    facts.deviceModel = device.model;
    facts.is32Bit = sizeof(void*) == 4;
    return facts;
}

void DeviceFacts::ParseGpu() {
    static const struct {
        Pattern pattern;
        GpuFamily family;
    } GpuPatterns[] = {{Pattern("Adreno\\D*(\\d+)", true), GpuFamily::Adreno},
                       {Pattern("Immortalis-?\\s*G?(\\d+)", true), GpuFamily::Immortalis},
                       {Pattern("Mali-?\\s*[GT]?(\\d+)", true), GpuFamily::Mali},
                       {Pattern("PowerVR\\D*?(\\d+)", true), GpuFamily::PowerVR},
                       {Pattern("Xclipse\\D*(\\d+)", true), GpuFamily::Xclipse},
                       {Pattern("Maleoon\\D*(\\d+)", true), GpuFamily::Maleoon},
                       {Pattern("^Apple M(\\d+)", true), GpuFamily::AppleM},
                       {Pattern("^Apple A(\\d+)", true), GpuFamily::Apple}};
    for (const auto& [pattern, family] : GpuPatterns) {
        if (const std::optional<std::string> model = pattern.FindGroup(gpuName)) {
            gpuFamily = family;
            gpuModel = ToNumber(model);
            return;
        }
    }
    const std::string lower = engine::ToLower(gpuName);
    gpuModel = 0;
    gpuFamily = lower.find("powervr") != std::string::npos ? GpuFamily::PowerVR
                : lower.starts_with("apple")               ? GpuFamily::Apple
                                                           : GpuFamily::Unknown;
}

std::string DeviceFacts::ToString() const {
    return Format("{0} gpu='{1}' ({2} {3}) ram={4}MB os={5} api={6} soc='{7}' model='{8}' bits={9}", platform, gpuName,
                  gpuFamily, gpuModel, ramMB, osVersion, graphicsApi, soc, deviceModel, is32Bit ? 32 : 64);
}

// --- Rules ---

bool DeviceRule::Matches(const DeviceFacts& facts) const {
    const bool isOldEnough = osMax <= 0 || facts.osVersion <= osMax; // also one that nobody knows
    return !disabled && (!is32Bit || facts.is32Bit) &&
           (family.empty() || EqualsIgnoringCase(family, engine::ToText(facts.gpuFamily))) &&
           IsWithin(facts.gpuModel, modelMin, modelMax) && IsWithin(facts.ramMB, ramMinMB, ramMaxMB) &&
           IsWithin(facts.osVersion, osMin, 0) && isOldEnough && IsFound(gpu, facts.gpuName) &&
           IsFound(api, facts.graphicsApi) && IsFound(soc, facts.soc) && IsFound(device, facts.deviceModel);
}

bool DeviceProfileSpec::HasLiteShaders() const { return EqualsIgnoringCase(shader, "lite"); }

bool DeviceProfileSpec::Has(std::string_view flag) const {
    return std::ranges::any_of(flags, [flag](const std::string& own) { return EqualsIgnoringCase(own, flag); });
}

DeviceProfileSpec DeviceProfileSpec::WithFlags(const std::vector<std::string>& extra) const {
    DeviceProfileSpec copy = *this;
    for (const std::string& flag : extra) {
        if (!flag.empty() && !copy.Has(flag)) {
            copy.flags.push_back(flag);
        }
    }
    return copy;
}

bool DeviceRuleSet::TryParse(std::string_view json, DeviceRuleSet& rules, std::string& error) {
    if (IsBlank(json)) {
        error = "empty";
        return false;
    }
    engine::Json document;
    DeviceRuleSet read;
    if (!engine::Json::TryParse(json, document, error) || !engine::FromJson(document, read, error) ||
        !read.Validate(error)) {
        return false;
    }
    rules = std::move(read);
    return true;
}

bool DeviceRuleSet::Validate(std::string& error) const {
    constexpr int known = 1;
    if (schema != known) {
        error = Format("schema {0}, expected {1}", schema, known);
    } else if (profiles.empty()) {
        error = "no profiles";
    } else if (!FindProfile(fallback)) {
        error = "fallback profile '" + fallback + "' is not defined";
    } else {
        for (const std::vector<DeviceRule>* rules : {&android, &ios}) {
            for (const DeviceRule& rule : *rules) {
                if (!FindProfile(rule.profile)) {
                    error = "rule '" + rule.id + "' uses undefined profile '" + rule.profile + "'";
                    return false;
                }
            }
        }
        return true;
    }
    return false;
}

const DeviceProfileSpec* DeviceRuleSet::FindProfile(std::string_view id) const {
    const auto found = std::ranges::find_if(
        profiles, [id](const DeviceProfileSpec& profile) { return EqualsIgnoringCase(profile.id, id); });
    return id.empty() || found == profiles.end() ? nullptr : &*found;
}

const std::vector<DeviceRule>* DeviceRuleSet::RulesFor(DevicePlatform platform) const {
    return platform == DevicePlatform::Android ? &android : platform == DevicePlatform::iOS ? &ios : nullptr;
}

const std::vector<DeviceOverlay>* DeviceRuleSet::OverlaysFor(DevicePlatform platform) const {
    return platform == DevicePlatform::Android ? &overlays.android
           : platform == DevicePlatform::iOS   ? &overlays.ios
                                               : nullptr;
}

} // namespace foundation::profiles
