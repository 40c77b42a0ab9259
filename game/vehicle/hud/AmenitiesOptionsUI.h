#pragma once
// AmenitiesOptionsUI: the driver's switches for what the bus offers its passengers. Air conditioning has a place of its
// own beside the speed, and shows how warm it is inside; the others lie in the drawer. What the bus could have,
// and hasn't, has a lock on its switch. It sits beside HUDController.

#include "engine/scene/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/vehicle/passengers/Comfort.h"

#include <vector>

namespace engine {
class GridLayout;
}

namespace vehicle {

struct AmenitySwitch {
    AmenityType type = AmenityType::None;
    std::string name;
    engine::Ref<engine::Sprite> icon;
    bool isOn = false;
    bool isLocked = false; // not bought yet: a press says where
};

class AmenitiesOptionsUI : public engine::Component {
    COMPONENT(AmenitiesOptionsUI, Component)

public:
    engine::Ref<engine::SceneObject> _comfort; // the place of the air conditioning
    engine::Ref<engine::GridLayout> _content;  // the drawer
    engine::Ref<engine::Button> _opener;       // of the drawer
    engine::Event<AmenityType> OnAmenityButtonClicked;
    FIELDS(_comfort, _content, _opener, OnAmenityButtonClicked)

    // Once a ride.
    void Initialize(const std::vector<AmenitySwitch>& amenities);

private:
    struct Lamp {
        AmenityType type;
        engine::Ref<engine::Image> icon;
    };

    void WhenEnabled();
    void WhenDisabled();
    void AddClimateSwitch(const AmenitySwitch& amenity);
    void AddDrawerSwitch(const AmenitySwitch& amenity, int number);
    void Connect(engine::SceneObject& button, const AmenitySwitch& amenity);
    void ShowState(AmenityType type, bool isOn);
    void ShowTemperature(float celsius);
    void ShowComfort(CabinTemperatureStatus status);

    std::vector<Lamp> _amentiesCards;
    engine::Ref<engine::Label> _temperature;
};

} // namespace vehicle
