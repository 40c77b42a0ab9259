#pragma once
// TruckTypeIconInfo: how screens show a class of buses: its name, colour and picture.

#include "engine/assets/DataAsset.h"
#include "engine/maths/Color.h"
#include "engine/ui/Sprite.h"
#include "game/garage/VehicleIds.h"

#include <string>
#include <vector>

namespace garage {

struct TruckTypeSprite {
    BusType truckType = BusType::None;
    engine::Ref<engine::Sprite> truckTypeIcon;
    engine::Color truckTypeColor; // of the ground behind its buses
    std::string truckTypeName;
    RECORD(TruckTypeSprite, truckType, truckTypeIcon, truckTypeColor, truckTypeName)
};

class TruckTypeIconInfo : public engine::DataAsset {
    DATA_ASSET(TruckTypeIconInfo, DataAsset)

public:
    std::vector<TruckTypeSprite> truckTypeSprites;
    FIELDS(truckTypeSprites)

    // Throws for a class without a row.
    static const TruckTypeSprite& GetTruckTypeSprite(BusType type);
};

} // namespace garage
