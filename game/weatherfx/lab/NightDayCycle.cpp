#include "game/weatherfx/lab/NightDayCycle.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Scene.h"
#include "game/sky/WeatherBridge.h"
#include "game/weatherfx/wet/DayNightManager.h"

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(NightDayCycle)

void NightDayCycle::WhenStarted() {
    Apply();
    if (!showSlider) {
        return;
    }
    _window = &NightUI::RunWindow("Time of Day", {1240, 12}, 300);
    _window->Section("Time of Day");
    _window->Label([this] { return "Time: " + TimeLabel(timeOfDay); });
    _window->Slider("Hour", timeOfDay, 0, 1, [this] { Apply(); });
    _window->Slider("Days run", autoSpeed, 0, 30);
}

// A scene without a sky has a sun of its own.
void NightDayCycle::Apply() {
    constexpr float latest = 23.999f;
    if (sky::WeatherBridge::SetTimeOfDay(std::min(timeOfDay * 24.0f, latest))) {
        return;
    }
    if (const Ref<DayNightManager> sun = Scenes::FindFirst<DayNightManager>()) {
        sun->timeOfDay = timeOfDay;
        sun->Apply();
    }
}

std::string NightDayCycle::TimeLabel(float timeOfDay) {
    const float hours = 24.0f * timeOfDay;
    return Format("{0:00}:{1:00}", FloorToInt(hours), FloorToInt((hours - std::floor(hours)) * 60.0f));
}

void NightDayCycle::EachFrame() {
    if (autoSpeed != 0.0f) {
        timeOfDay = Repeat(timeOfDay + autoSpeed / 360.0f * Time::GetDelta(), 1.0f);
        Apply();
    } else if (float hours = 0.0f; sky::WeatherBridge::TryGetTimeOfDayHours(hours)) {
        timeOfDay = hours / 24.0f;
    }
}

} // namespace weatherfx
