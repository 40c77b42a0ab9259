/*
 * Reads _Night each late frame, switches a small pool of real lights on or off, and while it is
 * dark hands them to the lamps nearest a point ahead of the camera. SetLit has to come before
 * LendLight, as it fills the pool that LendLight indexes up to lightCount. The lights are kept
 * from frame to frame and merely moved, dimmed and given another range.
 */
#include "game/world/lamps/StreetLightActivator.h"

#include "engine/maths/Maths.h"
#include "engine/render/Camera.h"
#include "engine/render/ShaderValues.h"
#include "game/world/lamps/StreetLamps.h"

#include <algorithm>

namespace world {

using engine::Ref;
using engine::Vector3;

COMPONENT_CODE(StreetLightActivator)

static constexpr std::size_t lightCount = 6; // the bus has two of its own, and a picture eight

void StreetLightActivator::EachLateFrame() {
    const float night = engine::ShaderGlobals::Get().GetFloat("_Night");
    SetLit(night > 0.0f);
    if (night > 0.0f && engine::Camera::GetMain()) {
        LendLight(night);
    }
}

void StreetLightActivator::SetLit(bool isLit) {
    while (isLit && _lights.size() < lightCount) {
        auto& light = GetObject().AddChild("Street Light").AddComponent<engine::Light>();
        light.color = engine::Color::FromHex(0xFFD9A0);
        _lights.emplace_back(&light);
    }
    for (const Ref<engine::Light>& light : _lights) {
        light->SetEnabled(isLit);
    }
    for (const Ref<StreetLightReference>& tile : StreetLightReference::GetAll()) {
        tile->streetLightParent->SetActive(isLit);
    }
}

// The light on the road that was worked out before gives way where real light comes, and the other way round.
void StreetLightActivator::LendLight(float night) {
    constexpr float ahead = 20.0f, farthest = 60.0f, fade = 15.0f; // metres
    struct Near {
        float distance;
        Vector3 place;
        const StreetLamp* lamp;
    };
    const engine::SceneObject& eye = engine::Camera::GetMain()->GetObject();
    const Vector3 focus = eye.GetPosition() + eye.GetForward() * ahead;
    std::vector<Near> near;
    for (const Ref<StreetLightReference>& tile : StreetLightReference::GetAll()) {
        for (const StreetLamp& lamp : tile->lamps) {
            const Vector3 place = tile->GetObject().TransformPoint(lamp.position);
            if (const float distance = Distance(place, focus); distance < farthest) {
                near.push_back({distance, place, &lamp});
            }
        }
    }
    std::ranges::sort(near, {}, &Near::distance);
    // The first lamp to go without a light sets where the others fade to nothing, so two lamps can
    // swap ranks without a jump in brightness. With a seventh lamp at 40 m, one at 30 m gets (40 -
    // 30) / 15 = 0.67 of its light, and those within 25 m get it whole.
    const float reach = near.size() > lightCount ? near[lightCount].distance : farthest;
    for (std::size_t i = 0; i < lightCount; ++i) {
        engine::Light& light = *_lights[i];
        const float share = i < near.size() ? engine::Clamp01((reach - near[i].distance) / fade) : 0.0f;
        light.intensity = share > 0.0f ? near[i].lamp->intensity * share * night : 0.0f;
        if (share > 0.0f) {
            light.range = near[i].lamp->range;
            light.GetObject().SetPosition(near[i].place);
        }
    }
    // The same focus, reach and fade as in the shares above, so that a shader can work out the
    // same share.
    engine::ShaderGlobals::Get().SetVector("_LampFocus", engine::Vector4{focus.x, focus.y, focus.z, reach});
    engine::ShaderGlobals::Get().SetFloat("_LampFade", fade);
}

} // namespace world
