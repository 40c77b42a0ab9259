#pragma once
// ShowRoomTruckCard: one model on the showroom's carousel: its picture, name and price, and what closes it.

#include "game/garage/catalogue/VehicleInfoSO.h"
#include "game/ui/buttons/CardButton.h"
#include "game/ui/ride/BusPicture.h"

namespace garage {
struct GarageSaveItem;
}

namespace menus {

class ShowRoomTruckCard : public engine::Component {
    COMPONENT(ShowRoomTruckCard, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static constexpr engine::Vector2 size{248.0f, 236.0f};

    // Puts its parts on the sample that all cards are copied from.
    static void Build(ui::CardButton& sample);

    void Show(const garage::VehicleSO& model);
    void HideDot() { _dot->SetActive(false); }

    garage::VehicleID truckID = garage::VehicleID::None;
    garage::BusType truckType = garage::BusType::None;

    Ref<engine::Image> _truckImage;
    Ref<engine::Image> _vehicleRarityImage; // the ground behind it, in the colour of its class
    Ref<engine::Label> _nameText;
    Ref<engine::Label> _priceText;
    Ref<ui::PlayerLevelLockUI> _playerLevelLockUI;
    Ref<engine::SceneObject> _dot; // of a model that he hasn't looked at yet
    FIELDS(truckID, truckType, _truckImage, _vehicleRarityImage, _nameText, _priceText, _playerLevelLockUI, _dot)
};

// For small pictures on paper: the second colour of a white bus.
engine::Color GetPicturePaint(const garage::VehicleSO& model);
engine::Color GetPicturePaint(const garage::GarageSaveItem& bus); // as the player has painted it

} // namespace menus
