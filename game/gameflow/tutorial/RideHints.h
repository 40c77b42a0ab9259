#pragma once
// RideHints: what the guide explains on the rides after the first one: a sentence for each thing, when it matters for
// the first time, and never again. She speaks only while nothing else wants the driver's eyes; when something does, she
// leaves, and tries again later.

#include "game/gameflow/ride/RideSystem.h"

namespace ui {
class SimpleGuide;
}

namespace gameflow {

struct RideHint;

class RideHints : public RideSystem {
    COMPONENT(RideHints, RideSystem)

public:
    engine::Ref<ui::SimpleGuide> guide;
    FIELDS(guide)

protected:
    void Bind() override;
    void Tick() override;

private:
    void Listen();

    const RideHint* _said = nullptr; // what she is saying
    bool _isHidden = false;          // something else has her place, or waits for an answer
    double _quietSince = 0.0;        // game time
};

} // namespace gameflow
