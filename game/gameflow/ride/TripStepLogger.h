#pragma once
// TripStepLogger: how far a ride has come, for the report of one that comes to nothing: the engine was on, the throttle
// pressed, the bus out of its depot, and in the yard of the last stand.

#include "engine/scene/Component.h"

namespace gameflow {

GAME_ENUM(TripOrderedLog, int, None, EngineStart, Accelerator_Pressed, Exited_Start_Factory, Entered_Dest_Factory)

class TripStepLogger : public engine::Component {
    COMPONENT(TripStepLogger, Component)

public:
    // Their gates tell when the bus comes.
    void CheckForStartFactoryOpenGate(const engine::SceneObject& depot);
    void CheckForDestFactoryOpenGate(const engine::SceneObject& stand);

private:
    void EachFrame();
    void LogEvent(TripOrderedLog step); // each once, and none that lies behind him

    TripOrderedLog _tripOrderedLog = TripOrderedLog::None;
};

} // namespace gameflow
