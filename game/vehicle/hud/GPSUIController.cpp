#include "game/vehicle/hud/GPSUIController.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/weather/EnvironmentWeatherData.h"

#include <cmath>

using namespace engine;
namespace colors = ui::colors;

namespace vehicle {

COMPONENT_CODE(GPSUIController)

GPSUIController& GPSUIController::Add(SceneObject& map) {
    constexpr Vector2 size{168, 38};
    Image& pill = hud::AddBox(map, {0.5f, 1}, {0, 3}, size, {.radius = size.y / 2}, colors::night);
    hud::AddBox(pill.GetObject(), {0.5f, 0.5f}, {}, size, {.radius = size.y / 2, .ring = 2.0f},
                colors::snow.WithAlpha(0.3f));
    LinearLayout& row = ui::AddRow(pill.GetObject(), 8.0f);
    row.alignment = ChildAlignment::MiddleCenter;
    row.GetComponent<RectTransform>()->Stretch();
    GPSUIController& panel = pill.GetObject().AddComponent<GPSUIController>();
    panel._weatherIcon = &ui::AddIcon(row.GetObject(), ui::Icon::Sun, 27.0f, colors::sun);
    panel._clockText = &ui::AddLine(row.GetObject(), "", 25.0f, colors::snow);
    return panel;
}

std::string GPSUIController::GetClock(float hour, bool isTwelveHour) {
    const float ofDay = hour - 24.0f * std::floor(hour / 24.0f);
    const int minute = static_cast<int>(ofDay * 60.0f) % (24 * 60);
    if (!isTwelveHour) {
        return Format("{0:00}:{1:00}", minute / 60, minute % 60);
    }
    const int shown = minute / 60 % 12;
    return Format("{0}:{1:00} <size=70%>{2}</size>", shown == 0 ? 12 : shown, minute % 60,
                  minute < 12 * 60 ? "AM" : "PM");
}

void GPSUIController::EachFrame() {
    _clockTimer += Time::GetDelta();
    if (_clockTimer < ClockInterval) {
        return;
    }
    _clockTimer = 0.0f;
    const weather::EnvironmentState& now = weather::EnvironmentDirector::Current;
    _clockText->SetText(GetClock(now.Hour, _twelveHourClock));
    const weather::EnvironmentData* sky = weather::EnvironmentWeatherData::Get().TryGetEnvironmentData(now.Weather);
    _weatherIcon->SetEnabled(sky != nullptr);
    if (sky) {
        const ui::Icon icon = sky->IconFor(now.NightMode);
        const bool isBehind = weather::EnvironmentDirector::IsRaining() && icon != ui::Icon::Storm;
        _weatherIcon->SetSprite(ui::GetIcon(isBehind ? ui::Icon::Rain : icon));
    }
}

} // namespace vehicle
