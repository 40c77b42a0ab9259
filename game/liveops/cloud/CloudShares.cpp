#include "game/liveops/cloud/CloudShares.h"

#include "engine/core/Crypto.h"
#include "engine/core/Files.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"

#include <algorithm>
#include <fcntl.h>
#include <sys/stat.h>

using engine::StoredSettings;

namespace liveops {

static constexpr const char* installationSetting = "cloud_installation";  // by which older versions make the name
static constexpr const char* originSetting = "cloud_installation_origin"; // the name, and the mark of its data folder

// When it was made: one that was copied with all that lies in it, to a new computer or from a backup, was made later.
// Where the disk doesn't tell, the device has to do.
static std::string GetFolderMark() {
    struct statx folder{};
    const bool isKnown = statx(AT_FDCWD, engine::Files::GetDataFolder().c_str(), 0, STATX_BTIME, &folder) == 0 &&
                         (folder.stx_mask & STATX_BTIME) != 0;
    return isKnown ? std::to_string(folder.stx_btime.tv_sec) + "." + std::to_string(folder.stx_btime.tv_nsec)
                   : engine::Device::GetUniqueId();
}

std::string GetInstallation() {
    if (!StoredSettings::HasKey(installationSetting)) {
        StoredSettings::SetText(installationSetting, engine::ToHex(engine::Crypto::RandomBytes(8)));
    }
    if (!StoredSettings::HasKey(originSetting)) {
        StoredSettings::SetText(originSetting, engine::Device::GetUniqueId().substr(0, 8) + "-" +
                                                   StoredSettings::GetText(installationSetting) + " " +
                                                   GetFolderMark());
    }
    const std::string origin = StoredSettings::GetText(originSetting);
    return origin.substr(0, origin.find(' '));
}

bool IsInstallationCopied() {
    return GetInstallation() + " " + GetFolderMark() != StoredSettings::GetText(originSetting);
}

void ForgetInstallation() {
    StoredSettings::DeleteKey(installationSetting);
    StoredSettings::DeleteKey(originSetting);
}

CloudShare* FindShare(CloudShares& shares, const std::string& installation) {
    const auto found = std::ranges::find(shares, installation, &CloudShare::installation);
    return found == shares.end() ? nullptr : &*found;
}

void SetShare(CloudShares& shares, CloudShare share) {
    std::erase_if(shares, [&share](const CloudShare& one) { return one.installation == share.installation; });
    shares.push_back(std::move(share));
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
