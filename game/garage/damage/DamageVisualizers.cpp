#include "game/garage/damage/DamageVisualizers.h"

#include "engine/render/SceneLighting.h"
#include "engine/vehicle/VehicleWheel.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace garage {

// --- Engine ---

DV_TruckEngine::DV_TruckEngine(Ref<VehicleController> vehicle, Ref<Particles> smoke)
    : _vehicleController(vehicle), _smoke(smoke) {
    constexpr float _engineLostValue = 0.7f; // share of its power that is left at the end
    if (_vehicleController) {
        _powerModifier = _vehicleController->engine.AddPowerModifier(
            &*_vehicleController, [this] { return 1.0f + _damage * (_engineLostValue - 1.0f); });
    }
}

DV_TruckEngine::~DV_TruckEngine() {
    if (_vehicleController) {
        _vehicleController->engine.RemovePowerModifier(_powerModifier);
    }
}

void DV_TruckEngine::Smoke() {
    constexpr float firstSmoke = 0.15f;
    constexpr Color _normalColor{0.75f, 0.75f, 0.75f, 0.25f};
    constexpr Color _damagedColor{0.03f, 0.03f, 0.03f, 2.5f};
    constexpr Color _lampLitColor{0.34f, 0.32f, 0.31f, 2.5f};
    if (!_smoke || !_vehicleController) {
        return;
    }
    // In the dark nobody would see black smoke: there lamps shine on it.
    const float dark = 1.0f - Clamp01(SceneLighting::Get().sunIntensity / 2.0f);
    const Color damagedColor = Lerp(_damagedColor, _lampLitColor, dark);
    _smoke->color = Lerp(_normalColor, damagedColor, std::min(2.0f * _damage, 1.0f));
    _smoke->rate = 10.0f + 30.0f * _damage;
    if (_damage > firstSmoke && _vehicleController->engine.IsRunning()) {
        _smoke->Play();
    } else {
        _smoke->Stop();
    }
}

// --- Dents ---

void DV_TruckPartModifier::SetDamage(float damage) {
    std::vector<Vector4> dents = _paint->values.GetVectors("_Dents");
    dents.resize(mostDents);
    for (std::size_t i = 0; i < _places.size() && _first + i < mostDents; ++i) {
        const Vector3 place = _places[i];
        // The first dent of a lacquered side is seen at once; others only make it deeper. A touch leaves none.
        constexpr float touch = 0.01f;
        dents[_first + i] = {place.x, place.y, place.z, std::sqrt(std::clamp(damage - touch, 0.0f, 1.0f))};
    }
    const bool isDented = std::ranges::any_of(dents, [](const Vector4& dent) { return dent.w > 0.0f; });
    _paint->values.SetFloat("_Dented", isDented ? 1.0f : 0.0f);
    _paint->values.SetVectors("_Dents", std::move(dents));
}

// --- Gearbox, wheels and panes ---

void DV_TruckGearbox::SetDamage(float damage) {
    if (_vehicleController) {
        _vehicleController->transmission.damage = damage;
    }
}

void DV_TruckWheel::SetDamage(float damage) {
    if (_wheelComponent) {
        _wheelComponent->damage = damage;
    }
}

void DV_TruckWindow::SetDamage(float damage) {
    if (!_meshRenderer) {
        return;
    }
    ShaderValues& own = _meshRenderer->GetOverrides();
    if (damage <= _damageThreshold) {
        own.Remove("_CrackStrength"); // with nothing of its own it is drawn with the others again
        own.Remove("_CrackPlace");
        return;
    }
    const Bounds pane = _meshRenderer->GetLocalBounds();
    own.SetFloat("_CrackStrength", 1.0f);
    own.SetVector("_CrackPlace",
                  pane.center + Vector3{0.3f * pane.extents.x, -0.35f * pane.extents.y, 0.3f * pane.extents.z});
}

} // namespace garage
