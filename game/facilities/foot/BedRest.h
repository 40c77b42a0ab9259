#pragma once
// BedRest: somebody on foot lies down on a bed near him, and gets up again. Meanwhile he goes nowhere else.

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "game/people/boarding/Trip.h"

namespace people {
class TripWalker;
}

namespace facilities {

class BedRest : public engine::Component {
    COMPONENT(BedRest, Component)

public:
    // Seen from the ground where one gets in; its z leads to the feet.
    static constexpr engine::Vector3 mattress{-0.78f, 0.53f, 0.0f};

    void LieDown(engine::SceneObject& bedside);
    void GetUp();

private:
    void WhenCreated();
    void WhenDisabled() { Finish(); }
    void EachFrame();
    people::Trip PlanWay() const;
    void SetFree(bool isFree); // to walk, and to step aside
    void Finish();

    engine::Ref<people::TripWalker> _walker;
    engine::Ref<engine::SceneObject> _bedside; // of the bed on which he lies, or will at once
    bool _hasSlept = false;                    // and gets up, or will at once
};

} // namespace facilities
