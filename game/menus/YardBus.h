#pragma once
// YardBus: the bus that stands in the company's yard: the player's own, or while he has none, one that others lend him.

#include "game/garage/VehicleBuilder.h"

#include "engine/scene/Routine.h"
#include "game/vehicle/CameraAngles.h"

#include <string>

namespace menus {

class YardBus : public engine::Component {
    COMPONENT(YardBus, Component)

public:
    using RequiredComponents = engine::ComponentList<garage::VehicleBuilder>;

    // After another one was bought or chosen.
    void Show();
    // The player's bus with this id, or the one that he rents when it is empty.
    void Show(const std::string& uniqueID);
    // Any bus, as long as a screen is about it.
    void Show(const garage::VehicleBuildSaveData& build, const std::optional<garage::BusOutfit>& outfit = {});

    // It comes onto its place and sounds its horn: over when it stands there.
    engine::Routine RollIn();
    void PlaySound(const std::string& path);

    // Where it is seen from in the garage: the cabin, and its parts.
    vehicle::CameraAngles& GetCameraAngles();

    static std::string GetName(); // as the player calls it

private:
    void WhenCreated();
    void WhenStarted() { Show(); }
    void ShowDirt(const std::string& uniqueID); // none is clean
};

} // namespace menus
