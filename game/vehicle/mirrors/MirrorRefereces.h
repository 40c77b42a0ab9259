#pragma once
// MirrorRefereces: what is behind the bus, for its outer mirrors and for the HUD. One mirror at most is drawn in a
// frame.
//
// The panes show it to whoever looks into them from near; from farther away they mirror the sky.

#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Component.h"

#include <vector>

namespace foundation {
struct SettingsSaveData;
}

namespace vehicle {

class MirrorRefereces : public engine::Component {
    COMPONENT(MirrorRefereces, Component)

public:
    // To a bus that is being made. Off at first.
    static MirrorRefereces& Add(engine::SceneObject& bus);

    // Left and right; each a child of its pane, and with a texture of its own.
    const std::vector<engine::Ref<engine::Camera>>& GetMirrorCameras() const { return _mirrorCameras; }
    bool IsMirror(const engine::Camera& camera) const;

    void SetCamStatus(bool status); // whether somebody may look into the panes
    bool isOnHud = false;           // all of them are drawn then

    FIELDS(_mirrorCameras, _cabinDetails, isOnHud)

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachLateFrame();
    void DrawForStill();
    bool IsNeeded(const engine::Camera& mirror) const;
    void SizeTexturesForTier(const foundation::SettingsSaveData& settings);
    void CoarsenView(engine::Camera& camera);
    void RestoreView(engine::Camera& camera);
    void ShowCabinDetails(bool areShown) const;

    std::vector<engine::Ref<engine::Camera>> _mirrorCameras;
    engine::Ref<engine::MeshRenderer> _cabinDetails; // too small to be made out from outside
    bool _renderMirrors = false;
    float _savedLodBias = 1.0f;
};

} // namespace vehicle
