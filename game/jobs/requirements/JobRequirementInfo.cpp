/*
 * Finds a requirement by its kind with a linear search and hands out a pointer into the vector,
 * valid only until that vector changes.
 */
#include "game/jobs/requirements/JobRequirementInfo.h"

#include <algorithm>

namespace jobs {

const RequirementLockedState* JobRequirementInfo::TryGetRequirement(JobRequirementType type) const {
    const auto state = std::ranges::find(requirementTypeWithState, type, &RequirementLockedState::jobRequirementType);
    return state != requirementTypeWithState.end() ? &*state : nullptr;
}

} // namespace jobs
