/*
 * Tries out the shop for a bus's looks: a test stores a new bus, opens a LookShop on its ID, tries
 * offers on and then checks such things as cash, offer states and the saved or tried outfit.
 * Choosing or adding only fills the cart; BuyAll pays for what isn't owned yet, and Apply puts on
 * or takes off what costs nothing more. Cash and saved buses live outside the shop in shared save
 * data, so cash is set just before paying. A held offer keeps the state it was fetched with, so
 * GetOffers is asked again after a change.
 */
#include "game/garage/customization/LookShop.h"

#include "engine/assets/Resources.h"
#include "game/analytics/AnalyticsLogger.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GarageEvents.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/daily/DailyRewards.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/customization/TruckCustomizationsApplicator.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "tests/game/career/CareerTest.h"

namespace garage {
namespace {

using Area = CustomizationAreaType;
using Zone = CustomizationZoneType;
using Part = CustomizablePartType;
using State = CustomizationItemState;

// The slots that the tests shop in. Cabin and cargo are two slots of the same colour zone, while a
// horn belongs to no part.
constexpr GarageCustomizationsParameter tyres{Area::Exterior, Zone::Wheel, Part::Tyres};
constexpr GarageCustomizationsParameter stickers{Area::Exterior, Zone::Sticker, Part::Cabin};
constexpr GarageCustomizationsParameter body{Area::Exterior, Zone::Color, Part::Cabin};
constexpr GarageCustomizationsParameter second{Area::Exterior, Zone::Color, Part::Cargo};
constexpr GarageCustomizationsParameter horns{Area::Exterior, Zone::Horn, Part::None};

class LookShopTest : public career::CareerTest {
protected:
    // Raises the number of buses that may be bought first, so that storing one doesn't depend on
    // how many the save allows at the start. CreateTruckSaveData fills in the ID under which the
    // tests find the bus again.
    static std::string Give(const VehicleSO& model) {
        std::string uniqueID;
        GarageSaveData::AddNumberOfTruckCanBuyCount();
        EXPECT_TRUE(GarageSaveData::CreateTruckSaveData(model.GenerateBaseTruck(), uniqueID));
        return uniqueID;
    }
    static const VehicleSO& GetModel() { return *GarageInfo::Get().truckInfo->GetBusSO("Capela"); }
    static int GetCash() { return career::PlayerData::Instance()->cash; }
    static void SetCash(int cash) { career::PlayerData::Instance()->cash = cash; }
    // Pays for the whole cart, not just for this offer: whatever an earlier refused purchase left
    // in there is paid along with it.
    bool Buy(LookShop& shop, const LookOffer& offer) {
        shop.Choose(offer);
        return shop.BuyAll(wallet);
    }

    career::CurrencyResolver wallet;
};

// What was bought, and what he couldn't pay for.
struct LookReports : analytics::IAnalyticsBackend,
                     analytics::IAnalyticsLogger<analytics::CustomizationPurchaseSuccessEventArgs>,
                     analytics::IAnalyticsLogger<analytics::CustomizationPurchaseFailEventArgs> {
    // The logger is given this very object, so the destructor has to take it out again before the
    // lists are gone.
    LookReports() { analytics::AnalyticsManagerWrapper::GetLogger().AddLogger(*this); }
    ~LookReports() override { analytics::AnalyticsManagerWrapper::GetLogger().RemoveLogger(*this); }
    void LogEvent(const analytics::CustomizationPurchaseSuccessEventArgs& event) override {
        bought.push_back(event.category + " " + event.itemId);
    }
    void LogEvent(const analytics::CustomizationPurchaseFailEventArgs& event) override {
        missed.push_back(event.category + " " + event.itemId);
    }

    std::vector<std::string> bought;
    std::vector<std::string> missed;
};

// A cart is paid as a whole. One coin short of the sum refuses both things and reports each of
// them once as missed; with the exact sum both are bought and no cash is left.
TEST_F(LookShopTest, SeveralThingsArePaidTogetherAndReportedOneByOne) {
    const LookReports reports;
    LookShop shop(Give(GetModel()));
    const LookOffer wheels = shop.GetOffers(tyres).at(0);
    const LookOffer paint = shop.GetOwnColor(body, engine::Color::FromHex(0x123456));
    shop.Add(wheels);
    shop.Add(paint);
    const int price = wheels.price->buyingValue + paint.price->buyingValue;
    SetCash(price - 1);
    EXPECT_FALSE(shop.BuyAll(wallet));
    SetCash(price);
    EXPECT_TRUE(shop.BuyAll(wallet));
    EXPECT_EQ(GetCash(), 0);
    // In the order in which they were added. A colour of the player's own is reported as
    // Cabin_Custom, whatever its value is.
    const std::vector<std::string> both{"exterior Tyres_Type1", "color Cabin_Custom"};
    EXPECT_EQ(reports.missed, both);
    EXPECT_EQ(reports.bought, both);
    // The cash is 0 by now, so any price is too high. The 10 characters compared are "horn", the
    // space and "Horn_"; which horn it is doesn't matter.
    EXPECT_FALSE(Buy(shop, shop.GetOffers(horns).at(1)));
    EXPECT_EQ(reports.missed.back().substr(0, 10), "horn Horn_") << reports.missed.back();
}

TEST_F(LookShopTest, ABusOfAnOldSaveCanHaveNewWheelsAndCostsWhatWasShown) {
    const std::string id = Give(GetModel());
    // Without the saved areas the bus looks like one from before they existed. Saving has to come
    // before Restart, and the shop is opened after it, so that it works from the stored record.
    GarageSaveData::TryGetTruckSaveData(id)->customizationAreaSaveItems.clear(); // as they were stored before
    GarageSaveData::Save();
    Restart();
    LookShop shop(id);
    const LookOffer wheels = shop.GetOffers(tyres).at(1);
    SetCash(wheels.price->buyingValue - 1);
    EXPECT_FALSE(Buy(shop, wheels));
    EXPECT_EQ(GetCash(), wheels.price->buyingValue - 1);
    EXPECT_EQ(shop.GetOffers(tyres).at(1).state, State::AddedToCart) << "it stays in the cart";

    // The wheels are still in the cart, so they needn't be chosen again. The 7 extra must be all
    // that is left, which shows that exactly the displayed price was taken.
    SetCash(wheels.price->buyingValue + 7);
    EXPECT_TRUE(shop.BuyAll(wallet));
    // Nothing is saved by hand here: BuyAll itself has to store both the wheels and the new cash.
    Restart();
    EXPECT_EQ(GetCash(), 7);
    LookShop later(id);
    ASSERT_EQ(later.GetOffers(tyres).at(1).state, State::Equipped);
    // Choosing what is already equipped means taking it off, which Apply then does. The state
    // falls back to Bought and not to NotBought.
    later.Choose(later.GetOffers(tyres).at(1));
    ASSERT_TRUE(later.CanTakeOff());
    later.Apply();
    EXPECT_EQ(later.GetOffers(tyres).at(1).state, State::Bought) << "taken off, and still his";
}

TEST_F(LookShopTest, EverythingOnOfferCanBeBoughtAndHangsOnTheBus) {
    const std::string id = Give(GetModel());
    LookShop shop(id);
    // Reads the saved bus anew on each call, so the difference of two calls is what a purchase
    // added to the sale price.
    const auto getWorth = [&id] {
        return BusDeals::GetSalePrice(*GarageSaveData::TryGetTruckSaveData(id)).at(0).buyingValue;
    };
    const world::Bus bus = world::AddBus(engine::SceneObject::Create("Yard"), "Bus", {}, GetModel().design);
    TruckCustomizationsApplicator& applicator = TruckCustomizationsApplicator::Of(bus);
    const auto buyAll = [&](const GarageCustomizationsParameter& slot) {
        for (const LookOffer& offer : shop.GetOffers(slot)) {
            // Leaves out what is owned already and what isn't for sale, such as a locked gift.
            if (offer.state != State::NotBought) {
                continue;
            }
            const CustomizationOption worn{slot.customizablePartType, offer.option.customizationType};
            SCOPED_TRACE(std::string(engine::ToText(worn.customizablePartType)) + " " +
                         std::string(engine::ToText(worn.customizationType)));
            // Exactly the price, so that the 0 checked below proves that neither more nor less was
            // taken.
            SetCash(offer.price.value().buyingValue);
            const BusOutfit before = shop.GetTriedOutfit();
            const int worth = getWorth();
            // A failed ASSERT only leaves this lambda: the rest of the slot is skipped, but the
            // loops below go on with the next one.
            ASSERT_TRUE(Buy(shop, offer));
            EXPECT_EQ(GetCash(), 0);
            EXPECT_LT(getWorth() - worth, offer.price->buyingValue) << "nobody earns by selling what he put on";
            // An offer with a clip is heard and not seen, so the outfit may stay as it was.
            if (offer.clipLocation.empty()) {
                EXPECT_NE(shop.GetTriedOutfit(), before);
            }
            applicator.Apply(shop.GetTriedOutfit());
            const CustomizationOptionPath* path = CustomizationOptionPathInfo::Get().TryGetOptionPaths(worn);
            // Counts the places of this part whose last child bears the name of the new item. An
            // item with two variant paths has to fill two places, and one without paths none.
            const auto filled = std::ranges::count_if(applicator.GetCustomizationGameObjects(), [&](const auto& place) {
                const auto parts = place->GetObject().GetChildren();
                return place->partType == worn.customizablePartType && !parts.empty() &&
                       parts.back()->GetName().find(engine::ToText(worn.customizationType)) != std::string::npos;
            });
            EXPECT_EQ(filled, path ? static_cast<int>(path->customizaitonVariantPathDatas.size()) : 0);
        }
    };
    // Walks the catalogue instead of a list of its own, so an item added there is tested without a
    // change here.
    for (const CustomizationArea& area : shop.GetCatalogue().customizationAreas) {
        for (const CustomizationZoneData& zone : area.customizationZoneDatas) {
            for (const Part part : shop.GetParts(area.customizationAreaType, zone.customizationZoneType)) {
                buyAll({area.customizationAreaType, zone.customizationZoneType, part});
            }
        }
    }
}

TEST_F(LookShopTest, TwoColoursCostAsMuchAsOneAndAStickerOnlyCoversThem) {
    const std::string id = Give(GetModel());
    LookShop shop(id);
    // One paid colour covers both parts: with the free one on the cargo the total is still the
    // price of red, and a second paid colour raises it by nothing, as cash for red alone is
    // enough.
    const LookOffer red = shop.GetOffers(body).at(1);
    shop.Choose(red);
    shop.Choose(shop.GetOffers(second).front()); // the company's, which is free
    EXPECT_EQ(shop.GetTotalCost().buyingValue, red.price->buyingValue) << "no free paint";
    shop.Choose(shop.GetOffers(second).at(2));
    SetCash(red.price->buyingValue);
    ASSERT_TRUE(shop.BuyAll(wallet));
    const BusOutfit painted = shop.GetTriedOutfit();

    const LookOffer locked = shop.GetOffers(stickers).at(1);
    // Plenty of cash, so that only the lock can be the reason for the refusal.
    SetCash(1'000'000);
    EXPECT_FALSE(Buy(shop, locked)) << "a gift, not for sale";
    EXPECT_EQ(GetCash(), 1'000'000);
    ASSERT_TRUE(Buy(shop, shop.GetOffers(stickers).at(2)));
    EXPECT_EQ(shop.GetTriedOutfit().livery.pattern, world::BusPattern::Lotus);
    EXPECT_TRUE(shop.GetTriedOutfit().livery.name.empty());
    // With no cash left, BuyAll still succeeds, because the paint is owned. It takes the sticker
    // off, and both colours must be back, not just the cabin's.
    SetCash(0);
    ASSERT_TRUE(Buy(shop, shop.GetOffers(body).at(1))) << "it is still there below the sticker";
    EXPECT_EQ(shop.GetTriedOutfit(), painted);
    shop.Choose(shop.GetOffers(stickers).at(2));
    shop.Apply();
    shop.Choose(shop.GetOffers(stickers).front());
    shop.Apply();
    EXPECT_EQ(shop.GetTriedOutfit(), painted);
    EXPECT_EQ(shop.GetOffers(body).at(1).state, State::Equipped);
}

TEST_F(LookShopTest, TheLastDailyGiftIsAStickerForAllBuses) {
    const std::string id = Give(GetModel());
    // Set before the shop is opened. It unlocks the gift alone: the next sticker is still to be
    // bought.
    career::DailyRewardSaveData::Instance()->dayToBeClaimed = career::DayIndex::Collected;
    LookShop shop(id);
    EXPECT_EQ(shop.GetOffers(stickers).at(2).state, State::NotBought);
    shop.Choose(shop.GetOffers(stickers).at(1));
    ASSERT_TRUE(shop.CanApply());
    shop.Apply();
    EXPECT_EQ(GetOutfit(*GarageSaveData::TryGetTruckSaveData(id)).livery.pattern, world::BusPattern::Festival);
}

TEST_F(LookShopTest, ABoughtHornIsHisAndIsMountedForNothing) {
    const std::string id = Give(GetModel());
    LookShop shop(id);
    const LookOffer deep = shop.GetOffers(horns).at(1);
    SetCash(deep.price->buyingValue);
    ASSERT_TRUE(Buy(shop, deep));
    // Unlike wheels, a horn isn't mounted by buying it. It has to be chosen again, now as an owned
    // one, and applied.
    EXPECT_NE(GarageSaveData::TryGetTruckSaveData(id)->hornFileLocation, deep.clipLocation);
    shop.Choose(shop.GetOffers(horns).at(1));
    shop.Apply();
    Restart();
    EXPECT_EQ(GarageSaveData::TryGetTruckSaveData(id)->hornFileLocation, deep.clipLocation);
    EXPECT_EQ(GetCash(), 0);
}

} // namespace
} // namespace garage
