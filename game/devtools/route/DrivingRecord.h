#pragma once
// DrivingRecord: writes down whom the bus of a ride touches and which red lights it passes, with what its driver saw
// just then: for whoever looks for the cause. Who bumps into a standing bus is written down, too, but isn't its fault.
// It also knows how far the bus has reached over the edge of its road, and into the lanes of those who come along.

#include "engine/physics/Body.h"

#include <map>
#include <string>

namespace devtools {

class DrivingRecord : public engine::Component {
    COMPONENT(DrivingRecord, Component)

public:
    static constexpr bool isOnePerObject = true;

    static DrivingRecord& Begin(); // of the ride's bus; goes on with the one that there is

    std::string Describe() const;
    int GetFaults() const { return _faults; } // vehicles and people touched, and red lights passed, by the bus's fault

private:
    // Metres by which it has reached out of its half of the road at most, and where.
    struct Reach {
        float most = 0.0f;
        engine::Vector3 place;
    };

    void WhenCreated();
    void EachFrame();
    void Measure(engine::Vector3 corner);
    static void Note(Reach& reach, float metres, engine::Vector3 place);
    void WhenTouched(const engine::Contact& contact);
    void NoteRedLight();
    void Write(const std::string& what, bool isFault);

    std::map<int, double> _touched; // when each was last, by the object's id
    int _faults = 0;
    Reach _overEdge;   // to the left
    Reach _overMiddle; // to the right
};

// "ride.record": begins one.
void AddDrivingRecordCommand();

} // namespace devtools
