#pragma once
// StoreService: what a store that sold the game would do for it: tell of a new version, and ask for a review. Where the
// game came without one, there is none, and nothing is asked.

#include "engine/scene/Routine.h"

#include <memory>

namespace services {

struct UpdateInfo {
    bool isAvailable = false;
    bool isImmediateAllowed = false; // it may take the player away now
};

class StoreService {
public:
    virtual ~StoreService() = default;

    virtual engine::Task<UpdateInfo> RequestUpdateInfo() = 0; // throws when there is no answer
    virtual engine::Task<> StartUpdate() = 0;
    virtual engine::Task<> AskForReview() = 0; // until the player has closed it

    static inline std::unique_ptr<StoreService> current;
};

} // namespace services
