#pragma once
// GPSNavigationHelper: says at each junction with signals which way the route leads on, while the driver can still
// change lanes.
//
//   drive->gps->RegisterGPSUpdateReciver(&helper);
//   helper.OnNavigationHelp.Add(this, &Page::Show);

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "game/traffic/gps/GPSTypes.h"

namespace devtools {

GAME_ENUM(NavigationDirection, int, Left, Right, Forward, Uturn, None)

class GPSNavigationHelper : public engine::Component, public traffic::IGPSUpdateReciver {
    COMPONENT(GPSNavigationHelper, Component)

public:
    engine::Event<NavigationDirection> OnNavigationHelp; // once for each junction

    void OnGPSUpdate(const traffic::GPSInfoData& info) override;

private:
    int _lastStopLine = -1; // waypoint of the junction that was announced last
};

} // namespace devtools
