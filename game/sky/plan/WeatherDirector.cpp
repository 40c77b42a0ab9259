/*
 * Plays a finished plan on the sky: BeginRide puts it into a TimelinePlayer, and OnModuleTick
 * passes on to the sky what that player lets out, with its blend. The optional player is the
 * shared state: while it is empty no ride is on, and reports, pauses and ticks do nothing.
 * Reported distance and tiles go to the player, a request plans the rest anew. A ride ends by
 * EndRide, or by itself once the plan is exhausted and a rule runner is to go on.
 */
#include "game/sky/plan/WeatherDirector.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/plan/WeatherPlanner.h"
#include "game/sky/plan/WeatherRuleRunner.h"

#include <utility>

namespace sky {

using engine::Format;
using engine::Log;

COMPONENT_CODE(WeatherDirector)

static std::string NameOf(const WeatherDirector::Weather& weather) { return WeatherTimeline::GetNameOf(weather); }

bool WeatherDirector::BeginRide(const RideInput& ride, WeatherTimeline timeline, float startSeconds) {
    SkyWeatherSystem* system = GetSystem();
    if (timeline.steps.empty() || !system) {
        return false;
    }
    // Both would set the weather of the same sky, so the runner lets go before the plan takes
    // over.
    if (const auto runner = system->GetModule<WeatherRuleRunner>()) {
        runner->EndRide();
    }
    _ride = ride;
    _player.emplace(std::move(timeline), playing, startSeconds);
    _lastRefusal.clear();
    _announcedStep = 0;
    system->weather.SetWeatherInstant(_player->GetCurrent().weather);
    system->SnapToCurrentWeather();
    if (logSteps) {
        const WeatherTimeline& plan = _player->GetTimeline();
        Log::Info(Format("[WeatherDirector] Ride begins: {0} changes. {1}", plan.GetChangeCount(), plan.Forecast()));
    }
    return true;
}

void WeatherDirector::EndRide(bool handsOver) {
    constexpr std::uint32_t anotherSeed = 0x5BD1E995;
    if (!_player) {
        return;
    }
    // Copied first, as the reset destroys the timeline that holds them.
    const std::uint32_t seed = _player->GetTimeline().seed;
    const float holdScale = _player->GetTimeline().holdScale;
    _player.reset();
    const auto runner = handsOver && GetSystem() ? GetSystem()->GetModule<WeatherRuleRunner>() : nullptr;
    if (runner) {
        // Another seed, so that the runner does not draw the plan's sequence over again. The hold
        // scale stays, which keeps the pace of the ride.
        runner->ContinueFrom(seed ^ anotherSeed, holdScale);
    }
    RideFinished.Raise();
}

bool WeatherDirector::RequestWeather(const Weather& target) {
    if (!_player || !target) {
        return Refuse(target, "no ride is playing");
    }
    const Weather& current = _player->GetCurrent().weather;
    if (target == current) {
        return true;
    }
    const WeatherTimeline& played = _player->GetTimeline();
    const float now = _player->GetNowSeconds();
    // Depends on the plan and the step, so the same request in the same step draws the same way.
    // It wraps at 32 bits: seed 1 in step 2 gives 747796408.
    const std::uint32_t seed = played.seed * 747796405u + static_cast<std::uint32_t>(_player->GetIndex()) + 1;
    const auto remainder =
        WeatherPlanner(ruleSet, planProfile).PlanRemainder(_ride, played, now, current, target, seed);
    if (!remainder) {
        return Refuse(target, Format("no legal route from {0} at {1:0.0}h", NameOf(current), _ride.HourAt(now)));
    }
    _player->ReplaceRemainder(*remainder);
    _lastRefusal.clear();
    // The new plan may have another change at the same index, which has to be announced as well.
    _announcedStep = 0;
    if (logSteps) {
        Log::Info("[WeatherDirector] Request " + NameOf(target) + " accepted: " + remainder->Describe());
    }
    return true;
}

bool WeatherDirector::Refuse(const Weather& target, const std::string& reason) {
    _lastRefusal = NameOf(target) + ": " + reason;
    Log::Info("[WeatherDirector] Request REFUSED " + _lastRefusal);
    return false;
}

void WeatherDirector::ReportDistance(float meters) {
    if (_player) {
        _player->ReportDistance(meters);
    }
}

void WeatherDirector::ReportTileEntered(int tileIndex) {
    if (_player && tileIndex >= 0) {
        _player->TileEntered(tileIndex, _ride.tiles);
    }
}

void WeatherDirector::ReportTileLoaded(int tileIndex) {
    const WeatherStep* next = _player ? _player->GetNext() : nullptr;
    const std::size_t index = next ? _player->GetIndex() + 1 : 0;
    // The exchange runs only on the matching tile, so a tile loaded twice announces its change
    // once.
    if (next && next->tileIndex == tileIndex && std::exchange(_announcedStep, index) != index) {
        ChangeAhead.Raise(*next);
    }
}

void WeatherDirector::SetPaused(bool isPaused) {
    if (_player) {
        _player->isPaused = isPaused;
    }
}

// The picture's quality was too low for a while.
void WeatherDirector::OnModuleStart() {
    if (_player) {
        GetSystem()->weather.SetWeatherInstant(_player->GetCurrent().weather);
    }
}

void WeatherDirector::OnModuleTick(float deltaTime) {
    if (!_player) {
        return;
    }
    // A copy, because Tick moves the player on to another step.
    const Weather before = _player->GetCurrent().weather;
    if (const auto change = _player->Tick(deltaTime)) {
        GetSystem()->weather.SetWeather(change->step.weather, change->blendSeconds);
        if (logSteps) {
            Log::Info(Format("[WeatherDirector] {0} -> {1} at {2:0.00} km, blend {3:0}s.", NameOf(before),
                             NameOf(change->step.weather), _player->GetDistanceMeters() / 1000.0f,
                             change->blendSeconds));
        }
        // Comes last, with a copy of the step: a listener may end the ride or request other
        // weather here.
        Stepped.Raise(before, change->step);
    } else if (handOverToRunner && _player->IsExhausted()) {
        // Reached only in a tick that brought no step, so the last one is played before the sky is
        // handed over.
        EndRide();
    }
}

} // namespace sky
