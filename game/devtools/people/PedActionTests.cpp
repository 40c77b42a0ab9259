/*
 * Sets up the circumstances in which a pedestrian can do a given action, then forces that action.
 * A table pairs action ids with optional stage functions, which write needs and surroundings
 * straight into the pedestrian's own context. Force first fills the surroundings from the registry
 * of places, then runs the stage, then asks for the action. Stages that need company take somebody
 * from the crowd or spawn him.
 */
#include "game/devtools/people/PedActionTests.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/people/street/PedConversationBoard.h"
#include "game/people/street/PedPoiMarker.h"

#include <algorithm>

using namespace engine;
using people::AlertState;
using people::PedConversationBoard;
using people::PedJobType;

namespace devtools {

// --- What a scene offers ---

int PedStage::FindWaypoint() const {
    // The crowd must have at least one spawn point, since the number drawn is used as an index at
    // once.
    const std::vector<int>& points = crowd.GetSpawnPoints();
    return points[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(points.size())))];
}

Vector3 PedStage::GetAhead(float metres) const {
    return ped.GetCurrentPosition() + ped.GetObject().GetForward() * metres;
}

// Takes the first in the crowd's order who isn't this one, however far off he is, and spawns
// somebody only when there is no other. If that yields nobody, the surroundings stay as they were.
void PedStage::BringBuddy() const {
    const auto isOther = [this](const TestCrowd::Ped& each) { return each.Get() != &ped; };
    const auto found = std::ranges::find_if(crowd.GetPeds(), isOther);
    const TestCrowd::Ped buddy = found != crowd.GetPeds().end() ? *found : crowd.Spawn();
    if (buddy) {
        // He is moved before he is named as the target, so the two stand together by the time the
        // action is forced.
        TestCrowd::PutBefore(ped, *buddy);
        around.HasNearbyNPC = true;
        around.ConversationTarget = &buddy->GetObject();
    }
}

// --- All that they do ---

static void GiveJob(const PedStage& stage, PedJobType job) {
    stage.around.IsOnDuty = true;
    stage.around.JobType = job;
}

// Gossip is for whoever stands talking already.
static void BeginTalk(const PedStage& stage) {
    // BringBuddy reports nothing back, so its outcome is read from ConversationTarget; without a
    // target no conversation is created.
    stage.BringBuddy();
    const Ref<SceneObject> buddy = stage.around.ConversationTarget;
    if (!buddy) {
        return;
    }
    // The centre lies one metre ahead of him, and his place in the circle is the angle at which he
    // stands as seen from there.
    const Vector3 self = stage.ped.GetCurrentPosition(), center = stage.GetAhead(1);
    people::PedConversation& group = PedConversationBoard::Create(stage.ped.GetMoverId(), center, Time::GetNow(),
                                                                  PedConversationBoard::AngleFromCentre(center, self));
    // Create has already entered the first speaker by his mover id, so only the other one has to
    // join.
    PedConversationBoard::Join(&group, buddy->GetComponent<people::UtilityPedestrian>()->GetMoverId());
}

std::span<const PedActionTest> GetPedActionTests() {
    using S = const PedStage&;
    // The order counts, because the panel passes a position in this table to the tester. It also
    // cuts four characters off the id for its button, so a new id has to begin with "ped_". The
    // lambdas capture nothing, which lets them become plain function pointers in a constexpr
    // array, and the static storage keeps the returned span valid.
    static constexpr PedActionTest all[] = {
        {"ped_idle", nullptr},
        {"ped_wander", nullptr},
        {"ped_look", nullptr},
        {"ped_sit", nullptr},
        {"ped_lean", nullptr},
        {"ped_inspect",
         [](S s) {
             s.around.NearbyInterestingObject = true;
             s.around.InterestPoint = s.GetAhead(3);
         }},
        {"ped_smoke",
         [](S s) {
             s.needs.HasCigarette = true;
             s.needs.Stress = 0.9f;
         }},
        {"ped_eat", [](S s) { s.needs.Hunger = 0.95f; }},
        {"ped_drink", [](S s) { s.needs.Thirst = 0.95f; }},
        {"ped_rest", [](S s) { s.needs.Energy = 0.2f; }},
        {"ped_sleep", [](S s) { s.needs.Energy = 0.05f; }},
        {"ped_relieve", [](S s) { s.needs.Stress = 0.9f; }},
        {"ped_heal",
         [](S s) {
             s.needs.HasMedkit = true;
             s.needs.Health = 0.3f;
         }},
        {"ped_work",
         [](S s) {
             GiveJob(s, PedJobType::Worker);
             s.around.WorkplaceWaypointId = s.FindWaypoint();
         }},
        {"ped_patrol",
         [](S s) {
             GiveJob(s, PedJobType::Guard);
             s.around.PatrolWaypointIds = {s.FindWaypoint(), s.FindWaypoint()};
         }},
        {"ped_deliver",
         [](S s) {
             GiveJob(s, PedJobType::Courier);
             s.around.DeliveryDestinationId = s.FindWaypoint();
         }},
        {"ped_convo",
         [](S s) {
             // Unlike ped_gossip, this creates no conversation: it brings somebody near and raises
             // the urge, and the action has to do the rest.
             s.around.SocialUrge = 1.0f;
             s.around.ThreatLevel = 0.0f;
             s.BringBuddy();
         }},
        {"ped_greet",
         [](S s) {
             s.around.ThreatLevel = 0.0f;
             s.around.IsPlayerNearby = true;
             s.around.PlayerPosition = s.GetAhead(5);
         }},
        {"ped_gossip", &BeginTalk},
        {"ped_trade", nullptr},
        {"ped_askhelp", [](S s) { s.BringBuddy(); }},
        {"ped_flee", [](S s) { s.around.ThreatLevel = 0.9f; }},
        {"ped_investigate",
         [](S s) {
             s.around.alertState = AlertState::Suspicious;
             s.around.ThreatLevel = 0.1f;
             s.around.ThreatPosition = s.GetAhead(5);
         }},
        {"ped_hide", [](S s) { s.around.ThreatLevel = 0.5f; }},
        {"ped_fight",
         [](S s) {
             s.around.CanFight = true;
             s.around.ThreatLevel = 0.8f;
         }},
        {"ped_callhelp", [](S s) { s.around.ThreatLevel = 0.5f; }},
    };
    return all;
}

bool PedActionTest::Force(TestCrowd& crowd, people::UtilityPedestrian& ped) const {
    // A pedestrian without a context, or without either element, gets no preparation, but the
    // action is still tried below and its answer returned.
    const Ref<foundation::AIContext> context = ped.GetContext();
    const auto needs = context ? context->TryGet<people::PedestrianNeedsElement>() : nullptr;
    const auto around = context ? context->TryGet<people::PedestrianThreatElement>() : nullptr;
    if (needs && around) {
        constexpr float farAway = 200.0f; // metres
        people::PedSensorResult seen;
        people::PedPoiRegistry::QueryAll(ped.GetCurrentPosition(), farAway, seen);
        // This has to come before the stage. The stage then has the last word on values that both
        // of them set, such as a waypoint chosen for work.
        around->TakeOver(seen);
        if (stage) {
            stage({crowd, ped, *needs, *around});
        }
    }
    return ped.ForceAction(id);
}

} // namespace devtools
