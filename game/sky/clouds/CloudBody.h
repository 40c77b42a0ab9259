#pragma once
// CloudBody: a heap or tower of cloud, modelled as a body of small cells and looked at from one side. What it looks
// like is kept for light from the right, from the left and from above: a picture mixes these three by where the sun
// stands.

#include "engine/maths/Vector.h"
#include "game/sky/WeatherRandom.h"

#include <vector>

namespace sky {

// How much of each light a place sends to the eye, and how much it hides of what lies behind: 0..1.
struct CloudLight {
    float right = 0.0f;
    float left = 0.0f;
    float above = 0.0f;
    float cover = 0.0f;
};

struct CloudSprite {
    int width = 0; // pixels
    int height = 0;
    std::vector<CloudLight> pixels; // from the lower left

    CloudLight At(float x, float y) const;
};

// Heaps of cloud are put together from balls; y 0 is the flat foot.
struct Puff {
    engine::Vector3 middle;
    float radius;
};

// Smaller balls on top and at the sides of each: so many, of about that share of its size.
void AddKnobs(std::vector<Puff>& puffs, WeatherRandom& random, int count, float size);

// Round knobs that fill space and repeat after 64: 1 in the middle of each, 0 in the creases between them.
class Billows {
public:
    Billows();
    float At(float x, float y, float z) const;

private:
    std::vector<float> _values;
};

struct CloudShape {
    std::vector<Puff> puffs;
    float place = 0.0f;    // within the billows: each cloud gets others
    float rough = 9.0f;    // depth of its creases, in pixels
    float rounding = 0.0f; // how far its foot rises towards its ends, as a share of its height
};

CloudSprite PaintCloud(CloudShape shape, const Billows& billows);

} // namespace sky
