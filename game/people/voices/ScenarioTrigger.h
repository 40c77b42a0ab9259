#pragma once
// ScenarioTrigger: a place on the way that passengers talk about when the player's bus comes by, once for each time
// that it is loaded. What they say stands in the ReactionPack, under the same id.

#include "engine/physics/Collider.h"
#include "engine/scene/Component.h"

#include <string>

namespace people {

class ScenarioTrigger : public engine::Component {
    COMPONENT(ScenarioTrigger, Component)

public:
    std::string scenarioID;
    FIELDS(scenarioID)

    // Toll plazas, weighbridges and hill towns have one from now on.
    static void Register();

private:
    void WhenTriggerEntered(engine::Collider& other);
};

} // namespace people
