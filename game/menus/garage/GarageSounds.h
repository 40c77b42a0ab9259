#pragma once
// GarageSounds: "Sounds/Garage/Shutter" of a camera, "Spray" of a can of paint, "Wrench" for what is screwed on.

namespace menus {

void RegisterGarageSounds();

} // namespace menus
