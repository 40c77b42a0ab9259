#pragma once
// TrafficJudge: tells whether traffic is good, as somebody at the roadside would: from where vehicles are and what they
// touch, never from what their drivers think.
//
//   judge.Watch(now, users, lines);                    // each physics step
//   judge.WatchPeople(now, people);                    // the same
//   judge.NoteCollision(now, a, b, speed);             // whenever two of them touch
//   for (const std::string& fault : judge.GetFigures().FindFaults()) ...

#include "engine/core/Fields.h"
#include "engine/maths/Vector.h"

#include <functional>
#include <map>
#include <span>
#include <string>
#include <utility>
#include <vector>

namespace ai_vehicles {

// A vehicle, as anybody can see it.
struct RoadUser {
    int id = 0;
    engine::Vector3 position; // of its middle
    engine::Vector3 forward;
    engine::Vector3 velocity;
    float halfLength = 2.0f;
    float halfWidth = 0.85f;
    bool isPlayer = false;
    bool isTowed = false; // a trailer: in the way like others, but how it drives is its truck's business
    bool isSeen = false;  // by the player
};

// Somebody on foot.
struct Walker {
    int id = 0;
    engine::Vector3 position; // of his feet
    float radius = 0.2f;
};

struct HitPerson {
    int vehicle = 0;
    int person = 0;
};

// Where the vehicles of one lane wait at a signal.
struct StopLine {
    engine::Vector3 position; // in the lane's middle
    engine::Vector3 forward;
    bool isRed = false;
};

// All since the beginning. The player's bus isn't counted among the vehicles.
struct TrafficFigures {
    int seconds = 0;
    int vehicles = 0; // now
    int wantedVehicles = 0;
    float kilometres = 0;
    float speed = 0;            // km/h, standing vehicles included
    float perLaneAndHour = 0;   // vehicles
    float perSignalAndHour = 0; // that cross a stop line
    int stuck = 0;              // stood for a minute, and neither at a red light nor behind one who does
    int longestStandstill = 0;  // seconds, of these
    int vanishedWhileStuck = 0;
    int vanishedInSight = 0;
    int collisions = 0; // above 1 m/s
    int headOnCollisions = 0;
    int hitPeople = 0;
    int hitPlayer = 0; // while he stood,
    int blamed = 0;    // and how often that counted as his fault
    int redLightsRun = 0;
    int hardBrakes = 0;
    int nearMisses = 0;
    int passes = 0; // of the player's standing bus
    int slowPasses = 0;
    int longestPass = 0;      // seconds from coming up behind it
    int meetings = 0;         // of two that come towards each other, closer than 3 m
    float closestMeeting = 3; // metres
    RECORD(TrafficFigures, seconds, vehicles, wantedVehicles, kilometres, speed, perLaneAndHour, perSignalAndHour,
           stuck, longestStandstill, vanishedWhileStuck, vanishedInSight, collisions, headOnCollisions, hitPeople,
           hitPlayer, blamed, redLightsRun, hardBrakes, nearMisses, passes, slowPasses, longestPass, meetings,
           closestMeeting)

    // What is worse than good traffic may be, each in a sentence.
    std::vector<std::string> FindFaults() const;
};

class TrafficJudge {
public:
    int wantedVehicles = 0;   // 0 is the traffic of a ride, however many there are
    float laneKilometres = 0; // 0 leaves the flow out
    float passLimit = 60;     // seconds that passing the standing bus may take; 120 before a signal or with a queue
    // Hears at once who runs a red light, collides, brakes hard, is stuck, has vanished because of that, or squeezes
    // past another one.
    std::function<void(const RoadUser& vehicle, const char* what)> onFault;

    // A vehicle that is missing has vanished; one that jumps is another one.
    void Watch(double now, std::span<const RoadUser> users, std::span<const StopLine> lines);
    // Finds people where a vehicle drives. They walk through vehicles and feel nothing, so poses tell it. Returns those
    // who are hit from now on.
    std::vector<HitPerson> WatchPeople(double now, std::span<const Walker> people);
    // `speed` is that at which they met, m/s.
    void NoteCollision(double now, int one, int other, float speed);
    // The player was charged with a collision.
    void NoteBlame();

    TrafficFigures GetFigures() const;

private:
    struct Track {
        RoadUser last = {};
        float speed = 0;
        float turning = 0; // radians a second, to the right
        float slowing = 0; // m/s², mean of the last fifth of a second
        bool isBraking = false;
        engine::Vector3 anchor = {}; // where it last was 5 m away from
        double anchoredAt = 0;
        bool isStuck = false;
        double missedAt = -100;
        double behindSince = -1; // the player's bus
        engine::Vector3 cameAlong = {};
        int seenIn = 0; // which step
    };

    void Follow(double now, const RoadUser& user, float step);
    void CheckRedLights(const RoadUser& before, const RoadUser& now);
    void Tell(const RoadUser& vehicle, const char* what) const;
    void WatchMeetings(std::span<const RoadUser> users);
    void CheckBrakes(Track& track, float speed, float step);
    void LookRound(double now, std::span<const RoadUser> users); // each second
    void CheckStandstill(double now, Track& track, bool waitsAtRed);
    void CheckNearMiss(double now, Track& track);
    static bool WillTouch(const Track& one, const Track& other);
    static RoadUser Predict(const Track& track, float time);
    void CheckPass(double now, Track& track, bool waitsAtRed);
    void EndPass(double now, Track& track);
    void Forget(double now, const Track& track);
    std::vector<int> FindWaitingAtRed(std::span<const RoadUser> users) const;

    struct Line {
        StopLine line;
        double redSince = -1; // below 0 while it isn't
    };

    std::map<int, Track> _tracks;
    std::vector<Line> _lines;
    std::map<std::pair<int, int>, double> _touched; // when two last did
    std::map<std::pair<int, int>, float> _meetings; // the least gap so far of two that come towards each other, metres
    TrafficFigures _figures;
    double _began = -1;
    double _now = 0;
    double _lookedAt = 0;
    double _metres = 0;
    double _speeds = 0; // summed up each second
    double _speedSamples = 0;
    int _crossings = 0; // of stop lines
    int _step = 0;
    RoadUser _player;
    bool _hasPlayer = false;
};

} // namespace ai_vehicles
