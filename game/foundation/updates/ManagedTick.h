#pragma once
// ManagedTick: joins the update hub with a function instead of a component of its own.
//
//   ManagedTick _lateTick{UpdateMode::LateUpdate, [this](float deltaTime) { MoveNeedles(deltaTime); }};

#include "game/foundation/updates/ManagedUpdateHub.h"

#include <functional>

namespace foundation {

class ManagedTick final : public engine::Object, public IManagedUpdatable {
public:
    ManagedTick(UpdateMode mode, std::function<void(float)> tick, int order = 0)
        : _tick(std::move(tick)), _mode(mode), _order(order) {}

    UpdateMode GetUpdateMode() const override { return _mode; }
    int GetUpdateOrder() const override { return _order; }
    void ManagedUpdate(float deltaTime) override { _tick(deltaTime); }

    void Register() { ManagedUpdateHub::Register(this); }
    void Unregister() { ManagedUpdateHub::Unregister(this); }

private:
    std::function<void(float)> _tick;
    UpdateMode _mode;
    int _order;
};

} // namespace foundation
