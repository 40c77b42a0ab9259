#include "game/devtools/sounds/SoundTour.h"

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/cameras/SimViewId.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/sounds/AudioListenerAnchor.h"
#include "game/vehicle/sounds/AudioManager.h"
#include "game/vehicle/sounds/EngineClips.h"
#include "game/vehicle/sounds/EngineSoundBridge.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <stdexcept>

using namespace engine;

namespace devtools {

namespace {

// Feet and hands that do as they are told.
class TourDriver : public VehicleInputProvider {
    COMPONENT(TourDriver, VehicleInputProvider)

public:
    float throttle = 0.0f;
    float brake = 0.0f;
    float wantedSpeed = 0.0f; // km/h, kept with the throttle when above 0
    bool isHornPressed = false;
    bool isBlinkerAsked = false;
    FIELDS(throttle, brake, wantedSpeed, isHornPressed, isBlinkerAsked)

    float GetThrottle() override {
        if (wantedSpeed <= 0.0f) {
            return throttle;
        }
        const float speed = GetComponent<VehicleController>()->GetSpeed() * 3.6f;
        _held = Clamp01(_held + (wantedSpeed - speed) * 0.002f);
        return Clamp01(_held + (wantedSpeed - speed) * 0.05f);
    }
    float GetBrake() override { return brake; }
    bool GetHorn() override { return isHornPressed; }
    bool GetRightBlinker() override { return std::exchange(isBlinkerAsked, false); }

private:
    void EachFrame() {
        if (Time::GetUnscaledNow() < _nextLine) {
            return;
        }
        _nextLine = Time::GetUnscaledNow() + 0.1;
        const VehicleController& bus = *GetComponent<VehicleController>();
        std::printf("{\"at\": %.2f, \"rpm\": %.0f, \"load\": %.2f, \"gear\": %d}\n", Time::GetUnscaledNow(),
                    static_cast<double>(bus.engine.GetRpm()), static_cast<double>(bus.engine.GetLoad()),
                    bus.transmission.GetGear());
    }

    float _held = 0.2f;
    double _nextLine = 0.0;
};

COMPONENT_CODE(TourDriver)

void Say(const char* what, const VehicleController& bus) {
    std::printf("{\"at\": %.2f, \"what\": \"%s\", \"rpm\": %.0f, \"kmh\": %.1f}\n", Time::GetUnscaledNow(), what,
                static_cast<double>(bus.engine.GetRpm()), static_cast<double>(bus.GetSpeed() * 3.6f));
    std::fflush(stdout);
}

Task<> Tour(std::string view) {
    co_await Until([] { return !!Scenes::FindFirst<vehicle::PlayerVehicleManager>(); });
    co_await Seconds(0.5);
    if (std::string output; !view.empty() && !Console::Run("camera.view " + view, output)) {
        throw std::invalid_argument(output);
    }
    const Ref<vehicle::PlayerVehicleManager> manager = Scenes::FindFirst<vehicle::PlayerVehicleManager>();
    VehicleController& bus = *manager->GetComponent<VehicleController>();
    bus.engine.Stop(); // its starter is to be heard
    bus.GetComponent<Body>()->Teleport(bus.GetObject().GetPosition() + Vector3{-60, 0, 0},
                                       bus.GetObject().GetRotation()); // beside ramp and walls
    // Heard as in a ride.
    vehicle::AudioListenerAnchor::Install(&Camera::GetMain()->GetObject(), &bus.GetObject());
    const auto known = FromText<cameras::SimViewId>(view);
    bus.GetObject().AddComponent<vehicle::AudioManager>().SetCabinView(known && cameras::IsInside(*known));
    co_await Seconds(1);
    std::printf("{\"cylinders\": %d}\n",
                vehicle::EngineClips::CountCylinders(bus.GetComponent<vehicle::EngineSoundBridge>()->GetKind()));
    TourDriver& driver = bus.GetObject().AddComponent<TourDriver>();
    Say("Starter", bus);
    bus.engine.Start();
    co_await Seconds(3);
    Say("Idle", bus);
    co_await Seconds(4);
    Say("Pulling away", bus);
    driver.throttle = 1.0f;
    co_await Seconds(8);
    Say("Accelerating", bus);
    co_await Until([&bus] { return bus.GetSpeed() * 3.6f > 58.0f; });
    Say("Steady", bus);
    driver.wantedSpeed = 60.0f;
    co_await Seconds(5);
    Say("Horn", bus);
    driver.isHornPressed = true;
    co_await Seconds(1.2);
    driver.isHornPressed = false;
    co_await Seconds(1);
    Say("Coasting", bus);
    driver.wantedSpeed = driver.throttle = 0.0f;
    co_await Seconds(3);
    Say("Braking", bus);
    driver.brake = 0.45f;
    co_await Until([&bus] { return bus.GetSpeed() < 0.3f; });
    co_await Seconds(1);
    Say("Brake released", bus);
    driver.brake = 0.0f;
    co_await Seconds(2);
    Say("Indicator", bus);
    driver.isBlinkerAsked = true;
    co_await Seconds(3);
    driver.isBlinkerAsked = true;
    co_await Seconds(0.5);
    Say("Door opens", bus);
    const Ref<vehicle::BusController> doors = bus.GetComponent<vehicle::BusController>();
    doors->OnDoorOpened();
    co_await Seconds(2.5);
    Say("Door closes", bus);
    doors->OnDoorClosed();
    co_await Seconds(2.5);
    Say("Engine stops", bus);
    bus.engine.Stop();
    co_await Seconds(3);
    Say("End", bus);
    World::Quit();
}

std::string Save(const std::vector<std::string>& words) {
    if (words.empty()) {
        throw std::invalid_argument("needs a folder.");
    }
    const std::filesystem::path folder = words.front();
    const std::string only = Join({words.begin() + 1, words.end()}, " ");
    std::filesystem::create_directories(folder);
    int count = 0;
    for (const std::string& path : Resources::GetPaths("")) {
        const bool isSound =
            path.starts_with("Sounds/") || path.starts_with("VehicleAudio/") || path.starts_with("Music/");
        if (!isSound || (!only.empty() && path != only)) {
            continue;
        }
        const Ref<AudioClip> clip = Resources::Load<AudioClip>(path);
        if (!clip) {
            continue;
        }
        std::string name = path;
        std::ranges::replace(name, '/', '-');
        std::ofstream file(folder / (name + ".wav"), std::ios::binary);
        file << AudioClip::EncodeWav(clip->ReadSamples(), clip->GetChannels(), clip->GetRate());
        ++count;
    }
    return std::to_string(count) + " sounds saved.";
}

} // namespace

void AddSoundCommands() {
    Console::Add("sound.tour", "[VIEW]: somebody drives the bus by the clock, and says when he does what",
                 [](const auto& words) {
                     Tour(Join(words, " "));
                     return std::string();
                 });
    Console::Add("sound.memory", "how much all sounds take that were made, with the mixer's copies", [](const auto&) {
        return Format("{0:F1} MB", static_cast<double>(AudioClip::GetBytesInUse()) / 1e6);
    });
    Console::Add("sound.save", "FOLDER [PATH]: writes every sound that a program made, or one, as a WAV file", Save);
}

} // namespace devtools
