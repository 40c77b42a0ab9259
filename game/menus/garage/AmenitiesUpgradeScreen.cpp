#include "game/menus/garage/AmenitiesUpgradeScreen.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GarageEvents.h"
#include "game/career/currencies/PriceText.h"
#include "game/foundation/helpers/Placing.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/menus/AskToBuy.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using gameflow::MainMenuController;
using garage::AmenityType;
using garage::GarageSaveData;
using jobs::AmenityRevenueCategory;

namespace menus {

COMPONENT_CODE(AmenitiesUpgradeScreen)

void AmenitiesUpgradeScreen::Build(SceneObject& root) {
    AmenitiesUpgradeScreen& screen = root.AddComponent<AmenitiesUpgradeScreen>();
    const ScreenFrame frame = AddScreenFrame(screen, "Amenities", 1200.0f);
    screen._heading = &ShowAsWritten(AddHeading(frame.content, " "));
    LinearLayout& list = AddList(frame.content, "Amenities");
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    screen._rows = &list.GetObject();
}

void AmenitiesUpgradeScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    if (const auto bus = GetScreenController()->TryGetCustomScreenData<AmenitiesScreenParameters>(screenId)) {
        _bus = *bus;
    }
    Initialize();
}

static const garage::VehicleAmenitiesSO* FindOffer(garage::VehicleID model) {
    const garage::VehicleAmenitiesSO* offer = nullptr;
    if (model != garage::VehicleID::None) { // nobody has said yet which bus it is about
        garage::GarageInfo::Get().vehicleAmenitiesInfo->TryGetVehicleAmenitiesSO(model, offer);
    }
    return offer;
}

static std::vector<garage::VehicleAmenitiesSaveItem> GetOfModel(const garage::VehicleAmenitiesSO& offer) {
    std::vector<garage::VehicleAmenitiesSaveItem> items;
    for (const AmenityType type : offer.defaultAmenities) {
        items.push_back({type, true});
    }
    for (const AmenityType type : offer.additionalAmenities) {
        items.push_back({type, false});
    }
    return items;
}

// What can be bought comes first.
void AmenitiesUpgradeScreen::Initialize() {
    foundation::DestroyAllChild(*_rows);
    const auto bus = GarageSaveData::TryGetTruckSaveData(_bus.uniqueID);
    const garage::VehicleAmenitiesSO* offer = FindOffer(_bus.vehicleID);
    Ref<garage::VehicleSO> model;
    if (!offer || !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(_bus.vehicleID, model)) {
        return;
    }
    _heading->SetText(bus ? bus->truckName : model->vehicleName);
    auto items = bus ? bus->vehicleAmenitiesSaveItems : GetOfModel(*offer);
    std::ranges::stable_partition(items, [this](const auto& item) { return item.amenityType == _bus.wanted; });
    for (const bool isBought : {false, true}) {
        for (const garage::VehicleAmenitiesSaveItem& item : items) {
            const jobs::Amenity* amenity = jobs::AmenitiesSO::Get().TryGetAmenity(item.amenityType);
            if (!amenity || item.isBought != isBought) {
                continue;
            }
            const ListRow row = AddListRow(*_rows, Icon::Seat, jobs::GetPlainName(ToText(item.amenityType)),
                                           Format("{0}: passengers pay {1:0.0} % more",
                                                  ToText(amenity->revenueCategory), amenity->boostPercent * 100.0f),
                                           isBought ? colors::leaf : colors::sky);
            row.object.GetChild(0).GetChild(0).GetComponent<Image>()->SetSprite(amenity->_hudIcon);
            if (isBought) {
                AddBadge(row.end, "On board", colors::leaf);
            } else if (!bus) {
                AddLine(row.end, "Later: " + GetPriceText(offer->price), 26.0f, colors::softInk);
            } else {
                AddOffer(row, item.amenityType, offer->price);
            }
        }
    }
}

void AmenitiesUpgradeScreen::AddOffer(const ListRow& row, AmenityType type, const career::ItemBuyValueData& price) {
    Button& buy = AddButton(row.end, "", ButtonKind::Good);
    SetOffer(buy, "", price);
    const Purchase purchase{row.title.GetText() + "?", row.details.GetText(), price};
    buy.OnClicked.Add(this, [this, purchase, type, end = Ref(&row.end)] {
        AskToBuy(*GetScreenController(), purchase, [this, type, end] { Buy(type, *end); });
    });
    PressInRow(row.object, buy);
}

// The row stays where it is, so that whoever goes through the list goes on from there.
void AmenitiesUpgradeScreen::Buy(AmenityType type, SceneObject& rowEnd) {
    const career::ItemBuyValueData price = FindOffer(_bus.vehicleID)->price;
    if (!garage::BusDeals::TryBuyAmenity(_bus.uniqueID, type, price, *MainMenuController::GetInstance())) {
        return;
    }
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::AmenityPurchaseEventArgs{.amenityId = std::string(ToText(type)),
                                            .category = GetAmenityAnalyticsCategory(type),
                                            .busId = _bus.uniqueID,
                                            .cost = static_cast<double>(price.buyingValue)});
    foundation::DestroyAllChild(rowEnd);
    AddBadge(rowEnd, "On board", colors::leaf);
    ShowToast("Amenity Purchased: " + jobs::GetPlainName(ToText(type)));
}

std::string AmenitiesUpgradeScreen::GetAmenityAnalyticsCategory(AmenityType type) {
    const jobs::Amenity* amenity = jobs::AmenitiesSO::Get().TryGetAmenity(type);
    const bool isKnown = amenity && amenity->revenueCategory != AmenityRevenueCategory::None;
    return isKnown ? ToLower(ToText(amenity->revenueCategory)) : "comfort";
}

} // namespace menus
