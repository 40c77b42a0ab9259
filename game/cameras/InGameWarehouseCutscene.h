#pragma once
// InGameWarehouseCutscene: the shots with which a ride opens at its depot. Each has a virtual camera below the
// cutscene.
//
//   cutscene.PlayCutScene();
//   co_await Until([&] { return !cutscene.WaitForCutSceneToEnd(); });   // it has ended, or was skipped by StopCutScene
//   cutscene.EndCutScene();                                             // the screen is the ride's again

#include "engine/cameras/VirtualCamera.h"
#include "engine/core/Event.h"

namespace cameras {

struct CutsceneShot {
    engine::Ref<engine::VirtualCamera> camera;
    float seconds = 3.0f;
    engine::Vector3 glide; // metres by which it moves meanwhile, in the world of the cutscene's object

    RECORD(CutsceneShot, camera, seconds, glide)
};

// Shows shots one after the other, and holds the last picture.
class CutsceneTimeline : public engine::Component {
    COMPONENT(CutsceneTimeline, Component)

public:
    std::vector<CutsceneShot> shots;
    FIELDS(shots)

    void Play(); // from its beginning
    void Stop() { _isPlaying = false; }

    engine::Event<> OnEnded;

private:
    void WhenCreated();
    void EachFrame();
    void Show(std::size_t shot);

    std::vector<engine::Vector3> _places; // where the cameras begin
    std::size_t _shot = 0;
    float _time = 0.0f;
    bool _isPlaying = false;
};

class InGameWarehouseCutscene : public engine::Component {
    COMPONENT(InGameWarehouseCutscene, Component)

public:
    engine::Ref<CutsceneTimeline> timeline;
    std::vector<engine::Ref<engine::SceneObject>> gameObjectToEnable;  // as it begins
    std::vector<engine::Ref<engine::SceneObject>> gameObjectToDisable; // as it ends
    FIELDS(timeline, gameObjectToEnable, gameObjectToDisable)

    void PlayCutScene();
    void StopCutScene() { _isCutscenePlaying = false; }
    void OnCutSceneCompleted() { _isCutscenePlaying = false; }
    void EndCutScene();
    bool WaitForCutSceneToEnd() const { return _isCutscenePlaying; }

private:
    void WhenCreated();
    void HideCameras();

    bool _isCutscenePlaying = false;
};

} // namespace cameras
