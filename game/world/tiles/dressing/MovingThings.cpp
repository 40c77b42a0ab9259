#include "game/world/tiles/dressing/MovingThings.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/world/builders/Landmarks.h"

#include <cmath>

namespace world {

using engine::Quaternion;
using engine::SceneObject;
using engine::Time;

COMPONENT_CODE(Rotor)
COMPONENT_CODE(Afloat)
COMPONENT_CODE(TrainRun)

void Rotor::EachFrame() {
    GetObject().SetLocalRotation(GetObject().GetLocalRotation() * Quaternion::Euler(0, 0, speed * Time::GetDelta()));
}

void Afloat::EachFrame() {
    constexpr double pitchSeconds = 4.3, rollSeconds = 3.1;
    const double now = Time::GetNow() + GetObject().GetLocalPosition().x;
    const auto swing = [now](double seconds) { return static_cast<float>(std::sin(2 * engine::pi * now / seconds)); };
    GetObject().SetLocalRotation(Quaternion::Euler(1.2f * swing(pitchSeconds), turn, 3.0f * swing(rollSeconds)));
}

void TrainRun::EachFrame() {
    constexpr float speed = 11.0f, pause = 60.0f; // metres
    _place += speed * Time::GetDelta();
    if (_place > reach + pause) {
        _place = -reach;
    }
    int number = 0;
    for (SceneObject* carriage : GetObject().GetChildren()) {
        const float place = _place - carriageLength * static_cast<float>(number++);
        carriage->SetLocalPosition({place, viaductHeight, 0});
        carriage->SetActive(std::fabs(place) < reach);
    }
}

} // namespace world
