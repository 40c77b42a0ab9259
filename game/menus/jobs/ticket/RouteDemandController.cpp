#include "game/menus/jobs/ticket/RouteDemandController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "game/company/offices/BranchOffices.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/jobs/rules/RouteDemand.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(RouteDemandController)

static constexpr int classes = 4;

RouteDemandController& RouteDemandController::Add(SceneObject& card) {
    RouteDemandController& demand = card.AddComponent<RouteDemandController>();
    float y = -84;
    for (int i = 0; i < classes; ++i) {
        demand.busTierName.emplace_back(&AddLine(card, " ", 26, colors::softInk, false));
        demand.busTierName.back()->GetComponent<RectTransform>()->Place({0, 1}, {26, y}, {150, 34});
        demand.busTierPercentage.emplace_back(
            &AddLine(card, " ", 26, colors::softInk, false, HorizontalAlignment::Right));
        demand.busTierPercentage.back()->GetComponent<RectTransform>()->Place({1, 1}, {-26, y}, {90, 34});
        demand.busTierFillBar.emplace_back(&AddProgressBar(card, colors::sky));
        demand.busTierFillBar.back()->GetObject().GetParent()->GetComponent<RectTransform>()->Place(
            {0.5f, 1}, {0, y - 36}, {200, 18});
        y -= 69;
    }
    return demand;
}

// The tables of demand name tiers as those of cities do.
static jobs::CityTier GetTier(world::TerrainID city) {
    return static_cast<jobs::CityTier>(company::BranchOfficeHelper::GetCityTier(city));
}

void RouteDemandController::SetRouteDemand(const jobs::JobLevelData& job) {
    if (job.id == _jobID) {
        return; // it is drawn once
    }
    jobs::RouteDemandType demand{};
    if (!Resources::Load<jobs::RouteDemandInfo>("Jobs/RouteDemand")
             ->TryGetRouteDemandType(GetTier(job.sourceID), GetTier(job.destinationID), job.distanceType, demand)) {
        return;
    }
    const jobs::DistanceBasedBusTier* shares = Resources::Load<jobs::BusRouteDemandRuleSetInfo>("Jobs/BusDemand")
                                                   ->TryGetDemandRuleSetData(demand, job.distanceType);
    if (!shares || shares->busTierPercentages.size() > busTierFillBar.size()) {
        return;
    }
    _jobID = job.id;
    _classes.clear();
    for (const jobs::BusTierPercentage& share : shares->busTierPercentages) {
        const std::size_t i = _classes.size();
        _classes.push_back(share.busType);
        busTierFillBar[i]->SetFillAmount(share.percentage / 100.0f);
        busTierName[i]->SetText(std::string(ToText(share.busType)));
        busTierPercentage[i]->SetText(Format("{0:0} %", share.percentage));
    }
}

void RouteDemandController::SetOwnClass(garage::BusType busType) {
    for (std::size_t i = 0; i < _classes.size(); ++i) {
        const bool isOwn = _classes[i] == busType;
        busTierName[i]->SetColor(isOwn ? colors::ink : colors::softInk);
        busTierPercentage[i]->SetColor(isOwn ? colors::ink : colors::softInk);
        busTierFillBar[i]->SetColor(Color::White().WithAlpha(isOwn ? 1.0f : 0.45f));
    }
}

} // namespace menus
