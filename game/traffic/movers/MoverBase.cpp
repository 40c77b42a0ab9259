#include "game/traffic/movers/MoverBase.h"

#include "game/traffic/movers/MoverManager.h"

namespace traffic {

COMPONENT_CODE(MoverBase)

void MoverBase::WhenEnabled() { MoverManager::Register(*this); }

void MoverBase::WhenDisabled() {
    MoverManager::Unregister(*this);
    ClearPath();
}

} // namespace traffic
