#pragma once
// DeviceProfiles: how this device is treated, by the rules that came with the game or, since they were fetched, by
// newer ones. Decided once at the start: rules that arrive later count from the next one on.
//
//   if (profiles::DeviceProfiles::GetCurrent().Has("road_lite")) ...

#include "game/foundation/device/DeviceRules.h"

#include <optional>

namespace foundation::profiles {

GAME_ENUM(RuleSource, int, None, BuiltIn, Remote, Forced)

struct DeviceProfileResult {
    DeviceFacts Facts;
    DeviceProfileSpec Profile;
    std::string RuleId = "none";
    RuleSource Source = RuleSource::None;
    std::string Revision;
    std::vector<std::string> Overlays; // names of those that applied

    bool Has(std::string_view flag) const { return Profile.Has(flag); }
    std::string ToString() const;
};

// What the stored settings may add for developers.
struct ProfileOverrides {
    std::string forcedProfile = {};
    bool skipOverlays = false;
    std::vector<std::string> extraFlags = {};
};

class DeviceProfiles {
public:
    static inline std::optional<DeviceFacts> SimulatedFacts; // for tools and tests

    static const DeviceProfileResult& GetCurrent();
    static void ResetStatics() { s_current.reset(); }
    static void ResolveAtBoot() { GetCurrent(); }

    // Keeps the rules for the next start; a blank document or "{}" brings back those that came with the game. False
    // when there are none to keep.
    static bool StoreRemoteRules(std::string_view json);

    static DeviceProfileResult Resolve(const DeviceFacts& facts, const std::optional<DeviceRuleSet>& rules,
                                       RuleSource source, const ProfileOverrides& overrides = {});
    // Parted by commas, semicolons and blanks.
    static std::vector<std::string> ParseFlags(std::string_view text);

private:
    static DeviceProfileResult ResolveAndApply();

    static inline std::optional<DeviceProfileResult> s_current;
};

} // namespace foundation::profiles
