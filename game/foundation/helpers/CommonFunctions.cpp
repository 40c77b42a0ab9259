/*
 * Static helpers for numbers, canvas groups, scene objects, cameras and sound. They keep no state
 * of their own, but some act on shared things: the window, the shared random generator, the log
 * and the listener's volume. The routines advance by frame time and have to be started by a
 * caller; the fades for groups and sound finish on their exact target value.
 */
#include "game/foundation/helpers/CommonFunctions.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/maths/RandomPoints.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/Layers.h"

#include <cmath>

namespace foundation {

using namespace engine;

// --- Numbers ---

float CommonFunctions::Remap(float value, float from1, float to1, float from2, float to2) {
    // Remap(5, 0, 10, 20, 40) is 30, and 15 gives 50. from1 and to1 must differ, since their
    // distance is the divisor.
    return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
}

// from2 has to be the lower end, because it goes to Clamp as the low bound.
float CommonFunctions::RemapClamped(float value, float from1, float to1, float from2, float to2) {
    return Clamp(Remap(value, from1, to1, from2, to2), from2, to2);
}

// Negative digits round before the point: with -2, 1234 is scaled to 12.34, rounded to 12 and
// scaled back to about 1200.
float CommonFunctions::Round(float value, int digits) {
    const float scale = std::pow(10.0f, static_cast<float>(digits));
    return std::nearbyint(value * scale) / scale;
}

std::string CommonFunctions::RoundToString(double value) {
    const double rounded = std::nearbyint(value * 100.0) / 100.0;
    // Whether decimals are shown is decided after rounding, so 2.999 becomes "3" and not "3.00".
    return FormatNumber(rounded, rounded == std::trunc(rounded) ? "0" : "0.00");
}

bool CommonFunctions::Approximately(Vector3 a, Vector3 b, float tolerance) {
    return Approximately(a.x, b.x, tolerance) && Approximately(a.y, b.y, tolerance) &&
           Approximately(a.z, b.z, tolerance);
}

int CommonFunctions::GetDifferenceInRotatingArray(int a, int b, int len) {
    // Answers for an empty ring too: with a len of 0 the loop would not run and the result would
    // be -1.
    if (a == 0 && b == 0) {
        return 0;
    }
    // Tries the places one by one, wrapping at the end. From b = 3 to a = 1 on a ring of 5 it
    // passes 4 and 0 and returns 3.
    for (int steps = 0; steps < len; ++steps) {
        if ((b + steps) % len == a) {
            return steps;
        }
    }
    return -1;
}

float CommonFunctions::GetCurrentAspectRatio() {
    const Vector2 size = Window::GetSize();
    // A window without height gives 0 instead of a division by zero.
    return size.y == 0.0f ? 0.0f : size.x / size.y;
}

Vector2 CommonFunctions::GetRandomPointInVector(Vector2 extent, Vector2 start, float rate) {
    const float x = Random::Shared().Range(-extent.x * rate, extent.x * rate);
    const float y = Random::Shared().Range(-extent.y * rate, extent.y * rate);
    return start - Vector2{x, y};
}

// The result is no angle in degrees. For unit vectors at right angles to a unit `up` it is the
// sine of the angle, so straight ahead and straight behind both give 0. Longer vectors make it
// larger.
float CommonFunctions::DirLeftRightAngle(Vector3 fwd, Vector3 targetDir, Vector3 up) {
    return Dot(Cross(fwd, targetDir), up);
}

int CommonFunctions::DirLeftRight(Vector3 fwd, Vector3 targetDir, Vector3 up, float rightGuardValue,
                                  float leftGuardValue) {
    const float direction = DirLeftRightAngle(fwd, targetDir, up);
    // The sign is tested besides the guard, so a negative right guard can't turn left into right.
    // With guards of 0.1 and -0.1, a value of 0.05 gives 0 and 0.3 gives 1.
    if (direction > rightGuardValue && direction > 0.0f) {
        return 1;
    }
    return direction < leftGuardValue && direction < 0.0f ? -1 : 0;
}

// --- Interface ---

void CommonFunctions::SetCanvasGroupStatus(Ref<CanvasGroup> canvasGroup, bool status) {
    if (canvasGroup) {
        canvasGroup->Show(status);
    }
}

void CommonFunctions::SetCanvasGroupStatus(Ref<CanvasGroup> canvasGroup, float alpha, bool interactable,
                                           bool blocksRaycasts) {
    if (canvasGroup) {
        canvasGroup->alpha = alpha;
        canvasGroup->blocksPointers = blocksRaycasts;
        canvasGroup->interactable = interactable;
    }
}

Routine CommonFunctions::CanvasGroupFade(Ref<CanvasGroup> canvasGroup, float alpha, float speed) {
    while (canvasGroup && canvasGroup->alpha != alpha) {
        // Uses GetDelta, where the free function of the same name uses the unscaled delta, so this
        // fade follows the game's time scale.
        canvasGroup->alpha = MoveTowards(canvasGroup->alpha, alpha, speed * Time::GetDelta());
        co_await NextFrame();
    }
}

// Input changes once: others may take it away again while the group fades.
Routine CommonFunctions::CanvasGroupFadeIn(Ref<CanvasGroup> canvasGroup, float speed, bool setActive) {
    canvasGroup->GetObject().SetActive(setActive);
    // Alpha goes to 0 first, so a group that was partly visible starts again from the dark.
    SetCanvasGroupStatus(canvasGroup, 0.0f, true, true);
    co_await CanvasGroupFade(canvasGroup, 1.0f, speed);
}

Routine CommonFunctions::CanvasGroupFadeOut(Ref<CanvasGroup> canvasGroup, float speed, bool setActive) {
    SetCanvasGroupStatus(canvasGroup, 1.0f, false, false);
    co_await CanvasGroupFade(canvasGroup, 0.0f, speed);
    // The fade also ends when the group is destroyed, so the reference is tested again before its
    // object is used.
    if (canvasGroup) {
        canvasGroup->GetObject().SetActive(setActive);
    }
}

void CommonFunctions::RebuildLayout(Ref<RectTransform> parent) {
    if (parent && parent->GetObject().IsActive()) {
        Canvas::RebuildLayout(parent->GetObject());
    }
}

void CommonFunctions::SetFullStretch(Ref<RectTransform> rect) {
    if (rect) {
        rect->SetPivot({0.5f, 0.5f}).Stretch();
    }
}

// --- Scene objects ---

void CommonFunctions::SetParent_Reset_Position_Rotation(SceneObject& target, SceneObject& parent) {
    target.SetParent(&parent);
    // The pose is relative to the parent, so it is set after the new parent is in place.
    target.SetLocalPose(Vector3::Zero(), Quaternion::Identity());
}

void CommonFunctions::SetParent_ResetTransform(SceneObject& target, SceneObject& parent) {
    target.SetParent(&parent);
    target.ResetLocalPose();
}

// Uses `place` as a parent for a moment to take over its position and rotation. This relies on
// SetParent(nullptr) leaving the object where it stands in the world.
void CommonFunctions::SetParent_ResetTransform_UnsetParent(SceneObject& target, SceneObject& place) {
    SetParent_Reset_Position_Rotation(target, place);
    target.SetParent(nullptr);
}

void CommonFunctions::DestroyAllChild(SceneObject& parent) {
    for (SceneObject* child : parent.GetChildren()) {
        child->Destroy();
    }
}

// Takes the class from the original at run time, so it also works through a plain Component
// reference. That is why the template may cast the result back to T.
Component& CommonFunctions::CopyComponent(const Component& original, SceneObject& destination) {
    Component& copy = destination.AddComponent(original.GetType());
    CopyFields(original.GetType().fields, static_cast<const Object*>(&original), static_cast<Object*>(&copy), {});
    return copy;
}

Routine CommonFunctions::ShakeRoutine(Ref<SceneObject> target, float shakeDuration, float shakeAmount,
                                      float decreaseFactor) {
    co_await NextFrame();
    // The place is read after one frame's wait, so a move made in the frame of the call is
    // included.
    const Vector3 origin = target->GetLocalPosition();
    const float pause = Time::GetDelta();
    while (shakeDuration > 0.0f) {
        // Offsets start from the origin and not from the last place, so the object can't wander
        // off while it shakes.
        target->SetLocalPosition(origin + InsideUnitSphere() * shakeAmount);
        shakeDuration -= Time::GetDelta() * decreaseFactor;
        co_await Seconds(pause);
    }
    target->SetLocalPosition(origin);
}

static std::string NameLayer(int layerIndex) { return std::string(ToText(static_cast<Layer>(layerIndex))); }

void CommonFunctions::AddLayerToCamera(int layerIndex, Camera& camera) {
    Log::Info("Adding layer " + NameLayer(layerIndex) + " to camera " + camera.GetObject().GetName());
    // The mask has 32 bits; `& 31` keeps the shift within them, so layer 33 would set bit 1.
    camera.cullingMask |= 1u << (layerIndex & 31);
}

void CommonFunctions::RemoveLayerFromCamera(int layerIndex, Camera& camera) {
    Log::Info("Removing layer " + NameLayer(layerIndex) + " from camera " + camera.GetObject().GetName());
    camera.cullingMask &= ~(1u << (layerIndex & 31));
}

// --- Sound ---

Routine CommonFunctions::FadeOutAudioListner(float fadeTime, float amount) {
    const float start = AudioListener::GetVolume();
    for (float volume = start; volume > amount; co_await NextFrame()) {
        // The step is a share of the starting volume. From 0.8 down to 0.4 takes half of fadeTime,
        // down to 0 all of it.
        volume -= start * Time::GetDelta() / fadeTime;
        AudioListener::SetVolume(volume);
    }
    // The last step may pass `amount`, so it is set exactly here. A volume that was already below
    // it rises to it at once.
    AudioListener::SetVolume(amount);
}

Routine CommonFunctions::FadeInAudioListner(float fadeTime, float amount) {
    for (float volume = 0.0f; volume < amount; co_await NextFrame()) {
        AudioListener::SetVolume(volume);
        // The rate doesn't depend on `amount`: reaching 1 takes five times fadeTime, reaching 0.2
        // takes it once.
        volume += 0.2f * Time::GetDelta() / fadeTime;
    }
    AudioListener::SetVolume(amount);
}

// --- Text ---

void CommonFunctions::LogLineToConsoleAndTxtFile(std::string_view log, int indentLevel) {
    // A negative indent counts as 0; cast to an unsigned size it would ask for a huge string.
    Log::Info(std::string(static_cast<std::size_t>(std::max(indentLevel, 0)), ' ') + std::string(log));
}

} // namespace foundation
