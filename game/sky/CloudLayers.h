#pragma once
// CloudLayers: how much of each kind of cloud is drawn over the main ones, 0..1.

#include "engine/core/Fields.h"

namespace sky {

struct CloudLayers {
    static constexpr int Count = 4;

    float cirrus = 0.0f;       // fibres and hooks
    float cirrostratus = 0.0f; // a thin milky veil
    float cirrocumulus = 0.0f; // tiny ripples in rows
    float altocumulus = 0.0f;  // round cells, shaded below

    static constexpr CloudLayers One() { return {1, 1, 1, 1}; }

    // In the order above; whatever lies beyond is the last one.
    float& operator[](int index);
    float operator[](int index) const { return const_cast<CloudLayers&>(*this)[index]; }
    float GetSum() const { return cirrus + cirrostratus + cirrocumulus + altocumulus; }
    bool IsEmpty() const { return GetSum() <= 0.0f; }
    void Clamp();

    static CloudLayers MoveTowards(const CloudLayers& from, const CloudLayers& to, float step);
    static CloudLayers Scale(const CloudLayers& layers, const CloudLayers& by); // stays within 0..1

    bool operator==(const CloudLayers&) const = default;
    RECORD(CloudLayers, cirrus, cirrostratus, cirrocumulus, altocumulus)
};

} // namespace sky
