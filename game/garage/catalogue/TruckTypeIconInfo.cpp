#include "game/garage/catalogue/TruckTypeIconInfo.h"

#include "engine/assets/Resources.h"
#include "game/garage/catalogue/Rows.h"

#include <stdexcept>

namespace garage {

DATA_ASSET_CODE(TruckTypeIconInfo)

const TruckTypeSprite& TruckTypeIconInfo::GetTruckTypeSprite(BusType type) {
    const auto& rows = engine::Resources::Load<TruckTypeIconInfo>("Garage/Classes")->truckTypeSprites;
    const TruckTypeSprite* row = Find(rows, &TruckTypeSprite::truckType, type);
    if (!row) {
        throw std::invalid_argument("no looks for the class " + std::string(engine::ToText(type)));
    }
    return *row;
}

} // namespace garage
