#pragma once
// DrivingRecord: writes down whom the bus of a ride touches and which red lights it passes, with what its driver saw
// just then: for whoever looks for the cause. Vehicles that bump into the standing bus are written down, too, but
// aren't its fault, and so are hard brakes and turns without an indicator, which passengers mind. Whom it touches is
// followed back for some seconds, as "x z" in metres to the right of and before the bus, and so is who made it brake.
// What made it stand for more than some seconds is told, too.
// It also knows how far the bus has reached over the edge of its road, and into the lanes of those who come along, how
// long it has stood with closed doors, and how close it has driven by somebody on foot who was on the road.

#include "engine/physics/Body.h"

#include <deque>
#include <map>
#include <string>

namespace devtools {

class DrivingRecord : public engine::Component {
    COMPONENT(DrivingRecord, Component)

public:
    static constexpr bool isOnePerObject = true;

    static DrivingRecord& Begin(); // of the ride's bus; goes on with the one that there is

    std::string Describe() const;

private:
    // The most of something, as metres by which it has reached out of its half of the road, and where.
    struct Reach {
        float most = 0.0f;
        engine::Vector3 place;
    };

    // What was around the bus.
    struct Moment {
        float speed = 0.0f;                    // m/s
        float wheels = 0.0f;                   // degrees to the right
        std::map<int, engine::Vector3> others; // in the bus's space, by their ids
    };

    void WhenCreated();
    void EachFrame();
    void Remember();
    void MeasureWait();
    void MeasurePeople();
    std::string DescribeApproach(int other) const;
    void Measure(engine::Vector3 corner);
    static void Note(Reach& reach, float metres, engine::Vector3 place);
    void WhenTouched(const engine::Contact& contact);
    void NoteRedLight() { Write("passed a red light", true); }
    void NoteHardBrake();
    void NoteMissedIndicator() { Write("turned without its indicator", false); }
    void NoteWrongIndicator() { Write("turned the other way than it indicated", false); }
    void Write(const std::string& what, bool isFault);

    std::map<int, double> _touched;          // when each was last, by the object's id
    int _faults = 0;                         // vehicles and people touched, and red lights passed, by the bus's fault
    Reach _overEdge;                         // to the left
    Reach _overMiddle;                       // to the right
    Reach _closestBy{-engine::infinity, {}}; // metres between the bus and him, as a negative number
    Reach _longestWait;                      // seconds
    float _waited = 0.0f;                    // so far
    std::string _heldUpBy;
    std::deque<Moment> _moments; // the newest last
    double _nextMoment = 0.0;    // game time
};

// "ride.record": begins one.
void AddDrivingRecordCommand();

} // namespace devtools
