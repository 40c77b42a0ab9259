#pragma once
// DetourGoal: where a detour leads: the nearest place of its kind that the bus gets to. The one that the driver has
// missed is remembered, as no way leads back there: he can be put back before it.

#include "game/gameflow/ride/DetourPart.h"
#include "game/gameflow/score/RideSoFar.h"

#include <optional>
#include <vector>

namespace gameflow {

class DetourPlaces;
class PumpVisit;

class DetourGoal : DetourPart {
public:
    DetourGoal(const RideSystem& system, const DetourPlaces& places, PumpVisit& pump)
        : DetourPart(system), _places(places), _pump(pump) {}

    void Set(DetourType kind); // None is nowhere
    DetourType GetKind() const { return _kind; }
    bool IsStation() const { return _kind == DetourType::FuelStation || _kind == DetourType::Wash; }

    // None until a tile with such a place has come.
    std::optional<engine::Vector3> Find();
    std::optional<engine::Vector3> Update();                                  // the way that he is shown follows it
    const std::optional<engine::Vector3>& GetPlace() const { return _place; } // as it was found last
    void ChoosePumpAgain();                                                   // he also wants a wash

    // Into its lane, and before the entry that he has just driven past, if there was one. True before a rest stop that
    // he had given up: it has to be planned again.
    bool PutBusBack();
    void GiveUpRestStop(); // he has passed it, and can still be put back before it

private:
    struct Missed {
        DetourType kind{};
        engine::Vector3 place;
        engine::Vector3 from; // where the bus was when that was noticed
    };

    float ChooseNearest(const std::vector<engine::Vector3>& places);
    void Prepare();
    bool CanGoBack() const;

    const DetourPlaces& _places;
    PumpVisit& _pump;
    DetourType _kind = DetourType::None;
    std::optional<engine::Vector3> _place;
    std::optional<Missed> _missed;
};

} // namespace gameflow
