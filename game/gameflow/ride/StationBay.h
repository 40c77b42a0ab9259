#pragma once
// StationBay: the player's bus in a place beside the road where something is done to it. It is put there exactly,
// stands fast, and is seen whole, beside the paper that tells of it, until it is given back.
//
//   _bay.Enter(GetRide(), place, Distraction::Wash);
//   _bay.Leave(GetRide());

namespace cameras {
class SimOrbitView;
}

namespace engine {
class SceneObject;
}

namespace vehicle {
enum class CameraAngleEnum : int;
}

namespace gameflow {

enum class Distraction : int;
class GameManager;

class StationBay {
public:
    void Enter(GameManager& ride, const engine::SceneObject& place, Distraction why);
    void Leave(GameManager& ride); // nothing when it isn't there
    bool IsTaken() const { return _isTaken; }

private:
    static cameras::SimOrbitView& GetOrbit(GameManager& ride);

    bool _isTaken = false;
    Distraction _why{};
    vehicle::CameraAngleEnum _viewBefore{};
};

} // namespace gameflow
