#include "game/garage/deals/BusDeals.h"

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GarageEvents.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/slots/CommonSlotSO.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/garage/GarageHelper.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/catalogue/Rows.h"
#include "game/garage/deals/PlayerCompensationSO.h"
#include "game/garage/record/BusPurchases.h"
#include "game/ui/Icons.h"

#include <algorithm>
#include <stdexcept>

using career::GiftKind;
using career::PlayerData;
using career::ResourceArg;
using company::HeadQuartersSaveData;
using engine::Format;
using engine::StoredSettings;
using engine::ToText;

namespace garage {

static analytics::IAnalyticsManager& GetReports() { return analytics::AnalyticsManagerWrapper::GetInstance(); }

static std::string GetCurrency(const career::ItemBuyValueData& price) {
    return engine::ToLower(ToText(price.itemBuyValue));
}

// --- Buying ---

static ui::RewardData MakeCard(const VehicleSO& model) {
    return {.rewardType = ui::RewardType::Bus,
            .rewardName = model.vehicleName,
            .rewardDescription = "New Bus Added to Garage",
            .rewardIcon = model.vehicleIcon,
            .animationSound = ui::SoundType::TruckPurchase};
}

static void ReportPurchase(const VehicleSO& model, const career::ItemBuyValueData& price) {
    constexpr const char* everBought = "FirstTruckBought";
    if (!StoredSettings::HasKey(everBought)) {
        StoredSettings::SetInt(everBought, 1);
        StoredSettings::SetInt("zel_first_bus_purchase_session", PlayerData::GetSessionNumber());
        StoredSettings::Save();
        GetReports().LogEvent(analytics::ConversionEventArgs::Log("first_bus_bought"));
    }
    const std::string id(ToText(model.vehicleID));
    GetReports().LogEvent(
        analytics::CustomEventArgs::Log({"Bus", "BoughtBus", std::string(ToText(model.truckType)), id,
                                         "Master_" + std::to_string(PlayerData::Instance()->gameLevel)}));
    GetReports().LogEvent(analytics::BusPurchasedEventArgs{
        .busId = id,
        .busType = engine::ToLower(ToText(model.truckType)),
        .price = price.buyingValue,
        .currencyType = GetCurrency(price),
        .source = "showroom",
        .totalBusesOwned = static_cast<int>(GarageSaveData::Instance()->truckSaveDatas.size())});
}

std::vector<ui::RewardData> BusDeals::Buy(const VehicleSO& model, career::ICurrencyResolver& wallet,
                                          const std::function<void()>& explain) {
    return Buy(model, model.GenerateBaseTruck(), model.priceData, wallet, explain);
}

std::vector<ui::RewardData> BusDeals::Buy(const VehicleSO& model, const VehicleBuildSaveData& build,
                                          const career::ItemBuyValueData& price, career::ICurrencyResolver& wallet,
                                          const std::function<void()>& explain) {
    std::vector<ui::RewardData> cards;
    std::string name(ToText(model.vehicleID));
    std::ranges::replace(name, '_', ' ');
    const auto handOver = [&] {
        std::string uniqueID;
        if (!GarageSaveData::CreateTruckSaveData(build, uniqueID)) {
            throw std::logic_error("a bus was sold without a free slot");
        }
        GarageSaveData::Instance()->lastEquippedTruckUniqueId = uniqueID; // the yard shows it
        cards = career::CreditReward({.things = {{GiftKind::HomeState}}}).cards;
        cards.insert(cards.begin(), MakeCard(model));
    };
    if (wallet.TrySell<GarageSaveData, HeadQuartersSaveData>(price, ResourceArg::ItemTypeAndID("Bus", name), handOver,
                                                             {.context = "bus_purchase", .explain = explain})) {
        ReportPurchase(model, price);
        company::CompanyDeals::RefreshContracts(); // work for it
    }
    return cards;
}

int BusDeals::GetAdsToRent(const VehicleSO& model) {
    const RentAdSaveData* ads =
        Find(GarageSaveData::Instance()->garageRentData.ads, &RentAdSaveData::truckID, model.vehicleID);
    return std::max(model.adNeedsToRent - (ads ? ads->watched : 0), 1);
}

bool BusDeals::WatchedAdToRent(const VehicleSO& model) {
    const bool isLast = GetAdsToRent(model) == 1;
    career::PlayerData::InOneWriteWith<GarageSaveData, HeadQuartersSaveData>([&] {
        auto& ads = GarageSaveData::Instance()->garageRentData.ads;
        if (isLast) {
            std::erase_if(ads, [&model](const RentAdSaveData& one) { return one.truckID == model.vehicleID; });
            GarageSaveData::RentTruck(model.vehicleID);
            career::CreditReward({.things = {{GiftKind::HomeState}}}); // else no contract could be driven with it
        } else if (RentAdSaveData* known = Find(ads, &RentAdSaveData::truckID, model.vehicleID)) {
            ++known->watched;
        } else {
            ads.push_back({model.vehicleID, 1});
        }
    });
    if (isLast) {
        company::CompanyDeals::RefreshContracts(); // work for it
    }
    return isLast;
}

static float GetReachable(const PartsSaveData& part) {
    return part.repairHealthType == RepairHealthType::ReducingMaxHealth ? std::clamp(part.maxHealth, 0.0f, 1.0f) : 1.0f;
}

bool BusDeals::CanRepairPart(const PartsSaveData& part) { return part.health < GetReachable(part) - 0.01f; }

bool BusDeals::CanReplacePart(const PartsSaveData& part) {
    return part.repairHealthType == RepairHealthType::ReducingMaxHealth &&
           (part.health < 0.6f || part.maxHealth < 0.85f);
}

bool BusDeals::TryRenewPart(const std::string& uniqueID, TruckPart part, bool isNew,
                            career::ICurrencyResolver& wallet) {
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(uniqueID);
    PartsSaveData* worn =
        bus ? Find(bus->partsSaveCollection.partsSaveDatas, &PartsSaveData::truckPart, part) : nullptr;
    if (!worn || !(isNew ? CanReplacePart(*worn) : CanRepairPart(*worn))) {
        return false;
    }
    const int price = isNew ? GarageHelper::GetReplaceCash(part) : GarageHelper::GetCurrentRepairCash(*worn);
    return wallet.TrySell<GarageSaveData>(career::ItemBuyValueData::Cash(price),
                                          ResourceArg::ItemTypeAndID("Repair", bus->truckName),
                                          [&] {
                                              worn->maxHealth = isNew ? 1.0f : worn->maxHealth;
                                              worn->health = GetReachable(*worn);
                                              GarageSaveData::Save();
                                          },
                                          {.context = "upgrade"});
}

int BusDeals::GetPriceOfAllRepairs(const GarageSaveItem& bus) {
    int price = 0;
    for (const PartsSaveData& part : bus.partsSaveCollection.partsSaveDatas) {
        price += CanRepairPart(part) ? GarageHelper::GetCurrentRepairCash(part) : 0;
    }
    return price;
}

bool BusDeals::TryRepairAll(const std::string& uniqueID, career::ICurrencyResolver& wallet) {
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(uniqueID);
    const int price = bus ? GetPriceOfAllRepairs(*bus) : 0;
    if (price == 0 || !wallet.TrySell<GarageSaveData>(
                          career::ItemBuyValueData::Cash(price), ResourceArg::ItemTypeAndID("Bus", "BusRepairAll"),
                          [&bus] {
                              for (PartsSaveData& part : bus->partsSaveCollection.partsSaveDatas) {
                                  part.health = std::max(part.health, GetReachable(part));
                              }
                              GarageSaveData::Save();
                          },
                          {.context = "upgrade"})) {
        return false;
    }
    GetReports().LogEvent(
        analytics::CustomEventArgs::Log({"Bus", "BusRepair", "BusRepairAll", std::string(ToText(bus->truckID)),
                                         "Master_" + std::to_string(PlayerData::Instance()->gameLevel)}));
    return true;
}

const company::SlotData* BusDeals::FindNextSlot(int later) {
    return company::CommonSlotSO::GetBusSlots().Find(GarageSaveData::GetSlotsInHeadquarters() + 1 + later);
}

const company::HeadQuartersLevelUpItem* BusDeals::FindLevelForNextSlot(int later) {
    const company::SlotData* slot = FindNextSlot(later);
    const auto& levels = company::HeadQuatersLevelUpData::Get();
    const int required = slot ? levels.GetRequiredLevelForVehicleSlot(slot->slot - 1) : 0;
    return HeadQuartersSaveData::Instance()->currentLevel < required ? levels.Find(required) : nullptr;
}

const company::HeadQuartersLevelUpItem* BusDeals::FindLevelForMissingSlot() {
    return GarageSaveData::CanBuy() ? nullptr : FindLevelForNextSlot();
}

int BusDeals::GetPriceOfMissingSlot() {
    const company::SlotData* slot = GarageSaveData::CanBuy() ? nullptr : FindNextSlot();
    return slot ? slot->itemBuyValueData.buyingValue : 0;
}

bool BusDeals::TryBuyAmenity(const std::string& uniqueID, AmenityType type, const career::ItemBuyValueData& price,
                             career::ICurrencyResolver& wallet) {
    return wallet.TrySell<GarageSaveData>(
        price, ResourceArg::ItemType("AmenitiesBuy"), [&] { GarageSaveData::SetAmenityAsBought(uniqueID, type); },
        {.task = career::TaskType::BuyAmenities,
         .once = {{GetSaleName(uniqueID, "amenity", ToText(type)), price.buyingValue}}});
}

bool BusDeals::TryBuySlot(career::ICurrencyResolver& wallet) {
    const company::SlotData* slot = FindNextSlot();
    if (!slot || !GarageInfo::Get().truckInfo->CanBuyTruckSlot() ||
        !wallet.TrySell<GarageSaveData>(slot->itemBuyValueData,
                                        ResourceArg::ItemTypeAndID("Slot", Format("truck{0}", slot->slot)),
                                        [] { GarageSaveData::AddNumberOfTruckCanBuyCount(); },
                                        {.context = "slot_purchase", .task = career::TaskType::BuyTruckSlot})) {
        return false;
    }
    GetReports().LogEvent(analytics::SlotPurchasedEventArgs{.cost = slot->itemBuyValueData.buyingValue,
                                                            .currencyType = GetCurrency(slot->itemBuyValueData),
                                                            .slotIndex = slot->slot,
                                                            .totalSlots = GarageSaveData::GetNumberOfSlots()});
    return true;
}

// --- Selling ---

static bool IsCurrent(const GarageSaveItem& bus) { return !IsRetired(bus.truckBuildSaveData); }

std::optional<SaleLock> BusDeals::FindSaleLock(const GarageSaveItem& bus) {
    if (PlayerData::Instance()->gameLevel < sellBusEnableLevel) {
        return SaleLock{"master_level",
                        Format("You need to reach Master Level {0} to sell buses.", sellBusEnableLevel)};
    }
    if (bus.truckAvailableState == GarageItemAvailableState::NotAvailable) {
        return SaleLock{"bus_unavailable", "This bus is on the road with a driver. Wait until it is back."};
    }
    const auto current = std::ranges::count_if(GarageSaveData::Instance()->truckSaveDatas,
                                               [](const GarageSaveData::Bus& one) { return IsCurrent(*one); });
    return current <= 1 && IsCurrent(bus)
               ? std::optional(SaleLock{"bus_required", "You cannot sell your last remaining bus!"})
               : std::nullopt;
}

career::ICurrencyResolver::Items BusDeals::GetSalePrice(const GarageSaveItem& bus) {
    if (!IsCurrent(bus)) {
        return PlayerCompensationSO::Get().GetCompensation(bus.truckBuildSaveData);
    }
    engine::Ref<VehicleSO> model;
    if (!GarageInfo::Get().truckInfo->TryGetTruckSO(bus.truckID, model)) {
        return {};
    }
    return {career::ItemBuyValueData::Cash(GarageHelper::GetTotalPriceOfTheTruck(
        *model, bus.GetCurrentCustomization(), bus.truckBuildSaveData, bus.partsSaveCollection.GetOverAllHealth()))};
}

static BusType GetBestClass() {
    const auto types = GarageInfo::Get().truckInfo->GetTruckTypesOwnedByPlayer();
    return types.empty() ? BusType::None : std::ranges::max(types);
}

void BusDeals::Sell(const std::string& uniqueID, career::ICurrencyResolver& wallet) {
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(uniqueID);
    if (!bus || FindSaleLock(*bus)) {
        return; // a second tap
    }
    const BusType best = GetBestClass();
    PlayerData::InOneWriteWith<GarageSaveData>([&] {
        const career::ICurrencyResolver::Items price = GetSalePrice(*bus);
        wallet.Add(price, ResourceArg::ItemTypeAndID("Bus", "BusSell"));
        GarageSaveData::DeleteTruckSaveData(uniqueID);
        OnSold.Raise(uniqueID, price);
    });
    if (GetBestClass() != best) {
        company::CompanyDeals::RefreshContracts();
    }
}

// --- Gifts ---

// With a slot of its own, if need be.
static std::optional<ui::RewardData> GiveBus(const std::string& name) {
    engine::Ref<VehicleSO> model;
    const auto id = engine::FromText<VehicleID>(name);
    if (!id || !GarageInfo::Get().truckInfo->TryGetTruckSO(*id, model)) {
        return std::nullopt;
    }
    GarageSaveData::InOneWrite([&] {
        std::string uniqueID;
        if (!GarageSaveData::CanBuy()) {
            GarageSaveData::AddGivenSlot();
        }
        GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), uniqueID);
    });
    return MakeCard(*model);
}

static std::optional<GarageCustomizationsParameter> ReadPart(const std::string& name) {
    const std::vector<std::string> words = engine::Split(name, ' ');
    if (words.size() != 4) {
        return std::nullopt;
    }
    const auto area = engine::FromText<CustomizationAreaType>(words[0]);
    const auto zone = engine::FromText<CustomizationZoneType>(words[1]);
    const auto part = engine::FromText<CustomizablePartType>(words[2]);
    const auto type = engine::FromText<CustomizationType>(words[3]);
    return area && zone && part && type ? std::optional(GarageCustomizationsParameter{*area, *zone, *part, *type})
                                        : std::nullopt;
}

// It lies in the garage of the first bus that can wear it.
static std::optional<ui::RewardData> GiveBusPart(const std::string& name) {
    const auto part = ReadPart(name);
    for (const GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
        CustomizationState* state = part ? bus->TryGetExteriorCustomizationState(*part) : nullptr;
        if (!state) {
            continue;
        }
        if (state->customizationItemState != CustomizationItemState::NotBought) {
            return std::nullopt;
        }
        GarageSaveData::InOneWrite([state] {
            state->customizationItemState = CustomizationItemState::Bought;
            GarageSaveData::Save();
        });
        return ui::RewardData{.rewardType = ui::RewardType::Bus,
                              .rewardName =
                                  engine::ReplaceAll(std::string(ToText(part->customizablePartType)), "_", " "),
                              .rewardDescription = "New Customization Part",
                              .rewardIcon = ui::GetIcon(ui::Icon::Wrench)};
    }
    return std::nullopt;
}

void BusDeals::RegisterGifts() {
    career::Gifts::Register(GiftKind::BusPart, &GiveBusPart);
    career::Gifts::Register(GiftKind::Bus, &GiveBus);
}

} // namespace garage
