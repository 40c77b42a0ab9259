#include "game/ui/rewards/UIAnimationData.h"

#include "engine/core/Format.h"
#include "game/foundation/logging/GameDebug.h"

namespace ui {

DATA_ASSET_CODE(FlyAnimationEventSO)
COMPONENT_CODE(FlyAnimationListener)

void FlyAnimationListener::OnEventRaised(const UIAnimationData& request) {
    foundation::GameDebug::Log(
        engine::Format("FlyAnimationListener: {0} - {1} to {2}", request.id, request.startCount, request.endCount));
    response.Raise(request);
}

} // namespace ui
