#include "game/liveops/cloud/CloudMemory.h"

#include "engine/core/Json.h"
#include "engine/core/StoredSettings.h"
#include "game/foundation/helpers/CollectionExtension.h"
#include "game/liveops/cloud/CloudSlots.h"

#include <algorithm>

using engine::StoredSettings;

namespace liveops {

static constexpr const char* playerSetting = "cloud_memory";

void CloudSlotMemory::Learn(const CloudHeader& header) {
    LearnShares(shares, header.shares);
    foundation::CollectionExtension::AddMissing(gone, header.gone);
}

static void Recall(CloudSlotMemory& player) {
    engine::Json kept;
    std::string error;
    if (engine::Json::TryParse(StoredSettings::GetText(playerSetting), kept, error)) {
        engine::FromJson(kept, player, error);
    }
}

CloudSlotMemory& CloudMemory::Get(const std::string& name) {
    const auto found = std::ranges::find(slots, name, &CloudSlotMemory::name);
    if (found != slots.end()) {
        return *found;
    }
    CloudSlotMemory& slot = slots.emplace_back(CloudSlotMemory{.name = name});
    if (name == CloudSlot::player) {
        Recall(slot);
    }
    return slot;
}

bool CloudMemory::IsKept() {
    return StoredSettings::HasKey(playerSetting) ||
           foundation::saving::SaveTextFile::Instance().HasFile(file.GetName());
}

void CloudMemory::KeepTwice() {
    StoredSettings::SetText(playerSetting, engine::ToJson(Instance()->Get(CloudSlot::player)).Print());
    StoredSettings::Save();
}

} // namespace liveops
