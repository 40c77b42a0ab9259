#pragma once
// TripDetailsController: where a contract leads, and what the chosen bus has on board for its passengers.

#include "engine/ui/Controls.h"
#include "game/garage/VehicleIds.h"

#include <string>

namespace jobs {
struct JobLevelData;
}

namespace menus {

// An amenity: green with a check mark when the bus has it.
class AmenitiesUI : public engine::Component {
    COMPONENT(AmenitiesUI, Component)

public:
    static AmenitiesUI& Add(engine::SceneObject& list, garage::AmenityType type);
    void SetAmenityStatus(bool isAvailable);
    void SetShown(float share); // how much of it lies within its list

    engine::Ref<engine::Image> _amenityStatusImage;
    FIELDS(_amenityStatusImage)

private:
    float _strength = 1.0f;
};

class TripDetailsController : public engine::Component {
    COMPONENT(TripDetailsController, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    // The way stands in `bar`, the amenities in `place`, side by side.
    static TripDetailsController& Add(engine::SceneObject& bar, engine::SceneObject& place);

    void SetRoute(const jobs::JobLevelData& job);
    void CreateAmenityCards(const std::string& uniqueID); // none of a rented bus
    void ClearAmenitiesUI();

    Ref<engine::Label> originDestinationText;
    Ref<engine::Label> distanceText;
    Ref<engine::SceneObject> amenitiesUIParent;
    FIELDS(originDestinationText, distanceText, amenitiesUIParent)

private:
    void EachLateFrame(); // one that the edge would cut isn't shown
};

} // namespace menus
