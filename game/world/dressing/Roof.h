#pragma once
// Roof: keeps the rain off what lies below it, and tells cameras what hangs over their way.

#include "engine/maths/Shapes.h"
#include "engine/scene/Component.h"

#include <vector>

namespace world {

class Roof : public engine::Component {
    COMPONENT(Roof, Component)

public:
    engine::Bounds bounds; // with all that is dry, in its object's space
    bool isOpen = false;   // as a gantry: it rains through
    bool isHigh = false;   // cameras pass below it all the same, as below all that is closed
    FIELDS(bounds, isOpen, isHigh)

    static const std::vector<engine::Ref<Roof>>& GetAll(); // of all tiles that are there
    static bool IsAbove(engine::Vector3 place);            // any of them
    static bool KeepsDry(engine::Vector3 place);           // one that isn't open
    // One that buses pass below, unlike that of a platform; or only one below which cameras follow them.
    static engine::Ref<Roof> FindHigh(engine::Vector3 place, bool keepsCamerasLow);

    // While somebody looks down, those that buses pass below aren't drawn, nor are their shadows. Open ones hide
    // little.
    static void HideHigh(bool isHidden);

private:
    bool LetsBusesPass() const;
    void Draw();
    bool Covers(engine::Vector3 place) const;
    void WhenEnabled();
    void WhenDisabled();
};

} // namespace world
