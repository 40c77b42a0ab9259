/*
 * Answers where the camera goes for an angle and which transition leads there. Two dictionaries,
 * filled at the first lookup, serve the targets and transitions, while the list of references
 * serves TryGetAngleReference and the manual switch. CameraBasedToggler stands apart and switches
 * its object by the angle it is told.
 */
#include "game/vehicle/CameraAngles.h"

#include <algorithm>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(CameraAngleReferences)
COMPONENT_CODE(CameraTransition)
COMPONENT_CODE(CameraAngles)
COMPONENT_CODE(CameraBasedToggler)

void CameraAngles::Init() {
    _isInitialized = true;
    for (const Ref<CameraAngleReferences>& reference : _cameraReferences) {
        if (reference) {
            // The first entry of an angle wins. A target that SetAngle put there before Init stays
            // as well, since try_emplace doesn't overwrite.
            _cameraAngleDictionary.try_emplace(reference->cameraAngleEnum, reference->targetTransform);
        }
    }
    // Transitions are gathered from the children, not from a field; of two with the same pair the
    // first counts.
    for (const Ref<CameraTransition>& transition : GetObject().GetComponentsInChildren<CameraTransition>(true)) {
        _cameraTransitionDictionary.try_emplace({transition->from, transition->to}, transition);
    }
}

// True means that the angle has an entry. Without one the target is emptied, so no old value is
// left in it.
bool CameraAngles::TryGetCameraTarget(CameraAngleEnum angle, Ref<SceneObject>& target) {
    if (!_isInitialized) {
        Init();
    }
    currentCameraAngleEnum = angle;
    const auto found = _cameraAngleDictionary.find(angle);
    target = found == _cameraAngleDictionary.end() ? Ref<SceneObject>() : found->second;
    return found != _cameraAngleDictionary.end();
}

// The pair has a direction: a transition from Cabin to Orbit doesn't answer for Orbit to Cabin.
bool CameraAngles::TryGetCameraTransition(CameraAngleEnum from, CameraAngleEnum to, Ref<CameraTransition>& transition) {
    if (!_isInitialized) {
        Init();
    }
    currentCameraAngleEnum = to;
    const auto found = _cameraTransitionDictionary.find({from, to});
    transition = found == _cameraTransitionDictionary.end() ? Ref<CameraTransition>() : found->second;
    return found != _cameraTransitionDictionary.end();
}

// Overwrites the angle's target, whether or not Init has run.
void CameraAngles::SetAngle(CameraAngleEnum angle, Ref<SceneObject> target) {
    _cameraAngleDictionary[angle] = target;
    currentCameraAngleEnum = angle;
}

// Searches the list, so it doesn't know angles that came through SetAngle alone. The current angle
// stays as it is.
bool CameraAngles::TryGetAngleReference(CameraAngleEnum angle, Ref<CameraAngleReferences>& reference) const {
    const auto found = std::ranges::find_if(_cameraReferences, [angle](const Ref<CameraAngleReferences>& candidate) {
        return candidate && candidate->cameraAngleEnum == angle;
    });
    reference = found == _cameraReferences.end() ? Ref<CameraAngleReferences>() : *found;
    return found != _cameraReferences.end();
}

std::vector<Ref<CameraAngleReferences>> CameraAngles::GetCameraAngleReferences() {
    if (_cameraReferences.empty()) {
        CacheAllCameraAngles();
    }
    std::vector<Ref<CameraAngleReferences>> offered;
    std::ranges::copy_if(
        _cameraReferences, std::back_inserter(offered),
        [](const Ref<CameraAngleReferences>& reference) { return reference && reference->allowTransition; });
    // Stable, so equal orders keep their place in the list: 2, 0, 0 becomes the two zeros as they
    // were listed, then 2.
    std::ranges::stable_sort(
        offered, {}, [](const Ref<CameraAngleReferences>& reference) { return reference->orderInManualSwitch; });
    return offered;
}

// Replaces the list only. Init copies from it to the dictionary, so call this before the first
// lookup.
void CameraAngles::CacheAllCameraAngles() {
    _cameraReferences = GetObject().GetComponentsInChildren<CameraAngleReferences>(true);
}

// GarageCabin, DriverSeatView and PassengerView don't count here.
bool CameraAngles::IsCurrentCameraIsInterior() const {
    return currentCameraAngleEnum == CameraAngleEnum::Cabin ||
           currentCameraAngleEnum == CameraAngleEnum::InteriorCamView;
}

// With no angles listed the object is hidden at every change.
void CameraBasedToggler::OnCameraChanged(CameraAngleEnum angle) {
    GetObject().SetActive(std::ranges::find(_cameraAngles, angle) != _cameraAngles.end());
}

void CameraBasedToggler::SetDefaultActiveStatus() { GetObject().SetActive(_defaultActiveStatus); }

} // namespace vehicle
