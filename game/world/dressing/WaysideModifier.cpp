#include "game/world/dressing/WaysideModifier.h"

#include "game/world/builders/waysides/Waysides.h"
#include "game/world/tiles/dressing/DressingModels.h"
#include "game/world/tiles/dressing/TileStock.h"

#include <algorithm>

namespace world {

void WaysideModifier::PlaceWayside(const WaysideSpot& spot) {
    const auto paths = _input.waysides.find(spot.kind);
    if (paths == _input.waysides.end() || paths->second.empty()) {
        return;
    }
    const std::string& path =
        spot.kind == WaysideKind::Small ? paths->second[_next++ % paths->second.size()] : _placer.Pick(paths->second);
    const bool isTemple = path.starts_with("Temples/"); // those of towns are small
    constexpr float templeScale = 2.6f;
    _placer.Put(_placer.Pick(DressingModels::Get().Find(path)), spot.position, spot.rotation,
                isTemple ? templeScale : 1.0f);
    if (path == "Walls/Canal") {
        EndCanal(spot);
    }
}

// Where no other piece goes on.
void WaysideModifier::EndCanal(const WaysideSpot& piece) {
    for (const float way : {-1.0f, 1.0f}) {
        const engine::Vector3 next = piece.position + piece.rotation * engine::Vector3{0, 0, way * wallPiece};
        const bool goesOn = std::ranges::any_of(_plan.waysides, [next](const WaysideSpot& other) {
            return other.kind == WaysideKind::Wall && Distance(other.position, next) < 0.5f * wallPiece;
        });
        if (!goesOn) {
            _placer.Put(DressingModels::Get().Find("Walls/Culvert").front(), (piece.position + next) * 0.5f,
                        piece.rotation * engine::Quaternion::Euler(0, way > 0 ? 0.0f : 180.0f, 0));
        }
    }
}

void WaysideModifier::PlaceShelter(const PlannedShelter& shelter) {
    constexpr engine::Vector3 onPavement{shelterOnPavement.x, footpathHeight, shelterOnPavement.y};
    _placer.PutRoof(DressingModels::Get().Find(_input.shelter).front(),
                    shelter.pavement + shelter.rotation * onPavement,
                    shelter.rotation * engine::Quaternion::Euler(0, 90, 0));
}

void WaysideModifier::PlaceTeaStall(const PropSpot& spot) {
    const ModelAsset& bench = DressingModels::Get().Find("Props/Bench").front();
    _placer.Put(TileStock::Get().lorryStall, spot.position, spot.rotation);
    _placer.Put(bench, spot.position + spot.rotation * engine::Vector3{-0.3f, 0, 2.5f}, spot.rotation);
}

} // namespace world
