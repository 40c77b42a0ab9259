#pragma once
// BusDoor: the crowd before a door of a bus, and the steps behind it.
//
// People stand in rows that get wider away from the door. Whoever is nearest goes to the front when that gets free. On
// the steps they go one after the other, and either in or out: passengers who want out go first.

#include "game/people/boarding/QueueSystemBase.h"

#include <unordered_set>

namespace people {

class BusDoor : public QueueSystemBase {
    COMPONENT(BusDoor, QueueSystemBase)

public:
    using Person = engine::Ref<engine::SceneObject>;

    std::vector<engine::Ref<DestinationPoint>> _stairPoints; // from the lowest step into the cabin
    float _minStairGap = 1.1f;                               // metres between two on the steps
    int _crowdRows = 4;                                      // behind the front spot; 0 keeps the spots as they are
    float _crowdSpacing = 0.7f;                              // metres between neighbours in a row
    float _crowdRowDepth = 0.6f;
    FIELDS(_stairPoints, _minStairGap, _crowdRows, _crowdSpacing, _crowdRowDepth)

    const std::vector<engine::Ref<DestinationPoint>>& GetStairPoints() const { return _stairPoints; }

    bool IsAvailable() const override;
    engine::Vector3 GetFacePoint() const override;
    bool AddInQueue(Member object) override;
    void RemoveFromQueue(Member object) override;

    // --- Steps ---

    // Nobody gets in from now on, until this one is out.
    void RequestExit(Person person);
    // Whether the person may go onto the steps now.
    bool TryEnter(bool exiting, Person person);
    // Whether somebody ahead is too near.
    bool ShouldHold(bool exiting, Person person) const;
    void Leave(Person person);

private:
    void WhenStarted();
    void WhenDestroyed();
    void BuildCrowdSpots();
    engine::Vector3 GetBackward() const;
    void Place(const Member& object, std::size_t slot);
    void MoveNearestToFront();
    void ForgetGone();
    void KeepFrontFree();

    std::vector<Member> _crowd; // by spot
    std::vector<Person> _boarding;
    std::vector<Person> _exiting;
    std::unordered_set<Person> _exitRequests;
};

} // namespace people
