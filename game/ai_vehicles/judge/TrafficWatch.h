#pragma once
// TrafficWatch: follows all vehicles of the scene with a TrafficJudge and prints a line of JSON each minute of game
// time, and one about each person who is hit, each red light that is run, and each vehicle that is stuck or squeezes
// past. Vehicles are all bodies on the layer AIVehicle, and the player's bus.
//
//   TrafficWatch& watch = TrafficWatch::Begin(60);
//   watch.GetJudge().GetFigures().FindFaults()

#include "engine/physics/Body.h"
#include "game/ai_vehicles/judge/TrafficJudge.h"

namespace ai_vehicles {

class TrafficWatch : public engine::Component {
    COMPONENT(TrafficWatch, Component)

public:
    static constexpr int executionOrder = 30000; // after all who drive

    static TrafficWatch& Begin(int wantedVehicles);

    TrafficJudge& GetJudge() { return _judge; }
    bool printsFigures = true;
    FIELDS(printsFigures)

private:
    friend class ContactWitness;

    struct Watched {
        engine::Ref<engine::Body> body;
        engine::Vector3 middle; // of its colliders, in its own space
        float halfLength = 2.0f;
        float halfWidth = 0.85f;
        bool isPlayer = false;
        bool isTowed = false;
        bool isSeen = false;
    };

    void EachPhysicsStep();
    void FindVehicles();
    void LookFromBus();
    void FindPeople();
    void WatchPeople(double now);
    void PrintFault(const RoadUser& vehicle, const char* what) const;
    void FindStopLines();
    void PrintFigures(double now);

    TrafficJudge _judge;
    std::vector<Watched> _vehicles;
    std::vector<RoadUser> _users;
    std::vector<engine::Ref<engine::Body>> _people;
    std::vector<Walker> _walkers;
    std::vector<StopLine> _lines;
    double _lookedAt = -1;
    double _printedAt = -1;
};

// Tells the watch what its vehicle runs into.
class ContactWitness : public engine::Component {
    COMPONENT(ContactWitness, Component)

public:
    engine::Ref<TrafficWatch> watch;
    FIELDS(watch)

private:
    void WhenTouched(const engine::Contact& contact);
};

// The console command traffic.judge.
void AddJudgeCommand();

} // namespace ai_vehicles
