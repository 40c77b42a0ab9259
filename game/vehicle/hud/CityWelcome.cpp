/*
 * Puts a city's name on a sign, slides it in and hides it after a while. AddCityWelcome builds the
 * sign hidden and hands its parts to the component; Show then fills in the text and starts Greet.
 */
#include "game/vehicle/hud/CityWelcome.h"

#include "game/ui/ride/RideParts.h"
#include "game/ui/sounds/SoundManager.h"
#include "game/vehicle/hud/RideHudParts.h"

using namespace engine;

namespace vehicle {

COMPONENT_CODE(CityWelcome)

void CityWelcome::Show(const std::string& city, bool playSound) {
    _welcomeText->SetText("Welcome to " + city);
    if (playSound) {
        ui::SoundManager::Play(ui::SoundType::CityReward);
    }
    // Otherwise the first greeting would hide the second: with cities 2 s apart, the new sign
    // would vanish after 1 s.
    StopRoutine(_welcomeRoutine);
    _welcomeRoutine = StartRoutine(Greet());
}

Routine CityWelcome::Greet() {
    constexpr double seconds = 3.0;
    _welcomeTextCanvas->Show(true);
    // Follows Show, so the sign is visible as it moves.
    hud::SlidePanelsIn(_welcomeTextCanvas->GetObject());
    co_await Seconds(seconds);
    _welcomeTextCanvas->Show(false);
}

// Below the next stop, as a sign over the road.
CityWelcome& AddCityWelcome(SceneObject& canvas, SceneObject& screen) {
    SceneObject& place = screen.AddChild("Welcome");
    place.AddComponent<RectTransform>().Place({0.5f, 1}, {0, -184}, {900, 104});
    // Kept on the canvas, apart from the sign it shows and hides.
    CityWelcome& welcome = canvas.AddComponent<CityWelcome>();
    welcome._welcomeTextCanvas = &place.AddComponent<CanvasGroup>();
    welcome._welcomeTextCanvas->Show(false);

    LinearLayout& sign = ui::AddGlass(place, "Sign", false, 20.0f, {44, 18, 44, 18});
    // Short and long city names both fit.
    sign.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    sign.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {900, 100});
    // Touches on the sign aren't caught by its background.
    sign.GetComponent<Image>()->takesPointers = false;
    hud::SlideFrom(sign, ui::originDirection::up);
    ui::AddIcon(sign.GetObject(), ui::Icon::Pin, 48.0f, ui::colors::sun);
    welcome._welcomeText = &ui::AddLine(sign.GetObject(), "", 50.0f, ui::colors::snow);
    return welcome;
}

} // namespace vehicle
