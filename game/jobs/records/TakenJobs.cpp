/*
 * Hands out a noted id once: the key is deleted and that is saved before the id is returned.
 */
#include "game/jobs/records/TakenJobs.h"

#include "engine/core/StoredSettings.h"

using engine::StoredSettings;

namespace jobs {

std::string TakenJobs::TakeId(const char* setting) {
    std::string id = StoredSettings::GetText(setting);
    if (!id.empty()) {
        StoredSettings::DeleteKey(setting);
        StoredSettings::Save();
    }
    return id;
}

} // namespace jobs
