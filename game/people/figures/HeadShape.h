#pragma once
// HeadShape: the skin of the head and the line where hair begins, for all that is put or painted on it.

#include "game/people/figures/FigurePlan.h"

namespace people {

inline constexpr engine::Vector3 chin{0, 1.494f, 0.012f}; // of the man

// On the skin, `y` metres above the chin, at an angle that is 0 at the back.
engine::Vector3 OnHead(float y, float angle);

// A shell over the head, from a line that is given for its front, sides and back up to the crown.
struct Shell {
    float front, side, back; // metres above the chin
    float thickness = 0.014f;
    float lift = 0.0f; // more at the crown
    float edge = 0.3f; // share of the thickness at the line
    Stuff stuff = Stuff::Hair;
    float peak = 0; // the line rises or sinks in the middle of the forehead
    std::array<int, 3> sides{12, 6, 3};
    int rows = 4;
    float spread = 1;
};

inline constexpr Shell shortHair{
    .front = 0.192f, .side = 0.100f, .back = 0.035f, .thickness = 0.012f, .lift = 0.012f, .edge = 0.1f};
inline constexpr Shell longHair{
    .front = 0.193f, .side = 0.070f, .back = 0.028f, .thickness = 0.018f, .lift = 0.004f, .edge = 0.1f, .peak = 0.012f};

// Where hair begins, in metres above the chin; `aside` and `ahead` are the sine and the cosine of the angle from the
// front.
float GetHairLine(const Shell& shell, float aside, float ahead);

} // namespace people
