#include "engine/core/Fields.h"

#include <cstring>

namespace engine {

namespace {

void VisitValue(const ValueInfo& type, const void* value, const std::function<void(ObjectId)>& visit) {
    switch (type.kind) {
    case ValueKind::Reference:
        visit(type.getId(value));
        break;
    case ValueKind::Record:
        VisitReferences(type.record(), value, visit);
        break;
    case ValueKind::List:
    case ValueKind::Array:
    case ValueKind::Optional:
    case ValueKind::Shared:
        if (!type.element) {
            break;
        }
        for (std::size_t i = 0; i < type.getCount(value); ++i) {
            VisitValue(*type.element, type.getElement(const_cast<void*>(value), i), visit);
        }
        break;
    case ValueKind::Map:
        type.visitMap(value, [&](const void*, const void* element) { VisitValue(*type.element, element, visit); });
        break;
    default:
        break;
    }
}

void CopyValue(const ValueInfo& type, const void* source, void* target, const Counterparts& counterparts) {
    switch (type.kind) {
    case ValueKind::Bool:
    case ValueKind::Int:
    case ValueKind::Float:
    case ValueKind::Enum:
        std::memcpy(target, source, type.size);
        break;
    case ValueKind::Text:
        *static_cast<std::string*>(target) = *static_cast<const std::string*>(source);
        break;
    case ValueKind::Record:
        CopyFields(type.record(), source, target, counterparts);
        break;
    case ValueKind::List:
    case ValueKind::Optional:
        type.resize(target, type.getCount(source));
        [[fallthrough]];
    case ValueKind::Array:
        for (std::size_t i = 0; i < type.getCount(source); ++i) {
            CopyValue(*type.element, type.getElement(const_cast<void*>(source), i), type.getElement(target, i),
                      counterparts);
        }
        break;
    case ValueKind::Map:
        type.resize(target, 0);
        type.visitMap(source, [&](const void* key, const void* element) {
            CopyValue(*type.element, element, type.addToMap(target, key), counterparts);
        });
        break;
    case ValueKind::Shared:
        type.assign(target, source);
        break;
    case ValueKind::Reference: {
        type.assign(target, source);
        const auto counterpart = counterparts.find(type.getId(source));
        if (counterpart != counterparts.end()) {
            type.redirect(target, counterpart->second.shift, counterpart->second.object->GetId());
        }
        break;
    }
    case ValueKind::Event: {
        auto& listeners = *static_cast<detail::ListenerList*>(target);
        listeners.CopyAuthored(*static_cast<const detail::ListenerList*>(source), [&](ObjectId id) -> Object* {
            const auto counterpart = counterparts.find(id);
            return counterpart == counterparts.end() ? nullptr : counterpart->second.object;
        });
        break;
    }
    }
}

} // namespace

void VisitReferences(const RecordInfo& info, const void* object, const std::function<void(ObjectId)>& visit) {
    info.VisitFields(const_cast<void*>(object),
                     [&](const Field& field, const void* value) { VisitValue(*field.type, value, visit); });
}

void CopyFields(const RecordInfo& info, const void* source, void* target, const Counterparts& counterparts) {
    const std::ptrdiff_t distance = static_cast<const char*>(source) - static_cast<const char*>(target);
    info.VisitFields(target, [&](const Field& field, void* value) {
        CopyValue(*field.type, static_cast<const char*>(value) + distance, value, counterparts);
    });
}

} // namespace engine
