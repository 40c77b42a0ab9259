#pragma once
// RideSoFar: how a ride went before it was left: whoever goes on with it has the same fines, time and passengers.

#include "game/analytics/events/RideEvents.h"
#include "game/gameflow/score/ReputationScoreSO.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/people/passengers/PassengerNeeds.h"
#include "game/vehicle/passengers/Comfort.h"

#include <string>
#include <vector>

namespace gameflow {

struct NoticedEvent {
    ReputationType type = ReputationType::OverSpeed;
    int count = 0;
    RECORD(NoticedEvent, type, count)
};

struct PassengerOpinion {
    float satisfaction = 100.0f; // 0..100
    std::vector<NoticedEvent> events;
    bool hasHitVehicle = false; // since the last tile
    bool hasHitObject = false;
    float secondsSinceHit = -1.0f; // of anything; -1 without one
    RECORD(PassengerOpinion, satisfaction, events, hasHitVehicle, hasHitObject, secondsSinceHit)
};

// What he was told about his driving.
GAME_ENUM(GameplayNotificationType, int, None, CollisionWithVehicleQuickJob, CollisionWithEnvironmentQuickJob,
          CollisionWithVehicleContractJob, CollisionWithEnvironmentContractJob, Signal, Speed, MissedIndicator, Parking,
          Braking, WrongIndicator, CorrectIndicator)

struct Complaints {
    GameplayNotificationType type = GameplayNotificationType::None;
    int count = 0; // since the last stop
    RECORD(Complaints, type, count)
};

struct NoticedComfort {
    std::string eventName;
    int count = 0;
    RECORD(NoticedComfort, eventName, count)
};

struct CabinSoFar {
    float temperature = -1.0f; // °C; negative in records from before it was kept
    std::vector<vehicle::AmenityType> switchedOn;
    people::PassengerNeeds needs;
    RECORD(CabinSoFar, temperature, switchedOn, needs)
};

// Shares, 0..1; negative in records from before they were kept. Condition and dirt are those of a lent bus: the
// player's own has a record of its own.
struct BusSoFar {
    float fuel = -1.0f;
    float condition = -1.0f;
    float dirt = -1.0f;
    std::vector<garage::DamageData> damages;
    bool hasHeadlampsOn = false;
    bool hasWipersOn = false;
    RECORD(BusSoFar, fuel, condition, dirt, damages, hasHeadlampsOn, hasWipersOn)
};

// Whether people wait at a shelter for this bus is decided once for each tile of its way.
struct ShelterSoFar {
    std::string tile;
    int waiting = 0;
    RECORD(ShelterSoFar, tile, waiting)
};

// Where the driver may want to go besides.
GAME_ENUM(DetourType, int, None, FuelStation, RestStop, Wash)

// For the reports of the ride.
struct ReportSoFar {
    std::vector<std::string> checkpoints; // come through
    analytics::RideFeatureSummaryEventArgs features;
    analytics::RideQualityEventArgs quality;
    RECORD(ReportSoFar, checkpoints, features, quality)
};

struct RideSoFar {
    int penalty = 0;        // cash, all fines
    int collisions = 0;     // that were the driver's fault
    float seconds = 0.0f;   // since its start
    float comfort = 100.0f; // 0..100
    PassengerOpinion opinion;
    float food = 1.0f; // 0..1, what the driver has in his stomach
    float sleep = 1.0f;
    float rest = 1.0f; // how fresh his legs are
    CabinSoFar cabin;
    BusSoFar bus;
    bool isRestDone = false;      // the rest stop that the job asks for was visited, or passed
    bool isRestVisited = false;   // passengers have got out at one
    float hour = -1.0f;           // of the day; negative in records from before it was kept
    float weatherSeconds = -1.0f; // how much of its weather has passed; negative in such records, and without a plan
    std::vector<Complaints> complaints;
    std::vector<NoticedComfort> comforts; // how often each has counted
    int fuelCost = 0;                     // cash
    DetourType detour = DetourType::None; // to a station to which he wants
    bool isBreakPlanned = false;          // at a rest stop that the job doesn't ask for
    std::vector<DetourType> offers;       // not made yet
    int shelters = 0;                     // at which people have waited for this bus, and do no more
    std::vector<ShelterSoFar> nextShelters;
    ReportSoFar report;
    RECORD(RideSoFar, penalty, collisions, seconds, comfort, opinion, food, sleep, rest, cabin, bus, isRestDone,
           isRestVisited, hour, weatherSeconds, complaints, comforts, fuelCost, detour, isBreakPlanned, offers,
           shelters, nextShelters, report)
};

} // namespace gameflow
