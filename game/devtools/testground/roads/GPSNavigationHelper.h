#pragma once
// GPSNavigationHelper: says at each junction with signals which way the route leads on, while the driver can still
// change lanes.
//
//   drive->gps->RegisterGPSUpdateReciver(&helper);
//   helper.OnNavigationHelp.Add(this, &Page::Show);

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "game/traffic/gps/GPSTypes.h"
#include "game/traffic/graph/WaypointIds.h"

namespace devtools {

GAME_ENUM(NavigationDirection, int, Left, Right, Forward, Uturn, None)

class GPSNavigationHelper : public engine::Component, public traffic::IGPSUpdateReciver {
    COMPONENT(GPSNavigationHelper, Component)

public:
    // Once for each junction, and again when the route has changed there; None once he has passed it.
    engine::Event<NavigationDirection> OnNavigationHelp;

    void OnGPSUpdate(const traffic::GPSInfoData& info) override;

private:
    struct Junction { // waypoints, where the route comes to it and leaves it
        int stopLine = traffic::noWaypoint;
        int exit = traffic::noWaypoint;
        bool operator==(const Junction&) const = default;
    };
    static Junction FindNext(const traffic::GPSInfoData& info);

    Junction _told; // none when the last word was None
};

} // namespace devtools
