#include "game/gameflow/loading/LoadingScreen.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiTweens.h"
#include "game/career/player/PlayerData.h"
#include "game/vehicle/sounds/GameAudioVolume.h"

#include <algorithm>

using namespace engine;

namespace gameflow {

COMPONENT_CODE(LoadingScreen)
DATA_ASSET_CODE(LoadingScreenSets)

namespace {

constexpr std::string_view loadingWord = "Loading";
constexpr std::size_t mostDots = 3;
constexpr float secondsADot = 0.1f;

// Each start of the game shows the next one.
template <class T>
std::size_t ChooseFrom(const std::vector<T>& list) {
    return static_cast<std::size_t>(career::PlayerData::GetSessionNumber()) % list.size();
}

} // namespace

void LoadingScreen::WhenEnabled() {
    Show(false);
    UpdateFillBar(0.0f);
}

void LoadingScreen::WhenDisabled() {
    if (_isOpen) {
        CloseLoadingScreen();
    }
}

// --- Opening and closing: at once, as what lies behind isn't fit to be seen ---

void LoadingScreen::Show(bool isOpen) {
    _isOpen = isOpen;
    _revealing = false;
    _loadingPanelCanvasGroup->Show(isOpen);
    vehicle::GameAudioVolume::SetLoading(isOpen);
}

void LoadingScreen::OpenLoadingScreen() {
    Show(true);
    PauseCameras();
    StopAllRoutines();
    StartRoutine(PlayHints());
}

void LoadingScreen::CloseLoadingScreen() {
    Show(false);
    StopAllRoutines();
    ResumeCameras();
}

void LoadingScreen::AutoClose() {
    if (AutoCloseAfterLoading) {
        CloseLoadingScreen();
    }
}

void LoadingScreen::UpdateFillBar(float share) {
    _loadingBar->SetShare(share);
    _loadingPercentText->SetText(Format("{0:F0}%", share * 100.0f));
}

void LoadingScreen::EachFrame() {
    if (!_isOpen) {
        return;
    }
    if (!_revealing) {
        PauseCameras(); // the arriving scene brings its own
    }
    _loadingTextTimer += Time::GetUnscaledDelta();
    if (_loadingTextTimer > secondsADot) {
        _loadingTextTimer = 0.0f;
        ShowNextDot();
    }
}

void LoadingScreen::ShowNextDot() {
    const std::size_t dots = _loadingText->GetText().size() - loadingWord.size();
    _loadingText->SetText(std::string(loadingWord) + std::string(dots < mostDots ? dots + 1 : 0, '.'));
}

// --- Pictures and hints ---

void LoadingScreen::ShowNextPicture() {
    const std::vector<LoadingScreenImage>& slides = _screen->_slide;
    if (const Ref<Sprite> picture = Resources::Load<Sprite>(slides[_slideIndex]._Imagepath)) {
        loadingBG->SetSprite(picture);
        loadingBG->SetColor(Color::White());
    }
    _slideIndex = (_slideIndex + 1) % slides.size();
}

// The set is chosen at the first opening, and stays. Each opening has one picture, and hints that go on.
Routine LoadingScreen::PlayHints() {
    if (!_screen) {
        if (!loadingscreens || loadingscreens->loadingscreens.empty()) {
            co_return;
        }
        const LoadingScreenImages& chosen = loadingscreens->loadingscreens[ChooseFrom(loadingscreens->loadingscreens)];
        if (chosen._slide.empty()) {
            co_return;
        }
        _screen = &chosen;
        _slideIndex = _textIndex = ChooseFrom(chosen._slide);
    }
    ShowNextPicture();
    while (true) {
        _tipText->SetText(_screen->_slide[_textIndex]._Tip);
        co_await Ended(&FadeTo(*_tipText, 1.0f, fadeIn).SetEase(Ease::OutCubic).SetUnscaled().SetProtected());
        co_await RealSeconds(hold);
        co_await Ended(&FadeTo(*_tipText, 0.0f, fadeOut).SetEase(Ease::OutCubic).SetUnscaled().SetProtected());
        _textIndex = (_textIndex + 1) % _screen->_slide.size();
    }
}

// --- Cameras behind it ---

void LoadingScreen::RevealCamerasBehindScreen() {
    _revealing = true;
    ResumeCameras();
}

void LoadingScreen::PauseTextureCamera(Ref<Camera> camera) {
    if (camera && std::ranges::find(_blankableTextureCameras, camera) == _blankableTextureCameras.end()) {
        _blankableTextureCameras.push_back(camera);
    }
}

void LoadingScreen::PauseCameras() {
    for (const Ref<Camera>& camera : Camera::GetAll()) {
        const bool isBlankable =
            !camera->target || std::ranges::find(_blankableTextureCameras, camera) != _blankableTextureCameras.end();
        if (isBlankable && (camera->cullingMask != 0 || camera->hasPostEffects)) {
            PauseCamera(camera);
        }
    }
}

// What somebody has switched on in the meantime is added to what it gets back.
void LoadingScreen::PauseCamera(const Ref<Camera>& camera) {
    auto paused = std::ranges::find(_pausedCameras, camera, &PausedCamera::cam);
    if (paused == _pausedCameras.end()) {
        paused = _pausedCameras.insert(paused, {camera, 0, false});
    }
    paused->mask = paused->mask | camera->cullingMask;
    paused->post = paused->post || camera->hasPostEffects;
    camera->cullingMask = 0;
    camera->hasPostEffects = false;
}

void LoadingScreen::ResumeCameras() {
    for (const PausedCamera& paused : std::exchange(_pausedCameras, {})) {
        if (paused.cam) {
            paused.cam->cullingMask = paused.cam->cullingMask | paused.mask;
            paused.cam->hasPostEffects = paused.cam->hasPostEffects || paused.post;
        }
    }
    if (!_isOpen) {
        _blankableTextureCameras.clear();
    }
}

} // namespace gameflow
