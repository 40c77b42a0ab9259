/*
 * Makes its tick group from the asset's fields when first asked, at the latest on loading. The
 * setters write both the field and the group, so that a group made later starts alike.
 */
#include "game/foundation/time/TickGroupAsset.h"

#include <algorithm>

namespace foundation {

DATA_ASSET_CODE(TickGroupAsset)

TickGroup& TickGroupAsset::GetTickGroup() {
    if (!_tickGroup) {
        _tickGroup = std::make_unique<TickGroup>(GetGroupParams());
    }
    return *_tickGroup;
}

void TickGroupAsset::SetInterval(float seconds) {
    interval = std::max(seconds, 0.0f);
    GetTickGroup().Interval = interval;
}

void TickGroupAsset::SetEnabled(bool isEnabled) {
    enabled = isEnabled;
    GetTickGroup().Enabled = isEnabled;
}

void TickGroupAsset::SetRealTime(bool isRealTime) {
    realTime = isRealTime;
    GetTickGroup().RealTime = isRealTime;
}

} // namespace foundation
