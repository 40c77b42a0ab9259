#include "game/traffic/graph/WaypointSystemDefinition.h"

#include "engine/assets/Resources.h"

#include <algorithm>
#include <map>

namespace traffic {

using engine::Ref;

DATA_ASSET_CODE(WaypointSystemDefinition)

int WaypointSystemDefinition::AgentBit(std::string_view agentName) const {
    const auto found = std::ranges::find(agentTypes, agentName);
    return found == agentTypes.end() ? 0 : IndexToBit(static_cast<int>(found - agentTypes.begin()));
}

int WaypointSystemDefinition::TagBit(std::string_view tagName) const {
    const auto found = std::ranges::find(waypointTags, tagName, &TagDef::name);
    return found == waypointTags.end() ? 0 : IndexToBit(static_cast<int>(found - waypointTags.begin()));
}

int WaypointSystemDefinition::AgentMask(std::span<const std::string> names) const {
    int mask = 0;
    for (const std::string& name : names) {
        mask |= AgentBit(name);
    }
    return mask;
}

int WaypointSystemDefinition::TagMask(std::span<const std::string> names) const {
    int mask = 0;
    for (const std::string& name : names) {
        mask |= TagBit(name);
    }
    return mask;
}

int WaypointSystemDefinition::DefaultBlockedMask() const {
    int mask = 0;
    for (std::size_t i = 0; i < waypointTags.size(); ++i) {
        mask |= waypointTags[i].blockedByDefault ? IndexToBit(static_cast<int>(i)) : 0;
    }
    return mask;
}

int WaypointSystemDefinition::BlockedMaskForAgent(int agentMask) const {
    for (const AgentBlockOverride& override : agentBlockOverrides) {
        if (AgentBit(override.agentType) & agentMask) {
            return TagMask(override.blockedTags);
        }
    }
    return DefaultBlockedMask();
}

float WaypointSystemDefinition::CostMultiplier(int tagMask) const {
    float multiplier = 1.0f;
    for (std::size_t i = 0; tagMask != 0 && i < waypointTags.size(); ++i) {
        if (IndexToBit(static_cast<int>(i)) & tagMask) {
            multiplier *= std::max(waypointTags[i].costMultiplier, 0.01f);
        }
    }
    return multiplier;
}

namespace {

struct Systems {
    std::map<std::string, Ref<WaypointSystemDefinition>> byName;
    Ref<WaypointSystemDefinition> active;
};

// Read at first use.
Systems& GetSystems() {
    static Systems systems = [] {
        Systems read;
        for (const auto& definition : engine::Resources::LoadAll<WaypointSystemDefinition>("WaypointSystems")) {
            if (!definition->systemName.empty()) {
                read.byName[definition->systemName] = definition;
                read.active = read.active ? read.active : definition;
            }
        }
        if (const auto vehicles = read.byName.find("Vehicle"); vehicles != read.byName.end()) {
            read.active = vehicles->second;
        }
        return read;
    }();
    return systems;
}

} // namespace

Ref<WaypointSystemDefinition> WaypointSystemRegistry::GetActive() { return GetSystems().active; }

void WaypointSystemRegistry::SetActive(Ref<WaypointSystemDefinition> definition) {
    if (definition) {
        GetSystems().byName[definition->systemName] = definition;
        GetSystems().active = definition;
    }
}

Ref<WaypointSystemDefinition> WaypointSystemRegistry::Get(const std::string& systemName) {
    const auto found = GetSystems().byName.find(systemName);
    return found == GetSystems().byName.end() ? nullptr : found->second;
}

float WaypointSystemRegistry::GetCostMultiplier(int tagMask) {
    const Ref<WaypointSystemDefinition> active = GetActive();
    return active && tagMask != 0 ? active->CostMultiplier(tagMask) : 1.0f;
}

int WaypointSystemRegistry::GetDefaultBlockedTags() { return GetActive() ? GetActive()->DefaultBlockedMask() : 0; }

int WaypointSystemRegistry::GetBlockedTagsFor(int agentMask) {
    return GetActive() ? GetActive()->BlockedMaskForAgent(agentMask) : 0;
}

} // namespace traffic
