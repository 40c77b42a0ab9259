#pragma once

namespace devtools {

// "yard.part": looks at a part of the yard's bus as its owner does who exchanges it.
void AddYardPartCommand();

} // namespace devtools
