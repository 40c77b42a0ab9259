#pragma once

namespace devtools {

void AddYardPartCommand();

} // namespace devtools
