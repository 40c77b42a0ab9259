#include "game/facilities/weighing/WeightTollController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/stops/Lettering.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/weighing/WeightCheckMenu.h"
#include "game/people/figures/Residents.h"
#include "game/ui/sounds/SoundManager.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/dressing/PayPlaces.h"

#include <algorithm>

using namespace engine;

namespace facilities {

COMPONENT_CODE(WeightTollItem)
COMPONENT_CODE(WeightTollController)

// The plates settle within a second.
void WeightTollItem::EachFrame() {
    constexpr float settling = 4000.0f; // kg a second
    const float goal = weightTollStopMarker->IsBusThere() ? weight : 0.0f;
    if (_shown != goal) {
        _shown = MoveTowards(_shown, goal, settling * Time::GetDelta());
        display->SetText(Format("{0:D5}", static_cast<int>(_shown)));
    }
}

void WeightTollController::WhenCreated() {
    weightTollMenu->OnPayCashButtonClicked.Add(this, &WeightTollController::HandlePaid);
    weightTollMenu->OnWatchAdSkip.Add(this, &WeightTollController::GrantCertificate);
    weightTollMenu->closeButton->OnClicked.Add(this, &WeightTollController::PutAside);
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

// The menu closes when the bus drives off: a driver who hasn't paid is asked again when he comes back.
void WeightTollController::EachFrame() {
    if (currentStopMarker && !currentStopMarker->IsBusThere()) {
        currentStopMarker = nullptr;
        weightTollMenu->Close();
    }
}

void WeightTollController::OnStopStoppedAtWeightToll(StopMarker& marker) {
    if (career::PlayerData::Instance()->isWeightCheckCertificateBought) {
        OnReapearingForWeightCheck.Raise();
        return;
    }
    currentStopMarker = &marker;
    weightTollMenu->Initialize(WeightTollItem::weight);
}

void WeightTollController::PutAside() {
    if (currentStopMarker && !career::PlayerData::Instance()->isWeightCheckCertificateBought) {
        OnPutAside.Raise(*currentStopMarker);
    }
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

static void AddClerk(SceneObject& root, const world::PlannedForecourt& court) {
    SceneObject& booth = root.AddChild("Weighbridge Booth");
    booth.SetPose(court.position + Vector3{0, world::footpathHeight, 0}, court.rotation);
    people::AddResident(booth, {people::Figure::Teacher,
                                3,
                                {0.1f, world::payBoothFloor, -0.4f},
                                90,
                                {people::animations::talk, people::animations::readPhone}});
    constexpr float roof = 2.55f;
    for (const float way : {-1.0f, 1.0f}) {
        SceneObject& side = booth.AddChild("Name");
        side.SetLocalPose({0, roof, way * 1.57f}, Quaternion::Euler(0, way > 0 ? 180.0f : 0.0f, 0));
        AddLettering(side, {}, 0.24f, "WEIGHBRIDGE");
    }
}

static void AddWeighbridge(SceneObject& root, const world::TilePlan& /*plan*/, const world::PlannedForecourt& court) {
    for (const std::size_t bay : {1u, 3u}) { // the front one of each lane
        SceneObject& bridge = root.AddChild("Weighbridge");
        bridge.SetPose(court.bays.at(bay).position, court.bays.at(bay).rotation);
        auto& item = bridge.AddComponent<WeightTollItem>();
        item.weightTollStopMarker = &StopMarker::Add(bridge);
        item.display =
            &AddLettering(bridge, world::scaleDisplay + world::scaleFigures, 0.5f, "00000", Color::FromHex(0xFF3B20));
        item.display->SetGlow(1.0f);
    }
    AddClerk(root, court);
}

void RegisterWeighbridges() {
    [[maybe_unused]] static const Token listener = world::FitYards(world::ForecourtKind::Weighbridge, &AddWeighbridge);
}

} // namespace facilities
