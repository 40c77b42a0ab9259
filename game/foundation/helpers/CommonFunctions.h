#pragma once
// CommonFunctions: small helpers that components everywhere use. New ones go in here; Utils and CommonExtension are
// older boxes.
//
// What the engine does itself has no second name here: waits are Seconds(), ended routines StopRoutine(), poses
// ResetLocalPose(), searches GetComponentInChildren().

#include "engine/maths/Vector.h"
#include "engine/scene/Routine.h"

#include <string>
#include <string_view>

namespace engine {
class Camera;
class CanvasGroup;
class Component;
class RectTransform;
class SceneObject;
} // namespace engine

namespace foundation {

class CommonFunctions {
    template <class T>
    using Ref = engine::Ref<T>;
    using SceneObject = engine::SceneObject;
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;

public:
    // --- Numbers ---

    // From the range from1..to1 to the range from2..to2, beyond its ends too.
    static float Remap(float value, float from1, float to1, float from2, float to2);
    static float RemapClamped(float value, float from1, float to1, float from2, float to2);
    // Where x lies between a and b, beyond the ends too.
    static double InverseLerp(double x, double a, double b) { return (x - a) / (b - a); }

    // Halves go to the even digit.
    static float Round(float value, int digits);
    // "3", "2.50"
    static std::string RoundToString(double value);
    static bool Approximately(float a, float b, float tolerance) { return std::abs(a - b) <= tolerance; }
    static bool Approximately(Vector3 a, Vector3 b, float tolerance);

    // Steps forward from place b to place a on a ring of `len` places; -1 when a isn't on it.
    static int GetDifferenceInRotatingArray(int a, int b, int len);
    static float GetCurrentAspectRatio();
    // Within `extent` x `rate` of `start`, to either side.
    static Vector2 GetRandomPointInVector(Vector2 extent, Vector2 start, float rate);

    // Above 0 when `targetDir` points to the right of `fwd`, below 0 to the left.
    static float DirLeftRightAngle(Vector3 fwd, Vector3 targetDir, Vector3 up);
    // 1 to the right, -1 to the left, 0 between the two guard values.
    static int DirLeftRight(Vector3 fwd, Vector3 targetDir, Vector3 up, float rightGuardValue, float leftGuardValue);

    // --- Interface ---
    // New code shows and hides a group with CanvasGroup::Show and fades it with FadeTo (engine/ui/UiTweens.h); all
    // other ways end in the functions here.

    // Visible and usable, or neither. A missing group is ignored.
    static void SetCanvasGroupStatus(Ref<engine::CanvasGroup> canvasGroup, bool status);
    static void SetCanvasGroupStatus(Ref<engine::CanvasGroup> canvasGroup, float alpha, bool interactable,
                                     bool blocksRaycasts);
    // From the alpha that the group has, by `speed` a second. Ends early when the group is destroyed.
    static engine::Routine CanvasGroupFade(Ref<engine::CanvasGroup> canvasGroup, float alpha, float speed);
    // From invisible to visible, and back; the group takes input from the start of a fade in to that of a fade out.
    // `setActive` goes to its object, at the start of a fade in and at the end of a fade out.
    static engine::Routine CanvasGroupFadeIn(Ref<engine::CanvasGroup> canvasGroup, float speed, bool setActive);
    static engine::Routine CanvasGroupFadeOut(Ref<engine::CanvasGroup> canvasGroup, float speed, bool setActive);

    // Lays out everything below now, children first. A missing or inactive one is ignored.
    static void RebuildLayout(Ref<engine::RectTransform> parent);
    // Fills the parent. A missing one is ignored.
    static void SetFullStretch(Ref<engine::RectTransform> rect);

    // --- Scene objects ---

    // Puts the object at its new parent's place, upright; the first keeps its size, the second takes full size.
    static void SetParent_Reset_Position_Rotation(SceneObject& target, SceneObject& parent);
    static void SetParent_ResetTransform(SceneObject& target, SceneObject& parent);
    // Puts the object where `place` is and leaves it without a parent.
    static void SetParent_ResetTransform_UnsetParent(SceneObject& target, SceneObject& place);
    static void DestroyAllChild(SceneObject& parent);

    // Adds a component of the same class with the same fields.
    template <class T>
    static T& CopyComponent(const T& original, SceneObject& destination) {
        return static_cast<T&>(CopyComponent(static_cast<const engine::Component&>(original), destination));
    }

    static engine::Component& CopyComponent(const engine::Component& original, SceneObject& destination);

    // Trembles about its place by `shakeAmount` metres for shakeDuration / decreaseFactor seconds.
    static engine::Routine ShakeRoutine(Ref<SceneObject> target, float shakeDuration, float shakeAmount,
                                        float decreaseFactor);

    static void AddLayerToCamera(int layerIndex, engine::Camera& camera);
    static void RemoveLayerFromCamera(int layerIndex, engine::Camera& camera);

    // --- Sound ---

    // Everything that is heard, from its present volume down to `amount`; all the way to 0 takes `fadeTime` seconds.
    static engine::Routine FadeOutAudioListner(float fadeTime, float amount);
    // From silence up to `amount`, by 0.2 in `fadeTime` seconds.
    static engine::Routine FadeInAudioListner(float fadeTime, float amount);

    // --- Text ---

    // Indented by blanks, to the engine's log.
    static void LogLineToConsoleAndTxtFile(std::string_view log, int indentLevel);
};

} // namespace foundation
