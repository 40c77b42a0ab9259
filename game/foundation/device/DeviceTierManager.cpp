#include "game/foundation/device/DeviceTierManager.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Pattern.h"
#include "engine/core/ReadNumber.h"
#include "engine/device/Device.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <optional>
#include <span>

using engine::Device;
using engine::Format;
using engine::Pattern;

namespace foundation {

namespace {

using enum DeviceCategory;

// From this number on, up to that of the next step.
struct Step {
    int from;
    DeviceCategory category;
};

DeviceCategory Find(std::span<const Step> steps, int number) {
    const auto next = std::ranges::upper_bound(steps, number, {}, &Step::from);
    return next == steps.begin() ? steps.front().category : std::prev(next)->category;
}

constexpr Step byMemory[] = {{0, VeryLow}, {2560, Low}, {3840, Mid}, {5120, High}, {7168, Ultra}, {10240, Flagship}};
// On desktops a small graphics memory holds a machine down.
constexpr Step byGraphicsMemory[] = {{0, VeryLow}, {512, Low},    {1024, Mid},
                                     {2048, High}, {3072, Ultra}, {4096, Flagship}};

constexpr Step adreno[] = {{0, VeryLow}, {510, Low},  {540, Mid},   {600, Low},      {615, Mid},  {640, High},
                           {650, Ultra}, {700, High}, {725, Ultra}, {730, Flagship}, {800, High}, {820, Flagship}};
constexpr Step mali[] = {{0, VeryLow}, {52, Low},  {68, Mid},   {69, Low},   {76, Mid},
                         {77, High},   {100, Low}, {600, High}, {700, Ultra}};
constexpr Step xclipse[] = {{0, Ultra}, {900, Flagship}};
constexpr Step apple[] = {{0, Mid}, {12, High}, {14, Ultra}, {16, Flagship}};

std::optional<int> FindNumber(const Pattern& pattern, std::string_view name) {
    const std::optional<std::string> digits = pattern.FindGroup(name);
    if (!digits) {
        return {};
    }
    return engine::ParseNumber<int>(*digits).value_or(std::numeric_limits<int>::max()); // too large for one
}

// The four known families whose models have numbers.
std::optional<DeviceCategory> FindModel(std::string_view name) {
    static const struct {
        Pattern pattern;
        std::span<const Step> steps;
    } families[] = {{Pattern("Adreno\\D*(\\d{3})"), adreno},
                    {Pattern("Mali-G(\\d+)"), mali},
                    {Pattern("Xclipse\\D*(\\d{3})"), xclipse},
                    {Pattern("Apple A(\\d+)"), apple}};
    for (const auto& [pattern, steps] : families) {
        if (const std::optional<int> number = FindNumber(pattern, name)) {
            return Find(steps, *number);
        }
    }
    return {};
}

// Weak machines got too much from older versions. Once; what their owners choose afterwards stays.
QualityPreset ClampOldChoice(DeviceCategory category, QualityPreset preset) {
    const QualityPreset most = category == VeryLow ? QualityPreset::Low
                               : category == Low   ? QualityPreset::Mid
                                                   : QualityPreset::Ultra;
    return std::min(preset, most);
}

void SetPreset(GraphicsSaveData& graphics, QualityPreset preset) {
    graphics.Preset = preset;
    graphics.GraphicsType = static_cast<GraphicsType>(preset);
}

// Brings the record up to date. False when all was as it should be.
bool Reconcile(GraphicsSaveData& graphics, DeviceCategory category) {
    const GraphicsSaveData before = graphics;
    if (graphics.IsFirstTime) {
        SetPreset(graphics, DeviceTierManager::DefaultPresetFor(category));
        graphics.isShadowsOn = category > Mid;
        graphics.presetClamped = true;
        graphics.IsFirstTime = false;
    } else if (!graphics.migrated) {
        graphics.Preset = static_cast<QualityPreset>(graphics.GraphicsType);
    }
    graphics.migrated = true;
    graphics.SavedDeviceCategory = category;
    if (!graphics.presetClamped) {
        const QualityPreset clamped = ClampOldChoice(category, graphics.Preset);
        if (clamped != graphics.Preset) {
            engine::Log::Error(Format("[DeviceTierManager] clamped saved preset {0} -> {1} for {2}", graphics.Preset,
                                      clamped, category));
            SetPreset(graphics, clamped);
        }
        graphics.presetClamped = true;
    }
    if (const QualityPreset most = DeviceTierManager::MaxPresetFor(category); graphics.Preset > most) {
        SetPreset(graphics, most);
    }
    return before.Preset != graphics.Preset || before.SavedDeviceCategory != graphics.SavedDeviceCategory ||
           before.IsFirstTime != graphics.IsFirstTime || before.migrated != graphics.migrated ||
           before.presetClamped != graphics.presetClamped;
}

} // namespace

// --- What the machine can do ---

DeviceCategory DeviceTierManager::Classify(int ramMB, int vramMB, std::string_view gpuName) {
    const DeviceCategory category = Find(byMemory, ramMB);
    if (!Device::Get().isHandheld) {
        return vramMB > 0 ? std::min(category, Find(byGraphicsMemory, vramMB)) : category;
    }
    DeviceCategory known;
    return TryClassifyGpu(gpuName, known) ? std::min(category, known) : category;
}

bool DeviceTierManager::TryClassifyGpu(std::string_view name, DeviceCategory& category) {
    const auto has = [name](std::string_view part) { return name.find(part) != std::string_view::npos; };
    static const Pattern appleComputer("Apple M\\d");
    category = Mid;
    if (has("Immortalis") || appleComputer.IsIn(name)) { // some have the name of their family, too
        category = Flagship;
    } else if (const std::optional<DeviceCategory> found = FindModel(name)) {
        category = *found;
    } else if (name.starts_with("Mali-T")) {
        category = VeryLow;
    } else if (has("PowerVR")) {
        category = has("GE8") ? VeryLow : Low;
    } else {
        return false;
    }
    return true;
}

void DeviceTierManager::EnsureDetected() {
    if (!_detected) {
        const engine::DeviceFacts& device = Device::Get();
        _recommended = Classify(device.memoryMegabytes, device.graphicsMemoryMegabytes, device.graphicsName);
        _detected = true;
    }
}

DeviceCategory DeviceTierManager::GetRecommendedCategory() {
    EnsureDetected();
    return _recommended;
}

// --- What the player has ---

QualityPreset DeviceTierManager::MaxPresetFor(DeviceCategory category) {
    return category == VeryLow ? QualityPreset::Low : QualityPreset::Ultra;
}

QualityPreset DeviceTierManager::ClampPreset(DeviceCategory category, QualityPreset preset) {
    return std::min(preset, MaxPresetFor(category));
}

QualityPreset DeviceTierManager::DefaultPresetFor(DeviceCategory category) {
    switch (category) {
    case VeryLow:
        return QualityPreset::Low;
    case Ultra:
        return QualityPreset::High;
    case Flagship:
        return QualityPreset::Ultra;
    default:
        return QualityPreset::Mid;
    }
}

void DeviceTierManager::RefreshCurrent() {
    _currentCategory = GetRecommendedCategory();
    _currentPreset = DefaultPresetFor(_currentCategory);
    _hasCurrent = true;
    try {
        GraphicsSaveData graphics = SettingsSaveData::Instance()->graphicsSaveData;
        if (Reconcile(graphics, _currentCategory)) {
            SettingsSaveData::Change([&](SettingsSaveData& settings) { settings.graphicsSaveData = graphics; });
        }
        _currentPreset = graphics.Preset;
    } catch (const std::exception& error) {
        GameDebug::LogWarning(Format("[DeviceTierManager] Could not read saved tier ({0}); using {1}/{2}.",
                                     error.what(), _currentCategory, _currentPreset));
    }
}

DeviceCategory DeviceTierManager::GetCurrentCategory() {
    if (!_hasCurrent) {
        RefreshCurrent();
    }
    return _currentCategory;
}

QualityPreset DeviceTierManager::GetCurrentPreset() {
    GetCurrentCategory();
    return _currentPreset;
}

void DeviceTierManager::OnPresetChanged(QualityPreset preset) {
    _currentPreset = ClampPreset(GetCurrentCategory(), preset);
}

std::string DeviceTierManager::Describe() {
    const engine::DeviceFacts& device = Device::Get();
    return Format("RAM={0}MB VRAM={1}MB GPU={2} cores={3} | category={4} preset={5} index={6} targetFps={7}",
                  device.memoryMegabytes, device.graphicsMemoryMegabytes, device.graphicsName, device.processorCount,
                  GetRecommendedCategory(), GetCurrentPreset(), GetCurrentQualityLevelIndex(),
                  TargetFpsFor(GetCurrentCategory()));
}

void DeviceTierManager::Init() {
    _detected = _hasCurrent = false;
    [[maybe_unused]] static const engine::Token listener = SettingsSaveData::OnChanged.Add(
        [](const SettingsSaveData& settings) { OnPresetChanged(settings.graphicsSaveData.Preset); });
    RefreshCurrent();
    engine::Log::Info("[DeviceTierManager] " + Describe());
}

} // namespace foundation
