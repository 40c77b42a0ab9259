#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/country/CountryLand.h"
#include "game/country/MapMenu.h"
#include "game/country/RegionPicture.h"
#include "game/country/RouteDrawing.h"
#include "game/world/map/RouteInfo.h"
#include "tests/game/menus/MenuTest.h"

#include <gtest/gtest.h>

#include <map>

using namespace engine;
using world::CityID;
using world::StateID;
using world::TerrainID;

namespace country {

class CountryTest : public career::CareerTest {
protected:
    static CountryPlan MakePlan() { return {world::WorldMap::Get(), *Resources::Load<Geography>("World/Geography")}; }
};

TEST_F(CountryTest, EveryCityStandsOnTheLandOfItsStateBesideARoad) {
    const CountryPlan plan = MakePlan();
    const CountryLand land(plan);
    for (const world::MapCity& city : plan.cities) {
        EXPECT_GT(land.GetShore(city.place), 0.0f) << ToText(city.city);
        EXPECT_EQ(land.GetState(city.place), city.state) << ToText(city.city);
        EXPECT_LT(land.GetRoad(city.place), 1.0f) << ToText(city.city);
    }
}

TEST_F(CountryTest, ARegionsOutlineHoldsItsStatesAndNoSea) {
    const CountryLand land(MakePlan());
    const Picture south = PaintRegion(land, {StateID::Tamil_Nadu, StateID::Karnataka, StateID::Kerala});
    ASSERT_GT(south.width, 0);
    EXPECT_EQ(south.width, south.height);
    const int size = south.width;
    EXPECT_GT(south.GetPixel(size / 2, size / 2).a, 0.4f);
    for (const int x : {1, size - 2}) { // the south ends in a point, with the sea at both sides
        EXPECT_EQ(south.GetPixel(x, size / 10).a, 0.0f);
    }
    EXPECT_EQ(PaintRegion(land, {}).width, 0);
}

TEST_F(CountryTest, WaysLeadFromCityToCityWithoutAGap) {
    const CountryPlan plan = MakePlan();
    std::map<CityID, std::vector<CityID>> ways{{CityID::Chennai, {CityID::Chennai}}}; // to each city, from there
    for (std::size_t before = 0; before != ways.size();) {
        before = ways.size();
        for (const CountryRoad& road : plan.roads) {
            for (const auto& [from, to] : {std::pair(road.from, road.to), {road.to, road.from}}) {
                if (ways.contains(from) && !ways.contains(to)) {
                    ways[to] = ways[from];
                    ways[to].push_back(to);
                }
            }
        }
    }
    for (const world::MapCity& city : plan.cities) {
        if (city.city == CityID::Chennai) {
            continue;
        }
        ASSERT_TRUE(ways.contains(city.city)) << ToText(city.city);
        const Line way = plan.JoinWays(ways[city.city]);
        ASSERT_FALSE(way.empty()) << ToText(city.city);
        EXPECT_LT(Distance(way.front(), plan.FindCity(CityID::Chennai)->place), 0.1f);
        EXPECT_LT(Distance(way.back(), city.place), 0.1f);
        for (std::size_t i = 1; i < way.size(); ++i) {
            ASSERT_LT(Distance(way[i - 1], way[i]), 2.5f) << ToText(city.city) << " at " << i;
        }
    }
    EXPECT_TRUE(plan.JoinWays({CityID::Chennai, CityID::Madurai}).empty()); // no road joins these two
}

// --- In the menu ---

class MapMenuTest : public menus::MenuTest {
protected:
    MapMenuTest() : map(*MapMenu::GetInstance()), yard(Camera::GetMain()) {
        map.Open();
        World::StepFor(3);
    }

    Ref<MapCityCard> GetCard(StateID state, CityID city) const {
        const auto& cards = map.mapStateCards.at(state)->MapCityCards;
        const auto found = std::ranges::find(cards, city, [](const auto& card) { return card->cityId; });
        return found != cards.end() ? *found : nullptr;
    }

    MapMenu& map;
    Ref<Camera> yard;
};

TEST_F(MapMenuTest, ShowsWhatTheCompanyHasAndGivesTheYardBack) {
    ASSERT_TRUE(map.IsReady());
    EXPECT_NE(Camera::GetMain(), yard);
    EXPECT_TRUE(map.mapStateCards.at(StateID::Tamil_Nadu)->IsUnlocked());
    EXPECT_FALSE(map.mapStateCards.at(StateID::Gujarat)->IsUnlocked());
    const auto status = [&](StateID state, CityID city) { return GetCard(state, city)->GetStatus(); };
    EXPECT_EQ(status(StateID::Tamil_Nadu, CityID::Chennai), OfficeStatus::Headquarters);
    EXPECT_EQ(status(StateID::Tamil_Nadu, CityID::Salem), OfficeStatus::CanBeBought);
    EXPECT_EQ(status(StateID::Karnataka, CityID::Mysore), OfficeStatus::Locked);
    EXPECT_TRUE(GetCard(StateID::Tamil_Nadu, CityID::Chennai)->IsOpen());
    EXPECT_FALSE(GetCard(StateID::Karnataka, CityID::Mysore)->IsOpen());
    map.Close();
    World::StepFor(1);
    EXPECT_EQ(Camera::GetMain(), yard);
}

TEST_F(MapMenuTest, AHighlightedStateShowsItsCitiesUntilItEnds) {
    map.HighlightState(StateID::Karnataka);
    World::StepFor(2);
    EXPECT_TRUE(GetCard(StateID::Karnataka, CityID::Mysore)->IsOpen());
    EXPECT_FALSE(GetCard(StateID::Tamil_Nadu, CityID::Chennai)->IsOpen());
    map.StopHighlightState();
    map.FocusCompany();
    World::StepFor(2);
    EXPECT_FALSE(GetCard(StateID::Karnataka, CityID::Mysore)->IsOpen());
    EXPECT_TRUE(GetCard(StateID::Tamil_Nadu, CityID::Chennai)->IsOpen());
}

TEST_F(MapMenuTest, NoCityLiesUnderTheBalancesHoweverRichTheCompanyIs) {
    auto& bar = *Scenes::FindFirst<career::TopBarMenu>();
    map.SetRoom({{0.07f, 0.06f}, {0.65f, 0.94f}}); // as beside a paper: the coast reaches up to them
    map.FocusState(StateID::Tamil_Nadu);
    for (const int owned : {5'000, 1'987'654'321}) {
        bar.WritePlayerCash(owned);
        bar.WritePlayerGems(owned);
        World::StepFor(3);
        const auto getCorners = [](const auto& part) {
            return part->template GetComponent<RectTransform>()->GetWorldCorners();
        };
        const auto balance = getCorners(bar._playerCashText);
        const auto card = getCorners(GetCard(StateID::Tamil_Nadu, CityID::Chennai));
        EXPECT_TRUE(card[2].x < balance[0].x || card[2].y < balance[0].y) << owned;
    }
}

TEST_F(MapMenuTest, ThePictureOfATownStandsThereAndNotAtItsNeighbour) {
    const Camera& camera = *map.GetCountry().GetCamera().GetGameCamera();
    const auto& cards = map.mapStateCards.at(StateID::Tamil_Nadu)->MapCityCards;
    const auto isSeen = [](const Ref<MapCityCard>& card) { return card->GetObject().GetLocalScale().x > 0.0f; };
    EXPECT_GE(std::ranges::count_if(cards, isSeen), 8);
    for (const Ref<MapCityCard>& card : cards) {
        const auto corners = card->cityStatus->GetComponent<RectTransform>()->GetWorldCorners();
        const Vector3 picture = (corners[0] + corners[2]) * 0.5f;
        const auto getDistance = [&](const Ref<MapCityCard>& town) {
            const Vector3 pixel = camera.WorldToScreen(town->place);
            return Distance(Vector2{pixel.x, pixel.y}, Vector2{picture.x, picture.y});
        };
        const Ref<MapCityCard> nearest = *std::ranges::min_element(cards, {}, getDistance);
        EXPECT_TRUE(!isSeen(card) || nearest == card)
            << ToText(card->cityId) << " stands at " << ToText(nearest->cityId);
    }
}

TEST_F(MapMenuTest, TheWayOfAJobGrowsToItsEndAndSaysSoOnce) {
    MinimapDrawRoute& route = map.GetObject().AddComponent<MinimapDrawRoute>();
    int completed = 0;
    route.OnComplete.Add(&route, [&completed] { ++completed; });
    route.DrawRoute({}, 0);
    EXPECT_EQ(completed, 1); // nothing to draw: whoever waits goes on
    world::NodePath path;
    ASSERT_TRUE(map._routeInfo->TryGetPathInstant(TerrainID::Chennai, TerrainID::Mysore, path));
    route.DrawRoute(path, 0);
    World::StepFor(1);
    EXPECT_EQ(completed, 1);
    World::StepFor(3);
    EXPECT_EQ(completed, 2);
    const Line& way = route.GetComponent<RouteInfoMapDrawer>()->GetWay();
    const CountryPlan& plan = map.GetCountry().GetPlan();
    EXPECT_LT(Distance(way.front(), plan.FindCity(CityID::Chennai)->place), 0.1f);
    EXPECT_LT(Distance(way.back(), plan.FindCity(CityID::Mysore)->place), 0.1f);
}

} // namespace country
