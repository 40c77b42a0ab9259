#pragma once
// BuildTexts: fixed texts of the build that saved files depend on. They may be set when the game is built
// (-DSAVE_SALT=...), and must then stay as they are: with other ones no old save can be read.

#include <string_view>

#ifndef SAVE_SALT
#define SAVE_SALT "bus4road"
#endif
#ifndef SAVE_INITIAL_VECTOR
#define SAVE_INITIAL_VECTOR "marigold-travels"
#endif
#ifndef SAVE_FILE_ID
#define SAVE_FILE_ID "7c1e04b2-5a9d-4f36-8e21-b90d6a47c3f5"
#endif

namespace foundation {

struct BuildTexts {
    static constexpr std::string_view salt = SAVE_SALT;
    static constexpr std::string_view initialVector = SAVE_INITIAL_VECTOR;
    static constexpr std::string_view fileId = SAVE_FILE_ID;

    static_assert(salt.size() == 8 && initialVector.size() == 16 && fileId.size() == 36);
};

} // namespace foundation
