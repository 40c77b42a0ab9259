#pragma once
// BakedReflectionSet: surroundings as glass and paint mirror them, captured at several times of the day.

#include "engine/assets/DataAsset.h"
#include "engine/render/Texture.h"

#include <memory>

namespace sky {

class BakedReflectionSet : public engine::DataAsset {
    DATA_ASSET(BakedReflectionSet, DataAsset)

public:
    struct Entry {
        float solarTime = 0.0f; // 0..1: 0 midnight, 0.5 noon
        std::shared_ptr<engine::Texture> cubemap;
        RECORD(Entry, solarTime, cubemap)
    };

    // Two neighbours, and how far it is from the first to the second.
    struct Bracket {
        int a = -1;
        int b = -1;
        float factor = 0.0f;
    };

    std::vector<Entry> entries; // by time
    int cubeSize = 64;
    float intensity = 1.0f;

    FIELDS(entries, cubeSize, intensity)

    bool IsValid() const;
    int FindNearestIndex(float solarTime) const; // -1 for none
    std::shared_ptr<engine::Texture> GetNearest(float solarTime) const;
    bool FindBracket(float solarTime, Bracket& bracket) const;

    static float CircularDistance(float a, float b);
    void Validate();

protected:
    void WhenLoaded() override { Validate(); }
};

} // namespace sky
