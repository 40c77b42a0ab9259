#pragma once
// CowManager: a pasture with some cows, or a clearing with deer. Its object stands in the middle.

#include "game/people/animals/CowAIController.h"

namespace people {

class CowManager : public engine::Component {
    COMPONENT(CowManager, Component)

public:
    Grazer kind = Grazer::Cow;
    int cowCount = 3;
    engine::Vector2 planeSize{34.0f, 12.0f}; // metres along x and z of the object
    float keepsApart = 7.0f;                 // metres between two cows
    FIELDS(kind, cowCount, planeSize, keepsApart)

    // From now on, tiles in the country have some.
    static void Register();

private:
    void WhenStarted() { StartRoutine(SpawnCows()); }
    void EachFrame();
    engine::Routine SpawnCows();
    void SpawnCowObject(engine::Vector3 place);
    void SetRandomDestination(CowAIController& cow);
    engine::Vector3 GetRandomPoint() const;
    bool IsAnotherCowNear(engine::Vector3 place, const CowAIController* self) const;

    std::vector<engine::Ref<CowAIController>> _cowControllers;
    bool _hoots = false; // the player, at the moment
};

} // namespace people
