#pragma once
// DebugLoggerSettings: which categories of messages the game writes to its log.

#include "engine/assets/DataAsset.h"

#include <string>
#include <string_view>
#include <vector>

namespace foundation {

struct CategorySetting {
    std::string categoryName;
    bool enabled = true;

    RECORD(CategorySetting, categoryName, enabled)
};

class DebugLoggerSettings : public engine::DataAsset {
    DATA_ASSET(DebugLoggerSettings, DataAsset)

public:
    bool globalLoggingEnabled = true;
    std::vector<CategorySetting> categorySettings;

    FIELDS(globalLoggingEnabled, categorySettings)

    // A category that isn't listed is enabled; of several entries with its name the first counts.
    bool GetCategoryEnabled(std::string_view category) const;
    void SetCategoryEnabled(std::string_view category, bool enabled);
    // Does nothing when there is one.
    void AddCategory(std::string_view category, bool enabled);
    std::vector<std::string> GetAllCategories() const;

    void InitializeDefaultCategories();
    void ResetToDefaults();

private:
    void WhenLoaded() override;
    const CategorySetting* Find(std::string_view category) const;
};

} // namespace foundation
