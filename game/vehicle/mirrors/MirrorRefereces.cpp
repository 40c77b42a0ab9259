/*
 * Gives each outer mirror of a bus a camera that looks backwards and draws into a texture on its
 * pane. EachLateFrame decides which mirrors are needed, on the HUD or by a viewer close to the
 * pane, and enables at most one camera, in turn. Around each mirror's picture CoarsenView and
 * RestoreView lower the level of detail and hide the cabin details. For a still, DrawForStill
 * renders all the needed mirrors at once instead of in turn.
 */
#include "game/vehicle/mirrors/MirrorRefereces.h"

#include "engine/core/Time.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/vehicle/PlayerVehicleManager.h"

#include <algorithm>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(MirrorRefereces)

static Material& GetPane(const Camera& mirror) {
    // Relies on the camera being a direct child of its pane, as AddMirror makes it.
    return *mirror.GetObject().GetParent()->GetComponent<MeshRenderer>()->materials.front();
}

static Camera& AddMirror(SceneObject& pane, float side) {
    SceneObject& eye = pane.AddChild("Camera");
    // Beside the housing, so that the flank of the bus fills the inner edge only.
    const Quaternion straight = Quaternion::Euler(0, -pane.GetLocalEulerAngles().y, 0);
    // Turned by about 180 degrees to look back, and 3 degrees to the side: 183 for the left mirror
    // (side -1), 177 for the right.
    eye.SetLocalPose(straight * Vector3{side * 0.22f, 0, -0.05f}, straight * Quaternion::Euler(5, 180 - side * 3, 0));
    Camera& camera = eye.AddComponent<Camera>();
    camera.fieldOfView = 42.0f;
    camera.nearClip = 0.3f;
    camera.farClip = 150.0f;
    camera.order = -10; // before the picture that shows it
    camera.hasShadows = false;
    camera.hasPostEffects = false;
    // Stays off until EachLateFrame gives it a turn.
    camera.SetEnabled(false);
    // The panes show different textures, so each needs a material that it doesn't share.
    pane.GetComponent<MeshRenderer>()->MakeOwnMaterial();
    return camera;
}

MirrorRefereces& MirrorRefereces::Add(SceneObject& bus) {
    MirrorRefereces& mirrors = AddBusPart<MirrorRefereces>(bus, busHolder::dataContainers, "Mirror Reference");
    for (const float side : {-1.0f, 1.0f}) {
        // A body without one of the panes just gets fewer mirrors.
        if (SceneObject* pane = bus.FindChild(side < 0 ? "Body/Mirror Left" : "Body/Mirror Right")) {
            mirrors._mirrorCameras.emplace_back(&AddMirror(*pane, side));
        }
    }
    if (SceneObject* details = bus.FindChild("Body/Cabin Details")) {
        mirrors._cabinDetails = details->GetComponent<MeshRenderer>();
    }
    // Has to come after the cameras are added, since it goes through them; later calls come from
    // changed settings.
    mirrors.SizeTexturesForTier(*foundation::SettingsSaveData::Instance());
    return mirrors;
}

void MirrorRefereces::WhenEnabled() {
    Renderer::OnBeforeStill.Add(this, &MirrorRefereces::DrawForStill);
    Camera::OnBeforeAny.Add(this, &MirrorRefereces::CoarsenView);
    Camera::OnAfterAny.Add(this, &MirrorRefereces::RestoreView);
    foundation::SettingsSaveData::OnChanged.Add(this, &MirrorRefereces::SizeTexturesForTier);
}

// Mirrors WhenEnabled: whatever is added there has to be removed here.
void MirrorRefereces::WhenDisabled() {
    Renderer::OnBeforeStill.Remove(this, &MirrorRefereces::DrawForStill);
    Camera::OnBeforeAny.Remove(this, &MirrorRefereces::CoarsenView);
    Camera::OnAfterAny.Remove(this, &MirrorRefereces::RestoreView);
    foundation::SettingsSaveData::OnChanged.Remove(this, &MirrorRefereces::SizeTexturesForTier);
}

void MirrorRefereces::SizeTexturesForTier(const foundation::SettingsSaveData& settings) {
    // Indexed by the preset, so a new quality needs its own height here.
    constexpr int heights[] = {312, 352, 416, 440}; // of less than a tenth of the time of a picture, in each quality
    const int height = heights[static_cast<int>(settings.graphicsSaveData.Preset)];
    for (const Ref<Camera>& camera : _mirrorCameras) {
        // Settings that change something else leave the height alone, and the texture is kept. The
        // width is half the height: 440 gives 220 by 440.
        if (!camera->target || camera->target->GetHeight() != height) {
            camera->target = Texture::Create(height / 2, height,
                                             {.format = TextureFormat::Rgba16F,
                                              .isSrgb = false,
                                              .hasMips = false,
                                              .isTarget = true,
                                              .wrap = TextureWrap::Clamp});
            GetPane(*camera).values.SetTexture("_MainTex", camera->target);
        }
    }
}

// Switches the cameras off at once, but while isOnHud is set the next late frame enables them
// again in turn.
void MirrorRefereces::SetCamStatus(bool status) {
    _renderMirrors = status;
    if (!status) {
        for (const Ref<Camera>& camera : _mirrorCameras) {
            camera->SetEnabled(false);
        }
    }
}

// From before the glass, and from the driver's place rather than from the road.
static bool IsPaneSeen(const Camera& mirror) {
    constexpr float reach = 3.0f; // metres
    const Ref<Camera> viewer = Camera::GetMain();
    if (!viewer) {
        return false;
    }
    const SceneObject& pane = *mirror.GetObject().GetParent();
    const Vector3 way = pane.GetPosition() - viewer->GetObject().GetPosition();
    // The cheap tests come first: nearer than 3 metres, compared as squares to spare the root, and
    // on the side from which the pane's forward axis points away. Only then is a small box at the
    // pane tested against the view.
    return way.SquareLength() < reach * reach && Dot(way, pane.GetForward()) > 0 &&
           IsBoxInside(viewer->GetFrustum(), Bounds{pane.GetPosition(), Vector3::One() * 0.05f});
}

bool MirrorRefereces::IsNeeded(const Camera& mirror) const { return isOnHud || (_renderMirrors && IsPaneSeen(mirror)); }

void MirrorRefereces::EachLateFrame() {
    // Without mirrors the remainder below would divide by zero.
    if (_mirrorCameras.empty()) {
        return;
    }
    // With two mirrors, frame 10 is the turn of the first and frame 11 that of the second, so each
    // is drawn every other frame. A turn that falls to a mirror nobody needs isn't passed on.
    const auto turn = static_cast<std::size_t>(Time::GetFrameCount()) % _mirrorCameras.size();
    for (std::size_t i = 0; i < _mirrorCameras.size(); ++i) {
        const bool isNeeded = IsNeeded(*_mirrorCameras[i]);
        _mirrorCameras[i]->SetEnabled(i == turn && isNeeded);
        ShaderValues& pane = GetPane(*_mirrorCameras[i]).values;
        // Follows the need and not the turn, so a pane goes on showing its last picture while the
        // other mirror is drawn. It is written only when it changes.
        if (const float hasView = isNeeded ? 1.0f : 0.0f; pane.GetFloat("_HasView") != hasView) {
            pane.SetFloat("_HasView", hasView);
        }
    }
}

// A still shows one moment in all of them.
void MirrorRefereces::DrawForStill() {
    for (const Ref<Camera>& camera : _mirrorCameras) {
        // Taken out of the regular turn first; those needed are then rendered here, and
        // EachLateFrame sets the turn anew.
        camera->SetEnabled(false);
        if (IsNeeded(*camera)) {
            camera->RenderNow();
        }
    }
}

bool MirrorRefereces::IsMirror(const Camera& camera) const {
    return std::ranges::any_of(_mirrorCameras, [&](const Ref<Camera>& each) { return each.Get() == &camera; });
}

void MirrorRefereces::CoarsenView(Camera& camera) {
    constexpr float detail = 0.5f; // share of what other pictures show, and no more in the best quality
    if (IsMirror(camera)) {
        // There is room for one saved value, so one mirror's picture has to end before the next
        // begins.
        _savedLodBias = Renderer::lodBias;
        // A bias of 2 becomes 0.5, and one of 0.7 becomes 0.35.
        Renderer::lodBias = detail * std::min(Renderer::lodBias, 1.0f);
        ShowCabinDetails(false);
    }
}

void MirrorRefereces::RestoreView(Camera& camera) {
    if (IsMirror(camera)) {
        // Other cameras use the same global bias, so it has to be back before they draw.
        Renderer::lodBias = _savedLodBias;
        ShowCabinDetails(true);
    }
}

void MirrorRefereces::ShowCabinDetails(bool areShown) const {
    if (_cabinDetails) {
        _cabinDetails->isForcedOff = !areShown;
    }
}

} // namespace vehicle
