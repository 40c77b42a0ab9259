#include "game/liveops/cloud/CloudShares.h"

#include "engine/core/Crypto.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"

#include <algorithm>

using engine::StoredSettings;

namespace liveops {

static constexpr const char* installationSetting = "cloud_installation";

std::string GetInstallation() {
    if (!StoredSettings::HasKey(installationSetting)) {
        StoredSettings::SetText(installationSetting, engine::ToHex(engine::Crypto::RandomBytes(8)));
        StoredSettings::Save();
    }
    return engine::Device::GetUniqueId().substr(0, 8) + "-" + StoredSettings::GetText(installationSetting);
}

void ForgetInstallation() { StoredSettings::DeleteKey(installationSetting); }

CloudShare* FindShare(CloudShares& shares, const std::string& installation) {
    const auto found = std::ranges::find(shares, installation, &CloudShare::installation);
    return found == shares.end() ? nullptr : &*found;
}

bool KnowsMore(const CloudShares& one, const CloudShares& other) {
    return std::ranges::any_of(one, [&](const CloudShare& share) {
        const auto known = std::ranges::find(other, share.installation, &CloudShare::installation);
        return known == other.end() || known->count < share.count;
    });
}

void LearnShares(CloudShares& known, const CloudShares& heard) {
    for (const CloudShare& share : heard) {
        CloudShare* last = FindShare(known, share.installation);
        if (!last) {
            known.push_back(share);
        } else if (last->count < share.count) {
            *last = share;
        }
    }
}

} // namespace liveops
