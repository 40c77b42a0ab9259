#pragma once
// SimCinematicView: films the moving bus like television does: from the roadside, from beside it, from a slow circle, a
// few seconds each, and from places by the road that were chosen for it. A shot begins where it will see the bus all
// the time; what comes between them all the same ends it.

#include "engine/cameras/CameraAims.h"
#include "engine/cameras/CameraBodies.h"
#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"
#include "game/cameras/LensSight.h"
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
        engine::Ref<SimCinematicAnchor> anchor{};
        // Where it stands in the world; of one that rides along, from the bus in the frame of its heading.
        engine::Vector3 place{};
        float orbitAngle = 0.0f; // degrees
        float duration = 0.0f;   // seconds
        float seen = 0.0f;       // seconds until it loses the bus

        engine::Vector3 GetPlaceAfter(float degrees) const; // of a slow circle
    };

    void EachFrame();
    void Cut(bool prefersClose);
    std::optional<Setup> FindSetup(bool prefersClose);
    std::optional<Setup> PickSetup(bool prefersClose);
    void AddAnchors(std::vector<Setup>& setups);
    void AddShots(std::vector<Setup>& setups, bool prefersClose, bool avoidsRecent) const;
    void Place(Setup& setup, bool isEntry) const;
    void StandAtRoad(Setup& setup, float lead) const;
    bool TryPlace(Setup& setup, float lead, float lateral, float height) const;
    void Apply(const Setup& setup);
    bool HasSubjectLeft() const;

    // --- Seeing ---

    bool HasLostSight(double now);
    bool IsGood(engine::Vector3 eye, const FilmedBus& bus) const; // enough for a shot that runs
    FilmedBus ForeseeBus(float seconds) const;
    engine::Vector3 GetEye(const Setup& setup, const FilmedBus& bus, float seconds) const;
    bool HasForeground(engine::Vector3 from, engine::Vector3 to, const FilmedBus& bus, float ahead, float most) const;
    float ForeseeLoss(const Setup& setup) const;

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
    double _begunAt = 0.0;
    int _searches = 0; // frames that have found no place from which the bus is seen
    LensSight _sight;  // as this cut found it
};

// What there is to see of a bus on the road.
std::vector<SimCinematicShot> MakeBusShots();

} // namespace cameras
