#include "game/menus/career/SkillTreeControllerNew.h"

#include "engine/core/Format.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeInfo.h"
#include "game/foundation/helpers/Placing.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/garage/LookPhoto.h"
#include "game/menus/jobs/DriverPortraits.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/sounds/ButtonSoundManager.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;
using namespace ui;
using career::SkillTreeData;
using career::SkillTreeInfoSO;
using career::SkillTreeSO;
using career::TypeOfSkillTree;

namespace menus {

COMPONENT_CODE(SkillTreeControllerNew)

void SkillTreeBuyResolver::OnSkillTreeItemBought(const SkillTreeSO& skill) {
    switch (skill.GetSkillTree()) {
    case TypeOfSkillTree::Driving_Distance:
        career::DriveDistanceSaveData::InOneWrite(&career::DriveDistanceSaveData::AddDriveDistance);
        break;
    case TypeOfSkillTree::BranchOffice_Count:
        company::HeadQuartersSaveData::InOneWrite(&company::HeadQuartersSaveData::AddBranchOfficeCount);
        break;
    case TypeOfSkillTree::Trucks_Count: // slots follow from the skill itself
    case TypeOfSkillTree::Drivers_Count:
    case TypeOfSkillTree::License:
    case TypeOfSkillTree::None:
        break;
    }
}

// --- How it is built ---

namespace {

constexpr Vector2 stageSize{1240, 900};
constexpr Vector2 lanternSize{172, 241};

// Where they hang, from left to right; further ones hang below.
constexpr std::array<Vector2, 6> branches = {{{118, 588}, {292, 560}, {458, 478}, {786, 478}, {950, 560}, {1124, 588}}};

Icon GetIconOf(TypeOfSkillTree kind) {
    switch (kind) {
    case TypeOfSkillTree::Trucks_Count:
        return Icon::Bus;
    case TypeOfSkillTree::Drivers_Count:
        return Icon::Driver;
    case TypeOfSkillTree::Driving_Distance:
        return Icon::Route;
    case TypeOfSkillTree::BranchOffice_Count:
        return Icon::Company;
    default:
        return Icon::Skills;
    }
}

void AddStars(SceneObject& root) {
    constexpr int count = 46;
    for (int i = 0; i < count; ++i) {
        const float own = static_cast<float>(i) * 0.618034f;
        const Vector2 place{own - std::floor(own), 1.0f - 0.42f * std::pow(static_cast<float>(i) / count, 1.2f)};
        if (place.x < 0.3f && place.y > 0.86f) {
            continue; // none behind the title
        }
        const float size = 2.5f + 3.5f * (own * 7 - std::floor(own * 7));
        Image& star = root.AddChild("Star").AddComponent<Image>();
        star.takesPointers = false;
        star.box = {.radius = size / 2, .shadowSize = 7, .shadowColor = colors::snow.WithAlpha(0.5f)};
        star.SetColor(Color::FromHex(0xFFF2D8).WithAlpha(0.35f + 0.12f * size));
        star.GetComponent<RectTransform>()->Place(place, {0, -6}, {size, size});
    }
}

void AddHill(SceneObject& stage) {
    Image& hill = stage.AddChild("Hill").AddComponent<Image>();
    hill.takesPointers = false;
    hill.box = {.top = Color::FromHex(0x3A3A6E),
                .bottom = Color::FromHex(0x232350),
                .radius = 2100,
                .border = 8,
                .borderTop = Color::FromHex(0xE08A70).WithAlpha(0.55f),
                .borderBottom = Color::Clear()};
    hill.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, -4130}, {4200, 4200});
}

Image& AddLight(SceneObject& hanging) {
    Image& glow = hanging.AddChild("Glow").AddComponent<Image>();
    glow.takesPointers = false;
    glow.box = {.top = Color::FromHex(0xFFC65A).WithAlpha(0.2f),
                .bottom = Color::FromHex(0xFF9E40).WithAlpha(0.2f),
                .radius = 60,
                .shadowSize = 170,
                .shadowColor = Color::FromHex(0xFFB347).WithAlpha(0.75f)};
    glow.GetComponent<RectTransform>()->Place({0.5f, 0.48f}, {}, {120, 120});
    return glow;
}

// What is written below it.
Label& AddTag(SceneObject& hanging) {
    Image& pill = hanging.AddChild("Pill").AddComponent<Image>();
    pill.takesPointers = false;
    pill.box = {.top = colors::night.WithAlpha(0.82f),
                .bottom = colors::night.WithAlpha(0.9f),
                .radius = 24,
                .border = 2,
                .borderTop = colors::snow.WithAlpha(0.2f),
                .borderBottom = colors::snow.WithAlpha(0.05f)};
    pill.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, -44}, {156, 48});
    Label& label = AddLine(pill.GetObject(), " ", 27, colors::snow, true, HorizontalAlignment::Center);
    label.GetComponent<RectTransform>()->Stretch();
    return label;
}

SkillTreeControllerNew::SkillTreeItemCard AddLantern(SceneObject& stage, const SkillTreeSO& skill, std::size_t index) {
    SkillTreeControllerNew::SkillTreeItemCard lantern;
    lantern.skillTreeId = skill.skillTreeId;
    SceneObject& hanging = stage.AddChild(skill.skillname);
    hanging.AddComponent<RectTransform>().Place({0, 0}, {}, lanternSize).SetPivot({0.5f, 1});
    hanging.GetComponent<RectTransform>()->SetAnchoredPosition(
        branches[index % branches.size()] - Vector2{0, 190} * static_cast<float>(index / branches.size()));
    Sway& sway = hanging.AddComponent<Sway>();
    sway.degrees = 2.2f;
    sway.seconds = 4.6f;
    sway.phase = 0.17f * static_cast<float>(index);
    lantern.string = &sway;
    lantern.glow = &AddLight(hanging).GetObject();
    lantern.dark = &AddPainted(hanging, "Dark Lantern", [] { return PaintLantern(false); }, lanternSize);
    lantern.dark->GetComponent<RectTransform>()->Stretch();
    Image& lit = AddPainted(hanging, "Lit Lantern", [] { return PaintLantern(true); }, lanternSize);
    lit.GetComponent<RectTransform>()->Stretch();
    lantern.lit = &lit.GetObject();
    lantern.icon = &AddIcon(hanging, GetIconOf(skill.GetSkillTree()), 76);
    lantern.icon->GetComponent<RectTransform>()->Place({0.5f, 0.507f}, {}, {76, 76});
    Image& ring = hanging.AddChild("Chosen").AddComponent<Image>();
    ring.takesPointers = false;
    ring.box = {.radius = 60, .ring = 7};
    ring.SetColor(colors::sun);
    ring.GetComponent<RectTransform>()->Place({0.5f, 0.507f}, {}, {176, 166});
    lantern.ring = &ring.GetObject();
    lantern.label = &AddTag(hanging);
    Image& touch = hanging.AddChild("Touch").AddComponent<Image>();
    touch.SetColor(Color::White().WithAlpha(0));
    touch.box.radius = 44; // for the ring that keys move
    touch.GetComponent<RectTransform>()->Stretch(0, -40, 0, 40);
    lantern.button = &touch.GetObject().AddComponent<Button>();
    return lantern;
}

} // namespace

void SkillTreeControllerNew::Build(SceneObject& root) {
    SkillTreeControllerNew& screen = root.AddComponent<SkillTreeControllerNew>();
    AddBackdrop(root);
    AddStars(root);
    SceneObject& stage = AddStage(root, {24, 24, 640, 110}, stageSize);
    AddHill(stage);
    AddPainted(stage, "Banyan", [] { return PaintBanyan(); }, stageSize).GetComponent<RectTransform>()->Stretch();
    for (const std::int32_t id : SkillTreeInfoSO::Get().GetAllSkillTreeIds()) {
        screen._skillTreeItemCards.push_back(
            AddLantern(stage, *SkillTreeInfoSO::Get().Find(id), screen._skillTreeItemCards.size()));
    }
    AddFireflies(stage);
    SceneObject& bar = AddBar(screen);
    AddText(bar, "Skill tree", TextKind::Heading, colors::snow);
    screen._skillsBoughtCount = &AddLine(bar, " ", 34, colors::sun);

    SceneObject& paper = AddYardPaper(root);
    LinearLayout& details = AddColumn(paper, 16);
    details.expandsWidth = true;
    screen.details = &details.GetObject();
    AddSpace(paper);
    screen.keys = &AddLine(paper, " ", 32, colors::softInk, false, HorizontalAlignment::Center);
    screen.reason = &AddLine(paper, " ", 34, colors::softInk, true, HorizontalAlignment::Center);
    FixHeight(*screen.reason, 104);
    screen._buyButton = &AddButton(paper, "Light it", ButtonKind::Good); // a golden key shows on it
    SetPayment(*screen._buyButton, Payment::Asked);
    FixHeight(*screen._buyButton, 104);
    AddMenuKey(*screen._buyButton, MenuKey::Yes);
}

// --- What it does ---

void SkillTreeControllerNew::OnInit() {
    CanvasScreen::OnInit();
    for (std::size_t i = 0; i < _skillTreeItemCards.size(); ++i) {
        _skillTreeItemCards[i].button->OnClicked.Add(this, [this, i] { Choose(i); });
    }
    _buyButton->OnClicked.Add(this, &SkillTreeControllerNew::OnBuyButtonClicked);
}

const SkillTreeSO& SkillTreeControllerNew::GetSkill(const SkillTreeItemCard& card) const {
    return *SkillTreeInfoSO::Get().Find(card.skillTreeId);
}

// On the first one that he hasn't yet.
void SkillTreeControllerNew::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    UpdateSkillsCount();
    const auto next = std::ranges::find_if(
        _skillTreeItemCards, [](const SkillTreeItemCard& card) { return !SkillTreeData::IsBought(card.skillTreeId); });
    Choose(next != _skillTreeItemCards.end() ? static_cast<std::size_t>(next - _skillTreeItemCards.begin()) : 0);
    const bool canBeLit = _buyButton->GetObject().IsActiveSelf();
    GetComponent<FocusArea>()->first = canBeLit ? Ref<Selectable>(_buyButton) : _skillTreeItemCards[_chosen].button;
}

void SkillTreeControllerNew::UpdateSkillsCount() {
    const auto& entries = SkillTreeData::Instance()->skillTreeSaveDatas;
    _skillsBoughtCount->SetText(
        Format("{0} / {1} ", std::ranges::count(entries, true, &career::SkillTreeSaveData::isBought), entries.size()));
}

void SkillTreeControllerNew::Choose(std::size_t card) {
    _chosen = card;
    _skillTreeItemCards.at(card).string->Push(6.0f);
    UpdateUI();
}

void SkillTreeControllerNew::UpdateUI() {
    for (std::size_t i = 0; i < _skillTreeItemCards.size(); ++i) {
        const SkillTreeItemCard& card = _skillTreeItemCards[i];
        const SkillTreeSO& skill = GetSkill(card);
        const bool isLit = SkillTreeData::IsBought(card.skillTreeId);
        const bool isOpen = skill.IsOpen();
        const bool isNext = isOpen && skill.IsDependencyItemBought();
        card.glow->SetActive(isLit);
        card.lit->SetActive(isLit);
        card.ring->SetActive(i == _chosen);
        card.icon->SetColor(isLit    ? Color::FromHex(0x8A3A12)
                            : isNext ? colors::snow
                                     : colors::softSnow.WithAlpha(0.6f));
        card.label->SetText(isLit    ? "Lit"
                            : isOpen ? Format("<sprite name=Key> {0}", skill.itemBuyValueData.buyingValue)
                                     : Format("Level {0}", SkillTreeInfoSO::Get().GetRequiredLevel(skill)));
        card.label->SetColor(isLit ? colors::sun : isNext ? colors::snow : colors::softSnow);
    }
    ShowDetails(GetSkill(_skillTreeItemCards[_chosen]));
}

// The bus or driver that has this place already; false when it is free.
static bool ShowOwner(SceneObject& place, Icon kind, std::size_t index) {
    if (kind == Icon::Driver) {
        const auto& drivers = company::EmployeeSaveData::Instance()->employeeSaveDatas;
        const company::EmployeeSO* driver =
            index < drivers.size() ? company::EmployeeInfo::Get().TryGetEmployee(drivers[index].employeeID) : nullptr;
        if (driver) {
            AddPortrait(place, *driver, 76).GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {76, 76});
        }
        return driver != nullptr;
    }
    const auto& buses = garage::GarageSaveData::Instance()->truckSaveDatas;
    Ref<garage::VehicleSO> model;
    if (index >= buses.size() || !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(buses[index]->truckID, model)) {
        return false;
    }
    Image& photo = place.AddChild("Photograph").AddComponent<Image>();
    photo.takesPointers = false;
    photo.box.radius = 12;
    photo.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {128, 74});
    BusStudio::Get().Photograph(photo, GetOwnPhoto(*buses[index], *model));
    return true;
}

// Room for so many, the new one in yellow.
static void AddPlaces(SceneObject& details, Icon icon, int places) {
    constexpr int most = 9;
    Image& yard = AddPanel(details, "Places", PanelKind::Inset);
    GridLayout& grid = yard.GetObject().AddComponent<GridLayout>();
    grid.cellSize = {138, 88};
    grid.spacing = {10, 12};
    grid.columns = 3;
    grid.padding = {22, 22, 20, 22};
    for (int i = std::max(places - most, 0); i < places; ++i) {
        const bool isNew = i == places - 1;
        Image& place = yard.GetObject().AddChild("Place").AddComponent<Image>();
        place.takesPointers = false;
        place.box = {.top = isNew ? Shade(colors::sun, 1.75f) : colors::paper,
                     .bottom = isNew ? Shade(colors::sun, 1.55f) : colors::paper,
                     .radius = 18,
                     .border = isNew ? 5.0f : 2.0f,
                     .borderTop = isNew ? colors::sun : colors::track,
                     .borderBottom = isNew ? colors::sun : colors::track};
        if (!ShowOwner(place.GetObject(), icon, static_cast<std::size_t>(i))) {
            AddIcon(place.GetObject(), icon, 58, isNew ? Shade(colors::sun, 0.75f) : colors::softInk)
                .GetComponent<RectTransform>()
                ->Place({0.5f, 0.5f}, {}, {58, 58});
        }
    }
}

void SkillTreeControllerNew::ShowDetails(const SkillTreeSO& skill) {
    const auto player = career::PlayerData::Instance();
    const int required = SkillTreeInfoSO::Get().GetRequiredLevel(skill);
    const bool isBought = SkillTreeData::IsBought(skill.skillTreeId);
    const bool isOpen = skill.IsOpen();
    const bool isNext = isOpen && skill.IsDependencyItemBought();
    foundation::DestroyAllChild(*details);
    AddHeading(*details, skill.skillname);
    AddText(*details, skill.skillDescription, TextKind::Body, colors::softInk);
    const int more = isBought ? 0 : 1;
    if (skill.GetSkillTree() == TypeOfSkillTree::Trucks_Count) {
        AddPlaces(*details, Icon::Bus, garage::GarageSaveData::GetNumberOfSlots() + more);
    } else if (skill.GetSkillTree() == TypeOfSkillTree::Drivers_Count) {
        AddPlaces(*details, Icon::Driver, company::EmployeeSaveData::GetNumberOfSlots() + more);
    }
    AddFact(*details, isOpen ? Icon::Check : Icon::Lock, Format("Master Level {0}", required),
            isOpen ? colors::leaf : colors::softInk, colors::ink, 32);
    _buyButton->GetObject().SetActive(isNext && !isBought);
    SetOffer(*_buyButton, "Light it", skill.itemBuyValueData);
    reason->GetObject().SetActive(isBought || !isNext);
    reason->SetText(isBought  ? "<sprite name=Check> Yours"
                    : !isOpen ? Format("Opens at Master Level {0}", required)
                              : "Light the one before it first");
    reason->SetColor(isBought ? colors::leaf : colors::softInk);
    keys->GetObject().SetActive(!isBought);
    const int price = skill.itemBuyValueData.buyingValue;
    keys->SetText(
        Format(player->keys < price ? "You have <sprite name=Key> {0} of {1}" : "You have <sprite name=Key> {0}",
               player->keys, price));
}

void SkillTreeControllerNew::OnBuyButtonClicked() {
    const SkillTreeSO& skill = GetSkill(_skillTreeItemCards[_chosen]);
    if (!skill.IsDependencyItemBought()) {
        ShowPopUp(*GetScreenController(), PopUpData::Ok("Alert", "You need to buy the Previous Card", {}, "Okay"));
        return;
    }
    AskToBuy(*GetScreenController(),
             {.question = "Light this lantern?",
              .gain = skill.skillname,
              .price = skill.itemBuyValueData,
              .yes = "Light it",
              .terms = skill.skillDescription},
             [this] { BuyChosen(); });
}

void SkillTreeControllerNew::BuyChosen() {
    const SkillTreeItemCard& card = _skillTreeItemCards[_chosen];
    const SkillTreeSO& skill = GetSkill(card);
    if (!SkillTreeData::BuySkill(skill, *gameflow::MainMenuController::GetInstance(),
                                 [&] { SkillTreeBuyResolver::OnSkillTreeItemBought(skill); })) {
        return;
    }
    ButtonSoundManager::Play(ButtonSoundType::Conguratulations);
    UpdateSkillsCount();
    UpdateUI();
    card.string->Push(16.0f);
    PopIn(*card.glow, 0.1f, 0.9f);
}

} // namespace menus
