#pragma once
// DriverArms: the hands and forearms that a driver sees of himself. Figures are made for a street: from so near they
// would be coarse.

#include "engine/render/Mesh.h"

#include <memory>

namespace people {

// Each is made once. The hand is a right one: it holds a bar along y, its palm lies towards +x and -z. Mirrored along x
// it is a left one.
std::shared_ptr<engine::Mesh> GetGrippingHand();
// From the wrist at the origin along +z, with a sleeve.
std::shared_ptr<engine::Mesh> GetForearm();

inline constexpr engine::Vector3 gripWrist{0.056f, -0.030f, -0.062f}; // of the hand

} // namespace people
