#pragma once
// PayPlaces: what stands at toll plazas and weighbridges. All are of the town's material and stand at y = 0.

#include "game/world/builders/Model.h"

namespace world {

// A cabin for those who take money, 1.2 m wide and open to both sides. Its floor is `payBoothFloor` above the ground.
Model BuildPayBooth();
inline constexpr float payBoothFloor = 0.12f;

// A roof over the whole road, which runs along z; `reach` metres to each side.
Model BuildTollRoof(float reach);

// What vehicles pay, on two legs; drivers who come read it against z. Others write on it.
Model BuildTariffBoard();
inline constexpr float tariffBoardMiddle = 2.35f;                   // its height
inline constexpr engine::Vector3 tariffBoard{-2.4f, -0.3f, -24.0f}; // its foot, seen from a booth beside the road

// A plate in the road on which vehicles are weighed.
Model BuildScale();
// Beside its end, on the right, for figures that the driver on it reads.
Model BuildScaleDisplay();
inline constexpr engine::Vector3 scaleDisplay{3.25f, 0, 8.6f};   // its foot, seen from the middle of the plate
inline constexpr engine::Vector3 scaleFigures{0, 2.42f, -0.17f}; // seen from its foot

} // namespace world
