#pragma once
// LicenseInfo: the licences that there are for special cargo: the data asset "Career/Licences". LicenseSaveData: which
// of them the player has. Nobody sells one yet, and so they last as long as the game runs.

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/foundation/saving/SerializationCorvane.h"

#include <memory>
#include <vector>

namespace career {

GAME_ENUM(LicenseID, int, None, NonFlammableGas, FlammableLiquids, FlammableSolids, ToxicInfectiousSubstance,
          CorrosiveSubstance, Explosives, Fragile)

struct LicenseSaveItem {
    LicenseID licenseID = LicenseID::None;
    bool isBought = false;
    RECORD(LicenseSaveItem, licenseID, isBought)
};

struct LicenseSaveData {
    std::vector<LicenseSaveItem> licenseSaveItems;

    static LicenseSaveData& Instance();
    void AddLicense(LicenseID id);
    LicenseSaveItem* TryGetLicenseSaveData(LicenseID id); // null when it isn't listed
};

struct LicenseSO {
    LicenseID _licenseID = LicenseID::None;
    std::string _icon; // of ui::Icon
    RECORD(LicenseSO, _licenseID, _icon)
};

class LicenseInfo : public engine::DataAsset {
    DATA_ASSET(LicenseInfo, DataAsset)

public:
    std::vector<LicenseSO> _licenses;
    FIELDS(_licenses)

    static LicenseInfo& Get();
    void Initialize(); // each has its entry from now on
    const LicenseSO* TryGetLicense(LicenseID id) const;
};

} // namespace career
