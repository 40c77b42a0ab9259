#pragma once
// IntersectionCoordinator: the middle of a junction, as a circle on the ground. Vehicles inside report themselves each
// frame, so that nobody enters who couldn't leave again, and signals wait until it is clear.

#include "engine/core/Object.h"
#include "engine/maths/Vector.h"

#include <map>
#include <memory>
#include <vector>

namespace traffic {

class IntersectionCoordinator final : public engine::Object {
public:
    IntersectionCoordinator(engine::Vector3 center, float radius) { SetBox(center, radius); }
    // Makes a junction's own, or moves it with those inside. A radius of 0 follows from the stop lines.
    static void Place(std::unique_ptr<IntersectionCoordinator>& own, engine::Vector3 center, float radius,
                      const std::vector<engine::Vector3>& stopLines);

    void SetBox(engine::Vector3 center, float radius); // 2 m at least
    engine::Vector3 GetCenter() const { return _center; }
    float GetRadius() const { return _radius; }
    bool Contains(engine::Vector3 place) const;

    // `now` is the game's clock.
    void Report(int vehicleId, engine::Vector3 position, float speed, double now);
    void Release(int vehicleId) { _occupants.erase(vehicleId); }
    void Expire(double now); // forgets those who vanished without a word

    // Without those who have stood there for so long that nobody should wait for them.
    int OtherOccupants(int selfId) const;
    // Whether somebody who stands, or nearly, is in the way to the exit.
    bool ExitBlocked(int selfId, engine::Vector3 from, engine::Vector3 exit) const;

private:
    struct Occupant {
        engine::Vector3 position;
        float speed = 0.0f;
        double stamp = 0.0;     // of the last report
        engine::Vector3 anchor; // where it stood still last
        double stillSince = 0.0;

        bool Stuck() const;
    };

    engine::Vector3 _center;
    float _radius = 2.0f;
    std::map<int, Occupant> _occupants; // by vehicle
};

// The radius of a box that reaches to the nearest of these stop lines, within reason.
float MeasureBox(engine::Vector3 center, const std::vector<engine::Vector3>& stopLines);

} // namespace traffic
