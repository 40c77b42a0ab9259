#pragma once
// WaypointSystemDefinition: names the tags of waypoints and the kinds of those who use them. Waypoints hold them as
// bits: the first name of a list is bit 0, and there are 31 at most. One definition for vehicles, one for people, below
// content/WaypointSystems.
//
//   const int stopLine = WaypointSystemRegistry::Get("Vehicle")->TagBit("JunctionStart");

#include "engine/assets/DataAsset.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace traffic {

struct TagDef {
    std::string name = "Tag";
    float costMultiplier = 1.0f;   // of ways that lead over it; 0.01 at least
    bool blockedByDefault = false; // for all who don't say what is blocked for them
    RECORD(TagDef, name, costMultiplier, blockedByDefault)
};

struct AgentBlockOverride {
    std::string agentType;
    std::vector<std::string> blockedTags; // in place of those that are blocked by default
    RECORD(AgentBlockOverride, agentType, blockedTags)
};

// A waypoint passes with none of the blocked tags and, when any are asked for, one of the allowed ones.
constexpr bool PassesTags(int tags, int blocked, int allowed) {
    return (tags & blocked) == 0 && (allowed == 0 || (tags & allowed) != 0);
}

class WaypointSystemDefinition : public engine::DataAsset {
    DATA_ASSET(WaypointSystemDefinition, DataAsset)

public:
    static constexpr int MaxEntries = 31;

    std::string systemName = "PedSystem";
    std::vector<std::string> agentTypes;
    std::vector<TagDef> waypointTags;
    std::vector<AgentBlockOverride> agentBlockOverrides; // the first that matches counts
    FIELDS(systemName, agentTypes, waypointTags, agentBlockOverrides)

    static int IndexToBit(int index) { return index >= 0 && index < MaxEntries ? 1 << index : 0; }

    // 0 for names that aren't there.
    int AgentBit(std::string_view agentName) const;
    int TagBit(std::string_view tagName) const;
    int AgentMask(std::span<const std::string> names) const;
    int TagMask(std::span<const std::string> names) const;

    int DefaultBlockedMask() const;
    int BlockedMaskForAgent(int agentMask) const;
    // The product of those of all tags in the mask.
    float CostMultiplier(int tagMask) const;
};

// All definitions by name. The one that is active gives ways their costs; that is "Vehicle" unless another is chosen.
class WaypointSystemRegistry {
public:
    static engine::Ref<WaypointSystemDefinition> GetActive();
    static void SetActive(engine::Ref<WaypointSystemDefinition> definition);
    static engine::Ref<WaypointSystemDefinition> Get(const std::string& systemName);

    // Of the active definition. Without one nothing is blocked, and all multipliers are 1.
    static float GetCostMultiplier(int tagMask);
    static int GetDefaultBlockedTags();
    static int GetBlockedTagsFor(int agentMask);
};

} // namespace traffic
