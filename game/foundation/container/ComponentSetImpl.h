#pragma once
// ComponentSetImpl: collects the services of a scene before the container is made from them.
//
//   ComponentSetImpl services;
//   services.RegisterSingleton(this).RegisterSingleton(garageInfo.Get());
//   services.RegisterInterface<ICurrencyResolver, MainMenuController>();
//   Container = std::make_unique<ContainerImpl>(services.TakeComponents(), services.TakeInternalComponents(),
//                                               services.TakeInterfaces());

#include "engine/core/Object.h"
#include "game/foundation/container/TypeId.h"

#include <functional>
#include <map>
#include <memory>
#include <utility>

namespace foundation {

class ContainerImpl;

// A service that the container makes when it is first asked for, and owns.
struct InternalComponentData {
    std::uint32_t Size = 0; // bytes, for the log
    std::function<std::unique_ptr<engine::Object>(ContainerImpl&)> Constructor;
    std::function<void(engine::Object&)> Destructor; // may be empty; called before the object is deleted
};

class ComponentSetImpl {
public:
    // Of services of the same type the last one counts. Throws std::invalid_argument for a missing one.
    template <class T>
    ComponentSetImpl& RegisterSingleton(T* instance) {
        AddServiceInfo(TypeId::Create<T>(), instance);
        return *this;
    }

    // Whoever asks for the interface gets the service of the type `Implementation`.
    template <class Interface, class Implementation>
    ComponentSetImpl& RegisterInterface() {
        static_assert(std::is_base_of_v<Interface, Implementation>);
        _interfaces.insert_or_assign(TypeId::Create<Interface>(), TypeId::Create<Implementation>());
        return *this;
    }

    void AddServiceInfo(TypeId id, engine::Ref<engine::Object> componentPtr);

    // These services belong to someone else.
    using Components = std::map<TypeId, engine::Ref<engine::Object>>;
    using InternalComponents = std::map<TypeId, InternalComponentData>;
    using Interfaces = std::map<TypeId, TypeId>;

    // Each leaves the set without them.
    Components TakeComponents() { return std::exchange(_components, {}); }
    InternalComponents TakeInternalComponents() { return std::exchange(_internalComponents, {}); }
    Interfaces TakeInterfaces() { return std::exchange(_interfaces, {}); }

private:
    Components _components;
    InternalComponents _internalComponents;
    Interfaces _interfaces;
};

} // namespace foundation
