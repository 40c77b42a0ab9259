#pragma once
// WhoIsAhead: who or what is before the bumper, or about to come there, and whether he drives on.

#include "game/gameflow/driver/LinesAhead.h"
#include "game/gameflow/driver/PlaceBesideLane.h"

namespace engine {
class Body;
class Collider;
} // namespace engine

namespace people {
class UtilityPedestrian;
}

namespace gameflow {

class WhoIsAhead {
public:
    struct Lead {
        float distance = engine::infinity; // metres along the way
        float speed = 0.0f;                // m/s
        bool isFixed = false;              // it will never drive on
        engine::Ref<engine::SceneObject> who;
    };

    WhoIsAhead(const OwnBus& bus, const PlaceBesideLane& place, const LinesAhead& lines)
        : _bus(bus), _place(place), _lines(lines) {}

    void Look();                    // each frame,
    void LookAway() { _lead = {}; } // or this, while it follows its own way past everybody
    const Lead& GetLead() const { return _lead; }
    bool IsLeadOfTraffic() const; // he drives a vehicle
    // A bus at its stop, or a lorry that has broken down. Others wait for somebody before them, a line or a free road.
    bool DoesLeadHalt() const;
    // So close before its nose that one doesn't see him from behind it. Who comes along beside it can be seen.
    bool IsLeadHidden() const;

    // The first one before a bus that drives so far beside its lane.
    Lead Find(float aside, float reach) const;
    // Somebody beside the lane who is coming over into it.
    bool CutsIn(const engine::Body& other) const;
    // How much closer than to a wall the bus may plan to come to whoever drives on meanwhile; less than 0 if he stands.
    static float GetRoomBehind(float speed);

private:
    engine::Ref<engine::Collider> FindSomebody(engine::Vector3 place, engine::Vector3 way, float length) const;
    bool CanLetIn(float ahead) const;
    bool WalksIntoWay(const people::UtilityPedestrian& person, engine::Vector3 place, engine::Vector3 way) const;

    const OwnBus& _bus;
    const PlaceBesideLane& _place;
    const LinesAhead& _lines;
    Lead _lead;
};

} // namespace gameflow
