#include "game/menus/jobs/JobDetails.h"

#include "engine/core/Format.h"
#include "game/career/currencies/PriceText.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/helpers/Placing.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/rules/JobMasterLevelGate.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/garage/BusSlots.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/jobs/NewJobCard.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/map/CityScreen.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"

#include <algorithm>
#include <vector>

using namespace engine;
using namespace ui;
using company::HeadQuartersSaveData;
using jobs::ContractLocks;
using jobs::GetPlainName;
using jobs::JobLevelData;
using jobs::JobRequirementType;

namespace menus {

namespace {

constexpr float width = 478.0f;
constexpr float factSize = 30.0f;

// Shows the way on the map of the country.
void AddMapButton(SceneObject& stage, const JobLevelData& job) {
    constexpr float size = 68.0f;
    Button& button = AddIconButton(stage, Icon::Map, ButtonKind::Quiet, size);
    button.GetComponent<RectTransform>()->Place({1, 1}, {-12, -12}, {size, size});
    NameForRing(button, "Map");
    const int tab = job.jobType == jobs::JobType::Quick ? NewJobMenu::quickJobsTab : NewJobMenu::contractsTab;
    button.OnClicked.Add(&button, [way = MapWay{job.sourceID, job.destinationID, tab, job.distanceInMeters}] {
        GetScreenController(menuScreens)->UpdateScreen(screens::cities, ScreenParameter::OpenExclusive().SetData(way));
    });
}

// The bus on ground of its colour, with the name of the company that lends it, or the player's own or rented one with
// its name. It makes room for the `rows` below it.
void AddStage(SceneObject& column, const JobLevelData& job, bool isForDriver, int rows) {
    constexpr float fullHeight = 182.0f, least = 80.0f;
    constexpr float room = 436.0f;     // for it and them
    constexpr float rowHeight = 47.0f; // with the gap
    const float height = std::clamp(room - rowHeight * static_cast<float>(rows), least, fullHeight);
    const float busWidth = 296.0f * height / fullHeight;
    const float drawnWidth = 306.0f * height / fullHeight;
    const Color paint = NewJobCard::GetPaint(job, isForDriver);
    Image& stage = column.AddChild("Stage").AddComponent<Image>();
    stage.GetObject().SetAsFirstSibling();
    stage.takesPointers = false;
    stage.box = {.top = Shade(paint, 1.86f), .bottom = Shade(paint, 1.7f), .radius = 28.0f};
    FixHeight(stage, height);
    if (const std::optional<BusPhoto> photo = NewJobCard::GetPhoto(job, isForDriver)) {
        Image& bus = stage.GetObject().AddChild("Bus").AddComponent<Image>();
        bus.takesPointers = false;
        bus.GetComponent<RectTransform>()->Place({0.5f, 0}, {12, -14},
                                                 BusStudio::size * (busWidth / BusStudio::size.x));
        BusStudio::Get().Photograph(bus, *photo);
    } else {
        AddBusPicture(stage.GetObject(), drawnWidth, paint)
            .GetComponent<RectTransform>()
            ->Place({0.5f, 0}, {0, 8}, BusPicture::shape * (drawnWidth / BusPicture::shape.x));
    }
    ShowAsWritten(
        FillRow(AddLine(stage.GetObject(), NewJobCard::GetBusName(job, isForDriver), 28.0f, Shade(paint, 0.62f))))
        .GetComponent<RectTransform>()
        ->Place({0, 1}, {24, -10}, {400, 36});
    AddMapButton(stage.GetObject(), job);
}

void AddFacts(SceneObject& column, std::initializer_list<TicketFact> facts) {
    LinearLayout& row = AddRow(column, 32.0f);
    for (const TicketFact& fact : facts) {
        AddFact(row.GetObject(), fact.icon, fact.text, colors::sky, colors::ink, factSize);
    }
}

void AddBus(SceneObject& column, const JobLevelData& job) {
    Ref<garage::VehicleSO> model;
    if (!garage::GarageInfo::Get().truckInfo->TryGetTruckSO(job.quickJobTruck, model)) {
        return;
    }
    AddFacts(column, {{Icon::Bus, model->vehicleName}, {Icon::Wrench, Format("{0:0} %", job.quickJobStartCondition)}});
    AddFacts(column, {{Icon::People, Format("{0} passengers", job.GetPassengerCount())},
                      {Icon::Wash, Format("{0:0} % clean", job.quickJobStartCleanliness)}});
}

std::string GetWords(const jobs::RequirementLockedState& state, const JobLevelData& job) {
    switch (state.jobRequirementType) {
    case JobRequirementType::BusClass:
        return job.vehicleType.empty() ? "" : std::string(ToText(job.vehicleType.front()));
    case JobRequirementType::Level:
        return jobs::JobMasterLevelGate::IsLockActive() ? "Level " + state.requirement : "";
    case JobRequirementType::Rating:
        return "Rating " + state.requirement;
    case JobRequirementType::Amenities:
        return GetPlainName(state.requirement);
    case JobRequirementType::City:
        return "Office in " + GetPlainName(state.requirement);
    default:
        return "";
    }
}

// Drivers keep their experience for themselves.
void AddPay(SceneObject& column, const JobLevelData& job, bool isForDriver) {
    const TicketFact cash{Icon::Cash,
                          foundation::CashFormatUtility::ToCashFormat(ContractLocks::GetPay(job, isForDriver))};
    if (isForDriver) {
        AddFacts(column, {cash});
    } else {
        AddFacts(column, {cash, {Icon::Star, Format("{0} XP", job.xpCount)}});
    }
}

// What a contract asks for, each with whether the player has it. Short ones share a line.
void AddRequirements(SceneObject& column, const JobLevelData& job) {
    constexpr std::size_t lettersInLine = 22;
    struct Line {
        Ref<LinearLayout> row;
        std::size_t letters = 0;
    };
    std::vector<Line> lines;
    for (const jobs::RequirementLockedState& state : ContractLocks::GetRequirements(job)) {
        if (const std::string words = GetWords(state, job); !words.empty()) {
            const Color color = state.isLocked ? colors::softInk : colors::leaf;
            auto line = std::ranges::find_if(
                lines, [&words](const Line& each) { return each.letters + words.size() <= lettersInLine; });
            if (line == lines.end()) {
                line = lines.insert(line, {&AddRow(column, 32.0f)});
            }
            line->letters += words.size();
            AddFact(line->row->GetObject(), state.isLocked ? Icon::Lock : Icon::Check, words, color, colors::ink,
                    factSize);
        }
    }
    const auto hasOffice = [](world::TerrainID city) { return HeadQuartersSaveData::IsBranchOfficeBought(city); };
    if (job.isAdJob && !(hasOffice(job.sourceID) && hasOffice(job.destinationID))) { // its like are locked
        AddFact(column, Icon::Ad, "Needs no office", colors::sky, colors::ink, factSize);
    }
    if (const auto lock = ContractLocks::Find(job); lock && lock->price > 0) {
        const std::string price = GetPriceText(career::ItemBuyValueData::Cash(lock->price));
        AddFact(column, Icon::Key, lock->waitsForSlot ? TellOfMissingBusSlot() : "Opens for " + price + " in all",
                colors::sun, colors::ink, factSize);
    }
}

} // namespace

RouteLine& AddJobWay(SceneObject& column, world::TerrainID source, world::TerrainID destination, bool hasRestStop) {
    LinearLayout& way = AddColumn(column, 0.0f);
    way.expandsWidth = true;
    RouteLine& line = AddRouteLine(way.GetObject(), width, false);
    SceneObject& names = AddRow(way.GetObject(), gap).GetObject();
    const auto addName = [&](std::string name, HorizontalAlignment side) {
        FillRow(AddLine(names, std::move(name), 27.0f, colors::softInk, false, side));
    };
    addName(GetPlainName(ToText(source)), HorizontalAlignment::Left);
    if (hasRestStop) {
        line.SetStops({0.0f, 0.5f, 1.0f});
        addName("Rest stop", HorizontalAlignment::Center);
    }
    addName(GetPlainName(ToText(destination)), HorizontalAlignment::Right);
    return line;
}

Label& AddPayLine(SceneObject& column) {
    SceneObject& pay = AddRow(column, 12.0f).GetObject();
    AddLine(pay, "You get", 34.0f, colors::ink);
    AddSpace(pay);
    AddIcon(pay, Icon::Cash, 50.0f);
    return AddLine(pay, " ", 54.0f, colors::ink, true, HorizontalAlignment::Right);
}

void ShowJobDetails(SceneObject& column, const JobLevelData& job, bool isForDriver) {
    foundation::DestroyAllChild(column);
    const int rowsBefore = column.GetChildCount();
    FillRow(AddHeading(column, NewJobCard::GetRoute(job)));
    AddJobWay(column, job.sourceID, job.destinationID, job.hasRestStop).hasBus = false;
    if (job.jobType == jobs::JobType::Quick) {
        AddBus(column, job);
    } else {
        AddPay(column, job, isForDriver);
        AddRequirements(column, job);
    }
    AddStage(column, job, isForDriver, column.GetChildCount() - rowsBefore);
}

} // namespace menus
