#include "game/liveops/cloud/CloudBuses.h"

#include "engine/core/Json.h"
#include "game/foundation/helpers/CollectionExtension.h"
#include "game/garage/record/BusPurchases.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/cloud/CloudFolder.h"
#include "game/liveops/cloud/CloudSlots.h"

#include <algorithm>
#include <utility>

using garage::GarageSaveData;

namespace liveops {

static bool Contains(const std::vector<std::string>& texts, const std::string& text) {
    return std::ranges::find(texts, text) != texts.end();
}

void CloudBuses::NoteSold(std::vector<std::string>& gone) {
    foundation::CollectionExtension::AddMissing(gone, GarageSaveData::Instance()->soldBuses);
}

void CloudBuses::RemoveSold(const std::vector<std::string>& gone) {
    GarageSaveData& garage = *GarageSaveData::Instance();
    std::erase_if(garage.truckSaveDatas,
                  [&gone](const GarageSaveData::Bus& bus) { return Contains(gone, bus->uniqueID); });
    garage.currentlyOwnedTruckCount = static_cast<std::int32_t>(garage.truckSaveDatas.size());
    GarageSaveData::MakeRoomForAll();
}

// Without its former paints, which older versions of the game don't know: else each bus would seem to have changed here
// after an update.
static std::string GetDigest(const garage::GarageSaveItem& bus) {
    engine::Json::Members members = engine::ToJson(bus).AsMembers();
    std::erase_if(members, [](const auto& member) { return member.first == "formerPaints"; });
    return CloudFolder::GetDigest(engine::Json(std::move(members)).Print());
}

std::vector<std::string> CloudBuses::GetDigests() {
    std::vector<std::string> digests;
    for (const GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
        digests.push_back(GetDigest(*bus));
    }
    return digests;
}

void CloudBuses::TakeOverUntouched(const std::vector<std::string>& digests, const std::string& record) {
    const auto cloud = ReadCopy<GarageSaveData>(record);
    for (GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
        const auto other = std::ranges::find_if(cloud->truckSaveDatas, [&](const GarageSaveData::Bus& one) {
            return one && one->uniqueID == bus->uniqueID && one->truckID == bus->truckID &&
                   one->truckBuildSaveData == bus->truckBuildSaveData;
        });
        if (other != cloud->truckSaveDatas.end() && Contains(digests, GetDigest(*bus))) {
            garage::AddPurchases(*bus, **other); // says which paint is the newest
            garage::AddPurchases(**other, *bus);
            bus = *other;
        }
    }
}

} // namespace liveops
