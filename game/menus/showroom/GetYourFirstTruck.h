#pragma once
// GetYourFirstTruck: what a player without a bus is offered: simple models for one ride, each for some advertisements,
// and the way to the showroom.

#include "engine/ui/Controls.h"
#include "game/garage/VehicleIds.h"
#include "game/services/ads/WatchAdButtons.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

namespace menus {

std::string TellOfLendersShare(); // before he rents a bus, here or in the showroom

// One of the models, with a button that shows the next advertisement.
class RentTruckBtn : public engine::Component {
    COMPONENT(RentTruckBtn, Component)

public:
    garage::VehicleID truckID = garage::VehicleID::None;
    engine::Ref<engine::Image> photo;
    engine::Ref<engine::Label> adCountText; // "1/2 watched"
    engine::Ref<services::WatchAdButtonArray> button;
    FIELDS(truckID, photo, adCountText, button)

    void Refresh();
};

class GetYourFirstTruck : public ui::CanvasScreen {
    COMPONENT(GetYourFirstTruck, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    std::vector<engine::Ref<RentTruckBtn>> rentTruckBtns;
    engine::Ref<engine::Button> gotoShowroombtn;
    FIELDS(rentTruckBtns, gotoShowroombtn)

protected:
    void OnInit() override;
    void OnOpenStart() override;

private:
    void AdWatched(RentTruckBtn& offer);
};

} // namespace menus
