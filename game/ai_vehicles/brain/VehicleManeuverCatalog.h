#pragma once
// VehicleManeuverCatalog: the longer manoeuvres of AI vehicles, most wanted first, and what has to hold for each. The
// driving itself is done by the driver's mind, VehicleContext.

#include "game/foundation/ai/IAIAction.h"

#include <memory>
#include <vector>

namespace ai_vehicles {

class VehicleContext;

// Carries the driver's mind in the context of its manoeuvres.
class VehicleAIElement : public foundation::AbstractAIElement {
public:
    VehicleAIElement(foundation::AIContext& context, VehicleContext& vehicle)
        : AbstractAIElement(context), Vehicle(&vehicle) {}
    void Reset() override {}

    VehicleContext* Vehicle;
};

// A condition that a driver's mind answers with yes or no.
class VehicleConsideration : public foundation::Consideration {
public:
    static VehicleContext* TryVehicle(const foundation::AIContext& context); // null for none
};

class VehicleManeuver : public foundation::IAIAction {
public:
    explicit VehicleManeuver(engine::Ref<foundation::UtilityActionDefinition> definition) : _definition(definition) {}
    virtual ~VehicleManeuver() = default;

    bool IsEnabled() const override { return true; }
    engine::Ref<foundation::UtilityActionDefinition> GetActionDefinition() const override { return _definition; }
    void Initialize(foundation::AIContext& context) override;

protected:
    VehicleContext* _vehicle = nullptr;

private:
    engine::Ref<foundation::UtilityActionDefinition> _definition;
};

class VehicleManeuverCatalog {
public:
    // A set for one vehicle. All sets share their definitions.
    static std::vector<std::unique_ptr<VehicleManeuver>> CreateActions();
};

} // namespace ai_vehicles
