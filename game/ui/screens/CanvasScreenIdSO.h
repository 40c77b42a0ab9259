#pragma once
// CanvasScreenIdSO: the identity of a screen. Two screens are the same only if they have the same id object.
// CanvasScreenResourceIdSO: where a screen comes from that is loaded when it is first wanted.
//
// Both are made from the lists of screens: see ScreenTable.h.

#include "engine/assets/DataAsset.h"

#include <vector>

namespace ui {

class CanvasScreenIdSO : public engine::DataAsset {
    DATA_ASSET(CanvasScreenIdSO, DataAsset)

public:
    // Shown behind it: opened before it and closed after it, without a place in the history.
    std::vector<engine::Ref<CanvasScreenIdSO>> screenParents;

    FIELDS(screenParents)
};

class ResourceID : public engine::DataAsset {
    DATA_ASSET(ResourceID, DataAsset)

public:
    std::string path; // of a template

    FIELDS(path)
};

class CanvasScreenResourceIdSO : public engine::DataAsset {
    DATA_ASSET(CanvasScreenResourceIdSO, DataAsset)

public:
    engine::Ref<CanvasScreenIdSO> screenId;
    float unloadAfter = 300.0f; // seconds without use; 0 or less keeps it
    engine::Ref<ResourceID> resourceID;

    // Made at run time: the real time when it was last asked for.
    float lastUsedTime = 0.0f;

    const std::string& GetResourcePath() const { return resourceID->path; }

    FIELDS(screenId, unloadAfter, resourceID)
};

} // namespace ui
