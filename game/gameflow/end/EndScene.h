#pragma once
// The end screen without a ride, to look at it and to take the pay:
// ./play --scene "ride end" --console "ride.end 8450 500 320 150 4.5 240"

namespace gameflow {

void RegisterEndScene();

} // namespace gameflow
