#pragma once
// StandIns: what other assets get in place of one whose file is missing or damaged, so that it doesn't take a whole
// table along that only names it. Whoever loads it by its path still gets none.

#include "engine/core/Object.h"

#include <string>
#include <string_view>

namespace engine {

class StandIns {
public:
    // For all paths below a folder, as "Sky/Weather".
    static void Register(std::string folder, Object& (*get)());

    // None where nobody has registered one. Logged, once for each path.
    static Ref<Object> Find(std::string_view path);
    static int GetUsedCount(); // paths
};

} // namespace engine
