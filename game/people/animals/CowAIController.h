#pragma once
// CowAIController: a cow that takes its time: it walks to a place, looks around, grazes, and goes on. A driver who
// hoots at it seven times sees it dance.

#include "engine/core/Event.h"
#include "engine/scene/Routine.h"
#include "game/people/animals/CowModel.h"

namespace people {

GAME_ENUM(CowMotion, int, Idle, Walking, Eating, Dancing)

class CowAIController : public engine::Component {
    COMPONENT(CowAIController, Component)

public:
    float speed = 0.9f; // m/s
    float room = 2.5f;  // metres to the middle of another one, round which it walks
    CowParts parts;
    engine::Vector3 destinationPoint;
    engine::Vector3 spawnPoint;
    FIELDS(speed, room, parts, destinationPoint, spawnPoint)

    engine::Event<CowAIController&> OnDestinationReached;

    void SetTarget(engine::Vector3 point);
    void HearHorn(engine::Vector3 from);
    void LetsDance();
    static float GetAnimationLength(CowMotion motion); // seconds

private:
    void EachFrame();
    engine::Routine MoveToDestination();
    engine::Routine Dance();
    void Step();
    engine::Vector3 GetWay() const;
    void Pose();

    engine::RoutineRef _doing;
    CowMotion _motion = CowMotion::Idle;
    int _noOfHornCount = 0;
    float _time = 0.0f;    // seconds that it has moved
    float _walking = 0.0f; // 0..1, as the next two: what it does fades in
    float _eating = 0.0f;
    float _dancing = 0.0f;
};

} // namespace people
