#pragma once
// The pieces that a figure is put together from. Each adds to one level of detail.

#include "game/people/figures/Sculptor.h"

namespace people {

void AddHead(Sculptor& to, const FigurePlan& plan);
void AddHair(Sculptor& to, const FigurePlan& plan); // and what is worn in or over it
void AddArms(Sculptor& to, const FigurePlan& plan);
void AddFeet(Sculptor& to, const FigurePlan& plan);
void AddTop(Sculptor& to, const FigurePlan& plan);
void AddBottom(Sculptor& to, const FigurePlan& plan);
void AddScarf(Sculptor& to);
void AddLuggage(Sculptor& to, const FigurePlan& plan);

// A ring about the trunk.
struct Stripe {
    float y, width, front, back;
    int bone, other;
    float share;
    int last;
    int drape = Drape::none;
};

void AddTrunk(Sculptor& to, Stuff stuff, std::span<const Stripe> stripes, std::array<int, 3> sides = {12, 6, 4},
              int last = Detail::far);

} // namespace people
