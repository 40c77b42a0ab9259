#include "game/rendering/FramePixels.h"

#include "engine/core/FrameTimer.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/maths/Maths.h"
#include "engine/render/Renderer.h"
#include "game/foundation/PersistentService.h"

#include <algorithm>
#include <utility>

using engine::Device;
using engine::FrameTimer;
using engine::FrameTimings;
using engine::infinity;
using engine::Renderer;

namespace rendering {

COMPONENT_CODE(FramePixels)

namespace {

constexpr double budget = 1.0 / 30.0; // seconds
constexpr float step = 0.05f;         // hardly seen

} // namespace

void FramePixels::Start() {
    if (!engine::Window::IsHeadless()) {
        Renderer::mostFrameScale = Device::HasGraphicsCard() ? 1.0f : 0.7f;
        foundation::MakePersistentService<FramePixels>("Frame Pixels");
    }
}

void FramePixels::EachFrame() {
    constexpr double interval = 0.5;
    constexpr double hitch = 500.0; // milliseconds; a frame as long as this says nothing about the others
    const double now = engine::Time::GetRealNow();
    const std::optional<FrameTimings> timings = FrameTimer::GetNewest();
    if (!timings || timings->main > hitch) {
        return;
    }
    // A graphics card says itself how long it worked. Without one the game waits for the cores that draw.
    const bool hasCard = Device::HasGraphicsCard() && timings->graphicsCard > 0.0;
    const double frame = timings->main - timings->rest;
    _moments.seconds += (hasCard ? timings->graphicsCard : frame) * 1e-3;
    _moments.waitedSeconds += (hasCard ? timings->graphicsCard : frame - timings->worked) * 1e-3;
    ++_moments.frames;
    if (now >= _nextEvaluation) {
        _nextEvaluation = now + interval;
        const Moments moments = std::exchange(_moments, {});
        Evaluate(moments.seconds / moments.frames, moments.waitedSeconds / moments.frames, now);
    }
}

void FramePixels::Evaluate(double frame, double waited, double now) {
    constexpr double tooLong = 0.97 * budget, quick = 0.78 * budget;
    constexpr double leastWait = 0.1 * budget; // below it fewer pixels would change little
    constexpr double usualPatience = 4.0, mostPatience = 64.0;
    const float scale = std::min(Renderer::mostFrameScale, Renderer::renderScale);
    if (frame > tooLong) {
        _slowUntil = now;
        if (waited > leastWait && scale > least) {
            const bool wasTooMuch = now - std::exchange(_lastGain, -infinity) < 2.0 * usualPatience;
            _patience = wasTooMuch ? std::min(2.0 * _patience, mostPatience) : _patience;
            Renderer::mostFrameScale = std::max(scale - step, least);
        }
    } else if (frame > quick) {
        _slowUntil = now;
    } else if (now - _slowUntil >= _patience && scale < Renderer::renderScale) {
        _patience = _lastGain > -infinity ? usualPatience : _patience; // the last ones weren't too many
        Renderer::mostFrameScale = scale + step;
        _slowUntil = _lastGain = now;
    }
}

} // namespace rendering
