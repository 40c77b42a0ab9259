#pragma once

namespace devtools {

// "people.selftest": on any scene with footpaths, a ride included.
void AddPeopleTestCommands();

} // namespace devtools
