#pragma once

namespace gameflow {

// What has happened since the game was started. Nothing of it is kept.
struct SessionInfo {
    static inline int PlayedLevelsCount = 0; // rides that came to their end
};

} // namespace gameflow
