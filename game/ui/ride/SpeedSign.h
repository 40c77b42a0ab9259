#pragma once
// SpeedSign: the speed limit as it stands beside the road.

#include "engine/ui/Label.h"

namespace ui {

class SpeedSign : public engine::Component {
    COMPONENT(SpeedSign, Component)

public:
    int GetLimit() const { return _limit; }
    // In km/h; without one, which is 0, the sign is hidden.
    void SetLimit(int limit);

    engine::Ref<engine::Label> number;
    FIELDS(number, _limit)

private:
    int _limit = 0;
};

SpeedSign& AddSpeedSign(engine::SceneObject& parent, int limit, float size);

} // namespace ui
