#include "game/menus/jobs/NewJobCard.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/maths/Maths.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/companies/CompetitorInfoData.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/quick/CuratedQuickJobs.h"
#include "game/jobs/rules/JobGenerationInputSO.h"
#include "game/menus/drivers/DriverDesk.h"
#include "game/menus/jobs/CompanySign.h"
#include "game/menus/showroom/ShowRoomTruckCard.h"
#include "game/ui/focus/ChosenByRing.h"
#include "game/ui/ride/RideParts.h"
#include "game/weather/WeatherIcon.h"

using namespace engine;
using jobs::CompetitorInfoData;
using jobs::CompetitorInfoItem;
using jobs::ContractLocks;
using jobs::JobLevelData;
using ui::Icon;

namespace menus {

namespace colors = ui::colors;

COMPONENT_CODE(NewJobCard)

NewJobCard& NewJobCard::Add(SceneObject& list, const JobLevelData& job, const company::EmployeeSO* driver) {
    const bool isForDriver = driver;
    const bool isQuick = job.jobType == jobs::JobType::Quick;
    ui::TicketContent content = {
        .paint = GetPaint(job, isForDriver),
        .way = GetRoute(job),
        .facts = {{Icon::Route, Format("{0} km", RoundToInt(job.distanceInMeters / 1000.0f))},
                  {Icon::Clock, driver ? GetTripTime(*driver) : job.GetTimeInMinutes()}},
        .pay = foundation::CashFormatUtility::ToCashFormat(ContractLocks::GetPay(job, isForDriver))};
    if (job.weatherAndTime) {
        content.facts.push_back({weather::GetWeatherIcon(*job.weatherAndTime), GetDeparture(*job.weatherAndTime)});
    }
    if (job.isAdJob) {
        content.facts.push_back({Icon::Ad, "Ad"});
        jobs::JobLevelData without = job;
        without.isAdJob = false;
        without.reward = job.preAdReward;
        content.details =
            "instead of " + foundation::CashFormatUtility::ToCashFormat(ContractLocks::GetPay(without, isForDriver));
        content.detailsColor = colors::sky;
    }
    if (isQuick && !job.isAdJob) {
        const JobDistanceLook length = GetJobDistanceColor(job.distanceType);
        content.details = length.label + " Route";
        content.detailsColor = length.color;
    } else if (!isQuick) {
        content.title = Resources::Load<jobs::JobGenerationInputSO>("Jobs/Contracts")->GetContractJobTitle(job.id);
        if (!job.vehicleType.empty()) { // which of his buses it takes
            content.title += Format(" · {0}", ToText(job.vehicleType.front()));
        }
        if (!isForDriver && !job.isAdJob) {
            content.details = Format("+{0} XP", job.xpCount);
        }
        if (const auto lock = ContractLocks::Find(job)) {
            content.lockReason = lock->shortReason;
        }
    }
    if (const auto* route = isQuick ? jobs::CuratedBindingSO::Get().TryGetBinding(job.curatedSOIndex) : nullptr) {
        content.title = route->title;
    }
    ui::Ticket& ticket = ui::AddTicket(list, content);
    NewJobCard& card = ticket.GetObject().AddComponent<NewJobCard>();
    ticket.GetObject().AddComponent<ui::ChosenByRing>();
    card._job = job;
    card.StartIconSwitchAnimation();
    return card;
}

// --- What it says ---

JobDistanceLook NewJobCard::GetJobDistanceColor(jobs::DistanceType length) {
    switch (length) {
    case jobs::DistanceType::Medium:
        return {colors::sky, "Medium"};
    case jobs::DistanceType::Long:
        return {Color::FromHex(0x8A56C9), "Long"};
    case jobs::DistanceType::VeryLong:
        return {colors::berry, "Very Long"};
    default:
        return {colors::leaf, std::string(ToText(length))};
    }
}

// The livery of whoever lends the bus; null for contracts, and for companies that are unknown.
static const world::BusLivery* FindLendersLivery(const JobLevelData& job) {
    const CompetitorInfoItem* company = nullptr;
    jobs::BusSkin* skin = nullptr;
    const bool isKnown = job.jobType != jobs::JobType::Freight &&
                         CompetitorInfoData::Get().TryGetCompetitorInfo(job.quickJobContractorName, company) &&
                         company->TryGetBusSkin(job.quickJobTruck, skin);
    return isKnown ? &skin->livery : nullptr;
}

static garage::GarageSaveData::Bus FindOwnBus(const JobLevelData& job, bool isForDriver) {
    return job.jobType == jobs::JobType::Freight
               ? garage::GarageSaveData::TryGetTruckSaveData(ContractLocks::ChooseBus(job, isForDriver))
               : nullptr;
}

// Null while one of his own drives the job, or none that he has can do so.
static Ref<garage::VehicleSO> FindRentedModel(const JobLevelData& job, bool isForDriver) {
    const bool isLeft = job.jobType == jobs::JobType::Freight && !FindOwnBus(job, isForDriver) &&
                        !ContractLocks::ListBuses(job, isForDriver).empty();
    garage::VehicleID id{};
    Ref<garage::VehicleSO> model;
    return isLeft && garage::GarageSaveData::TryGetRentedTruck(id) &&
                   garage::GarageInfo::Get().truckInfo->TryGetTruckSO(id, model)
               ? model
               : nullptr;
}

std::string NewJobCard::GetBusName(const JobLevelData& job, bool isForDriver) {
    const auto own = FindOwnBus(job, isForDriver);
    const Ref<garage::VehicleSO> rented = FindRentedModel(job, isForDriver);
    return own ? own->truckName : rented ? rented->vehicleName : job.quickJobContractorName;
}

Color NewJobCard::GetPaint(const JobLevelData& job, bool isForDriver) {
    if (const auto own = FindOwnBus(job, isForDriver)) {
        return GetPicturePaint(*own);
    }
    if (const Ref<garage::VehicleSO> rented = FindRentedModel(job, isForDriver)) {
        return GetPicturePaint(*rented);
    }
    if (Ref<garage::VehicleSO> model; job.jobType == jobs::JobType::Freight &&
                                      garage::GarageInfo::Get().truckInfo->TryGetTruckSO(job.quickJobTruck, model)) {
        return GetPicturePaint(*model);
    }
    const world::BusLivery* lent = FindLendersLivery(job);
    return lent ? lent->body : colors::berry;
}

std::optional<BusPhoto> NewJobCard::GetPhoto(const JobLevelData& job, bool isForDriver) {
    const auto own = FindOwnBus(job, isForDriver);
    Ref<garage::VehicleSO> model = FindRentedModel(job, isForDriver);
    if (!model && !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(own ? own->truckID : job.quickJobTruck, model)) {
        return std::nullopt;
    }
    const world::BusLivery* lent = FindLendersLivery(job);
    return BusPhoto{.design = model->design,
                    .outfit = own ? garage::GetOutfit(*own) : garage::BusOutfit(lent ? *lent : model->livery),
                    .backdrop = Color::Clear(),
                    .isKept = true};
}

std::string NewJobCard::GetRoute(world::TerrainID source, world::TerrainID destination) {
    return jobs::GetPlainName(ToText(source)) + " – " + jobs::GetPlainName(ToText(destination));
}

std::string NewJobCard::GetDeparture(const weather::EnvironmentWeatherWithTime& departure) {
    const int hour = departure.timeInHours % 12;
    return Format("{0}:{1:00} {2}", hour == 0 ? 12 : hour, departure.timeInMinutes,
                  departure.timeInHours < 12 ? "AM" : "PM");
}

// --- Bus and company ---

void NewJobCard::WhenEnabled() {
    if (_iconSwitchSequence) {
        _iconSwitchSequence->Restart();
    }
}

void NewJobCard::WhenDisabled() {
    if (_iconSwitchSequence) {
        _iconSwitchSequence->Pause();
    }
}

// None for a company that isn't known.
Ref<SceneObject> NewJobCard::AddLendersSign(SceneObject& window) const {
    constexpr float size = 68.0f;
    const CompetitorInfoItem* company = nullptr;
    return CompetitorInfoData::Get().TryGetCompetitorInfo(_job.quickJobContractorName, company) && company->companyLogo
               ? &AddCompanySign(window, company->companyLogo, GetPaint(_job), size).GetObject()
               : nullptr;
}

void NewJobCard::StartIconSwitchAnimation() {
    constexpr float hold = 2.0f; // seconds
    constexpr float slide = 0.4f;
    constexpr float lead = 0.08f; // of what comes in
    SceneObject& window = *GetComponent<ui::Ticket>()->picture;
    const Ref<SceneObject> sign = _job.jobType == jobs::JobType::Quick ? AddLendersSign(window) : nullptr;
    if (!sign) {
        return;
    }
    const float away = window.GetComponent<RectTransform>()->GetSize().x;
    RectTransform& bus = *window.GetChild(0).GetComponent<RectTransform>();
    RectTransform& logo = *sign->GetComponent<RectTransform>();
    const auto put = [](RectTransform& part, float x) { part.SetAnchoredPosition({x, 0}); };
    put(logo, away);
    const auto move = [&](RectTransform& part, float goal) -> Tween& {
        return TweenValue(
                   &part, [&part] { return part.GetAnchoredPosition().x; }, [&part, put](float x) { put(part, x); },
                   goal, slide)
            .SetEase(Ease::InOutCubic);
    };
    Sequence& turns = Sequence::Create(this);
    const float busLeaves = hold + lead;
    const float busReturns = busLeaves + slide + hold;
    const float logoLeaves = busReturns + lead;
    turns.Insert(hold, move(logo, 0.0f));
    turns.Insert(busLeaves, move(bus, -away));
    turns.InsertCallback(busLeaves + slide, [&bus, put, away] { put(bus, away); });
    turns.Insert(busReturns, move(bus, 0.0f));
    turns.Insert(logoLeaves, move(logo, -away));
    turns.InsertCallback(logoLeaves + slide, [&logo, put, away] { put(logo, away); });
    turns.SetUnscaled().SetLoops(-1);
    _iconSwitchSequence = &turns;
}

} // namespace menus
