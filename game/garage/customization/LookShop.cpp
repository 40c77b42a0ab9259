#include "game/garage/customization/LookShop.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GarageEvents.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/catalogue/Rows.h"
#include "game/garage/record/BusPurchases.h"
#include "game/garage/record/GarageSaveData.h"

using career::ItemBuyValueData;
using career::ResourceArg;
using engine::Color;
using engine::Ref;

namespace garage {

using Option = GarageCustomizationsParameter;
using State = CustomizationItemState;
using Type = CustomizationType;
using Zone = CustomizationZoneType;

static GarageSaveItem& GetBus(const std::string& uniqueID) {
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(uniqueID);
    if (!bus) {
        throw std::invalid_argument("no bus has the id " + uniqueID);
    }
    return *bus;
}

LookShop::LookShop(std::string uniqueID) : _uniqueID(std::move(uniqueID)) {
    Ref<VehicleSO> model;
    if (GarageInfo::Get().truckInfo->TryGetTruckSO(GetBus(_uniqueID).truckID, model)) {
        _catalogue = engine::Resources::Load<TruckCustomizationSO>(model->vehicleCustomizationPath);
    }
}

// --- What there is ---

static const CustomizationZoneData* FindZone(const TruckCustomizationSO& catalogue, CustomizationAreaType area,
                                             Zone zone) {
    const CustomizationArea* its = Find(catalogue.customizationAreas, &CustomizationArea::customizationAreaType, area);
    return its ? Find(its->customizationZoneDatas, &CustomizationZoneData::customizationZoneType, zone) : nullptr;
}

static const std::vector<OfferedCustomization>& GetOffered(const CustomizationZoneData& zone) {
    return IsOfStickers(zone.customizationZoneType) ? zone.stickerCustomizationDatas
                                                    : zone.selectedCustomizationOptions;
}

static ColorCustomizablePart GetColored(const Option& option) {
    return option.customizablePartType == CustomizablePartType::Cargo ? ColorCustomizablePart::Cargo
                                                                      : ColorCustomizablePart::Truck;
}

std::vector<CustomizablePartType> LookShop::GetParts(CustomizationAreaType area, Zone zone) const {
    if (zone == Zone::Color) {
        return {CustomizablePartType::Cabin, CustomizablePartType::Cargo};
    }
    std::vector<CustomizablePartType> parts;
    if (const CustomizationZoneData* its = FindZone(*_catalogue, area, zone)) {
        for (const OfferedCustomization& offer : GetOffered(*its)) {
            parts.push_back(offer.customizablePartType);
        }
    }
    return parts;
}

std::vector<LookOffer> LookShop::GetOffers(const Option& part) const {
    switch (part.customizationZoneType) {
    case Zone::Color:
        return GetColors(part);
    case Zone::Horn:
    case Zone::Reverse:
        return GetSounds(part);
    default:
        return GetStyles(part);
    }
}

static std::optional<ItemBuyValueData> GetSum(const Prices& prices) {
    if (prices.empty()) {
        return std::nullopt;
    }
    ItemBuyValueData sum = prices.front();
    for (std::size_t i = 1; i < prices.size(); ++i) {
        sum.buyingValue += prices[i].buyingValue;
    }
    return sum;
}

// One sticker can't be bought: a player who has had the last of the daily gifts has it for all his buses.
static bool IsGiven(const Option& option) {
    using career::DayIndex;
    const career::DailyRewardItemSO* last = career::DailyRewardsInfoSO::Get().TryGetDailyRewardItemSO(DayIndex::Seven);
    return option.customizationZoneType == Zone::Sticker && last &&
           career::DailyRewardSaveData::Instance()->dayToBeClaimed == DayIndex::Collected &&
           last->stickerType == engine::ToText(option.customizationType);
}

State LookShop::GetItemState(const Option& option) const {
    return _cart.Contains(option) ? State::AddedToCart : GetOwnState(option);
}

State LookShop::GetOwnState(const Option& option) const {
    const CustomizationState* own = GetBus(_uniqueID).TryGetExteriorCustomizationState(option);
    const State state = own ? own->customizationItemState : State::NotBought;
    const bool isFromEvent = state == State::NotBought && option.customizationZoneType == Zone::Props &&
                             career::LiveEventData::IsCabinPropUnlocked(engine::ToText(option.customizablePartType));
    return isFromEvent || (state == State::Locked && IsGiven(option)) ? State::Bought : state;
}

// Wheels and trinkets have no card for the model's own: what is worn is taken off.
std::vector<LookOffer> LookShop::GetStyles(const Option& part) const {
    std::vector<LookOffer> offers;
    const Zone zone = part.customizationZoneType;
    const CustomizationZoneData* its = FindZone(*_catalogue, part.customizationAreaType, zone);
    const OfferedCustomization* offered =
        its ? Find(GetOffered(*its), &OfferedCustomization::customizablePartType, part.customizablePartType) : nullptr;
    if (!offered) {
        return offers;
    }
    for (const PricedCustomizationState& style : offered->pricedCustomizationStates) {
        Option option = part;
        option.customizationType = style.customizationState.customizationType;
        const bool isOwn = option.customizationType == Type::Default;
        if (!isOwn || (zone != Zone::Wheel && zone != Zone::Props)) {
            offers.push_back(
                {.option = option, .state = GetItemState(option), .price = GetSum(style.itemBuyValueDatas)});
        }
    }
    return offers;
}

// One that a sticker has covered isn't any choice of the catalogue now, but is still there.
static bool IsWorn(const ColorCustomizationTypeData& worn, const ColorCustomizationValue& offered) {
    const Type type = offered.pricedCustomizationType.customizationState.customizationType;
    return worn.customizationType == type ||
           (worn.customizationType == Type::None && type != Type::Default &&
            SavedColorValues{worn.h, worn.s, worn.v} == SavedColorValues::FromColor(offered.color));
}

std::vector<LookOffer> LookShop::GetColors(const Option& part) const {
    std::vector<LookOffer> offers;
    const ColorCustomizablePart colored = GetColored(part);
    const CustomizationColorAndIndex* its =
        Find(_catalogue->customizationColorAndIndices, &CustomizationColorAndIndex::colorCustomizablePart, colored);
    if (!its) {
        return offers;
    }
    const ColorCustomizationTypeData* worn = GetBus(_uniqueID).TryGetColor(colored);
    const bool isCovered = GetBus(_uniqueID).HasSkin();
    const world::BusLivery company = GetCompanyLivery();
    for (const ColorCustomizationValue& color : its->colors) {
        LookOffer offer{
            .option = part,
            .price =
                GetSum(color.pricedCustomizationType.itemBuyValueDatas).value_or(ItemBuyValueData::Cash(colorPrice)),
            .name = color.colorName,
            .color = color.color.WithAlpha(1)};
        offer.option.customizationType = color.pricedCustomizationType.customizationState.customizationType;
        if (offer.option.customizationType == Type::Default) { // changes with the company's design
            offer.color = colored == ColorCustomizablePart::Truck ? company.body : company.wave;
        }
        const bool isWorn = worn && IsWorn(*worn, color);
        if (isWorn && isCovered) { // there is only the sticker to be taken off
            offer.price->buyingValue = 0;
        }
        offer.state = _cart.ConatinsColorCustomization(colored, offer.option.customizationType) ? State::AddedToCart
                      : isWorn && !isCovered                                                    ? State::Equipped
                                                                                                : State::NotBought;
        offers.push_back(offer);
    }
    return offers;
}

LookOffer LookShop::GetOwnColor(const Option& part, Color color) const {
    LookOffer offer{.option = part, .price = ItemBuyValueData::Cash(colorPrice), .name = "Your own", .color = color};
    offer.option.customizationType = Type::Custom;
    for (const LookOffer& other : GetColors(part)) {
        offer.price = other.price->buyingValue > 0 ? other.price : offer.price;
    }
    if (_cart.ConatinsColorCustomization(GetColored(part), Type::Custom)) {
        offer.state = State::AddedToCart;
    }
    return offer;
}

struct SoundKind {
    std::vector<HornCustomizationValue> TruckCustomizationSO::* offers;
    std::string GarageSaveItem::* mounted;
    std::vector<std::string> GarageSaveItem::* bought;
};

static const SoundKind& GetKind(Zone zone) {
    static constexpr SoundKind horns{&TruckCustomizationSO::hornCustomizationValues, &GarageSaveItem::hornFileLocation,
                                     &GarageSaveItem::purchasedHorns};
    static constexpr SoundKind reverseSounds{&TruckCustomizationSO::reverseSoundCustomizationValues,
                                             &GarageSaveItem::reverseSoundFileLocation,
                                             &GarageSaveItem::purchasedReverseSounds};
    return zone == Zone::Horn ? horns : reverseSounds;
}

// The one that came with the bus is his, too.
std::vector<LookOffer> LookShop::GetSounds(const Option& part) const {
    std::vector<LookOffer> offers;
    const SoundKind& kind = GetKind(part.customizationZoneType);
    const GarageSaveItem& bus = GetBus(_uniqueID);
    for (const HornCustomizationValue& sound : (*_catalogue).*kind.offers) {
        const CustomizationState& first = sound.pricedCustomizationType.customizationState;
        const bool isOwn = first.customizationItemState == State::Equipped ||
                           std::ranges::count(bus.*kind.bought, sound.clipLocation) > 0;
        LookOffer offer{
            .option = part,
            .state = isOwn ? State::Bought : State::NotBought,
            .price =
                GetSum(sound.pricedCustomizationType.itemBuyValueDatas).value_or(ItemBuyValueData::Cash(soundPrice)),
            .name = sound.name,
            .clipLocation = sound.clipLocation};
        offer.option.customizablePartType = CustomizablePartType::None;
        offer.option.customizationType = first.customizationType;
        if (bus.*kind.mounted == sound.clipLocation) {
            offer.state = State::Equipped;
        } else if (std::ranges::count(_cart.GetSounds(part.customizationZoneType), sound.clipLocation) > 0) {
            offer.state = State::AddedToCart;
        }
        offers.push_back(offer);
    }
    return offers;
}

// --- Trying on ---

void LookShop::ResetCart() {
    _cart.Clear();
    _selection.reset();
}

void LookShop::ChooseColor(const LookOffer& offer) {
    const ColorCustomizablePart part = GetColored(offer.option);
    if (offer.state == State::Equipped) {
        return _cart.RemoveColorCustomizationInCart(part);
    }
    ColorCustomizationTypeData color{.customizationType = offer.option.customizationType,
                                     .colorCustomizablePart = part};
    offer.color.ToHsv(color.h, color.s, color.v);
    _cart.SetColorCustomizationsInCart(color);
}

void LookShop::Choose(const LookOffer& offer) {
    _selection.reset();
    const Zone zone = offer.option.customizationZoneType;
    if (zone == Zone::Color) {
        return ChooseColor(offer);
    }
    _cart.Clear();
    if (offer.state != State::NotBought && offer.state != State::AddedToCart) {
        _selection = offer;
    } else if (!offer.clipLocation.empty()) {
        _cart.AddSound(zone, offer.clipLocation);
    } else if (offer.price) {
        _cart.Add(offer.option);
    }
}

void LookShop::Add(const LookOffer& offer) {
    _selection.reset();
    const Zone zone = offer.option.customizationZoneType;
    if (zone == Zone::Color) {
        ChooseColor(offer);
    } else if (!offer.clipLocation.empty()) {
        _cart.AddSound(zone, offer.clipLocation);
    } else if (offer.state != State::Locked && (offer.price || offer.state == State::Bought)) {
        _cart.Add(offer.option);
    }
}

void LookShop::Add(const GarageSkinPackageSO& package) {
    for (const Option& option : package.GetGarageCustomizationsParameters()) {
        if (const State own = GetOwnState(option); own == State::NotBought || own == State::Bought) {
            _cart.Add(option);
        }
    }
    for (const ColorCustomizationSaveItem& item : package.colorCustomizationSaveItems) {
        const ColorCustomizationTypeData& color = item.colorCustomizationTypeData;
        const ColorCustomizationTypeData* worn = GetBus(_uniqueID).TryGetColor(color.colorCustomizablePart);
        if (worn && worn->customizationType != color.customizationType) {
            _cart.SetColorCustomizationsInCart(color);
        }
    }
}

void LookShop::Remove(const LookOffer& offer) {
    if (offer.option.customizationZoneType == Zone::Color) {
        _cart.RemoveColorCustomizationInCart(GetColored(offer.option));
    } else {
        _cart.Remove(offer.option);
    }
}

static bool IsSound(const LookOffer& offer) { return !offer.clipLocation.empty(); }

bool LookShop::CanApply() const { return _selection && (_selection->state == State::Bought || CanTakeOff()); }

bool LookShop::CanTakeOff() const {
    return _selection && _selection->state == State::Equipped && !IsSound(*_selection) &&
           _selection->option.customizationType != Type::Default;
}

static Option GetPlain(Option option) {
    option.customizationType = Type::Default;
    return option;
}

// A sticker covers the paint, which is there again without it.
static void PutOnOption(BusLook& look, const Option& option) {
    look.Wear(option);
    if (option.customizationZoneType == Zone::Sticker && option.customizationType != Type::Default) {
        look.RemoveColor();
    }
}

void LookShop::PutOn(BusLook& look, const GarageCartManager& cart) {
    for (const Option& option : cart.GetGarageCustomizationsParameters()) {
        PutOnOption(look, option);
    }
    if (!cart.GetColorValues().empty()) {
        look.Paint(cart.GetColorValues());
        look.RemoveSkin();
    }
}

BusOutfit LookShop::GetOutfitWith(const LookOffer& offer) const {
    LookShop alone = *this;
    alone.ResetCart();
    alone.Choose(offer);
    return alone.GetTriedOutfit();
}

BusOutfit LookShop::GetTriedOutfit() const {
    BusLook look = GetBus(_uniqueID);
    PutOn(look, _cart);
    if (_selection && !IsSound(*_selection)) {
        PutOnOption(look, _selection->option);
    }
    return GetOutfit(look);
}

void LookShop::Apply() {
    if (!CanApply()) {
        return;
    }
    GarageSaveItem& bus = GetBus(_uniqueID);
    const Option& option = _selection->option;
    if (IsSound(*_selection)) {
        bus.*GetKind(option.customizationZoneType).mounted = _selection->clipLocation;
    } else {
        PutOnOption(bus, CanTakeOff() ? GetPlain(option) : option);
    }
    GarageSaveData::Save();
    _selection.reset();
}

// --- Buying ---

static Option GetPlace(ColorCustomizablePart part) {
    return {.customizationAreaType = CustomizationAreaType::Exterior,
            .customizationZoneType = Zone::Color,
            .customizablePartType =
                part == ColorCustomizablePart::Cargo ? CustomizablePartType::Cargo : CustomizablePartType::Cabin};
}

std::vector<LookOffer> LookShop::GetPicked() const {
    std::vector<LookOffer> picked;
    if (_cart.IsEmpty()) { // as without a bus
        return picked;
    }
    for (const Option& option : _cart.GetGarageCustomizationsParameters()) {
        for (LookOffer& offer : GetStyles(option)) {
            if (offer.option == option) {
                offer.price = GetOwnState(option) == State::NotBought ? offer.price : ItemBuyValueData::Cash(0);
                picked.push_back(std::move(offer));
            }
        }
    }
    int paint = 0; // the dearest colour pays for the other one
    for (const ColorCustomizationTypeData& color : _cart.GetColorValues()) {
        const Option place = GetPlace(color.colorCustomizablePart);
        std::vector<LookOffer> offers = GetColors(place);
        offers.push_back(GetOwnColor(place, Color::FromHsv(color.h, color.s, color.v)));
        const auto offer = std::ranges::find(offers, State::AddedToCart, &LookOffer::state);
        if (offer != offers.end()) {
            const int price = std::max(offer->price->buyingValue - paint, 0);
            paint += price;
            offer->price->buyingValue = price;
            picked.push_back(std::move(*offer));
        }
    }
    for (const Zone zone : {Zone::Horn, Zone::Reverse}) {
        std::ranges::copy_if(GetSounds({.customizationZoneType = zone}), std::back_inserter(picked),
                             [](const LookOffer& offer) { return offer.state == State::AddedToCart; });
    }
    return picked;
}

ItemBuyValueData LookShop::GetTotalCost() const {
    ItemBuyValueData total = ItemBuyValueData::Cash(0);
    for (const LookOffer& offer : GetPicked()) {
        total.buyingValue += offer.price ? offer.price->buyingValue : 0;
    }
    return total;
}

static void Report(const std::vector<LookOffer>& picked, const std::string& bus, bool isBought) {
    analytics::IAnalyticsManager& reports = analytics::AnalyticsManagerWrapper::GetInstance();
    for (const LookOffer& offer : picked) {
        const Option& option = offer.option;
        const std::string_view zone = engine::ToText(option.customizationZoneType);
        const bool hasNoPlace = option.customizationZoneType == Zone::Color || IsSound(offer);
        const std::string category = engine::ToLower(hasNoPlace ? zone : engine::ToText(option.customizationAreaType));
        const std::string item =
            engine::Format("{0}_{1}", IsSound(offer) ? zone : engine::ToText(option.customizablePartType),
                           engine::ToText(option.customizationType));
        if (isBought) {
            reports.LogEvent(analytics::CustomizationPurchaseSuccessEventArgs{category, item, bus});
        } else {
            reports.LogEvent(
                analytics::CustomizationPurchaseFailEventArgs{category, item, bus, "insufficient_currency"});
        }
    }
}

// What each costs that the bus has only once. Another paint is another thing.
static std::map<std::string, std::int32_t> GetPrices(const std::vector<LookOffer>& picked, const GarageSaveItem& bus) {
    std::map<std::string, std::int32_t> prices;
    for (const LookOffer& offer : picked) {
        const Option& option = offer.option;
        const std::string name =
            IsSound(offer) ? GetSaleName(bus.uniqueID, engine::ToText(option.customizationZoneType), offer.clipLocation)
            : option.customizationZoneType == Zone::Color ? GetNameOfNextPaint(bus)
                                                          : GetSaleName(bus, option);
        if (offer.price && offer.price->buyingValue > 0) {
            prices[name] += offer.price->buyingValue;
        }
    }
    return prices;
}

bool LookShop::BuyAll(career::ICurrencyResolver& wallet) {
    if (_cart.IsEmpty()) {
        return false;
    }
    const std::vector<LookOffer> picked = GetPicked();
    const auto handOver = [&] {
        int milestones = 0; // horns, sounds for driving backwards, and tyres count
        GarageSaveItem& bus = GetBus(_uniqueID);
        for (const Option& option : _cart.GetGarageCustomizationsParameters()) {
            const bool isNew = GetOwnState(option) == State::NotBought;
            milestones += isNew && option.customizationZoneType == Zone::Wheel ? 1 : 0;
        }
        PutOn(bus, _cart);
        for (const Zone zone : {Zone::Horn, Zone::Reverse}) {
            for (const std::string& path : _cart.GetSounds(zone)) {
                (bus.*GetKind(zone).bought).push_back(path);
                ++milestones;
            }
        }
        GarageSaveData::Save();
        career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::CustomizeHorn_ReverseAndTier, milestones);
    };
    const bool isBought =
        wallet.TrySell<GarageSaveData>(GetTotalCost(), ResourceArg::ItemType("BusCustomization"), handOver,
                                       {.context = "customization", .once = GetPrices(picked, GetBus(_uniqueID))});
    Report(picked, _uniqueID, isBought);
    if (!isBought) {
        return false;
    }
    ResetCart();
    return true;
}

} // namespace garage
