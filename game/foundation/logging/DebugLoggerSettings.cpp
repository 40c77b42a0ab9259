/*
 * Keeps the switches of the log categories in a plain list that is searched by name from the
 * front. Reading and adding both go through Find, and a category that is missing counts as
 * enabled. Defaults replace the whole list, either on request or when an asset is loaded with an
 * empty one.
 */
#include "game/foundation/logging/DebugLoggerSettings.h"

#include <algorithm>

namespace foundation {

DATA_ASSET_CODE(DebugLoggerSettings)

void DebugLoggerSettings::WhenLoaded() {
    if (categorySettings.empty()) {
        InitializeDefaultCategories();
    }
}

// The pointer leads into the vector, so it holds only until the list is next added to or replaced.
const CategorySetting* DebugLoggerSettings::Find(std::string_view category) const {
    const auto found = std::ranges::find(categorySettings, category, &CategorySetting::categoryName);
    return found == categorySettings.end() ? nullptr : &*found;
}

bool DebugLoggerSettings::GetCategoryEnabled(std::string_view category) const {
    const CategorySetting* setting = Find(category);
    return !setting || setting->enabled;
}

void DebugLoggerSettings::SetCategoryEnabled(std::string_view category, bool enabled) {
    // Makes sure that the search below finds an entry. AddCategory leaves an existing one as it
    // is, so the flag must still be written.
    AddCategory(category, enabled);
    std::ranges::find(categorySettings, category, &CategorySetting::categoryName)->enabled = enabled;
}

void DebugLoggerSettings::AddCategory(std::string_view category, bool enabled) {
    if (!Find(category)) {
        categorySettings.push_back({std::string(category), enabled});
    }
}

std::vector<std::string> DebugLoggerSettings::GetAllCategories() const {
    std::vector<std::string> names;
    for (const CategorySetting& setting : categorySettings) {
        names.push_back(setting.categoryName);
    }
    return names;
}

void DebugLoggerSettings::InitializeDefaultCategories() {
    categorySettings = {
        {"EvolutionEngine", true},
        {"SearchBasedJobGenerator", true},
        {"JobGenome", false},
        {"JobFitnessEvaluator", true},
    };
}

void DebugLoggerSettings::ResetToDefaults() {
    globalLoggingEnabled = true;
    InitializeDefaultCategories();
}

} // namespace foundation
