#pragma once
// SimCinematicView: films the moving bus like television does: from the roadside, from beside it, from a slow circle, a
// few seconds each, and from places by the road that were chosen for it. What comes between it and the bus ends a shot.

#include "engine/cameras/CameraAims.h"
#include "engine/cameras/CameraBodies.h"
#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"
#include "game/cameras/SimCameraView.h"
#include "game/cameras/SimCinematicAnchor.h"
#include "game/foundation/Layers.h"

#include <deque>
#include <optional>

namespace cameras {

class SimCinematicView : public SimCameraView {
    COMPONENT(SimCinematicView, SimCameraView)

public:
    using RequiredComponents = engine::ComponentList<engine::VirtualCamera, engine::FollowBody, engine::ComposerAim>;

    engine::Event<const SimCinematicShot&> OnShotChanged;

    void SetShots(std::vector<SimCinematicShot> shots) { _shots = std::move(shots); }
    const SimCinematicShot* GetCurrentShot() const { return _current ? &_current->shot : nullptr; } // while it is live
    void Cut() { Cut(false); }
    void Recenter() override { Cut(); }

    FIELDS(_shots, _antiRepeatMemory, _lookAtUpOffset, _offScreenAngle, _occluderLayers, _groundClearance,
           _useEnvironmentAnchors, _orbitSpeed)

protected:
    void OnBind() override;
    void OnActivated() override;
    void OnDeactivated() override { _current.reset(); }

private:
    // A shot of its own, or one from an anchor.
    struct Setup {
        SimCinematicShot shot;
        int index = -1;
        engine::Ref<SimCinematicAnchor> anchor;
    };

    void EachFrame();
    void Cut(bool prefersClose);
    std::optional<Setup> PickSetup(bool prefersClose);
    void AddAnchors(std::vector<Setup>& setups);
    void AddShots(std::vector<Setup>& setups, bool prefersClose, bool avoidsRecent) const;
    void Apply(const SimCinematicShot& shot, bool isEntry);
    void StandAtRoad(const SimCinematicShot& shot, float lead);
    bool TryPlace(float lead, float lateral, float height);
    bool IsAmongLeaves(engine::Vector3 eye, engine::Vector3 sight);
    void RideAlong(engine::Vector3 offset, float damping);
    engine::Vector3 GetOrbitOffset() const;
    bool HasSubjectLeft() const;
    bool IsSubjectHidden();
    bool IsHiddenFrom(engine::Vector3 eye, float along, engine::LayerMask layers);
    const std::vector<engine::Bounds>& GetTrees();

    std::vector<SimCinematicShot> _shots;
    int _antiRepeatMemory = 2;     // shots that don't come again at once
    float _lookAtUpOffset = 1.5f;  // metres
    float _offScreenAngle = 55.0f; // degrees from the middle of the picture
    engine::LayerMask _occluderLayers =
        foundation::groundLayers | foundation::wallLayers | foundation::MaskOf({foundation::Layer::Obstacle});
    float _groundClearance = 0.5f; // metres
    bool _useEnvironmentAnchors = true;
    float _orbitSpeed = 6.0f; // degrees per second

    std::deque<int> _recent;
    std::optional<Setup> _current;
    double _shotEndsAt = 0.0;
    double _lastSeenAt = 0.0; // the bus
    float _orbitAngle = 0.0f; // degrees
    float _orbitRadius = 0.0f;
    float _orbitHeight = 0.0f;
    std::optional<std::vector<engine::Bounds>> _trees; // with leaves, as this cut found them
};

// What there is to see of a bus on the road.
std::vector<SimCinematicShot> MakeBusShots();

} // namespace cameras
