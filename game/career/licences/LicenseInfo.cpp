/*
 * Looks up licences in the table and in the player's record, and fills the record so that each
 * licence of the table has an entry.
 */
#include "game/career/licences/LicenseInfo.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace career {

DATA_ASSET_CODE(LicenseInfo)

LicenseInfo& LicenseInfo::Get() { return *engine::Resources::Load<LicenseInfo>("Career/Licences"); }

void LicenseInfo::Initialize() {
    LicenseSaveData& record = LicenseSaveData::Instance();
    for (const LicenseSO& license : _licenses) {
        // Only missing ones are added, so a second call keeps isBought of those already there.
        if (!record.TryGetLicenseSaveData(license._licenseID)) {
            record.AddLicense(license._licenseID);
        }
    }
}

const LicenseSO* LicenseInfo::TryGetLicense(LicenseID id) const {
    const auto license = std::ranges::find(_licenses, id, &LicenseSO::_licenseID);
    return license != _licenses.end() ? &*license : nullptr;
}

LicenseSaveData& LicenseSaveData::Instance() {
    static LicenseSaveData record;
    return record;
}

// May move the entries in memory: a pointer got earlier from TryGetLicenseSaveData must not be
// used after it.
void LicenseSaveData::AddLicense(LicenseID id) { licenseSaveItems.push_back({.licenseID = id}); }

LicenseSaveItem* LicenseSaveData::TryGetLicenseSaveData(LicenseID id) {
    const auto item = std::ranges::find(licenseSaveItems, id, &LicenseSaveItem::licenseID);
    return item != licenseSaveItems.end() ? &*item : nullptr;
}

} // namespace career
