#pragma once
// SimCinematicView: films the moving bus like television does: from the roadside, from beside it, from a slow circle, a
// few seconds each. Nothing solid stands between it and the bus.

#include "engine/cameras/CameraAims.h"
#include "engine/cameras/CameraBodies.h"
#include "engine/core/Event.h"
#include "game/cameras/SimCameraView.h"
#include "game/foundation/Layers.h"

#include <deque>

namespace cameras {

// Stands in the world, rides along, or goes round the bus.
GAME_ENUM(SimShotKind, int, Static, Tracking, Orbit)

struct SimCinematicShot {
    std::string Name = "Shot";
    SimShotKind Kind = SimShotKind::Static;
    float LeadSeconds = 3.0f;                // ahead of the bus at its speed
    engine::Vector2 LeadRange{12, 90};       // metres; of an orbit, its radius
    engine::Vector2 LateralRange{6, 14};     // metres to either side
    engine::Vector2 HeightRange{1.5f, 4.0f}; // metres above the road
    float FieldOfView = 45.0f;               // degrees from bottom to top; 0 takes the view's own
    float MinDuration = 4.0f;                // seconds
    float MaxDuration = 8.0f;
    engine::Vector2 SpeedRange{0, 100}; // m/s of the bus
    float Weight = 1.0f;

    bool SuitsSpeed(float speed) const { return speed >= SpeedRange.x && speed <= SpeedRange.y; }
    float PickDuration() const;

    RECORD(SimCinematicShot, Name, Kind, LeadSeconds, LeadRange, LateralRange, HeightRange, FieldOfView, MinDuration,
           MaxDuration, SpeedRange, Weight)
};

class SimCinematicView : public SimCameraView {
    COMPONENT(SimCinematicView, SimCameraView)

public:
    using RequiredComponents = engine::ComponentList<engine::VirtualCamera, engine::FollowBody, engine::ComposerAim>;

    engine::Event<const SimCinematicShot&> OnShotChanged;

    void SetShots(std::vector<SimCinematicShot> shots) { _shots = std::move(shots); }
    const SimCinematicShot* GetCurrentShot() const; // none while it isn't live
    void Cut() { Cut(false); }
    void Recenter() override { Cut(); }

    FIELDS(_shots, _antiRepeatMemory, _lookAtUpOffset, _offScreenAngle, _occluderLayers, _groundClearance, _orbitSpeed)

protected:
    void OnBind() override;
    void OnActivated() override;
    void OnDeactivated() override { _currentIndex = -1; }

private:
    void EachFrame();
    void Cut(bool prefersClose);
    int PickShot(bool prefersClose) const;
    std::vector<int> FindShots(bool prefersClose, bool avoidsRecent) const;
    void Apply(const SimCinematicShot& shot, bool isEntry);
    void StandAtRoad(const SimCinematicShot& shot, float lead);
    bool TryPlace(float lead, float lateral, float height);
    void RideAlong(engine::Vector3 offset, float damping);
    engine::Vector3 GetOrbitOffset() const;
    bool HasSubjectLeft() const;

    std::vector<SimCinematicShot> _shots;
    int _antiRepeatMemory = 2;     // shots that don't come again at once
    float _lookAtUpOffset = 1.5f;  // metres
    float _offScreenAngle = 55.0f; // degrees from the middle of the picture
    engine::LayerMask _occluderLayers =
        foundation::groundLayers | foundation::wallLayers | foundation::MaskOf({foundation::Layer::Obstacle});
    float _groundClearance = 0.5f; // metres
    float _orbitSpeed = 6.0f;      // degrees per second

    std::deque<int> _recent;
    int _currentIndex = -1;
    double _shotEndsAt = 0.0;
    float _orbitAngle = 0.0f; // degrees
    float _orbitRadius = 0.0f;
    float _orbitHeight = 0.0f;
};

// What there is to see of a bus on the road.
std::vector<SimCinematicShot> MakeBusShots();

} // namespace cameras
