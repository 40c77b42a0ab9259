#pragma once

namespace gameflow {

// "ride.show": the screens of toll plazas, pumps, rest stops and others, without driving there.
void AddShowCommand();

} // namespace gameflow
