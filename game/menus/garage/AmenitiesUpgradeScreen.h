#pragma once
// AmenitiesUpgradeScreen: what one of the player's buses offers its passengers, and what he can add to it.
//
//   controller->UpdateScreen(amenitiesScreen, ScreenParameter::OpenExclusive().SetData(
//                                                 AmenitiesScreenParameters{bus->truckID, bus->uniqueID}));

#include "engine/ui/Controls.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/garage/VehicleIds.h"
#include "game/jobs/AmenitiesSO.h"
#include "game/ui/Theme.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

namespace menus {

inline constexpr ui::ScreenName amenitiesScreen{"Amenities"};

struct AmenitiesScreenParameters {
    garage::VehicleID vehicleID = garage::VehicleID::None;
    std::string uniqueID;                                   // none to see what the model comes with
    garage::AmenityType wanted = garage::AmenityType::None; // stands first, for whoever comes to buy it
};

class AmenitiesUpgradeScreen : public ui::CanvasScreen {
    COMPONENT(AmenitiesUpgradeScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    // How reports call the kind of an amenity.
    static std::string GetAmenityAnalyticsCategory(garage::AmenityType type);

    engine::Ref<engine::Label> _heading;
    engine::Ref<engine::SceneObject> _rows;
    FIELDS(_heading, _rows)

protected:
    void OnOpenStart() override;

private:
    void Initialize();
    void AddOffer(const ui::ListRow& row, garage::AmenityType type, const career::ItemBuyValueData& price);
    void Buy(garage::AmenityType type, engine::SceneObject& rowEnd);

    AmenitiesScreenParameters _bus;
};

} // namespace menus
