#include "game/gameflow/ride/MarkedPlaces.h"

#include "engine/core/Time.h"
#include "game/facilities/stops/MapMark.h"
#include "game/gameflow/ride/GpsSystem.h"

using engine::Ref;
using facilities::MapMark;

namespace gameflow {

// One that has just come waits for its turn: as the crow flies it would seem to be the next.
static void HideUnmeasured() {
    for (const Ref<MapMark>& mark : MapMark::GetAll()) {
        if (mark->IsForHalts() && !mark->IsWayKnown()) {
            mark->SetWay(engine::infinity);
        }
    }
}

// One at a time, as that takes a look at all roads.
void MarkedPlaces::Measure(const GpsSystem& gps) {
    constexpr float interval = 0.25f; // seconds
    HideUnmeasured();
    _sinceLast += engine::Time::GetDelta();
    if (_sinceLast >= interval && !MapMark::GetAll().empty()) {
        _sinceLast = 0.0f;
        MeasureNext(gps);
    }
}

void MarkedPlaces::MeasureNext(const GpsSystem& gps) {
    const std::vector<Ref<MapMark>>& marks = MapMark::GetAll();
    MapMark& mark = *marks[++_next % marks.size()];
    if (mark.IsForHalts()) {
        mark.SetWay(gps.MeasureWay(mark.GetObject().GetParent()->GetPosition()));
    }
}

} // namespace gameflow
