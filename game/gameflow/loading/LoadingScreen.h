#pragma once
// LoadingScreen: covers the screen while one scene replaces another: each time with another picture, hints that change,
// and a bus that comes nearer to its stop. The game is silent behind it, and its cameras draw nothing until somebody
// has them show again, so that the first picture of the new scene is ready when the cover goes.
//
// It outlives all scenes. Only the BundleSceneLoader opens and closes it.

#include "engine/assets/DataAsset.h"
#include "engine/render/Camera.h"
#include "engine/ui/Controls.h"
#include "game/ui/ride/RouteLine.h"

#include <string>
#include <vector>

namespace engine {
class CanvasGroup;
}

namespace gameflow {

struct LoadingScreenImage {
    std::string _Imagepath; // the resource path of its picture
    std::string _Tip;
    RECORD(LoadingScreenImage, _Imagepath, _Tip)
};

struct LoadingScreenImages {
    std::vector<LoadingScreenImage> _slide;
    RECORD(LoadingScreenImages, _slide)
};

// The sets of pictures and hints, of which each start of the game shows the next: "UI/Loading".
class LoadingScreenSets : public engine::DataAsset {
    DATA_ASSET(LoadingScreenSets, DataAsset)

public:
    std::vector<LoadingScreenImages> loadingscreens;
    FIELDS(loadingscreens)
};

class LoadingScreen : public engine::Component {
    COMPONENT(LoadingScreen, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static void Build(engine::SceneObject& root);
    static void RegisterPictures();

    Ref<engine::CanvasGroup> _loadingPanelCanvasGroup; // the whole panel
    Ref<ui::RouteLine> _loadingBar;
    Ref<engine::Label> _loadingText; // "Loading..."
    Ref<engine::Label> _loadingPercentText;
    Ref<engine::Label> _titleText;
    Ref<engine::Label> _tipText;
    Ref<engine::Image> loadingBG;
    Ref<LoadingScreenSets> loadingscreens; // none: no hints, and the picture that it was built with
    float fadeOut = 0.5f;                  // seconds in which a hint goes
    float fadeIn = 0.6f;
    float hold = 2.0f;                 // and stays
    bool AutoCloseAfterLoading = true; // else whoever loads closes it
    FIELDS(_loadingPanelCanvasGroup, _loadingBar, _loadingText, _loadingPercentText, _titleText, _tipText, loadingBG,
           loadingscreens, fadeOut, fadeIn, hold, AutoCloseAfterLoading)

    bool IsOpen() const { return _isOpen; }
    void OpenLoadingScreen();
    void CloseLoadingScreen();
    void AutoClose(); // does nothing when whoever loads closes it
    void UpdateFillBar(float share);
    void SetTitle(std::string title) { _titleText->SetText(std::move(title)); }

    // The cameras draw again, still behind the panel.
    void RevealCamerasBehindScreen();
    // Cameras that draw into a texture go on unless they are named here, for each opening anew.
    void PauseTextureCamera(Ref<engine::Camera> camera);

private:
    struct PausedCamera {
        Ref<engine::Camera> cam;
        engine::LayerMask mask; // what was taken from it
        bool post;
    };

    void WhenEnabled();
    void EachFrame();
    void WhenDisabled();
    void Show(bool isOpen);
    void ShowNextDot();
    void ShowNextPicture();
    engine::Routine PlayHints();
    void PauseCameras();
    void PauseCamera(const Ref<engine::Camera>& camera);
    void ResumeCameras();

    bool _isOpen = false;
    bool _revealing = false;
    float _loadingTextTimer = 0.0f; // seconds since the last dot
    const LoadingScreenImages* _screen = nullptr;
    std::size_t _slideIndex = 0; // of the next picture
    std::size_t _textIndex = 0;
    std::vector<PausedCamera> _pausedCameras;
    std::vector<Ref<engine::Camera>> _blankableTextureCameras;
};

} // namespace gameflow
