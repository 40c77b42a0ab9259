#pragma once
// Numbers: from one range to another, rounded, and compared.

#include "engine/maths/Vector.h"

#include <cmath>
#include <string>

namespace foundation {

// From the range from1..to1 to the range from2..to2, beyond its ends too.
float Remap(float value, float from1, float to1, float from2, float to2);
float RemapClamped(float value, float from1, float to1, float from2, float to2);

// Halves go to the even digit.
float Round(float value, int digits);
// "3", "2.50"
std::string RoundToString(double value);
inline bool Approximately(float a, float b, float tolerance) { return std::abs(a - b) <= tolerance; }
bool Approximately(engine::Vector3 a, engine::Vector3 b, float tolerance);

// Steps forward from place b to place a on a ring of `len` places; -1 when a isn't on it.
int GetDifferenceInRotatingArray(int a, int b, int len);

} // namespace foundation
