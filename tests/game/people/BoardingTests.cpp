/*
 * Plays scenes at a bus stop in simulated time and checks how people wait, board, ride and get
 * out, and what becomes of their bags. The fixture builds a fresh world with a bus and a stand
 * that spawns passengers; a test then spawns people, sets the bus state, opens the door and lets
 * time run. Checks that must hold throughout are put into the condition handed to PlayUntil, which
 * runs it before each step. The order of spawning, moving the bus and opening the door is part of
 * what is tested, since a scene depends on the state it starts from.
 */
#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "engine/navigation/OnFoot.h"
#include "engine/navigation/WalkArea.h"
#include "engine/render/MeshRenderer.h"
#include "game/people/StandBus.h"
#include "game/people/actions/BoardingActions.h"
#include "game/people/actions/WaitingActions.h"
#include "game/people/boarding/BusInterior.h"
#include "game/people/boarding/BusWays.h"
#include "game/people/boarding/TripWalker.h"
#include "game/people/figures/Figures.h"
#include "game/people/passengers/Luggage.h"
#include "game/people/passengers/PassengerNeeds.h"
#include "game/people/passengers/PassengerSpawnSystem.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/people/places/Obstacle.h"
#include "game/people/voices/PassengerVoiceSystem.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/movers/MoverBase.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/BusEvents.h"
#include "game/world/builders/BusAssembly.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <deque>
#include <map>
#include <numeric>
#include <set>

using namespace engine;
using namespace people;
using vehicle::BusState;

namespace {

// The x of the wall on the door side, in the bus's own coordinates. Some tests compare world x
// with it directly, which works because the bus stands unturned at the origin there.
constexpr float sideOfBus = -1.27f;
constexpr float doorMiddle = 4.88f;

// Members are built anew for each test, but scene objects live in the engine's world, so a test
// reaches them through Ref or by searching the scenes.
class BoardingTest : public testing::Test {
protected:
    // The seed is fixed before anybody is spawned, so a run can be repeated with the same choices.
    // The grid data of an earlier test is dropped first, and the templates are registered before
    // the pools are used.
    BoardingTest() {
        GridData::Dispose();
        Random::Shared().Seed(7);
        RegisterPassengerTemplates();
        UseBus({});
        SceneObject& pavement = SceneObject::Create("Pavement");
        pavement.AddComponent<WalkArea>().AddRectangle({-6.8f, 0.165f, 0}, {10, 40});
        SceneObject& object = SceneObject::Create("Stand");
        stand = &object.AddComponent<PassengerSpawnSystem>();
        stand->_poolData = Resources::Load<NPCPoolData>(passengerPool);
        stand->_luggagePoolData = Resources::Load<LuggagePoolData>(luggagePool);
        // Three spawn points along the pavement, all at x -6. Tests with a narrow platform must
        // move them, or people would start off the ground they may walk on.
        for (float z : {-4.0f, 2.0f, 8.0f}) {
            SceneObject& point = object.AddChild("Spawn Point");
            point.SetPosition({-6, 0.165f, z});
            stand->_spawnpoints.emplace_back(&point);
        }
    }

    // Replaces the bus, so it has to be called before people are spawned for it. The constructor
    // makes the first one, when the Ref is still null and there is nothing to destroy.
    void UseBus(const world::BusDesign& design) {
        if (bus) {
            // Destroyed at once and not at the end of a step, so that two buses don't stand in the
            // same place.
            bus->GetObject().DestroyNow();
        }
        SceneObject& object = SceneObject::Create("Bus");
        // The interior comes from the model and is there before StandBus is added to the same
        // object.
        AddBusInterior(object, world::GetBusModel(design));
        bus = &object.AddComponent<StandBus>();
    }

    // Sets the whole state anew: the place of an earlier call is gone, and AtStopPoint is added to
    // whatever is passed. The state is set before the door opens, so nobody meets an open door
    // with the old state.
    void OpenAt(BusState place) {
        bus->SetBusState(BusState::AtStopPoint | place);
        bus->SetDoorOpen(true);
    }

    std::vector<Ref<Passenger>> GetPassengers() { return Scenes::FindAll<Passenger>(); }

    // Steps on until something holds, and sees that nobody goes through the side of the bus.
    template <class Condition>
    bool PlayUntil(float seconds, Condition condition) {
        // Last places in the bus's coordinates. The map lives for one call, so a bus moved between
        // two calls doesn't look like people crossing its side.
        std::map<ObjectId, Vector3> places;
        for (float time = 0; time < seconds; time += 1.0f / 30) {
            // Checked before the step, so a condition that holds already costs no time. After the
            // last step it is checked once more below, or a success in that step would be lost.
            if (condition()) {
                return true;
            }
            World::Step(1.0 / 30);
            for (const Ref<Passenger>& passenger : GetPassengers()) {
                const Vector3 now = bus->GetObject().InverseTransformPoint(passenger->GetObject().GetPosition());
                const auto [place, isNew] = places.try_emplace(passenger.GetId(), now);
                // Crossing means that x passes -1.27 between two frames, either way. Going from
                // -1.30 to -1.25 at z 2 fails, as that is 2.88 from the door's middle; at z 5 it
                // is 0.12 and passes.
                const bool hasCrossed = (place->second.x < sideOfBus) != (now.x < sideOfBus);
                // Somebody seen for the first time has no earlier place to compare with. Beyond
                // 6.2 along the bus people are walking round its end, and that is allowed.
                if (hasCrossed && !isNew && std::fabs(now.z) < 6.2f) {
                    EXPECT_LT(std::fabs(now.z - doorMiddle), 0.4f) << passenger->GetObject().GetName();
                }
                place->second = now;
            }
        }
        return condition();
    }

    // The sitting state alone isn't enough, as the walker must have come to rest too. With no
    // passengers the answer is true, so callers combine it with a count or an empty waiting list
    // where that matters.
    bool DoAllSit() {
        for (const Ref<Passenger>& passenger : GetPassengers()) {
            if (!passenger->GetBaseElement()->Has(NPCState::Sitting) ||
                passenger->GetComponent<TripWalker>()->IsWalking()) {
                return false;
            }
        }
        return true;
    }

    Ref<StandBus> bus;
    Ref<PassengerSpawnSystem> stand;
};

// A pooled person keeps his animator, so a flag left set when he is taken away in the middle of
// getting up would show at his next appearance.
TEST_F(BoardingTest, WhoWasTakenFromHisSeatStandsWhenHeComesAgain) {
    stand->SpawnPassengers(bus, 1, true);
    World::StepFor(3);
    const Ref<Passenger> passenger = GetPassengers().front();
    const auto agent = passenger->GetContext()->TryGet<CommonPassengerAgent>();
    agent->state = agent->state | PassengerState::ExitBus;
    OpenAt(BusState::AtDeparturePoint);
    World::StepFor(0.2); // about to get up
    // Without this the test would prove nothing: the sit flag must still be set at the moment he
    // goes back to the pool.
    ASSERT_TRUE(passenger->GetAnimator()->GetBool(animations::sit));
    passenger->ReturnToPool();
    stand->DespawnPassengers();
    // Spawns one at a time without a bus until the pool hands out the very same object. The limit
    // of 20 ends the loop if he doesn't come.
    for (int i = 0; i < 20 && !passenger->GetObject().IsActive(); ++i) { // one of all kinds
        stand->SpawnPassengers(nullptr, 1);
    }
    ASSERT_TRUE(passenger->GetObject().IsActive());
    EXPECT_FALSE(passenger->GetAnimator()->GetBool(animations::sit));
}

TEST_F(BoardingTest, PeopleGetInSitDownAndGetOutAgain) {
    constexpr int count = 16;
    int allOnBoard = 0;
    // Counts calls instead of setting a flag, so that a second call for the same boarding is
    // noticed as well.
    stand->OnAllPassengerOnBoarded.Add(stand.Get(), [&] { ++allOnBoard; });
    stand->SpawnPassengers(bus, count);
    EXPECT_EQ(stand->GetSpawnedPassengers().size(), static_cast<std::size_t>(count));
    PlayUntil(2, [] { return false; });
    EXPECT_EQ(bus->GetCurrentPassengerCount(), 0); // the door is closed

    OpenAt(BusState::AtDeparturePoint);
    // People leave the stand's list as they board, so an empty list means that nobody is left
    // waiting. They may still be on their way to a seat, which is why sitting is awaited
    // separately.
    ASSERT_TRUE(PlayUntil(80, [&] { return stand->GetSpawnedPassengers().empty(); }))
        << bus->GetCurrentPassengerCount() << " got in";
    EXPECT_EQ(allOnBoard, 1);
    EXPECT_EQ(bus->GetCurrentPassengerCount(), count);
    bus->SetDoorOpen(false);
    ASSERT_TRUE(PlayUntil(20, [&] { return DoAllSit(); }));

    std::set<std::pair<int, int>> seats; // each has one of his own
    for (const Ref<Passenger>& passenger : GetPassengers()) {
        const Vector3 place = bus->GetObject().InverseTransformPoint(passenger->GetObject().GetPosition());
        // Places are rounded to tenths of a metre, so x 0.62 and z -1.31 become 6 and -13. Two
        // people in one seat give the same pair, the set keeps it once, and its size falls below
        // 16.
        seats.insert({static_cast<int>(std::lround(place.x * 10)), static_cast<int>(std::lround(place.z * 10))});
        EXPECT_GT(place.y, 0.8f);
    }
    EXPECT_EQ(seats.size(), static_cast<std::size_t>(count));
    bus->GetObject().SetPosition({0, 0, 500}); // they ride along
    EXPECT_GT(GetPassengers().front()->GetObject().GetPosition().z, 490);
    // Back to the origin before they get out, because the check below compares world x with the
    // side of the bus.
    bus->GetObject().SetPosition({});

    OpenAt(BusState::AtTerminusPoint);
    ASSERT_TRUE(PlayUntil(90, [&] { return !bus->IsThereAnyPassengerIn(); }))
        << bus->GetCurrentPassengerCount() << " are still in";
    for (const Ref<Passenger>& passenger : GetPassengers()) {
        EXPECT_LT(passenger->GetObject().GetPosition().x, sideOfBus);
    }
    // The stand's object asks to go in, which is what false means here. It would be refused if the
    // last one out still held the steps.
    EXPECT_TRUE(bus->TryGetBusDoor()->TryEnter(false, &stand->GetObject())); // the steps are free again
}

TEST_F(BoardingTest, OnANarrowPlatformNobodyWalksThroughAnybodyOrSpinsRound) {
    constexpr float fastest = 250.0f; // degrees a second
    // Switched off before the platform gets its own area, so that the search can't find that one
    // instead. With the wide pavement left on, people could walk round each other and the platform
    // wouldn't be narrow.
    Scenes::FindFirst<WalkArea>()->GetObject().SetActive(false);
    SceneObject& platform = SceneObject::Create("Platform");
    platform.SetPosition({-3.4f, 0.165f, 0});
    platform.AddComponent<WalkArea>().AddRectangle({}, {2.7f, 40});
    // The posts become children of the platform, which is how the watch below finds them.
    AddPosts(platform, std::array{-1.0f, 2.9f, 8.7f});
    for (const Ref<SceneObject>& point : stand->_spawnpoints) {
        point->SetPosition({-3.4f, 0.165f, point->GetPosition().z});
    }
    stand->SpawnPassengers(bus, 12);
    std::map<ObjectId, Quaternion> turns;
    const auto watch = [&] {
        const std::vector<Ref<Passenger>> passengers = GetPassengers();
        for (auto one = passengers.begin(); one != passengers.end(); ++one) {
            const SceneObject& self = (*one)->GetObject();
            // At first sight the present rotation is stored, so the first turn measured is zero.
            const auto [before, isNew] = turns.try_emplace(one->GetId(), self.GetRotation());
            // The exchange stores the new rotation and hands back the old one. Times 30 frames
            // this is degrees a second, so the limit of 250 allows about 8.3 degrees in a frame.
            EXPECT_LT(Angle(std::exchange(before->second, self.GetRotation()), self.GetRotation()) * 30, fastest);
            for (const SceneObject* post : platform.GetChildren()) {
                EXPECT_GT(Distance(post->GetPosition(), self.GetPosition()), 0.3f);
            }
            // Starts after the first person, so a pair is looked at once and nobody is compared
            // with himself.
            for (auto other = one + 1; other != passengers.end(); ++other) {
                const Vector3 there = (*other)->GetObject().GetPosition();
                // The platform is at height 0.165, so above 0.2 the other one is on the steps or
                // inside, where people may be closer together.
                EXPECT_TRUE(there.y > 0.2f || Distance(there, self.GetPosition()) > 0.3f) << there.x << ' ' << there.z;
            }
        }
    };
    // The comma runs the watch in each frame and then yields false, so the three seconds are
    // played to the end.
    PlayUntil(3, [&] { return watch(), false; });
    OpenAt(BusState::AtDeparturePoint);
    EXPECT_TRUE(PlayUntil(60, [&] { return watch(), stand->GetSpawnedPassengers().empty(); }));
}

// Twenty wait on a narrow platform, and passers-by come from both sides.
TEST_F(BoardingTest, InTheCrowdAtTheDoorPeopleStandAndDontSpinRound) {
    // Turns are summed over a while because a steady spin can pass a limit for single frames: 200
    // degrees a second is under 250, but in eight seconds it makes 1600.
    constexpr float window = 8.0f; // seconds
    Scenes::FindFirst<WalkArea>()->GetObject().SetActive(false);
    SceneObject& platform = SceneObject::Create("Platform");
    platform.SetPosition({-3.4f, 0.165f, 0});
    platform.AddComponent<WalkArea>().AddRectangle({}, {2.7f, 40});
    auto& path = CreateAsset<traffic::LocalPathAsset>("footpath");
    path.waypointType = traffic::WaypointType::Pedestrian;
    // Two waypoints, at z -10 and 16 of the platform, so the path runs past the door at 4.88.
    for (int i = 0; i < 2; ++i) {
        path.waypoints.push_back({.packedLocalId = i, .localPosition = {0, 0, i ? 16.0f : -10.0f}, .localEuler = {}});
    }
    const int way = traffic::LocalPathCollection::RegisterPlacement(&path, &platform);
    std::vector<Ref<traffic::MoverBase>> passersBy;
    // The second value is the waypoint a person walks to. Those who start near z 12 go to waypoint
    // 0 and are turned by 180 degrees, the others go to waypoint 1; so the two pairs meet in the
    // crowd.
    for (const auto& [place, end] :
         {std::pair(Vector3{-3.7f, 0, 12}, 0), {{-3.1f, 0, 12.3f}, 0}, {{-3.4f, 0, -4}, 1}, {{-3.2f, 0, -5}, 1}}) {
        SceneObject& person = SceneObject::Create("Passer-by");
        person.SetPose(place, Quaternion::Euler(0, end ? 0 : 180, 0));
        passersBy.emplace_back(&person.AddComponent<traffic::MoverBase>());
        // A waypoint's global id is packed from the number of the placed path and its index in it.
        passersBy.back()->SetPath({traffic::GlobalWaypointIdUtility::Pack(way, end)});
    }
    for (const Ref<SceneObject>& point : stand->_spawnpoints) {
        point->SetPosition({-3.4f, 0.165f, point->GetPosition().z});
    }
    stand->SpawnPassengers(bus, 20);
    OpenAt(BusState::AtDeparturePoint);

    struct Turning {
        Quaternion facing;
        std::deque<float> turns{}; // of each frame, in degrees
    };
    std::map<const SceneObject*, Turning> all;
    PlayUntil(60, [&] {
        // Covers waiting passengers as well as passers-by, who have no Passenger component and get
        // the stricter limit below.
        for (const OnFoot::Person& person : OnFoot::GetAll()) {
            const Quaternion now = person.who->GetRotation();
            Turning& turning = all.try_emplace(person.who, Turning{now}).first->second;
            turning.turns.push_back(Angle(std::exchange(turning.facing, now), now));
            // Keeps 240 frames. When the 241st turn has been added the oldest is dropped, so the
            // sum covers eight seconds at most.
            if (turning.turns.size() > window * 30) {
                turning.turns.pop_front();
            }
            const float sum = std::accumulate(turning.turns.begin(), turning.turns.end(), 0.0f);
            // Over the window 1100 degrees is about three full turns, which leaves passengers room
            // for queueing and making way. A passer-by who goes straight on gets 600, less than
            // two.
            EXPECT_LT(sum, person.who->GetComponent<Passenger>() ? 1100.0f : 600.0f) << person.who->GetName();
        }
        return stand->GetSpawnedPassengers().empty();
    });
    EXPECT_TRUE(stand->GetSpawnedPassengers().empty());
    // Whoever was held up by the crowd gets time to walk on to his waypoint once the platform is
    // empty.
    PlayUntil(20, [] { return false; });
    for (const Ref<traffic::MoverBase>& each : passersBy) {
        EXPECT_FALSE(each->HasActivePath()) << "gets on in the end";
    }
}

// Nobody's bag is gone before it is in the hold, or there before it is out again.
TEST_F(BoardingTest, LuggageLeavesTheHandAtTheHoldAndComesBackThere) {
    constexpr int count = 12;
    // This design has a hold, which the next lines rely on. The bus is exchanged before anybody is
    // spawned for it.
    UseBus({.name = "Coach", .floor = 1.4f});
    const Ref<LuggageContainer> hold = bus->TryGetLuggageContainer();
    ASSERT_TRUE(hold);
    // The pieces in the hold are there beforehand and are switched on when a bag is stowed, so
    // active ones are counted.
    const auto countStowed = [&] {
        return std::ranges::count_if(hold->_luggages, [](const auto& piece) { return piece->IsActiveSelf(); });
    };
    const auto countCarried = [&] {
        return std::ranges::count_if(GetPassengers(), [](const Ref<Passenger>& passenger) {
            // Not everybody has a bag, so the Ref may be null.
            const Ref<Luggage> bag = passenger->GetContext()->TryGet<PlayerPassengerAgent>()->GetLuggage();
            return bag && bag->GetObject().IsActive();
        });
    };
    stand->SpawnPassengers(bus, count);
    // One step passes before the bags are counted, as the count is the measure for the rest of the
    // test.
    World::Step();
    const auto bags = countCarried();
    ASSERT_EQ(bags, count / 2);
    OpenAt(BusState::AtDeparturePoint);
    // In each frame the carried and the stowed bags must add up to the six at the start. Five
    // would mean that one vanished too early, seven that one is seen in both places. The false
    // lets the caller's condition go on to its second half.
    const auto isAllLuggageSeen = [&] {
        EXPECT_EQ(countCarried() + countStowed(), bags);
        return false;
    };
    PlayUntil(60, [&] { return isAllLuggageSeen() || (stand->GetSpawnedPassengers().empty() && DoAllSit()); });
    EXPECT_EQ(bus->GetCurrentPassengerCount(), count);
    EXPECT_EQ(countStowed(), bags);
    OpenAt(BusState::AtTerminusPoint);
    // Ends in the very frame in which the hold is empty, so the last bag has to be back in a hand
    // by then.
    PlayUntil(90, [&] { return isAllLuggageSeen() || countStowed() == 0; });
    EXPECT_EQ(countCarried(), bags);
}

// More bags come than it holds, and the player doesn't wait for all who are on their way.
TEST_F(BoardingTest, AFullHoldLetsNoBagVanish) {
    UseBus({.name = "Coach", .floor = 1.4f});
    const Ref<LuggageContainer> hold = bus->TryGetLuggageContainer();
    stand->SpawnPassengers(bus, 24);
    World::Step();
    OpenAt(BusState::AtDeparturePoint);
    // Compares the bags that lie in the hold with the people who will have to fetch one. If a bag
    // didn't fit but its owner were still marked, the two numbers would differ.
    const auto isEachBagThere = [&] {
        const auto lieThere =
            std::ranges::count_if(hold->_luggages, [](const auto& bag) { return bag->IsActiveSelf(); });
        const auto owners = std::ranges::count_if(GetPassengers(), [](const Ref<Passenger>& passenger) {
            return passenger->GetContext()->TryGet<PlayerPassengerAgent>()->MustFetchLuggage();
        });
        EXPECT_EQ(lieThere, owners);
        return false;
    };
    PlayUntil(20, isEachBagThere);
    // Called for everybody, whether he is already inside, at the hold or still walking, so that
    // bags in all stages are caught halfway.
    for (const Ref<Passenger>& passenger : GetPassengers()) {
        passenger->GetContext()->TryGet<PlayerPassengerAgent>()->ForceEnterBus();
    }
    PlayUntil(2, isEachBagThere);
}

TEST_F(BoardingTest, TheyStepOntoTheRoadWhenTheBusIsFarFromTheKerb) {
    // Moves the side of the bus from x -1.27 to -0.37 while the pavement stays. PlayUntil measures
    // in the bus's coordinates, so its check at the door still holds.
    bus->GetObject().SetPosition({0.9f, 0, 0});
    stand->SpawnPassengers(bus, 6);
    OpenAt(BusState::AtDeparturePoint);
    // Six people in 24 seconds leaves four for each, so anyone who hesitates at the edge makes
    // this fail.
    EXPECT_TRUE(PlayUntil(24, [&] { return bus->GetCurrentPassengerCount() == 6; })) // nobody stands and thinks
        << bus->GetCurrentPassengerCount() << " got in";
}

TEST_F(BoardingTest, WhoWaitsNearARestStopIsntMeant) {
    stand->SpawnPassengers(bus, 3);
    OpenAt(BusState::AtReststop | BusState::ReadyToLeaveReststop);
    EXPECT_FALSE(PlayUntil(30, [&] { return bus->IsThereAnyPassengerIn(); }));
    // The same people now get in with nothing changed but the state, which shows that the state
    // kept them out before and not something in their way.
    OpenAt(BusState::AtIntermediatePoint);
    EXPECT_TRUE(PlayUntil(30, [&] { return bus->IsThereAnyPassengerIn(); }));
}

TEST_F(BoardingTest, InABusWithoutPlannedWaysTheyGoFromStepToStep) {
    // Removed before anybody is spawned, so nobody has a planned way from the start.
    bus->GetComponent<BusWays>()->Destroy();
    stand->SpawnPassengers(bus, 4);
    OpenAt(BusState::AtDeparturePoint);
    ASSERT_TRUE(PlayUntil(40, [&] { return bus->GetCurrentPassengerCount() == 4 && DoAllSit(); }));
    OpenAt(BusState::AtTerminusPoint);
    EXPECT_TRUE(PlayUntil(60, [&] {
        for (const Ref<Passenger>& passenger : GetPassengers()) {
            const bool isOutside = passenger->GetObject().GetPosition().x < sideOfBus;
            // Checked in each frame while they get out, since a sitting pose kept for a moment
            // outside would be missed at the end.
            EXPECT_FALSE(isOutside && passenger->GetAnimator()->GetBool(animations::sit)) << "sits in the air";
        }
        return !bus->IsThereAnyPassengerIn();
    }));
}

TEST_F(BoardingTest, NobodyKeepsTheBusForEver) {
    stand->_longestStandstill = 5;
    stand->SpawnPassengers(bus, 2);
    // Held by a Ref of its own, because the agent drops out of the stand's list before he is
    // checked.
    const Ref<CommonPassengerAgent> lost = stand->GetSpawnedPassengers()[0];
    lost->GetCtx().GetSelf().GetComponent<Passenger>()->SetEnabled(false); // never thinks of getting in
    stand->GetSpawnedPassengers()[1]->bus = nullptr;                       // takes another one
    OpenAt(BusState::AtDeparturePoint);
    // With a standstill of five seconds, twelve are enough for the stand to give up on both.
    EXPECT_TRUE(PlayUntil(12, [&] { return stand->GetSpawnedPassengers().empty(); }));
    EXPECT_TRUE(lost->Has(PassengerState::InsideBus));
    // The one who is stuck is put on board and counts. The other belongs to no bus any more, so he
    // leaves the list without being counted here.
    EXPECT_EQ(bus->GetCurrentPassengerCount(), 1);
}

TEST_F(BoardingTest, AFullBusStillTakesWhoeverWaits) {
    int seats = 0;
    for (const Ref<SittingRow>& row : bus->GetObject().GetComponentsInChildren<SittingRow>()) {
        seats += row->GetSeatCount();
    }
    stand->SpawnPassengers(bus, seats, true);
    PlayUntil(1, [] { return false; });
    // Goes through a copy, because removing somebody changes the stand's own list. Those removed
    // keep their seats, as the next check needs.
    for (const Ref<CommonPassengerAgent>& agent : std::vector(stand->GetSpawnedPassengers())) {
        stand->RemovePassenger(agent);
    }
    EXPECT_FALSE(bus->TryGetRandomSittingPoint());
    stand->SpawnPassengers(bus, 2);
    OpenAt(BusState::AtDeparturePoint);
    EXPECT_TRUE(PlayUntil(25, [&] { return stand->GetSpawnedPassengers().empty(); }));
    // With no seat left the two are still counted as on board, beyond the number of seats.
    EXPECT_EQ(bus->GetCurrentPassengerCount(), seats + 2);
}

TEST_F(BoardingTest, SomeSitOnBenchesUntilTheBusLetsThemIn) {
    Figures::Finish(); // hands carry nothing before
    SceneObject& bench = SceneObject::Create("Bench");
    bench.SetPose({-6, 0.165f, -2}, Quaternion::Euler(0, 90, 0));
    bench.AddComponent<SitPoint>();
    SceneObject& platform = SceneObject::Create("Platform"); // beyond the lane
    platform.SetPose({1, 0.165f, -2}, Quaternion::Euler(0, 90, 0));
    platform.AddComponent<WalkArea>().AddRectangle({}, {4, 2});
    platform.AddComponent<SitPoint>();
    stand->SpawnPassengers(bus, 8);
    std::vector<Ref<Luggage>> bags;
    // Everybody gets a bag, so whoever takes the bench has one to put down, no matter who it is.
    for (const Ref<Passenger>& passenger : GetPassengers()) {
        SceneObject& bag = Instantiate(*Resources::LoadTemplate("People/Luggage/Travel Bag"));
        bags.push_back(bag.GetComponent<Luggage>());
        passenger->GetContext()->TryGet<PlayerPassengerAgent>()->SetLuggage(bags.back());
    }
    // The bag must stand on the ground, its lowest point within a centimetre of the bench's
    // height, and within five centimetres of a fixed spot beside the seat. The spot is given in
    // the bench's coordinates, as the bench is turned.
    const auto isBeforeBench = [&](const Ref<Luggage>& bag) {
        const float bottom = bag->GetComponent<MeshRenderer>()->GetWorldBounds().GetMin().y;
        return bag->GetObject().IsActive() && std::fabs(bottom - bench.GetPosition().y) < 0.01f &&
               Flat(bag->GetObject().GetPosition() - bench.TransformPoint({0.3f, 0, 0.36f})).Length() < 0.05f;
    };
    const auto countSitting = [&] {
        return std::ranges::count_if(GetPassengers(), [](const Ref<Passenger>& passenger) {
            return passenger->GetComponent<SitingAIAction>()->IsSitting();
        });
    };
    EXPECT_TRUE(PlayUntil(20, [&] { return countSitting() == 1; })) << "there is one place";
    // Five more seconds, so that a second person who wants the same place would show up, and the
    // bag has come to rest.
    PlayUntil(5, [] { return false; });
    EXPECT_EQ(countSitting(), 1);
    const auto taken = std::ranges::find_if(bags, isBeforeBench);
    ASSERT_NE(taken, bags.end());
    EXPECT_TRUE(platform.GetComponent<SitPoint>()->IsSlotAvailable(nullptr)) << "nobody gets there";
    OpenAt(BusState::AtDeparturePoint);
    const SceneObject& bag = (*taken)->GetObject();
    float farthest = 0.0f, mostTurned = 0.0f; // in a frame: metres and degrees
    PlayUntil(4, [&, place = bag.GetPosition(), rotation = bag.GetRotation()]() mutable {
        farthest = std::max(farthest, Distance(std::exchange(place, bag.GetPosition()), place));
        mostTurned = std::max(mostTurned, Angle(std::exchange(rotation, bag.GetRotation()), rotation));
        return false;
    });
    // At 30 frames a second these limits mean 3.6 metres and 360 degrees a second.
    EXPECT_LT(farthest, 0.12f);
    EXPECT_LT(mostTurned, 12.0f);
    EXPECT_TRUE(PlayUntil(60, [&] { return stand->GetSpawnedPassengers().empty() && DoAllSit(); }));
    // Sitting on a bench is an action of its own, so it must have ended although everybody now
    // sits in the bus.
    EXPECT_EQ(countSitting(), 0);
    EXPECT_TRUE(bench.GetComponent<SitPoint>()->IsSlotAvailable(nullptr));
}

TEST_F(BoardingTest, SomeStrollAboutOnTheirOwnSideOfTheLane) {
    SceneObject& platform = SceneObject::Create("Platform"); // beyond the lane
    platform.SetPosition({1, 0.165f, 0});
    platform.AddComponent<WalkArea>().AddRectangle({}, {2, 4});
    const auto addPoint = [](Vector3 place) {
        SceneObject& point = SceneObject::Create("Wander Point");
        point.SetPosition(place);
        return Ref<WanderPoint>(&point.AddComponent<WanderPoint>());
    };
    const Ref<WanderPoint> points[] = {addPoint({-5, 0.165f, -3}), addPoint({-6, 0.165f, 6}), addPoint({1, 0.165f, 0})};
    std::array<bool, 3> isUsed{};
    stand->SpawnPassengers(bus, 8);
    PlayUntil(90, [&] {
        for (std::size_t i = 0; i < isUsed.size(); ++i) {
            // Once set it stays set, so a point that was taken for a single frame counts as used.
            isUsed[i] |= !points[i]->IsSlotAvailable(nullptr);
        }
        return false;
    });
    EXPECT_TRUE(isUsed[0] && isUsed[1]);
    EXPECT_FALSE(isUsed[2]) << "nobody gets there";
}

TEST_F(BoardingTest, WhoWaitsBesideTheRoadWavesToTheBus) {
    stand->SpawnPassengers(bus, 1);
    const Ref<Passenger> passenger = GetPassengers().front();
    passenger->GetContext()->TryGet<PlayerPassengerAgent>()->isIntermediatePassenger = true;
    const auto isWaving = [&] { return passenger->GetComponent<GPUAnimator>()->GetBool(animations::waveHand); };
    // The bus comes near and goes away again, so the test also sees the arm go down. The 100
    // merely tells the near case from the far ones.
    for (const float away : {200.0f, 25.0f, 200.0f}) {
        bus->GetObject().SetPosition({0, 0, away});
        PlayUntil(3, [] { return false; });
        EXPECT_EQ(isWaving(), away < 100.0f) << away;
    }
}

TEST_F(BoardingTest, RidersPassTheTimeUntilSomebodyBrakesHard) {
    stand->SpawnPassengers(bus, 24, true);
    std::map<SeatPastime, int> seen;
    const auto countPastimes = [&] {
        seen.clear();
        for (const Ref<Passenger>& passenger : GetPassengers()) {
            ++seen[passenger->GetComponent<SittingOnBusAIAction>()->GetPastime()];
        }
        // True when all pastimes are found in the same frame. This relies on Sleep being the last
        // value and the values counting up from zero.
        return seen.size() == static_cast<std::size_t>(SeatPastime::Sleep) + 1;
    };
    EXPECT_TRUE(PlayUntil(300, countPastimes)) << "some sleep while others talk and look out";
    EXPECT_GT(seen[SeatPastime::Talk], 1) << "nobody talks to himself";
    vehicle::BusEvents::OnSuddenBrake.Raise();
    // Counted again without a step in between, so sleepers must wake during the call that raises
    // the event.
    countPastimes();
    EXPECT_EQ(seen[SeatPastime::Sleep], 0);
}

TEST_F(BoardingTest, RidersGetHungryAndAreAsHungryWhenARideGoesOn) {
    stand->SpawnPassengers(bus, 8, true);
    const PassengerNeeds before = PassengerNeeds::Measure(*bus);
    PlayUntil(60, [] { return false; });
    const PassengerNeeds after = PassengerNeeds::Measure(*bus);
    EXPECT_GT(after.hunger, before.hunger);
    EXPECT_GT(after.restroom, before.restroom);
    stand->DespawnPassengers();
    // New riders start with needs of their own, so the measured ones are put on them; a small
    // difference in the mean is allowed.
    stand->SpawnPassengers(bus, 8, true);
    after.ApplyTo(*bus);
    EXPECT_NEAR(PassengerNeeds::Measure(*bus).hunger, after.hunger, 0.02f);
}

TEST_F(BoardingTest, HungerAndTheNeedOfAStopAreSaid) {
    stand->SpawnPassengers(bus, 6, true);
    PlayUntil(1, [] { return false; });
    auto& pack = CreateAsset<ReactionPack>("Needs");
    // One short word for each need, so the spoken text tells which list it came from.
    pack.hungryReactions = {{.subtitleText = "food"}};
    pack.needStopReactions = {{.subtitleText = "stop"}};
    auto& voices = SceneObject::Create("Voices").AddComponent<PassengerVoiceSystem>();
    voices.reactionPack = &pack;
    auto& controller = bus->GetObject().AddComponent<vehicle::BusController>();
    // The voices get their passengers through the controller, so the bus is set before Initialize.
    controller.busPassengerBridge = bus;
    voices.Initialize(controller);
    vehicle::BusEvents::OnAreaChanged.Raise(vehicle::ZELAreaType::Highway);
    std::string said;
    PassengerVoiceSystem::OnDialogueTriggered.Add(&voices,
                                                  [&](const std::string& text, float /*seconds*/) { said += text; });
    // Hunger comes first in the pair, the restroom second. With 0.1 for both, 100 seconds must
    // pass in silence; 0.8 hunger brings "food", and 0.95 for the restroom brings "stop".
    for (const auto& [needs, words] :
         {std::pair(PassengerNeeds{0.1f, 0.1f}, ""), std::pair(PassengerNeeds{0.8f, 0.1f}, "food"),
          std::pair(PassengerNeeds{0.1f, 0.95f}, "stop")}) {
        said.clear();
        needs.ApplyTo(*bus);
        PlayUntil(100, [&] { return !said.empty(); });
        EXPECT_EQ(said, words);
    }
    // The restroom value is high for all six, but only the first is marked as needing a stop. One
    // person's need mustn't speak for the bus.
    for (std::size_t i = 0; i < GetPassengers().size(); ++i) { // all but one have just rested
        const auto agent = GetPassengers()[i]->GetContext()->TryGet<PlayerPassengerAgent>();
        agent->needToUseRestStop = i == 0;
        agent->useRestroom = 0.95f;
    }
    // Lets lines run out that were already due from the case before; only what is said in the next
    // 130 seconds counts.
    PlayUntil(130, [] { return false; });
    said.clear();
    PlayUntil(130, [&] { return !said.empty(); });
    EXPECT_EQ(said, "");
}

TEST_F(BoardingTest, WhoIsSentBackLeavesNothingBehind) {
    stand->SpawnPassengers(bus, 6, true); // aboard at once
    PlayUntil(1, [] { return false; });
    EXPECT_EQ(bus->GetCurrentPassengerCount(), 6);
    const auto countFreeSeats = [&] {
        int free = 0;
        for (const Ref<SittingRow>& row : bus->GetObject().GetComponentsInChildren<SittingRow>()) {
            for (const SeatPoint& seat : row->_seatPoints) {
                free += seat.IsAvailable;
            }
        }
        return free;
    };
    // Taken while six sit in the bus, so exactly six more must be free once they are sent back.
    const int free = countFreeSeats();
    stand->DespawnPassengers();
    EXPECT_EQ(countFreeSeats(), free + 6);
    EXPECT_TRUE(GetPassengers().empty());
    stand->SpawnPassengers(bus, 6); // the same people again
    EXPECT_EQ(GetPassengers().size(), 6u);
}

TEST_F(BoardingTest, TheDoorLetsOneWayGoAtATime) {
    BusDoor& door = *bus->TryGetBusDoor();
    const auto makePerson = [](float z) {
        SceneObject& person = SceneObject::Create("Person");
        person.SetPosition({0, 0, z});
        return Ref<SceneObject>(&person);
    };
    // The places along z matter: b is 0.3 from a and so too near, c is 3 away and fails for its
    // direction alone.
    const auto a = makePerson(0), b = makePerson(0.3f), c = makePerson(3);
    EXPECT_TRUE(door.TryEnter(false, a));
    EXPECT_FALSE(door.TryEnter(false, b)); // too near behind
    EXPECT_FALSE(door.TryEnter(true, c));  // against them
    // A wish to go out outlasts the moment: after a has left, the steps are free, yet b is refused
    // until c has had his turn.
    door.RequestExit(c);
    door.Leave(a);
    EXPECT_FALSE(door.TryEnter(false, b)); // passengers who want out go first
    EXPECT_TRUE(door.TryEnter(true, c));
    // Destroyed without calling Leave, so the door itself must notice that its user is gone.
    c->DestroyNow();
    EXPECT_TRUE(door.TryEnter(false, b)); // somebody who is gone blocks nobody
}

} // namespace
