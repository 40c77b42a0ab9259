#pragma once
// TripWalker: takes its person along a planned trip, foot by foot, in the space of a bus or of another place. Until it
// ends, nobody else moves him or chooses his clips.

#include "game/people/boarding/Trip.h"
#include "game/people/crowd/GPUAnimatorInstance.h"

#include <optional>

namespace people {

class GPUAnimator;

class TripWalker : public engine::Component {
    COMPONENT(TripWalker, Component)

public:
    static constexpr int executionOrder = 90; // before clips are played
    static constexpr bool isOnePerObject = true;

    // Trips begin at their time 0, which is now.
    void Begin(Trip trip, engine::SceneObject& space);
    void End();

    bool IsWalking() const { return _trip.has_value(); }
    // Has come to the end of the trip, and waits there.
    bool IsAtEnd() const { return _trip && GetTime() >= _trip->GetEnd(); }
    engine::Vector3 GetPlace() const { return _trip->GetPlace(GetTime()); }
    // Has left the aisle for his row.
    bool IsInRow() const;
    float GetSitShare() const { return _trip ? _trip->GetSitShare(GetTime()) : 0.0f; } // 1 sits

    const Body& GetBody() const { return *_figure->animationData->body; }

    // On the ground beside a bus, and in its space; those who are under way to it or out of it don't count.
    struct Bystander {
        engine::Vector3 place;
        engine::Vector3 velocity; // metres a second
    };
    static std::vector<Bystander> FindBystanders(const engine::SceneObject& bus, const TripWalker& self);

    // Whether a trip that begins now keeps clear of all who are under way in this bus, or come along before its door.
    // Passengers between the seats are no hindrance.
    static bool IsClear(const Trip& trip, const engine::SceneObject& bus, const TripWalker& self);

    // Where those who are under way on the ground around this person will be in the next seconds, in the world. They
    // can't go round anybody who has come since they set out.
    static std::vector<engine::Vector3> FindPlacesAhead(const engine::SceneObject& person, float seconds);

private:
    void WhenCreated();
    void WhenDisabled() { End(); }
    void EachFrame() { Show(); }
    float GetTime() const; // of the trip
    void Show();

    std::optional<Trip> _trip;
    std::optional<Poser> _before; // as he stood or walked when it began
    double _start = 0.0;          // on the game's clock
    engine::Ref<engine::SceneObject> _space;
    engine::Ref<engine::SceneObject> _shade;
    engine::Ref<GPUAnimatorInstance> _figure;
    engine::Ref<GPUAnimator> _animator;
};

} // namespace people
