/*
 * Covers the scene with a dark image and a text while it fades the sound of the listener out, and
 * takes both back later. Add builds it closed, with a high canvas order; Open and Close switch the
 * canvas group and start the fade that goes with it. Destruction sets the volume back at once, as
 * a fade can't go on without its object.
 */
#include "game/older/roads/TerrainLoadingUI.h"

#include "engine/audio/AudioSource.h"
#include "engine/scene/Scene.h"
#include "game/foundation/helpers/ListenerFades.h"
#include "game/older/screens/InterMenuLoadingScreen.h"
#include "game/ui/Theme.h"

#include <utility>

using engine::Ref;

namespace older {

COMPONENT_CODE(TerrainLoadingUI)

TerrainLoadingUI& TerrainLoadingUI::Add(engine::Scene& scene) {
    engine::SceneObject& object = scene.AddObject("Terrain Loading");
    object.AddComponent<engine::Canvas>().order = 100;
    engine::Image& cover = object.AddChild("Cover").AddComponent<engine::Image>();
    cover.SetColor(ui::colors::night);
    cover.GetComponent<engine::RectTransform>()->Stretch();
    InterMenuLoadingScreen::Add(cover.GetObject()).Open("The road is being laid ...");
    auto& screen = object.AddComponent<TerrainLoadingUI>();
    screen._container = &object.AddComponent<engine::CanvasGroup>();
    screen._container->Show(false);
    return screen;
}

Ref<engine::CanvasGroup> TerrainLoadingUI::GetContainer() {
    // Looked up once and kept; a container that was set beforehand is left as it is.
    return _container = _container ? _container : GetComponent<engine::CanvasGroup>();
}

void TerrainLoadingUI::Open() {
    _isOpen = true;
    Fade(foundation::FadeOutAudioListner(1.0f, 0.0f));
    GetContainer()->Show(true);
}

// Every tile that comes would let the sound begin anew.
void TerrainLoadingUI::Close() {
    // Only the first call after Open does something; the flag is cleared in the same step.
    if (!std::exchange(_isOpen, false)) {
        return;
    }
    GetContainer()->Show(false);
    Fade(foundation::FadeInAudioListner(0.5f, 1.0f));
}

// The next scene is heard.
void TerrainLoadingUI::WhenDestroyed() { engine::AudioListener::SetVolume(1); }

void TerrainLoadingUI::Fade(engine::Routine fade) {
    // The earlier fade is stopped first, or two of them would pull the volume in opposite
    // directions when Close follows soon after Open.
    StopRoutine(_audioCorutine);
    _audioCorutine = StartRoutine(std::move(fade));
}

} // namespace older
