#include "game/menus/company/HeadQuatersLevelUpController.h"

#include "engine/core/Format.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/slots/CommonSlotSO.h"
#include "game/foundation/helpers/Placing.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/menus/AskToBuy.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/painting/Office.h"
#include "game/ui/painting/PaintedImage.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/rewards/RewardData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;
using namespace ui;
using company::CompanyDeals;
using company::HeadQuartersLevelUpItem;
using company::HeadQuartersSaveData;
using company::HeadQuatersLevelUpData;

namespace menus {

COMPONENT_CODE(HeadQuatersLevelUpController)

HeadQuatersLevelUpController& HeadQuatersLevelUpController::Add(SceneObject& paper) {
    HeadQuatersLevelUpController& controller = paper.AddComponent<HeadQuatersLevelUpController>();
    FillRow(AddHeading(paper, "Headquarters"));
    LinearLayout& list = AddList(paper, "Levels", 10.0f);
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    controller._levels = &list.GetObject();
    controller._upgradeButton = &AddButton(paper, "Upgrade", ButtonKind::Primary, Icon::Up);
    SetPayment(*controller._upgradeButton, Payment::Asked);
    FixHeight(*controller._upgradeButton, 104.0f);
    AddMenuKey(*controller._upgradeButton, MenuKey::Yes);
    return controller;
}

void HeadQuatersLevelUpController::Initialize(CanvasScreenControllerSO& screens) {
    _screens = &screens;
    _upgradeButton->OnClicked.Add(this, [this] {
        if (const HeadQuartersLevelUpItem* next = CompanyDeals::FindNextLevel()) {
            OnUpgradeButtonListener(*next);
        }
    });
}

static std::string GetPrice(const HeadQuartersLevelUpItem& item) {
    const int price = static_cast<int>(item.levelUpPrice);
    return price > 0 ? GetPriceText(career::ItemBuyValueData::Cash(price)) : "Free";
}

void HeadQuatersLevelUpController::Open() {
    foundation::DestroyAllChild(*_levels);
    Slots before;
    for (const HeadQuartersLevelUpItem& item : HeadQuatersLevelUpData::Get().headQuartersLevelUpItems) {
        AddLevel(item, before);
        before.buses += item.vehicleSlot;
        before.drivers += item.driverSlot;
    }
    const HeadQuartersLevelUpItem* next = CompanyDeals::FindNextLevel();
    _upgradeButton->GetObject().SetActive(next != nullptr);
    if (next) {
        const bool isOpen = next->IsOpen();
        _upgradeButton->SetInteractable(isOpen);
        const auto price = career::ItemBuyValueData::Cash(static_cast<int>(next->levelUpPrice));
        isOpen ? SetOffer(*_upgradeButton, "Upgrade", price)
               : SetOffer(*_upgradeButton, Format("Master Level {0}", static_cast<int>(next->requiredPlayerLevel)));
    }
}

// What was there before, and in green what comes with it.
static std::string GetSlots(Icon icon, int before, int more) {
    const std::string picture = Format("<sprite name={0}> ", ToText(icon));
    return picture + (before > 0 ? Format("{0} <color=#2A9D55>+{1}</color>", before, more) : std::to_string(more));
}

// One floor higher with each level.
static void AddHouse(SceneObject& row, int level, Color sky) {
    Image& tile = row.AddChild("House").AddComponent<Image>();
    tile.takesPointers = false;
    tile.box = {.top = Shade(sky, 1.6f), .bottom = Shade(sky, 1.2f), .radius = 16.0f};
    FixSize(tile, {104.0f, 84.0f});
    tile.GetObject().SetSiblingIndex(0);
    Image& house = tile.GetObject().AddChild("Picture").AddComponent<Image>();
    house.takesPointers = false;
    house.keepsAspect = true;
    house.GetComponent<RectTransform>()->Stretch(4, 4, 4, 4);
    PaintedImage::Show(house, GetOfficePainting(level - 1));
}

void HeadQuatersLevelUpController::AddLevel(const HeadQuartersLevelUpItem& item, Slots before) {
    const bool isOwned = HeadQuartersSaveData::Instance()->currentLevel >= item.level;
    const bool isOpen = item.IsOpen();
    const ListRow row =
        AddListRow(*_levels, std::nullopt, item.hqName,
                   Format("Lvl : {0}  {1}  {2}", item.level, GetSlots(Icon::Bus, before.buses, item.vehicleSlot),
                          GetSlots(Icon::Driver, before.drivers, item.driverSlot)));
    AddHouse(row.object, item.level, isOwned ? colors::leaf : isOpen ? colors::sky : colors::softInk);
    if (isOwned) {
        AddIcon(row.end, Icon::Check, 48.0f, colors::leaf);
        return;
    }
    LinearLayout& terms = AddColumn(row.end, 0.0f);
    terms.alignment = ChildAlignment::MiddleRight;
    AddLine(terms.GetObject(), GetPrice(item), 26.0f, isOpen ? colors::ink : colors::softInk);
    if (!isOpen) {
        AddLine(terms.GetObject(), Format("Level {0} Required", static_cast<int>(item.requiredPlayerLevel)), 20.0f,
                colors::softInk);
    }
    row.object.GetOrAddComponent<Button>().OnClicked.Add(this, [this, &item] { OnUpgradeButtonListener(item); });
}

// A larger office only has room for them: each slot is paid for besides.
static std::string TellOfSlots(const HeadQuartersLevelUpItem& item) {
    int buses = 0, drivers = 0;
    for (const HeadQuartersLevelUpItem& lower : HeadQuatersLevelUpData::Get().headQuartersLevelUpItems) {
        buses += lower.level < item.level ? lower.vehicleSlot : 0;
        drivers += lower.level < item.level ? lower.driverSlot : 0;
    }
    const company::SlotData* bus = company::CommonSlotSO::GetBusSlots().Find(buses + 1);
    const company::SlotData* driver = company::CommonSlotSO::GetDriverSlots().Find(drivers + 1);
    return bus && driver ? Format("It has room for more, and you pay for each slot: {0} for a bus, {1} for a driver.",
                                  GetPriceText(bus->itemBuyValueData), GetPriceText(driver->itemBuyValueData))
                         : "";
}

void HeadQuatersLevelUpController::OnUpgradeButtonListener(const HeadQuartersLevelUpItem& item) {
    if (!item.IsOpen()) {
        ShowPopUp(*_screens, PopUpData::YesAndNo("Insufficient Master Level",
                                                 Format("Reach Master Level {0} to unlock this.",
                                                        static_cast<int>(item.requiredPlayerLevel)),
                                                 OnReqLevel, "Level Up", "Close"));
        return;
    }
    if (&item != CompanyDeals::FindNextLevel()) {
        ShowPopUp(*_screens, PopUpData::Ok("Previous Upgrade Required",
                                           "Please upgrade the previous Headquarters level first.", {}, "Okay")
                                 .SetWaring(true));
        return;
    }
    const auto price = career::ItemBuyValueData::Cash(static_cast<int>(item.levelUpPrice));
    AskToBuy(*_screens, {"Enlarge your headquarters?", item.hqName, price, "Enlarge", TellOfSlots(item)},
             [this, &item] { Upgrade(item); });
}

void HeadQuatersLevelUpController::Upgrade(const HeadQuartersLevelUpItem& item) {
    if (!CompanyDeals::TryUpgradeHeadquarters(*gameflow::MainMenuController::GetInstance())) {
        return; // it has said what is short
    }
    Open();
    OnUpgraded.Raise();
    career::ShowReward(*_screens, {{.rewardHeader = "Headquarters upgraded",
                                    .rewardHeaderSubText = Format("Level {0}", item.level),
                                    .rewardType = RewardType::HQ,
                                    .rewardName = item.hqName,
                                    .rewardIcon = item.hqIcon,
                                    .rewardPainting = GetOfficePainting(item.level - 1),
                                    .isCollectionScreen = true,
                                    .collectionSound = SoundType::HqUpgrade}});
}

} // namespace menus
