/*
 * Plays whole bus rides through injected keys, taps and gamepad buttons, and checks the filmed
 * view in which the bus drives itself. The tests start a ride, start the engine, press Y, then
 * poll the running game with Await until a condition holds or its time is up. Whether the film
 * runs is read from the ride's attention state, and what it shows from the cinematic view and its
 * shots. Injected keys stay down until they are released, so a key left held carries into the
 * steps after it; several checks depend on that.
 */
#include "engine/core/Console.h"
#include "engine/render/MeshRenderer.h"
#include "game/cameras/SimCameraDirector.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/cameras/SimCinematicView.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/ride/AutopilotCinematicLink.h"
#include "game/gameflow/ride/CabinSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/PhotoMode.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/people/cabin/ACSystem.h"
#include "game/people/cabin/AmenitiesSystem.h"
#include "game/people/cabin/HeatSimulationSystem.h"
#include "game/vehicle/BusEvents.h"
#include "game/world/builders/Foliage.h"
#include "tests/rides/WholeRide.h"

#include <map>
#include <set>

namespace rides {
namespace {

class Cinematic : public WholeRide {
protected:
    static cameras::SimViewId GetView() { return Ride().rideCamera->GetDirector()->GetCurrentView(); }
    // Tests bounds, not leaves: an eye between two branches counts as inside. Only a renderer
    // whose first material is the shared foliage material and whose bounds are over 2 high is
    // considered, so grass and low bushes don't matter.
    static bool IsInTree(Vector3 eye) {
        const std::vector<Ref<MeshRenderer>> all = Scenes::FindAll<MeshRenderer>();
        return std::ranges::any_of(all, [eye](const Ref<MeshRenderer>& each) {
            const bool hasLeaves = !each->materials.empty() && each->materials[0] == world::GetFoliageMaterial();
            return hasLeaves && each->GetWorldBounds().GetSize().y > 2.0f && each->GetWorldBounds().Contains(eye);
        });
    }
    // Shots from there last four seconds and more.
    static void HideBusFromRoadside(cameras::SimCinematicView& view) {
        // The handler below writes to this local by reference, so it has to be removed before the
        // function returns.
        int cuts = 0;
        const Token counter = view.OnShotChanged.Add([&cuts](const cameras::SimCinematicShot&) { ++cuts; });
        // Each poll resets the count, so this ends only on a poll that has just seen a cut to a
        // static shot. That shot is fresh, and the count is back at zero for the wait further
        // down.
        Await("a shot from the roadside", 200, [&] {
            const bool isNew = std::exchange(cuts, 0) > 0;
            return isNew && view.GetCurrentShot()->Kind == cameras::SimShotKind::Static;
        });
        const Vector3 eye = view.GetObject().GetPosition();
        const Vector3 sight = (Bus().GetObject().GetPosition() - eye).Normalized();
        SceneObject& wall = SceneObject::Create("Wall");
        wall.SetLayer(static_cast<int>(foundation::Layer::Environment));
        // One step from the eye towards the bus and turned across the line of sight, so a wall 30
        // wide and 30 high covers the bus wherever it drives next.
        wall.SetPose(eye + sight, Quaternion::LookRotation(sight));
        wall.AddComponent<BoxCollider>().SetBox({}, {30, 30, 0.2f});
        // 1.5 seconds is well below the length of such a shot, so a cut this early comes from the
        // wall and not from the shot running out.
        Await("another shot", 1.5f, [&] { return cuts > 0; });
        wall.Destroy();
        view.OnShotChanged.Remove(counter);
    }
    // Static and without arguments, so that Await can take its address as a condition.
    static bool IsFilmed() { return Ride().attention->IsTakenBy(gameflow::Distraction::Cinematic); }
};

TEST_F(Cinematic, WhatIsAskedForAMomentTooSoonStillComes) {
    StartGame();
    std::string answer;
    ASSERT_TRUE(Console::Run("ride.start Chennai Vellore depot", answer)) << answer;
    Boot();
    AwaitWords("Start engine", 10);
    PressKey(Key::E);
    Wait(1.5);
    // Pressed once only, while the film cannot start yet. The wait below passes only if the
    // request is remembered.
    PressKey(Key::Y);
    EXPECT_FALSE(IsFilmed());
    Await("the bus drives by itself", 6, &IsFilmed);
    Await("it rolls into the box", 200,
          [] { return Distance(Ride().destination->DestinationPosition, Bus().GetObject().GetPosition()) < 3.0f; });
    EXPECT_TRUE(IsFilmed());
    PressDoorButton();
    Await("the door is open", 8, [] { return Bus().IsDoorOpen(); });
}

TEST_F(Cinematic, TheBusDrivesOnWhileItIsFilmedUntilThePlayerBrakes) {
    const LogRecorder log;
    StartGame();
    TakeJob();
    Boot();
    StartEngine();
    foundation::SettingsSaveData::Change(
        [](auto& settings) { settings.transmissionMode = foundation::TransmissionMode::Manual; });
    PressKey(Key::Comma); // to R; whoever has the wheel after him still drives forward
    ASSERT_TRUE(Sees("R"));
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    Board(driver);
    const float start = driver.GetDistance();
    Await("the bus is on its way", 120, [&] { return driver.GetDistance() > start + 100.0f; });
    driver.GiveBack();
    Wait();
    const cameras::SimViewId before = GetView();
    // Raised first with the player at the wheel, to prove that the words do appear. Otherwise
    // their absence during the film would say nothing. The four seconds afterwards let them go
    // away again.
    vehicle::BusEvents::OnIndicatorCorrect.Raise();
    AwaitWords("Well indicated", 1);
    Wait(4);

    PressKey(Key::Y);
    ASSERT_TRUE(IsFilmed());
    vehicle::BusEvents::OnIndicatorCorrect.Raise();
    Wait(1);
    EXPECT_FALSE(Sees("Well indicated")) << "that was the bus";
    EXPECT_EQ(GetView(), cameras::SimViewId::Cinematic);
    EXPECT_FALSE(Sees("km/h"));
    EXPECT_TRUE(Ride().attention->IsDriving()) << "the rules of the road count as before";
    cameras::SimCinematicView& view =
        *Ride().rideCamera->GetDirector()->GetRig()->GetComponentInChildren<cameras::SimCinematicView>(true);
    std::set<std::string> shots;
    float farthestOff = 0.0f;
    float widest = 0.0f; // degrees between the middle of the picture and the bus
    // A reference, so each poll below reads the pedals as they are at that moment.
    const VehicleInput& pedals = Ride().bus->GetVehicleController()->input;
    bool isTornBothWays = false;
    Input::InjectKey(Key::W, true); // he has left his foot there
    const Vector3 from = Bus().GetObject().GetPosition();
    // Stops at 400 metres from the start or as soon as the film ends; the assertion after the loop
    // tells the two apart.
    Await("the bus has driven on by itself", 200, [&] {
        const CameraPose& eye = view.GetVirtualCamera()->GetPose();
        // The angle is 0 when the bus is in the middle of the picture and grows as it drifts to
        // the edge.
        widest =
            std::max(widest, Angle(Bus().GetObject().GetPosition() - eye.position, eye.rotation * Vector3::Forward()));
        const cameras::SimCinematicShot& shot = *view.GetCurrentShot();
        // The insertion succeeds only the first time a name turns up, so each static shot is
        // checked once, where it begins, while shots of every kind are counted.
        if (shots.insert(shot.Name).second && shot.Kind == cameras::SimShotKind::Static) { // others pass trees
            EXPECT_FALSE(IsInTree(view.GetObject().GetPosition())) << shot.Name;
        }
        // Throttle and brake pressed in the same poll would mean that the held W and the automatic
        // driver both reach the pedals.
        isTornBothWays |= pedals.GetThrottle() > 0.1f && pedals.GetBrake() > 0.1f;
        farthestOff = std::max(farthestOff, std::abs(driver.GetDistanceOffCourse()));
        return !IsFilmed() || Distance(from, Bus().GetObject().GetPosition()) > 400.0f;
    });
    Input::InjectKey(Key::W, false);
    ASSERT_TRUE(IsFilmed());
    EXPECT_FALSE(isTornBothWays);
    EXPECT_LT(farthestOff, 4.5f) << "it may overtake";
    EXPECT_GE(shots.size(), 3u);
    EXPECT_LT(widest, 60.0f);

    Ride().driver->needs->GetObject().SetActive(true); // as from his second ride on
    Ride().driver->needs->SetAmount(facilities::PlayerParameterType::Hungry, 0.28f);
    AwaitWords("You are hungry", 20);
    EXPECT_TRUE(Sees(" km")) << "to the next stop";
    EXPECT_FALSE(Sees("km/h"));

    const auto photo = Scenes::FindFirst<gameflow::PhotoMode>();
    PressKey(Key::I);
    EXPECT_TRUE(photo->IsOpen());
    // The same tap ends the film when photo mode is closed, as the touches further down show.
    Input::InjectTap({300, 300}); // for the picture, not for the wheel
    Wait(1);
    PressKey(Key::I);
    EXPECT_FALSE(photo->IsOpen());
    Wait(1);
    ASSERT_TRUE(IsFilmed()) << "the film goes on";
    const auto pressStart = [] {
        Input::InjectGamepad(true);
        Input::InjectButton(GamepadButton::Start, true);
        Wait(0.2);
        Input::InjectButton(GamepadButton::Start, false);
        Input::InjectGamepad(false);
    };
    // Two ways to pause, each pressed twice: the first press must pause and the second resume. The
    // explicit std::function gives the lambda and the function pointer the one type that the list
    // needs.
    for (const std::function<void()>& press : {std::function<void()>(pressStart), std::function<void()>(&PressBack)}) {
        for (const bool isPaused : {true, false}) { // there and back
            press();
            Wait(1);
            EXPECT_EQ(Ride().pause->IsPaused(), isPaused);
            ASSERT_TRUE(IsFilmed()) << "nobody has the wheel";
        }
    }
    HideBusFromRoadside(view);

    // Unlike the W held earlier, a brake pressed during the film hands the wheel back. It stays
    // down until the bus stands.
    Input::InjectKey(Key::S, true);
    Await("the player has the wheel", 1, [] { return !IsFilmed(); });
    EXPECT_FALSE(driver.HasWheel());
    EXPECT_EQ(GetView(), before);
    Await("the bus stands", 20, [] { return Bus().GetCurrentSpeed() < 1.0f; });
    Input::InjectKey(Key::S, false);
    Wait(3);
    EXPECT_TRUE(Sees("km/h"));
    EXPECT_LT(Bus().GetCurrentSpeed(), 2.0f) << "nobody drives on";

    // Each touch must end the film by itself, and only after three seconds in which nothing else
    // did.
    const std::map<std::string, std::function<void()>> touches{{"steers", [] { Input::InjectKey(Key::A, true); }},
                                                               {"taps", [] { Input::InjectTap({300, 300}); }}};
    for (const auto& [name, touch] : touches) {
        SCOPED_TRACE("the player " + name);
        PressKey(Key::Y);
        EXPECT_TRUE(IsFilmed());
        Wait(3);
        EXPECT_TRUE(IsFilmed()) << "it ends by itself";
        touch();
        Await("the player has the wheel", 1, [] { return !IsFilmed(); });
        EXPECT_FALSE(driver.HasWheel());
        // Does nothing after the tap, but after steering the key would otherwise still be down
        // when the next film starts.
        Input::InjectKey(Key::A, false);
        Wait();
    }
    // The key goes down before the film and comes up during it. Letting go is a change of input
    // too, but must not count as taking the wheel.
    Input::InjectKey(Key::A, true);
    Wait(0.3);
    PressKey(Key::Y);
    Wait(0.3);
    Input::InjectKey(Key::A, false);
    Wait(2);
    EXPECT_TRUE(IsFilmed()) << "he only lets go of the wheel";

    Input::InjectTap({300, 300});
    Await("the player has the wheel", 1, [] { return !IsFilmed(); });
    // Here the brake is down before Y is pressed, so it must neither end the film nor hold the
    // bus, whereas a brake pressed during the film does both.
    Input::InjectKey(Key::S, true);
    Await("the bus stands", 20, [] { return Bus().GetCurrentSpeed() < 1.0f; });
    PressKey(Key::Y);
    Await("it drives on, though his foot is still on the brake", 30, [] { return Bus().GetCurrentSpeed() > 15.0f; });
    EXPECT_TRUE(IsFilmed());
    Input::InjectKey(Key::S, false);
    EXPECT_EQ(log.CountErrors(), 0);
}

// Nobody looks at the thermometer then.
TEST_F(Cinematic, ItsPassengersStayCoolAndNobodyFreezes) {
    StartGame();
    // Bought before the job is taken, so that the ride begins with a bus that has it.
    garage::GarageSaveData::SetAmenityAsBought(BuyBusAndOffice(), vehicle::AmenityType::AC);
    TakeJob();
    Boot();
    StartEngine();
    Board(gameflow::RideDriver::TakeWheel());
    Wait(5);
    gameflow::RideDriver::TakeWheel().GiveBack();
    PressKey(Key::Y);
    ASSERT_TRUE(IsFilmed());
    const gameflow::CabinSystem& cabin = *Ride().cabin;
    // Sets the opposite state first, so that the second call is a real change whatever the state
    // was before.
    const auto begin = [&](float outside, float inside, bool isCooled) { // °C
        cabin.climate->Initialize(vehicle::Weather::Summer, outside, inside);
        cabin.amenities->SetAmenityState(vehicle::AmenityType::AC, !isCooled); // which tells the climate
        cabin.amenities->SetAmenityState(vehicle::AmenityType::AC, isCooled);
    };
    // Hot outside, warm inside and switched off: with no key pressed, the cooling has to come on
    // by itself. The second case starts cooler and switched on, and expects the reverse.
    begin(38.0f, 27.8f, false);
    Await("it is switched on", 20, [&] { return cabin.airConditioning->IsACOn(); });
    begin(30.0f, 24.5f, true);
    Await("and off again", 20, [&] { return !cabin.airConditioning->IsACOn(); });
}

// A crate falls onto the roof.
TEST_F(Cinematic, ACrashShakesThePictureUntilItComesToRest) {
    StartGame();
    TakeJob();
    Boot();
    StartEngine();
    Wait(3);
    // The widest step of the eye against the bus from one frame to the next, metres.
    const auto measure = [](double seconds) {
        // Measured in the space of the bus, so its own driving and turning drop out and only the
        // movement of the camera against it is left.
        const SceneObject& bus = Bus().GetObject();
        float widest = 0.0f;
        Vector3 last;
        World::StepFor(seconds, [&] {
            const Vector3 eye = bus.InverseTransformPoint(Camera::GetMain()->GetObject().GetPosition());
            // A zero vector means there is no earlier frame, so the first one only sets the start.
            // An eye going from a height of 1.50 to 1.53 gives a step of 0.03, too much for a calm
            // picture and too little for a shaken one.
            widest = last.Length() > 0.0f ? std::max(widest, Distance(last, eye)) : widest;
            last = eye;
            return false;
        });
        return widest;
    };
    const float calm = measure(1);
    SceneObject& crate = SceneObject::Create("Crate");
    // Falling about 9 metres takes some 1.4 seconds under normal gravity, so the impact lies well
    // within the 2.5 seconds measured.
    crate.SetPosition(Bus().GetObject().TransformPoint({0, 9, 0}));
    crate.AddComponent<BoxCollider>().SetBox({}, {2, 1, 2});
    crate.AddComponent<Body>().mass = 500;
    const float shaken = measure(2.5);
    // Taken away before the pause, so that the last measurement sees the bus without the load on
    // its roof.
    crate.Destroy();
    Wait(4);
    const float after = measure(1);
    EXPECT_LT(calm, 0.005f);
    EXPECT_GT(shaken, 0.05f); // the bus on its springs alone makes half of that
    EXPECT_LT(after, 0.005f);
}

} // namespace
} // namespace rides
