#pragma once
// TruckDetailsDisplayCard: what is to be known of a bus: its brand, class and seats, and bars that compare it with all
// others of the catalogue.

#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/ui/ride/Amounts.h"
#include "game/ui/widgets/AnimatedBars.h"

namespace menus {

class TruckDetailsDisplayCard : public engine::Component {
    COMPONENT(TruckDetailsDisplayCard, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    struct Bar {
        Ref<engine::Label> text;
        Ref<ui::AnimatedFillBar> fill;
        RECORD(Bar, text, fill)
    };

    static TruckDetailsDisplayCard& Add(engine::SceneObject& column);

    // A build with a part that isn't in its catalogue is logged, and the card stays as it was. Amenities are those that
    // the model comes with, or the player's bus has.
    void Open(const garage::VehicleBuildSaveData& build, const garage::GarageSaveItem* own = nullptr);

    Ref<engine::Label> _vehicleNameText;
    Ref<engine::Label> _busCoachText; // "Premium · AC semi sleeper"
    Ref<ui::StarRow> comfortFillBar;
    Ref<engine::Label> amenitiesCount; // "12 of 29"
    Bar _capacity;
    Bar _power;
    Bar _topSpeed;
    Bar _fuel;
    Bar _health;
    FIELDS(_vehicleNameText, _busCoachText, comfortFillBar, amenitiesCount, _capacity, _power, _topSpeed, _fuel,
           _health)

private:
    void ShowOnlyName(bool isOnlyName);
};

} // namespace menus
