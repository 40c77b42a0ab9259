#include "game/cameras/InGameWarehouseCutscene.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/scene/SceneObject.h"
#include "game/cameras/CutsceneCameraTakeover.h"

#include <algorithm>

using namespace engine;

namespace cameras {

COMPONENT_CODE(CutsceneTimeline)
COMPONENT_CODE(InGameWarehouseCutscene)

// --- The shots ---

void CutsceneTimeline::WhenCreated() {
    for (const CutsceneShot& shot : shots) {
        _places.push_back(shot.camera->GetObject().GetLocalPosition());
    }
}

void CutsceneTimeline::Play() {
    _isPlaying = !shots.empty();
    if (_isPlaying) {
        Show(0);
    }
}

void CutsceneTimeline::Show(std::size_t shot) {
    _shot = shot;
    _time = 0.0f;
    for (std::size_t i = 0; i < shots.size(); ++i) {
        shots[i].camera->GetObject().SetLocalPosition(_places[i]);
        shots[i].camera->SetEnabled(i == shot);
    }
}

void CutsceneTimeline::EachFrame() {
    if (!_isPlaying) {
        return;
    }
    const CutsceneShot& shot = shots[_shot];
    _time = std::min(_time + Time::GetDelta(), shot.seconds);
    const float share = shot.seconds > 0.0f ? SmoothStep(0, 1, _time / shot.seconds) : 1.0f;
    shot.camera->GetObject().SetLocalPosition(_places[_shot] + shot.glide * share);
    if (_time < shot.seconds) {
        return;
    }
    if (_shot + 1 < shots.size()) {
        Show(_shot + 1);
    } else {
        _isPlaying = false;
        OnEnded.Raise();
    }
}

// --- The cutscene ---

void InGameWarehouseCutscene::WhenCreated() {
    HideCameras();
    if (timeline) {
        timeline->OnEnded.Add(this, &InGameWarehouseCutscene::OnCutSceneCompleted);
    }
}

void InGameWarehouseCutscene::HideCameras() {
    for (const Ref<VirtualCamera>& camera : GetObject().GetComponentsInChildren<VirtualCamera>(true)) {
        camera->SetEnabled(false);
    }
}

void InGameWarehouseCutscene::PlayCutScene() {
    _isCutscenePlaying = true;
    GetObject().SetActive(true);
    for (const Ref<SceneObject>& object : gameObjectToEnable) {
        object->SetActive(true);
    }
    CutsceneCameraTakeover::Take(GetObject());
    timeline->Play();
}

void InGameWarehouseCutscene::EndCutScene() {
    _isCutscenePlaying = false;
    timeline->Stop();
    CutsceneCameraTakeover::Release(GetObject());
    HideCameras();
    for (const Ref<SceneObject>& object : gameObjectToDisable) {
        object->SetActive(false);
    }
}

} // namespace cameras
