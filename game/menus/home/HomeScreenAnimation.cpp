#include "game/menus/home/HomeScreenAnimation.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/ui/Mask.h"
#include "game/career/places/CityInfo.h"
#include "game/career/player/AvatarInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/menus/YardBus.h"
#include "game/menus/showroom/ShowRoomTruckCard.h"
#include "game/ui/Theme.h"
#include "game/ui/ride/RideParts.h"
#include "game/world/names/LocalizationManager.h"

using namespace engine;
using namespace ui;
using gameflow::MenuID;
using garage::GarageSaveData;
using garage::VehicleID;

namespace menus {

COMPONENT_CODE(HomeScreenAnimation)

Vector3 home::GetWayTo(foundation::Edge edge) {
    constexpr float distance = 500.0f; // units
    switch (edge) {
    case foundation::Edge::Top:
        return {0, distance, 0};
    case foundation::Edge::Bottom:
        return {0, -distance, 0};
    case foundation::Edge::Left:
        return {-distance, 0, 0};
    case foundation::Edge::Right:
        return {distance, 0, 0};
    default:
        return {};
    }
}

static constexpr Vector2 stripSize{372.0f, 84.0f};

static SceneObject& AddWindow(SceneObject& block) {
    Image& paper = block.AddChild("Strip").AddComponent<Image>();
    paper.GetComponent<RectTransform>()->Place({0.5f, 1}, {}, {stripSize.x - 20.0f, stripSize.y + 24.0f});
    paper.takesPointers = false;
    paper.box = {.top = colors::paper,
                 .bottom = colors::shadedPaper,
                 .radius = 24.0f,
                 .shadowSize = 22.0f,
                 .shadowOffset = {0, -6},
                 .shadowColor = colors::night.WithAlpha(0.35f)};
    SceneObject& window = paper.GetObject().AddChild("Window");
    window.AddComponent<RectTransform>().Place({0.5f, 1}, {}, {stripSize.x - 24.0f, stripSize.y});
    window.AddComponent<Mask>();
    return window;
}

home::StripButton home::AddStripButton(SceneObject& row, const char* name, const char* text, Icon icon) {
    constexpr float height = 104.0f;
    SceneObject& block = row.AddChild(std::string(name) + " Block");
    FixSize(block.AddComponent<RectTransform>(), {stripSize.x, stripSize.y + height - 12.0f});
    SceneObject& strip = AddWindow(block);
    Button& button = AddButton(block, text, ButtonKind::Dark, icon);
    button.GetObject().SetName(name);
    button.GetComponent<RectTransform>()->Place({0.5f, 0}, {}, {stripSize.x, height});
    return {strip, button};
}

namespace {

// Names are as long as their owner likes: they go on in a second line, and get smaller where that doesn't do.
void PlaceName(Label& label, float edge, float distance, float width) {
    constexpr float twoLines = 70.0f;
    label.GetComponent<RectTransform>()->Place({edge, 0.5f}, {distance, 6}, {width, twoLines}); // above the button
    TextStyle style = label.GetStyle();
    style.wraps = style.isAutoSized = true;
    style.smallestSize = 11.0f;
    style.largestSize = style.size;
    label.SetStyle(style);
}

template <class T>
home::Part<T> MakePart(T& part, foundation::Edge edge) {
    return {&part, &part.GetObject().template AddComponent<CanvasGroup>(), {}, {}, {}, edge};
}

template <class Id>
void AddCards(const home::StripButton& on, const std::vector<std::pair<Id, Icon>>& cards,
              HomeScreenAnimationData<Id>& strip) {
    SceneObject& window = on.strip;
    for (const auto& [id, icon] : cards) {
        auto& header = strip.topAnimationDatas.emplace_back();
        header.id = id;
        header.isChangable = true;
        Image& card = window.AddChild("Card").AddComponent<Image>();
        card.takesPointers = false;
        card.box = {.top = colors::paper, .bottom = colors::paper, .radius = 20.0f};
        card.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {stripSize.x - 24.0f, stripSize.y});
        header.card = MakePart(card, foundation::Edge::Left);
        Image& sign = AddIcon(window, icon, 42.0f, colors::lightNight);
        sign.GetComponent<RectTransform>()->Place({0, 0.5f}, {20, 0}, {42, 42});
        header.icon = MakePart(sign, foundation::Edge::Left);
    }
    Label& title = ShowAsWritten(AddLine(window, " ", 29.0f, colors::ink, true, HorizontalAlignment::Left));
    PlaceName(title, 0, 74, 152);
    strip.headerName = MakePart(title, foundation::Edge::Left);
    Label& info = AddLine(window, " ", 27.0f, colors::softInk, true, HorizontalAlignment::Right);
    PlaceName(info, 1, -16, 100);
    strip.topBarInfo = MakePart(info, foundation::Edge::Left);
    strip.button = MakePart(on.button, foundation::Edge::Bottom);
}

} // namespace

HomeScreenAnimation& HomeScreenAnimation::Add(SceneObject& row) {
    HomeScreenAnimation& strips = row.AddComponent<HomeScreenAnimation>();
    AddCards<MenuID>(home::AddStripButton(row, "My Company", "My company", Icon::Company),
                     {{MenuID::CompanyInfo, Icon::Company},
                      {MenuID::BranchOfficeMenu, Icon::Map},
                      {MenuID::EmployeeMenu, Icon::Driver}},
                     strips.companyAnimationData);
    strips.truckAnimationData.homeScreenAnimationType = HomeScreenAnimationType::Truck;
    AddCards<VehicleID>(home::AddStripButton(row, "My Garage", "My buses", Icon::Garage),
                        {{VehicleID::None, Icon::Bus}}, strips.truckAnimationData);
    return strips;
}

void HomeScreenAnimation::Initialize() {
    companyAnimationData.SetPositions(_isFirstTimeOpen);
    truckAnimationData.SetPositions(_isFirstTimeOpen);
    companyAnimationData.SetCanvasStatus(false);
    truckAnimationData.SetCanvasStatus(false);
}

void HomeScreenAnimation::StartAnimation() {
    companyAnimationData.SetInActivePositon(_isFirstTimeOpen);
    truckAnimationData.SetInActivePositon(_isFirstTimeOpen);
    if (std::exchange(_isFirstTimeOpen, false)) {
        constexpr float seconds = 0.2f;
        home::Enter(companyAnimationData.button, seconds);
        home::Enter(truckAnimationData.button, seconds);
    }
    StartRoutine(RunStrip(&HomeScreenAnimation::companyAnimationData, 5.0f));
    StartRoutine(RunStrip(&HomeScreenAnimation::truckAnimationData, 6.0f)); // they don't change at the same moment
}

void HomeScreenAnimation::StopAnimation() {
    StopAllRoutines();
    companyAnimationData.ResetPosition();
    truckAnimationData.ResetPosition();
    home::FadeAway(companyAnimationData.topBarInfo);
    home::FadeAway(truckAnimationData.topBarInfo);
}

template <class Id>
Routine HomeScreenAnimation::RunStrip(HomeScreenAnimationData<Id> HomeScreenAnimation::* which, float firstSeconds) {
    HomeScreenAnimationData<Id>& strip = this->*which;
    float slide = 0.1f; // the first card is there with the screen
    float shown = firstSeconds;
    for (std::size_t next = 0;; next = (next + 1) % strip.topAnimationDatas.size()) {
        auto& card = strip.topAnimationDatas[next];
        if (!HasNews(card)) {
            continue;
        }
        Describe(card);
        strip.headerName.data->SetText(card.name);
        home::Enter(card.card, slide); // never an empty one
        home::Enter(card.icon, slide);
        home::Enter(strip.headerName, slide);
        co_await RealSeconds(std::exchange(slide, 0.4f));
        FadeTo(*strip.topBarInfo.canvasGroup, 1.0f, 0.5f).SetUnscaled();
        co_await RealSeconds(std::exchange(shown, 5.0f));
        while (IsAlone(card)) {
            Describe(card); // a driver may have taken it, or brought it back
            co_await RealSeconds(5.0f);
        }
        home::FadeAway(strip.topBarInfo);
        home::Exit(card.icon, 0.2f);
        home::Exit(strip.headerName, 0.2f);
        home::Exit(card.card, 0.5f);
        co_await RealSeconds(0.1f);
    }
}

// A newcomer can't hire anybody yet.
bool HomeScreenAnimation::HasNews(const HomeScreenHeaderAnimationData<MenuID>& card) {
    return card.id != MenuID::EmployeeMenu || company::EmployeeSaveData::GetNumberOfSlots() > 0;
}

// Without a second bus it has nobody to make room for.
bool HomeScreenAnimation::IsAlone(const HomeScreenHeaderAnimationData<VehicleID>& /*card*/) {
    return GarageSaveData::Instance()->truckSaveDatas.size() < 2;
}

void HomeScreenAnimation::Describe(HomeScreenHeaderAnimationData<MenuID>& card) {
    Label& info = *companyAnimationData.topBarInfo.data;
    using company::EmployeeSaveData;
    using company::HeadQuartersSaveData;
    switch (card.id) {
    case MenuID::BranchOfficeMenu:
        card.name = "Offices";
        return info.SetText(Format("{0} / {1}", HeadQuartersSaveData::GetBoughtBranchOfficeCount(),
                                   career::CityInfo::Get().cityDatas.size()));
    case MenuID::EmployeeMenu:
        card.name = "Drivers";
        return info.SetText(
            Format("{0} / {1}", EmployeeSaveData::GetNoOfEmployeesBought(), EmployeeSaveData::GetNumberOfSlots()));
    default:
        card.name = career::PlayerData::Instance()->companyName;
        if (Ref<career::AvatarSO> badge;
            Resources::Load<career::AvatarInfo>("Career/Avatars")
                ->TryGetCompanyAvatar(career::PlayerData::Instance()->avatarSaveItem.companyAvatarID, badge)) {
            card.icon.data->SetSprite(badge->GetAvatar());
            card.icon.data->SetColor(Color::White());
        }
        const auto city = static_cast<world::CityID>(HeadQuartersSaveData::Instance()->headQuartersID);
        info.SetText(world::LocalizationManager::GetEnglishName(city));
    }
}

void HomeScreenAnimation::Describe(HomeScreenHeaderAnimationData<VehicleID>& card) {
    Label& info = *truckAnimationData.topBarInfo.data;
    const auto& buses = GarageSaveData::Instance()->truckSaveDatas;
    if (buses.empty()) {
        VehicleID rented{};
        const bool hasRented = GarageSaveData::TryGetRentedTruck(rented);
        card.name = hasRented ? YardBus::GetName() : "None yet";
        return info.SetText(hasRented ? "Rented" : "");
    }
    currentIndex = (currentIndex + 1) % static_cast<int>(buses.size());
    const auto& bus = buses[static_cast<std::size_t>(currentIndex)];
    const bool isIdle = bus->truckAvailableState == garage::GarageItemAvailableState::Available &&
                        bus->uniqueID != jobs::ContractLocks::askLeftBus();
    card.id = bus->truckID;
    card.name = bus->truckName;
    if (const garage::BrandSO* brand = nullptr; garage::GarageInfo::Get().brandInfo->TryGetBrandSO(card.id, brand)) {
        card.icon.data->SetSprite(brand->icon);
    }
    card.icon.data->SetColor(GetPicturePaint(*bus));
    const auto* driver = company::EmployeeSaveData::TryGetEmployeeSaveData(bus->uniqueID);
    const bool isBack = driver && driver->HasFinished(); // with money
    info.SetText(isIdle ? "Idle" : isBack ? "Back" : "Active");
    info.SetColor(isIdle || isBack ? colors::leaf : colors::berry);
}

} // namespace menus
