#include "game/facilities/weighing/WeightTollController.h"

#include "engine/assets/Resources.h"
#include "engine/vehicle/VehicleController.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/weighing/WeightCheckMenu.h"
#include "game/ui/sounds/SoundManager.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>

using namespace engine;

namespace facilities {

COMPONENT_CODE(WeightTollItem)
COMPONENT_CODE(WeightTollController)

void WeightTollController::WhenCreated() {
    weightTollMenu->OnPayCashButtonClicked.Add(this, &WeightTollController::HandlePaid);
    weightTollMenu->OnWatchAdSkip.Add(this, &WeightTollController::GrantCertificate);
}

void WeightTollController::Initialize(const SceneObject& tile, Ref<VehicleController> player) {
    std::erase_if(weightTollItems, [](const auto& item) { return !item; }); // their tile has gone
    for (const Ref<WeightTollItem>& item : tile.GetComponentsInChildren<WeightTollItem>()) {
        if (std::ranges::count(weightTollItems, item) == 0) {
            weightTollItems.push_back(item);
            item->weightTollStopMarker->OnStoppedAtMarker.Add(this, &WeightTollController::OnStopStoppedAtWeightToll);
            item->weightTollStopMarker->Initialize(player);
        }
    }
}

// Who drives off without having paid is asked again when he comes back.
void WeightTollController::EachFrame() {
    if (weightTollMenu->IsOpen() && (!currentStopMarker || !currentStopMarker->IsBusThere())) {
        weightTollMenu->Close();
    }
}

void WeightTollController::OnStopStoppedAtWeightToll(StopMarker& marker) {
    constexpr float weight = 3000.0f;
    if (career::PlayerData::Instance()->isWeightCheckCertificateBought) {
        OnReapearingForWeightCheck.Raise();
        return;
    }
    currentStopMarker = &marker;
    weightTollMenu->Initialize(weight);
}

void WeightTollController::HandlePaid(float total) {
    _weightTollPayments += total;
    GrantCertificate();
    OnPaid.Raise();
}

void WeightTollController::GrantCertificate() {
    ui::SoundManager::Play(ui::SoundType::pointreached);
    career::PlayerData::UpdateWeightCheckLicence(true);
    if (currentStopMarker) {
        currentStopMarker->GetObject().SetActive(false);
    }
}

// --- On tiles ---

static void AddWeighbridges(SceneObject& root) {
    constexpr Vector2 boxSize{3.4f, 13.0f}; // metres, across and along
    const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile) {
        return;
    }
    for (const world::PlannedForecourt& court : tile->plan->forecourts) {
        if (court.kind != world::ForecourtKind::Weighbridge) {
            continue;
        }
        for (const std::size_t bay : {1u, 3u}) { // the front one of each lane
            SceneObject& bridge = root.AddChild("Weighbridge");
            bridge.SetPose(court.bays.at(bay).position, court.bays.at(bay).rotation);
            bridge.AddComponent<WeightTollItem>().weightTollStopMarker = &StopMarker::Add(bridge, boxSize);
        }
    }
}

void RegisterWeighbridges() {
    [[maybe_unused]] static const Token listener = Resources::OnTemplateBuilt.Add(&AddWeighbridges);
}

} // namespace facilities
