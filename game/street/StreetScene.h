#pragma once
// StreetScene: the scene "street", a kilometre of road through an Indian town, made by program from one seed.

namespace street {

// Registers the scene and its console commands: street.view and street.hour.
void RegisterScenes();

} // namespace street
