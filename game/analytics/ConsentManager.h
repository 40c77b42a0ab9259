#pragma once
// ConsentManager: whether the player lets the game report how it is played. So it is until the stored setting says no.

#include "engine/core/StoredSettings.h"

namespace analytics {

class ConsentManager {
public:
    static bool HasConsent() { return engine::StoredSettings::GetInt("zel_analytics_consent", 1) == 1; }
};

} // namespace analytics
