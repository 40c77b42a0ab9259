/*
 * Turns the sun's height and the hour into shares from 0 to 1, by a smooth ramp and by a table
 * with straight lines between its keys.
 */
#include "game/sky/Night.h"

#include "engine/maths/Maths.h"

#include <iterator>

namespace sky {

float GetNight(float sunAltitude) {
    constexpr float firstLamp = 8.5f, lastLamp = -1.5f;
    return engine::SmoothStep(0, 1, (firstLamp - sunAltitude) / (firstLamp - lastLamp));
}

float GetLitBuildings(float hour) {
    struct Key {
        float hour, share;
    };

    // Pairs of equal shares make plateaus, and hours must rise, as the first key not below the
    // hour ends the search: 11.5 gives 0.45.
    constexpr Key keys[] = {{0, 0.1f},      {11, 0.1f},     {12, 0.8f},     {18.75f, 0.8f},  {19, 0.7f},
                            {19.75f, 0.7f}, {20, 0.6f},     {20.75f, 0.6f}, {21, 0.55f},     {21.75f, 0.55f},
                            {22, 0.6f},     {22.75f, 0.6f}, {23, 0.35f},    {23.75f, 0.35f}, {24, 0.1f}};
    for (std::size_t i = 1; i < std::size(keys); ++i) {
        if (hour <= keys[i].hour) {
            const float way = engine::InverseLerp(keys[i - 1].hour, keys[i].hour, hour);
            return engine::Lerp(keys[i - 1].share, keys[i].share, way);
        }
    }
    return keys[0].share;
}

} // namespace sky
