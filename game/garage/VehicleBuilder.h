#pragma once
// VehicleBuilder: puts the bus that somebody asks for into the scene: one to drive, or one to look at.
//
//   VehicleBuildSaveData build = model->GenerateBaseTruck();      // or that of a bus from the player's garage
//   VehicleBuilderInput input = TruckResourcePathManager::GenerateTruckBuilderInput(build);
//   input.shouldRemoveVehicleController = true;                   // only to look at
//   VehicleBuilder& builder = yard.AddComponent<VehicleBuilder>();
//   builder.Build(input);
//   SceneObject& bus = *builder.GetLoadedTruck();
//
// A bus that was built stays, hidden, and is shown when it is asked for again.

#include "engine/scene/Component.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/GarageInfo.h"
#include "game/world/builders/BusAssembly.h"

#include <map>
#include <optional>
#include <string>

namespace garage {

class TruckResourcePathManager {
public:
    // The stages of a bus, chassis first. Parts that aren't in their catalogues are left out.
    static VehicleBuilderInput GenerateTruckBuilderInput(const VehicleBuildSaveData& build);
};

class VehicleBuilder : public engine::Component {
    COMPONENT(VehicleBuilder, Component)

public:
    // Buses stand below it; without one, below the builder itself.
    engine::Ref<engine::SceneObject> pointToBuildTruck;
    FIELDS(pointToBuildTruck)

    // Without an outfit it is as it leaves the factory. False, with a line in the log, when the input has no chassis
    // that exists; the bus before then stays.
    bool Build(const VehicleBuilderInput& input, const std::optional<BusOutfit>& outfit = {});

    // One to look at that is in no catalogue. Its design has a name that no other has.
    void Build(const world::BusDesign& design, const BusOutfit& outfit);

    // The root of the bus that was built last; none before. One to drive has a PlayerVehicleManager there.
    engine::Ref<engine::SceneObject> GetLoadedTruck() const { return _bus.root; }
    // With its shape: where the driver's eyes, the doors and the seats are.
    const world::Bus& GetLoadedBus() const { return _bus; }

    // Another outfit for it, at once.
    void Wear(const BusOutfit& outfit);
    const BusOutfit& GetOutfit() const { return _outfit; }

    void Clear(); // hides it

private:
    engine::SceneObject& GetPoint() const;
    const world::Bus& GetOrBuild(const VehicleSO& model, bool isToDrive);
    void Show(const world::Bus& bus, const BusOutfit& outfit);

    std::map<std::string, world::Bus> _built; // by model, and whether it can be driven
    world::Bus _bus;
    BusOutfit _outfit; // that the bus wears
};

} // namespace garage
