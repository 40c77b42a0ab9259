#include "game/foundation/device/DeviceProfiles.h"

#include "engine/assets/DataAsset.h"
#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "engine/render/ShaderValues.h"

#include <algorithm>

using engine::Log;
using engine::StoredSettings;

namespace foundation::profiles {

// The rules that come with the game: content/Devices/ProfileRules.json.
class DeviceProfileRules : public engine::DataAsset {
    DATA_ASSET(DeviceProfileRules, DataAsset)

public:
    DeviceRuleSet document;
    FIELDS(document)
};

DATA_ASSET_CODE(DeviceProfileRules)

namespace {

constexpr const char* remoteRules = "cv_device_rules_remote";

std::optional<DeviceRuleSet> LoadBuiltIn() {
    const engine::Ref<DeviceProfileRules> rules = engine::Resources::Load<DeviceProfileRules>("Devices/ProfileRules");
    std::string error;
    if (!rules) {
        return {};
    }
    if (!rules->document.Validate(error)) {
        Log::Error("[DeviceProfile] built-in rules are invalid: " + error);
        return {};
    }
    return rules->document;
}

DeviceProfileResult AddOverlays(DeviceProfileResult result, const DeviceRuleSet& rules,
                                const ProfileOverrides& overrides) {
    std::vector<std::string> flags;
    const std::vector<DeviceOverlay>* overlays = rules.OverlaysFor(result.Facts.platform);
    if (overlays && !overrides.skipOverlays) {
        for (const DeviceOverlay& overlay : *overlays) {
            if (overlay.Matches(result.Facts)) {
                result.Overlays.push_back(overlay.id.empty() ? "overlay" : overlay.id);
                flags.insert(flags.end(), overlay.flags.begin(), overlay.flags.end());
            }
        }
    }
    if (!overrides.extraFlags.empty()) {
        result.Overlays.emplace_back("pref-flags");
        flags.insert(flags.end(), overrides.extraFlags.begin(), overrides.extraFlags.end());
    }
    result.Profile = result.Profile.WithFlags(flags);
    return result;
}

} // namespace

std::string DeviceProfileResult::ToString() const {
    return engine::Format("profile={0} rule={1} overlays=[{2}] source={3} rev={4} shader={5} cap={6} flags=[{7}]",
                          Profile.id, RuleId, engine::Join(Overlays, ","), Source, Revision,
                          Profile.HasLiteShaders() ? "lite" : "full", Profile.qualityCap,
                          engine::Join(Profile.flags, ","));
}

const DeviceProfileResult& DeviceProfiles::GetCurrent() {
    if (!s_current) {
        s_current = ResolveAndApply();
    }
    return *s_current;
}

DeviceProfileResult DeviceProfiles::ResolveAndApply() {
    std::string error;
    DeviceRuleSet remote;
    const bool isRemote = DeviceRuleSet::TryParse(StoredSettings::GetText(remoteRules), remote, error);
    const std::optional<DeviceRuleSet> rules = isRemote ? std::optional(remote) : LoadBuiltIn();
    const RuleSource source = isRemote ? RuleSource::Remote : rules ? RuleSource::BuiltIn : RuleSource::None;
    const DeviceProfileResult result =
        Resolve(SimulatedFacts ? *SimulatedFacts : DeviceFacts::ReadCurrent(), rules, source,
                {.forcedProfile = StoredSettings::GetText("cv_device_profile_force"),
                 .skipOverlays = StoredSettings::GetInt("cv_device_profile_skip_overlays") == 1,
                 .extraFlags = ParseFlags(StoredSettings::GetText("cv_device_profile_extra_flags"))});
    engine::ShaderGlobals::SetKeyword("CV_SHADER_LITE", result.Profile.HasLiteShaders());
    Log::Info("[DeviceProfile] " + result.ToString() + " | " + result.Facts.ToString());
    return result;
}

DeviceProfileResult DeviceProfiles::Resolve(const DeviceFacts& facts, const std::optional<DeviceRuleSet>& rules,
                                            RuleSource source, const ProfileOverrides& overrides) {
    DeviceProfileResult result;
    result.Facts = facts;
    result.Profile.id = "default";
    if (!rules) {
        return result;
    }
    result.Revision = rules->revision;
    result.Source = source;
    if (const DeviceProfileSpec* forced = rules->FindProfile(overrides.forcedProfile)) {
        result.Profile = *forced;
        result.RuleId = "forced";
        result.Source = RuleSource::Forced;
        return AddOverlays(std::move(result), *rules, overrides);
    }
    const DeviceProfileSpec* profile = rules->FindProfile(rules->fallback);
    if (const std::vector<DeviceRule>* list = rules->RulesFor(facts.platform)) {
        const auto rule = std::ranges::find_if(*list, [&](const DeviceRule& candidate) {
            return candidate.Matches(facts) && rules->FindProfile(candidate.profile);
        });
        if (rule != list->end()) {
            profile = rules->FindProfile(rule->profile);
            result.RuleId = rule->id.empty() ? "none" : rule->id;
        }
    }
    result.Profile = profile ? *profile : result.Profile;
    return AddOverlays(std::move(result), *rules, overrides);
}

std::vector<std::string> DeviceProfiles::ParseFlags(std::string_view text) {
    std::vector<std::string> flags;
    for (const std::string& piece :
         engine::Split(engine::ReplaceAll(engine::ReplaceAll(std::string(text), ";", ","), " ", ","), ',')) {
        const std::string flag(engine::Trim(piece));
        if (!flag.empty() && std::ranges::find(flags, flag) == flags.end()) {
            flags.push_back(flag);
        }
    }
    return flags;
}

bool DeviceProfiles::StoreRemoteRules(std::string_view json) {
    if (engine::IsBlank(json) || engine::Trim(json) == "{}") {
        if (StoredSettings::HasKey(remoteRules)) {
            StoredSettings::DeleteKey(remoteRules);
            StoredSettings::Save();
        }
        return false;
    }
    DeviceRuleSet rules;
    std::string error;
    if (!DeviceRuleSet::TryParse(json, rules, error)) {
        Log::Warning("[DeviceProfile] remote rules ignored: " + error);
        return false;
    }
    if (StoredSettings::GetText(remoteRules) != json) {
        StoredSettings::SetText(remoteRules, json);
        StoredSettings::Save();
    }
    return true;
}

} // namespace foundation::profiles
