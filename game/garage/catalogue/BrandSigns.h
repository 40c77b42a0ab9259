#pragma once
// The signs of those who build buses, in one colour: what shows one paints it.

namespace garage {

void RegisterBrandSigns(); // "Garage/Signs/Valda" and so on

} // namespace garage
