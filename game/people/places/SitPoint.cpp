#include "game/people/places/SitPoint.h"

#include "game/people/figures/Motions.h"

namespace people {

COMPONENT_CODE(SitPoint)

engine::Vector3 SitPoint::GetTargetPosition() const {
    return GetObject().GetPosition() + GetObject().GetForward() * seatDepth;
}

} // namespace people
