#pragma once
// StreetLightManager: lights the street while it is dark: it keeps the map of all lamps' light around the camera, and
// shows how they and headlamps glow in the air. One for each scene in which tiles lie.

#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "game/world/lamps/StreetLightMap.h"

#include <array>
#include <vector>

namespace world {

class StreetLightManager : public engine::Component {
    COMPONENT(StreetLightManager, Component)

public:
    std::array<StreetLightBand, 2> bands{{{256, 24}, {1024, 96}}}; // made at run time, as nobody changes them

    // Off, streets stay dark at night.
    void SetLightsEnabled(bool enabled) { _areLightsEnabled = enabled; }

private:
    float GetNight() const; // 0..1, how much of the lamps shines
    void WhenEnabled();
    void WhenDisabled();
    void EachLateFrame();
    void GatherLamps(engine::Vector3 eye);
    void PaintBand(std::size_t index, engine::Vector3 eye);
    void BuildGlows(engine::Vector3 eye);
    void DrawBeams(engine::Camera& camera);

    std::vector<LampLight> _lamps;
    std::vector<engine::Vector3> _heads; // those that glow in the air
    std::array<engine::Vector3, 2> _middles;
    std::vector<std::byte> _pixels; // both bands side by side
    std::shared_ptr<engine::Texture> _map;
    engine::Ref<engine::MeshRenderer> _glows;
    std::shared_ptr<engine::Material> _beamMaterial;
    std::vector<engine::Matrix4x4> _beamPlaces; // of this frame, as the renderer reads them later
    std::vector<engine::Vector4> _beamShapes;
    bool _areLightsEnabled = true;
    int _seenVersion = -1; // of all lamps that there are; -1 is none
};

} // namespace world
