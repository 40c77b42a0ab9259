#pragma once
// DrawList: what one pass draws. Objects of the same mesh and looks are gathered into one draw.

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshFormat.h"

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// What has to be the same for objects that are drawn at once.
struct DrawLook {
    Mesh* mesh = nullptr;
    const Material* material = nullptr;
    const ShaderValues* slotOverrides = nullptr; // null when there are none
    const ShaderValues* overrides = nullptr;
    int submesh = 0;
    int submeshCount = 1;    // that are drawn in one go, from there on: shadows need no materials
    bool isMirrored = false; // the triangles turn the other way
    bool isTwoSided = false;

    bool operator==(const DrawLook& other) const;
};

struct DrawBatch {
    DrawLook look;
    std::uint32_t instanceCount = 0;
    std::uint32_t firstInstance = 0;
    float nearest = 0.0f; // the square of a distance in metres
};

class DrawList {
public:
    void Clear();
    void Add(const DrawLook& look, const Instance& instance, float distance);

    // Solid things: one draw for each look. Near ones come first, as what they hide then costs less.
    void GatherSolid(std::vector<Instance>& output);
    // Transparent things: from far to near, each on top of what lies behind it.
    void GatherTransparent(std::vector<Instance>& output);

    const std::vector<DrawBatch>& GetBatches() const { return _batches; }

    // Off draws each thing by itself, for graphics cards whose drivers fail at more.
    static inline bool gathersAlike = true;

private:
    struct Entry {
        Instance instance;
        std::uint32_t look; // its number
        float distance;
    };

    std::uint32_t FindLook(const DrawLook& look);
    void GrowTable();
    // The numbers of all entries, the nearest first.
    std::span<const std::uint32_t> SortByDistance();
    // Of drops and mist one can't see which lies before the other: those of one queue with nothing else between them
    // are sorted by their looks, or water from wheels would take a draw for nearly each of its spots.
    void GatherSpots();

    std::vector<Entry> _entries;
    std::vector<DrawBatch> _looks;
    std::vector<std::uint32_t> _table; // numbers of looks by their hash; ~0 is a free place
    std::vector<DrawBatch> _batches;
    std::vector<std::uint32_t> _order;
    std::vector<std::uint64_t> _keys;
    std::uint32_t _lastLook = 0;
};

} // namespace engine
