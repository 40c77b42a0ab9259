#include "game/menus/showroom/ShowRoomTruckCard.h"

#include "game/career/currencies/PriceText.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/catalogue/TruckTypeIconInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/garage/record/NotificationSaveData.h"
#include "game/menus/showroom/BusMasterLevelGate.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/widgets/WidgetLooks.h"

#include <algorithm>

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(ShowRoomTruckCard)

static Color ChoosePaint(Color body, Color second) { return std::min({body.r, body.g, body.b}) > 0.8f ? second : body; }

Color GetPicturePaint(const garage::VehicleSO& model) { return ChoosePaint(model.livery.body, model.livery.wave); }

Color GetPicturePaint(const garage::GarageSaveItem& bus) {
    const world::BusLivery livery = garage::GetOutfit(bus).livery;
    return ChoosePaint(livery.body, livery.wave);
}

void ShowRoomTruckCard::Build(CardButton& sample) {
    ShowRoomTruckCard& card = sample.GetObject().AddComponent<ShowRoomTruckCard>();
    SceneObject& content = GetCardContent(sample);
    Image& stage = content.AddChild("Stage").AddComponent<Image>();
    stage.takesPointers = false;
    stage.box = {.top = Color::White(), .bottom = Shade(Color::White(), 0.93f), .radius = 18.0f};
    FixSize(stage, {size.x - 32.0f, 118.0f});
    card._vehicleRarityImage = &stage;
    card._truckImage = &stage.GetObject().AddChild("Bus").AddComponent<Image>();
    card._truckImage->takesPointers = false;
    card._truckImage->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {205.0f, 118.0f});
    card._playerLevelLockUI = &AddLevelLock(stage.GetObject());
    card._nameText = &FillRow(AddLine(content, " ", 30.0f, colors::ink));
    CenterText(*card._nameText);
    card._priceText = &AddLine(content, " ", 28.0f, colors::softInk);

    Image& dot = sample.GetObject().AddChild("New").AddComponent<Image>();
    dot.takesPointers = false;
    dot.box = {.top = colors::berry, .bottom = Shade(colors::berry, 0.9f), .radius = 13.0f};
    dot.GetComponent<RectTransform>()->Place({0, 1}, {12, -12}, {26, 26});
    card._dot = &dot.GetObject();
}

void ShowRoomTruckCard::Show(const garage::VehicleSO& model) {
    truckID = model.vehicleID;
    truckType = model.truckType;
    _truckImage->SetSprite(model.vehicleIcon);
    _vehicleRarityImage->SetColor(garage::TruckTypeIconInfo::GetTruckTypeSprite(truckType).truckTypeColor);
    _nameText->SetText(model.vehicleName);
    _priceText->SetText(GetPriceText(model.priceData));
    _dot->SetActive(garage::NotificationSaveData::IsNew(truckID));
    if (BusMasterLevelGate::IsLockActive()) {
        _playerLevelLockUI->Initialize(model);
    } else {
        _playerLevelLockUI->Hide();
    }
}

} // namespace menus
