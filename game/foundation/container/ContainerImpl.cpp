#include "game/foundation/container/ContainerImpl.h"

#include "game/foundation/logging/GameDebug.h"

#include <stdexcept>

namespace foundation {

using engine::Object;
using engine::Ref;

void ComponentSetImpl::AddServiceInfo(TypeId id, Ref<Object> componentPtr) {
    if (!componentPtr) {
        throw std::invalid_argument("the service " + id.ToString() + " is missing");
    }
    _components.insert_or_assign(id, componentPtr);
}

ContainerImpl::ContainerImpl(Components components, InternalComponents internalComponents, Interfaces interfaces) {
    if (_instance) {
        GameDebug::LogError("[ContainerImpl] there is a container already; the new one stays empty");
        return;
    }
    _components = std::move(components);
    _internalComponents = std::move(internalComponents);
    _interfaces = std::move(interfaces);
    _instance = this;

    std::uint32_t size = 0;
    for (const auto& [id, component] : _internalComponents) {
        size += component.Size;
    }
    GameDebug::Log("DI Container Instance Created " + std::to_string(_components.size()) + " " +
                   std::to_string(_internalComponents.size()) + " " + std::to_string(size));
}

Ref<Object> ContainerImpl::Resolve(TypeId typeId) {
    const TypeId id = GetImplementationId(typeId);
    if (const auto found = _components.find(id); found != _components.end()) {
        return found->second;
    }
    const auto internal = _internalComponents.find(id);
    if (internal == _internalComponents.end()) {
        throw std::logic_error("Component of type " + id.ToString() + " is not registered.");
    }
    std::unique_ptr<Object>& made = _internalComponentCache[id];
    if (!made) {
        made = internal->second.Constructor(*this);
    }
    return made.get();
}

bool ContainerImpl::IsRegistered(TypeId typeId) const {
    const TypeId id = GetImplementationId(typeId);
    return _components.contains(id) || _internalComponents.contains(id);
}

TypeId ContainerImpl::GetImplementationId(TypeId interfaceId) const {
    const auto found = _interfaces.find(interfaceId);
    return found == _interfaces.end() ? interfaceId : found->second;
}

void ContainerImpl::Dispose() {
    if (_instance.Get() == this) {
        _instance = nullptr;
    }
    if (std::exchange(_disposed, true)) {
        return;
    }
    for (const auto& [id, made] : _internalComponentCache) {
        const auto& destructor = _internalComponents.at(id).Destructor;
        try {
            if (made && destructor) {
                destructor(*made);
            }
        } catch (...) { // the others still have to go
            GameDebug::LogException();
        }
    }
    _internalComponentCache.clear();
}

} // namespace foundation
