#pragma once

namespace garage {

// "garage.add NAME" and "garage.show" for developers.
void AddGarageCommands();

} // namespace garage
