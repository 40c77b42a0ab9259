#pragma once
// MorningAppearance: what sets the first light of a day apart from the last one. Mornings are soft and pale, with cool
// mist over the fields; evenings are redder, as dust of the day hangs in the air, and glow for longer.

#include "engine/core/Fields.h"
#include "engine/maths/Color.h"

namespace sky {

struct MorningAppearance {
    bool enabled = true;
    float lightBlend = 0.8f; // how much of the sun's light has that colour when the morning is at its height
    engine::Color lightColor{1.0f, 0.9f, 0.78f, 1.0f};
    float fogBlend = 0.9f; // the same for far things
    engine::Color fogColor{0.84f, 0.93f, 1.0f, 1.0f};
    float ambientLift = 0.2f; // how much brighter shade is than it would be
    float eveningAmbientLift = 0.5f;
    RECORD(MorningAppearance, enabled, lightBlend, lightColor, fogBlend, fogColor, ambientLift, eveningAmbientLift)

    // 0..1: from 5:00 to 9:00, and from 15:30 to 19:30.
    float Weight(float hour) const;
    float EveningWeight(float hour) const;

    // As bright as before.
    engine::Color AdjustLight(engine::Color color, float hour) const;
    // The mist itself, as bright as this horizon, and how much far things have of it.
    engine::Color TintFog(engine::Color horizon) const;
    float GetFogShare(float hour) const;
    float AmbientMultiplier(float hour) const;
};

} // namespace sky
