/*
 * Finds the places of one kind of marker among those enabled at the moment, nearest first. Of two
 * equally far ones, the one enabled earlier comes first.
 */
#include "game/traffic/gps/GPSMarker.h"

#include <algorithm>

namespace traffic {

using engine::Vector3;

COMPONENT_CODE(GPSMarker)

std::vector<Vector3> GPSMarker::FindPlaces(GPSMarkerType type, Vector3 from) {
    std::vector<Vector3> places;
    for (const engine::Ref<GPSMarker>& marker : _all) {
        if (marker->markerType == type) {
            places.push_back(marker->GetObject().GetPosition());
        }
    }
    std::ranges::stable_sort(places, {}, [from](Vector3 place) { return Distance(place, from); });
    return places;
}

} // namespace traffic
