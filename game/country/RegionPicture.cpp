#include "game/country/RegionPicture.h"

#include "engine/core/Workers.h"
#include "game/country/CountryLand.h"

#include <algorithm>

using namespace engine;
using world::StateID;

namespace country {

// Default for all that lies outside the region.
static StateID FindState(const CountryLand& land, const std::vector<StateID>& states, Vector2 place) {
    const StateID state = land.GetShore(place) > 0.0f ? land.GetState(place) : StateID::Default;
    return std::ranges::count(states, state) > 0 ? state : StateID::Default;
}

// Square, with a little room around it. Its size is 0 when there is none.
static Rect FindFrame(const CountryLand& land, const std::vector<StateID>& states) {
    const Rect& area = land.GetArea();
    const float step = 2.0f * land.GetUnit();
    Rect found{area.max, area.min};
    for (float y = area.min.y; y < area.max.y; y += step) {
        for (float x = area.min.x; x < area.max.x; x += step) {
            if (FindState(land, states, {x, y}) != StateID::Default) {
                found.min = {std::min(found.min.x, x), std::min(found.min.y, y)};
                found.max = {std::max(found.max.x, x), std::max(found.max.y, y)};
            }
        }
    }
    if (found.min.x > found.max.x) {
        return {};
    }
    const Vector2 middle = (found.min + found.max) * 0.5f;
    const float reach = std::max(found.GetSize().x, found.GetSize().y) * 0.5f + 2.0f * step;
    return {middle - Vector2{reach, reach}, middle + Vector2{reach, reach}};
}

Picture PaintRegion(const CountryLand& land, const std::vector<StateID>& states) {
    constexpr int size = 480; // pixels each way, before
    constexpr int factor = 2; // of them become one, which smooths the edges
    constexpr int border = 6; // the width of a line between two states
    const Rect frame = FindFrame(land, states);
    if (frame.GetSize().x <= 0.0f) {
        return {};
    }
    const float pixel = frame.GetSize().x / static_cast<float>(size);
    Picture picture = Picture::Filled(size, size, Color::White().WithAlpha(0.0f));
    const auto paintRow = [&](int y) {
        for (int x = 0; x < size; ++x) {
            const Vector2 place = frame.min + Vector2{static_cast<float>(x), static_cast<float>(y)} * pixel;
            const StateID state = FindState(land, states, place);
            if (state == StateID::Default) {
                continue;
            }
            const auto isOther = [&](Vector2 way) {
                const StateID other = FindState(land, states, place + way * (pixel * border));
                return other != state && other != StateID::Default;
            };
            const bool isBorder = isOther({1, 0}) || isOther({0, 1});
            picture.SetPixel(x, y, Color::White().WithAlpha(isBorder ? 0.45f : 1.0f));
        }
    };
    ParallelFor(size, 32, [&](std::size_t first, std::size_t end) {
        for (std::size_t y = first; y < end; ++y) {
            paintRow(static_cast<int>(y));
        }
    });
    return picture.Shrunk(factor);
}

} // namespace country
