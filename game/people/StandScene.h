#pragma once
// The scene "stand", for developers: people wait at a stop, get into a bus, ride nowhere, and get out again.

namespace people {

void RegisterStandScene();

} // namespace people
