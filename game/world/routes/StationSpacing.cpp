/*
 * Measures along a tile's first road where its fuel stations are met, and carries the distance
 * since the last one from tile to tile. DoesSuit only asks; Pass moves the count on, so it has to
 * be called once for each tile that is really laid, in riding order.
 */
#include "game/world/routes/StationSpacing.h"

#include "game/world/routes/TerrainMergeDirectionsHelper.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileCurve.h"

#include <algorithm>
#include <map>

namespace world {

static float GetLength(const TileDescription& tile) {
    // Measured once, at the first call, for the whole catalogue; a tile that isn't in it makes
    // at() throw.
    static const std::map<TerrainPrefabID, float> lengths = [] {
        std::map<TerrainPrefabID, float> measured;
        for (const TileDescription& each : GetTileCatalogue()) {
            measured[each.id] = each.roads.empty() ? 0.0f : TileCurve(each.roads.front().course).GetLength();
        }
        return measured;
    }();
    return lengths.at(tile.id);
}

std::pair<float, float> StationSpacing::Find(const TileDescription& tile, int rotation, TerrainMergeDirection entry) {
    using Helper = TerrainMergeDirectionsHelper;
    const engine::Vector2 begin = tile.roads.front().course.front().place;
    const TerrainMergeDirection side = Helper::GetDirectionFromVector({begin.x, 0, begin.y});
    const bool isForward = Helper::RotateTerrainMergeDirection(side, rotation / 90) == entry;
    const float length = GetLength(tile);
    // Without a station `first` stays at the full length and `last` at 0, so callers test `last`.
    float first = length, last = 0.0f;
    for (const TileForecourt& court : tile.forecourts) {
        if (court.kind == ForecourtKind::FuelStation) {
            // A negative middle counts from the end of the road: -300 on 1000 m is 700, or 300 for
            // a ride that comes from the other end.
            const float at = court.middle + (court.middle < 0 ? length : 0.0f);
            const float met = isForward ? at : length - at;
            first = std::min(first, met);
            last = std::max(last, met);
        }
    }
    return {first, last};
}

// A tank lasts for thirty tiles.
bool StationSpacing::DoesSuit(const TileDescription& tile, int rotation, TerrainMergeDirection entry) const {
    constexpr float nearest = 900.0f, farthest = 3500.0f; // metres
    const auto [first, last] = Find(tile, rotation, entry);
    // With 500 m behind it, a station 300 m into the tile is refused (800) and one at 500 m is
    // accepted (1000). Tiles without a station pass until the sum reaches 3500; one with a station
    // has no upper limit.
    return last > 0 ? _sinceLast + first > nearest : _sinceLast + GetLength(tile) < farthest;
}

void StationSpacing::Pass(const TileDescription& tile, int rotation, TerrainMergeDirection entry) {
    const float last = Find(tile, rotation, entry).second;
    _sinceLast = last > 0 ? GetLength(tile) - last : _sinceLast + GetLength(tile);
}

} // namespace world
