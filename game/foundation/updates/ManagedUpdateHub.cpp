#include "game/foundation/updates/ManagedUpdateHub.h"

#include "engine/World.h"
#include "engine/core/Guarded.h"
#include "engine/core/Log.h"
#include "engine/core/Profiler.h"
#include "engine/core/Time.h"
#include "engine/core/TypeName.h"
#include "game/foundation/PersistentService.h"

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <typeindex>

namespace foundation {

using namespace engine;

COMPONENT_CODE(ManagedUpdateHub)

Ref<ManagedUpdateHub> ManagedUpdateHub::GetInstance() {
    if (!_instance && !World::IsQuitting()) {
        _instance = &MakePersistentService<ManagedUpdateHub>("ManagedUpdateHub");
    }
    return _instance;
}

void ManagedUpdateHub::Register(Ref<IManagedUpdatable> item) {
    if (item && !World::IsQuitting()) {
        GetInstance()->_pendingOps.push_back({item, true});
    }
}

void ManagedUpdateHub::Unregister(Ref<IManagedUpdatable> item) {
    if (item && !World::IsQuitting() && _instance) {
        _instance->_pendingOps.push_back({item, false});
    }
}

ProfilerMarker& ManagedUpdateHub::TypeMarker(const std::type_info& type) {
    static std::map<std::type_index, std::unique_ptr<ProfilerMarker>> markers;
    std::unique_ptr<ProfilerMarker>& marker = markers[type];
    if (!marker) {
        marker = std::make_unique<ProfilerMarker>("Managed." + GetShortTypeName(type));
    }
    return *marker;
}

void ManagedUpdateHub::EachFrame() {
    Sync();
    Tick(_update, Time::GetDelta());
}

void ManagedUpdateHub::EachLateFrame() { Tick(_late, Time::GetDelta()); }

void ManagedUpdateHub::EachPhysicsStep() { Tick(_fixed, Time::physicsStep); }

void ManagedUpdateHub::Sync() {
    if (_pendingOps.empty()) {
        return;
    }
    static ProfilerMarker marker("ManagedUpdateHub.Sync");
    const ProfilerSample sample(marker);
    for (const PendingOp& operation : std::exchange(_pendingOps, {})) {
        if (operation.Add) {
            Guarded("joining the update hub", [&] { Add(operation.Item); });
        } else {
            Remove(operation.Item);
        }
    }
    Sort(_update);
    Sort(_late);
    Sort(_fixed);
}

void ManagedUpdateHub::Add(const Ref<IManagedUpdatable>& item) {
    if (!item) {
        return; // destroyed since it registered
    }
    Pass& pass = Bucket(item->GetUpdateMode());
    if (std::ranges::find(pass.items, item) == pass.items.end()) {
        pass.items.push_back(item);
        pass.isSorted = false;
    }
}

void ManagedUpdateHub::Remove(const Ref<IManagedUpdatable>& item) {
    for (Pass* pass : {&_update, &_late, &_fixed}) {
        std::erase_if(pass->items, [&item](const Ref<IManagedUpdatable>& other) { return other == item; });
    }
}

ManagedUpdateHub::Pass& ManagedUpdateHub::Bucket(UpdateMode mode) {
    switch (mode) {
    case UpdateMode::FixedUpdate:
        return _fixed;
    case UpdateMode::LateUpdate:
        return _late;
    default:
        return _update;
    }
}

void ManagedUpdateHub::Sort(Pass& pass) {
    if (pass.isSorted) {
        return;
    }
    std::vector<std::pair<int, Ref<IManagedUpdatable>>> places;
    for (const Ref<IManagedUpdatable>& item : pass.items) {
        int order = 0;
        Guarded("asking for an update order", [&] { order = item ? item->GetUpdateOrder() : 0; });
        if (item) { // those destroyed without unregistering have no order any more
            places.emplace_back(order, item);
        }
    }
    std::ranges::stable_sort(places, {}, &std::pair<int, Ref<IManagedUpdatable>>::first);
    pass.items.clear();
    for (const auto& [order, item] : places) {
        pass.items.push_back(item);
    }
    pass.isSorted = true;
}

void ManagedUpdateHub::Tick(const Pass& pass, float deltaTime) {
    const bool isProfiling = Profiler::IsEnabled();
    for (const Ref<IManagedUpdatable>& reference : pass.items) {
        IManagedUpdatable* item = reference.Get();
        if (!item) {
            continue; // destroyed without unregistering
        }
        try {
            std::optional<ProfilerSample> sample;
            if (isProfiling) {
                sample.emplace(TypeMarker(typeid(*item)));
            }
            item->ManagedUpdate(deltaTime);
        } catch (...) {
            const Ref<Component> component = reference.As<Component>();
            Log::Exception(component ? component->Describe() : "a managed update", std::current_exception());
        }
    }
}

} // namespace foundation
