#include "game/people/places/SitPoint.h"

#include "game/people/figures/Motions.h"

namespace people {

COMPONENT_CODE(SlotPoint)
COMPONENT_CODE(SitPoint)
COMPONENT_CODE(WanderPoint)

engine::Vector3 SitPoint::GetTargetPosition() const {
    return GetObject().GetPosition() + GetObject().GetForward() * seatDepth;
}

} // namespace people
