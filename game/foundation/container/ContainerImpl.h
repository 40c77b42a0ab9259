#pragma once
// ContainerImpl: where the menu scene's components find the services that they share.
//
//   _garage = ContainerImpl::GetInstance()->Resolve<GarageInfo>();       // throws when there is none
//   if (ContainerImpl::GetInstance()->IsRegistered<IAlertMenuResolver>()) ...
//
// The scene's root makes it from a ComponentSetImpl and keeps it; outside the menu scene there is none. The services
// stay with whoever registered them.

#include "game/foundation/container/ComponentSetImpl.h"

#include <typeinfo>

namespace foundation {

class ContainerImpl final : public engine::Object {
public:
    using Components = ComponentSetImpl::Components;
    using InternalComponents = ComponentSetImpl::InternalComponents;
    using Interfaces = ComponentSetImpl::Interfaces;

    // Becomes the instance. While another one lives it stays empty, which is logged.
    ContainerImpl(Components components, InternalComponents internalComponents, Interfaces interfaces);
    ~ContainerImpl() override { Dispose(); }

    static engine::Ref<ContainerImpl> GetInstance() { return _instance; }

    // Throws std::logic_error when nothing is registered for T, and std::bad_cast when it isn't one.
    template <class T>
    engine::Ref<T> Resolve() {
        const engine::Ref<engine::Object> service = Resolve(TypeId::Create<T>());
        const engine::Ref<T> resolved = service.As<T>();
        if (service && !resolved) {
            throw std::bad_cast();
        }
        return resolved;
    }

    engine::Ref<engine::Object> Resolve(TypeId typeId);

    template <class T>
    bool IsRegistered() const {
        return IsRegistered(TypeId::Create<T>());
    }

    bool IsRegistered(TypeId typeId) const;

    // The type registered for an interface; the type itself when it is none.
    TypeId GetImplementationId(TypeId interfaceId) const;

    // Gives up being the instance and deletes what the container made itself. Once.
    void Dispose();

private:
    Components _components;
    InternalComponents _internalComponents;
    Interfaces _interfaces;
    std::map<TypeId, std::unique_ptr<engine::Object>> _internalComponentCache;
    bool _disposed = false;

    static inline engine::Ref<ContainerImpl> _instance;
};

} // namespace foundation
