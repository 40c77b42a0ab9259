/*
 * Moves things on a tile frame by frame, and lights the warning lamps and beacons at night. Most
 * motion is worked out from the clock, so it needs no state; the rotor and the train add up their
 * way from frame to frame instead. The two static Add methods build a lamp with its halo and must
 * be used to make one, because the frame code relies on the halo being there. Both lamps read the
 * night's share from the shaders' globals.
 */
#include "game/world/tiles/dressing/MovingThings.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/render/Camera.h"
#include "engine/render/ShaderValues.h"
#include "game/world/builders/Landmarks.h"
#include "game/world/lamps/LampHalo.h"
#include "game/world/lamps/LightBeam.h"

#include <cmath>

namespace world {

using engine::Quaternion;
using engine::SceneObject;
using engine::Time;

COMPONENT_CODE(Rotor)
COMPONENT_CODE(Afloat)
COMPONENT_CODE(TrainRun)
COMPONENT_CODE(WarningLamp)
COMPONENT_CODE(Beacon)

void Rotor::EachFrame() {
    // Turns on from the present rotation, so the angle at which the rotor was placed is kept as
    // its start.
    GetObject().SetLocalRotation(GetObject().GetLocalRotation() * Quaternion::Euler(0, 0, speed * Time::GetDelta()));
}

void Afloat::EachFrame() {
    constexpr double pitchSeconds = 4.3, rollSeconds = 3.1;
    // The place shifts the clock, a metre for a second, so boats at different x rock apart. The
    // two periods differ, which keeps the motion from looking like a plain loop.
    const double now = Time::GetNow() + GetObject().GetLocalPosition().x;
    const auto swing = [now](double seconds) { return static_cast<float>(std::sin(2 * engine::pi * now / seconds)); };
    GetObject().SetLocalRotation(Quaternion::Euler(1.2f * swing(pitchSeconds), turn, 3.0f * swing(rollSeconds)));
}

void TrainRun::EachFrame() {
    constexpr float speed = 11.0f, pause = 60.0f; // metres
    _place += speed * Time::GetDelta();
    // With a reach of 440 the front runs from -440 to 500 metres, which takes about 85 seconds at
    // this speed.
    if (_place > reach + pause) {
        _place = -reach;
    }
    int number = 0;
    for (SceneObject* carriage : GetObject().GetChildren()) {
        const float place = _place - carriageLength * static_cast<float>(number++);
        carriage->SetLocalPosition({place, viaductHeight, 0});
        // Hides the carriages beyond the reach one by one. The train itself stays active, or this
        // method would no longer run.
        carriage->SetActive(std::fabs(place) < reach);
    }
}

void WarningLamp::Add(SceneObject& tower, float height) {
    SceneObject& lamp = tower.AddChild("Warning Lamp");
    lamp.SetLocalPosition({0, height, 0});
    lamp.AddComponent<WarningLamp>().halo = &AddLampHalo(lamp);
}

void WarningLamp::EachFrame() {
    constexpr double seconds = 2.4;
    constexpr float across = 9.0f; // metres
    const float night = engine::ShaderGlobals::Get().GetFloat("_Night");
    // Depends on the common clock alone, so the lamps are lit together: 1.2 seconds on, 1.2
    // seconds off.
    halo->isForcedOff = night <= 0.0f || std::fmod(Time::GetNow(), seconds) > 0.5 * seconds;
    halo->tint = {2.0f * night, 0.12f * night, 0.08f * night, across};
}

void Beacon::Add(SceneObject& lighthouse) {
    SceneObject& lamp = lighthouse.AddChild("Beacon");
    lamp.SetLocalPosition({0, lighthouseLamp, 0});
    auto& beam = lamp.AddComponent<LightBeam>();
    beam.intensity = 5.0f;
    beam.length = 170.0f;
    beam.startRadius = 0.8f;
    beam.endRadius = 9.0f;
    // The halo hangs on the lighthouse and not on the turning lamp, as its place follows the
    // camera.
    lamp.AddComponent<Beacon>().halo = &AddLampHalo(lighthouse.AddChild("Shine"));
}

void Beacon::EachFrame() {
    constexpr float glass = 2.2f;                  // metres from the lamp
    constexpr float across = 18.0f, wider = 34.0f; // its shine, and as it flashes: a brighter one would be a disc
    const float night = engine::ShaderGlobals::Get().GetFloat("_Night");
    const engine::Ref<engine::Camera> camera = engine::Camera::GetMain();
    halo->isForcedOff = night <= 0.0f || !camera;
    if (halo->isForcedOff) {
        return;
    }
    SceneObject& lamp = GetObject();
    // The remainder is taken in double, so the angle stays exact when the clock has run for long.
    lamp.SetLocalRotation(Quaternion::Euler(0, static_cast<float>(std::fmod(Time::GetNow() * speed, 360.0)), 0));
    const engine::Vector3 way = (camera->GetObject().GetPosition() - lamp.GetPosition()).Normalized();
    // The power makes the flash narrow: 1 in the middle of the beam, about 0.54 at 10 degrees and
    // 0.08 at 20. Negative values are cut off first, since an even power would let the beam flash
    // backwards too.
    const float flash = std::pow(std::max(0.0f, Dot(lamp.GetRotation() * engine::Vector3{0, 0, 1}, way)), 40.0f);
    const float light = 0.3f * night;
    // Moved towards the camera, so that the lamp's housing doesn't cover it.
    halo->GetObject().SetPosition(lamp.GetPosition() + way * glass);
    halo->tint = {light, 0.9f * light, 0.7f * light, across + wider * flash};
}

} // namespace world
