/*
 * Adds a steady tremble and fading jolts to a camera pose. Impulses go into one list shared by all
 * cameras; GetJolt drops the spent ones and sums the rest for a place. A camera feels neither
 * noise nor impulses unless it has an enabled CameraNoise, whose own clock drives its tremble.
 */
#include "engine/cameras/CameraShake.h"

#include "engine/core/Time.h"

#include <cmath>

namespace engine {

COMPONENT_CODE(CameraNoise)

// Summed up, so that another frequency doesn't jump to another moment.
void CameraNoise::EachFrame() { _time += Time::GetDelta() * frequencyGain; }

namespace {

struct Impulse {
    Vector3 position;
    Vector3 velocity; // m/s
    float reach;      // metres; infinite for those that are felt everywhere
    double start;
    float seconds;
};

std::vector<Impulse> impulses;

// A slow tremble between -1 and 1 that never repeats soon.
float Tremble(double time, float phase) {
    // Wrapped while still a double: a float that grew for hours would lose the small steps between
    // frames.
    const auto t = static_cast<float>(std::fmod(time, 1000.0));
    return (std::sin(t * 7.3f + phase) + std::sin(t * 12.7f + phase * 2.3f) + std::sin(t * 3.1f + phase * 0.7f)) / 3.0f;
}

Vector3 Tremble3(double time, float phase) {
    return {Tremble(time, phase), Tremble(time, phase + 11.0f), Tremble(time, phase + 23.0f)};
}

Vector3 GetJolt(Vector3 place) {
    const double now = Time::GetNow();
    std::erase_if(impulses, [now](const Impulse& i) { return now - i.start >= i.seconds || now < i.start; });
    Vector3 jolt;
    for (const Impulse& impulse : impulses) {
        const float share = static_cast<float>(now - impulse.start) / impulse.seconds;
        const float nearness = 1.0f - Clamp01(Distance(place, impulse.position) / impulse.reach);
        // Two and a half swings that die away: at a tenth of the time the sine is 1 and the fading
        // 0.81, so 1 m/s moves the camera 0.162 m.
        const float swing = std::sin(share * pi * 5.0f) * (1.0f - share) * (1.0f - share);
        jolt += impulse.velocity * (swing * nearness * 0.2f); // metres for each m/s
    }
    return jolt;
}

} // namespace

void CameraShake::AddImpulse(Vector3 velocity, float seconds) { AddImpulseAt({}, velocity, infinity, seconds); }

void CameraShake::AddImpulseAt(Vector3 position, Vector3 velocity, float reach, float seconds) {
    // The least length keeps GetJolt from dividing by 0.
    impulses.push_back({position, velocity, reach, Time::GetNow(), std::max(seconds, 0.01f)});
}

void CameraShake::Apply(const VirtualCamera& camera, CameraPose& pose) {
    const Ref<CameraNoise> noise = camera.GetComponent<CameraNoise>();
    if (!noise || !noise->IsEnabled()) {
        return;
    }
    if (noise->amplitudeGain != 0.0f) {
        const double time = noise->GetTime();
        const float gain = noise->amplitudeGain;
        pose.position += pose.rotation * (Tremble3(time, 0.0f) * noise->positionAmplitude * gain);
        pose.rotation = pose.rotation * Quaternion::Euler(Tremble3(time, 5.0f) * noise->rotationAmplitude * gain);
    }
    // Unlike the noise, which is turned into the camera's axes, a jolt moves along the world's.
    pose.position += GetJolt(pose.position) * noise->impulseGain;
}

} // namespace engine
