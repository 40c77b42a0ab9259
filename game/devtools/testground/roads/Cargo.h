#pragma once
// Cargo: one of the loads that a lorry can carry. CargoSpwaner puts the one that is asked for onto it, and hides the
// others.

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace devtools {

GAME_ENUM(CargoTypeEnum, int, GrillCargo, OpenCargo, PetrolTanker, RecoveryVan, Tipper, TopClothCover,
          GarbageTruckCargo, ConcreteReadyMix, ACContainer, MilkTank, ClosedCargo, WaterTanker, Flatbed, Default, None,
          GrillCargoGas)

class Cargo : public engine::Component {
    COMPONENT(Cargo, Component)

public:
    CargoTypeEnum cargoTypeEnum = CargoTypeEnum::Default;
    FIELDS(cargoTypeEnum)

    bool IsMatching(CargoTypeEnum type) const { return type == cargoTypeEnum; }
};

class CargoSpwaner : public engine::Component {
    COMPONENT(CargoSpwaner, Component)

public:
    std::vector<engine::Ref<Cargo>> cargos;
    FIELDS(cargos)

    // The first one of this kind, upright at that place. Without one the lorry is empty.
    void Init(CargoTypeEnum type, engine::SceneObject& loadPoint);
    void SetAllCargoStatus(bool isShown);
};

} // namespace devtools
