#include "game/world/dressing/LandmarkModifier.h"

#include "engine/maths/Flat.h"
#include "game/world/tiles/dressing/DressingModels.h"
#include "game/world/tiles/dressing/MovingThings.h"

namespace world {

using engine::Quaternion;
using engine::Vector3;

void LandmarkModifier::PlaceLandmark(const TileLandmark& landmark) {
    const auto known = _input.landmarks.find(landmark.kind);
    if (known == _input.landmarks.end()) {
        return;
    }
    if (landmark.kind == LandmarkKind::Ghats) {
        PlaceBank(known->second, landmark);
        return;
    }
    const Vector3 afloat{landmark.place.x, _plan.description.waters.front().level, landmark.place.y};
    engine::SceneObject& placed = _placer.Put(DressingModels::Get().Find(known->second).front(), afloat,
                                              Quaternion::Euler(0, landmark.turn, 0), landmark.scale);
    if (landmark.kind == LandmarkKind::Houseboat) {
        placed.AddComponent<Afloat>().turn = landmark.turn;
    }
}

// At the crest of the bank, wherever before it they are asked for.
void LandmarkModifier::PlaceBank(const std::string& path, const TileLandmark& landmark) {
    const Quaternion turn = Quaternion::Euler(0, landmark.turn, 0);
    const TileWater& river = _plan.description.waters.front();
    const float bank = -river.level / river.slope;
    Vector3 place{landmark.place.x, 0.05f, landmark.place.y};
    for (int i = 0; i < 100 && _plan.GetShoreDistance(FromAbove(place)) > bank; ++i) {
        place += turn * Vector3{0, 0, 0.5f};
    }
    _placer.Put(DressingModels::Get().Find(path).front(), place, turn);
    if (path == "Banks/Ghats") {
        for (const float x : {-24.0f, 24.0f}) { // on the bastions
            _placer.Put(DressingModels::Get().Find("Waysides/Pavilion").front(), place + turn * Vector3{x, 0.75f, 5.0f},
                        turn);
        }
    }
}

} // namespace world
