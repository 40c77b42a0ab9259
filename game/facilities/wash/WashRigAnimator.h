#pragma once
// WashRigAnimator: a place at a fuel station where buses are washed. A gantry with three brushes rolls along the bus to
// its tail and back, twice up and down in between.
//
//   rig.FitTo(bus);
//   rig.StartRoutine(rig.Play());

#include "engine/audio/AudioSource.h"
#include "engine/physics/Collider.h"
#include "engine/render/Particles.h"
#include "engine/scene/Component.h"

#include <vector>

namespace facilities {

class StopMarker;

class WashRigAnimator : public engine::Component {
    COMPONENT(WashRigAnimator, Component)

public:
    engine::Ref<StopMarker> stopMarker;
    engine::Ref<engine::SceneObject> busPoint;                   // where the bus is put, and where its nose points
    std::vector<engine::Ref<engine::SceneObject>> markerVisuals; // hidden while somebody is served

    engine::Ref<engine::SceneObject> gantry;
    engine::Ref<engine::SceneObject> frontPoint, backPoint; // where it turns
    engine::Ref<engine::SceneObject> topBrushHolder;
    engine::Ref<engine::SceneObject> topBrush;
    engine::Ref<engine::SceneObject> topBrushTopPoint, topBrushBottomPoint; // on the roof, and before the nose
    engine::Ref<engine::SceneObject> leftSideBrush, rightSideBrush;
    std::vector<engine::Ref<engine::Particles>> sprays;
    std::vector<engine::Ref<engine::Collider>> rigColliders;
    engine::Ref<engine::AudioSource> washAudio; // none is silent

    float brushDegreesPerSecond = 600.0f;
    float brushMoveSeconds = 1.5f;
    float brushPauseSeconds = 1.0f;
    float gantryPassSeconds = 11.5f;
    FIELDS(stopMarker, busPoint, markerVisuals, gantry, frontPoint, backPoint, topBrushHolder, topBrush,
           topBrushTopPoint, topBrushBottomPoint, leftSideBrush, rightSideBrush, sprays, rigColliders, washAudio,
           brushDegreesPerSecond, brushMoveSeconds, brushPauseSeconds, gantryPassSeconds)

    // Buses differ in height. `roof` is metres above the ground.
    void FitTo(float roof);
    // The whole wash, in game time. Nothing happens when it is playing already.
    engine::Routine Play();
    void End(); // at once: the gantry is back at its place
    bool IsPlaying() const { return _isPlaying; }
    float GetDuration() const { return 4 * brushMoveSeconds + brushPauseSeconds + 2 * gantryPassSeconds; }
    void SetMarkerVisible(bool isVisible);

private:
    static engine::Routine Move(engine::Ref<engine::SceneObject> what, engine::Vector3 from, engine::Vector3 to,
                                float seconds);
    void EachFrame(); // turns the brushes
    void SetWorking(bool isWorking);
    void SetCollidersEnabled(bool areEnabled);

    engine::Vector3 _gantryHome, _holderHome;
    bool _isPlaying = false;
};

// All fuel stations of tiles get theirs from now on.
void RegisterWashBays();

} // namespace facilities
