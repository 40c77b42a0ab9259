#include "engine/core/Log.h"
#include "tests/game/career/CareerTest.h"

#include "engine/assets/Resources.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/places/BusPlaces.h"
#include "game/career/places/CityInfo.h"
#include "game/career/places/StateSO.h"
#include "game/career/player/AvatarInfo.h"
#include "game/world/map/WorldMap.h"

#include <set>

using namespace engine;
using world::FactoryID;
using world::StateID;
using world::TerrainID;
using world::TerrainType;

namespace career {

using PlacesTest = CareerTest;

TEST_F(PlacesTest, EveryStateOpensAtSomeLevel) {
    std::set<StateID> states;
    int lastLevel = 1;
    for (const StateInfoData& state : StateSO::Get().states) {
        states.insert(state.stateID);
        EXPECT_GE(state.MasterLevel, lastLevel) << state.stateName;
        EXPECT_GT(state.statePermitPrice.buyingValue, 0) << state.stateName;
        EXPECT_TRUE(state.stateIcon) << state.stateName;
        lastLevel = state.MasterLevel;
    }
    EXPECT_EQ(states.size(), memberCount<StateID> - 1); // but for Default
    EXPECT_EQ(lastLevel, LevelSystemSO::Get().GetMaxLevel());

    std::vector<StateInfoData> unlocked;
    EXPECT_FALSE(StateSO::Get().TryGetUnlockedStates(unlocked));
    StatePermitData::CreatePermitSaveData(StateSO::Get());
    EXPECT_TRUE(StateSO::Get().TryGetUnlockedStates(unlocked));
    EXPECT_EQ(unlocked.size(), states.size());
}

TEST_F(PlacesTest, EveryCityOfTheMapCanBeBought) {
    const CityInfo& cities = CityInfo::Get();
    for (const world::MapCity& city : world::WorldMap::Get().cities) {
        SCOPED_TRACE(ToText(city.city));
        CityInfoData info;
        ASSERT_TRUE(cities.TryGetCityInfo(city.city, info));
        EXPECT_GT(info.buyingPrice, 0.0f);
        EXPECT_FALSE(info.cityName.empty());
        EXPECT_TRUE(info.cityIcon);
    }
    Ref<Sprite> icon;
    std::string description;
    EXPECT_TRUE(cities.TryGetCityIcon(TerrainID::Pune, TerrainType::CityMedium, icon, description)); // not on the map
    EXPECT_EQ(icon, cities.tierTwoIcon);
    EXPECT_FALSE(cities.TryGetCityIcon(TerrainID::NH_1, TerrainType::Highway, icon, description));
    EXPECT_FALSE(icon);
    EXPECT_EQ(description, "");
}

TEST_F(PlacesTest, EveryStandAndAvatarIsThere) {
    const Ref<FactoryInfo> factories = Resources::Load<FactoryInfo>("Career/Factories");
    const LogRecorder log;
    Ref<FactoryItemSO> factory;
    for (const FactoryID id : EnumValues<FactoryID>()) {
        EXPECT_EQ(factories->TryGetFactory(id, factory), id != FactoryID::None) << ToText(id);
    }
    EXPECT_TRUE(log.Contains("[FactoryInfo/TryGetFactory]: No Factory SO matching with enum : None"));
    EXPECT_TRUE(Resources::Load<DepotInfo>("Career/Depots")->GetRandomDepotSO());
    EXPECT_FALSE(CreateAsset<DepotInfo>("Empty").GetRandomDepotSO());

    const Ref<AvatarInfo> avatars = Resources::Load<AvatarInfo>("Career/Avatars");
    Ref<AvatarSO> avatar;
    for (const AvatarID id : EnumValues<AvatarID>()) {
        EXPECT_TRUE(avatars->TryGetPlayerAvatar(id, avatar) && avatar->GetAvatar());
        EXPECT_TRUE(avatars->TryGetCompanyAvatar(id, avatar) && avatar->GetAvatar());
        EXPECT_LE(avatar->unlockLevel, LevelSystemSO::Get().GetMaxLevel());
    }
}

} // namespace career
