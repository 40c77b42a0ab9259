#pragma once
// Field lists: a class names its fields once, and saving, loading, cloning and checking all follow that list.
//
//   struct Stop {
//       int id = 0;
//       std::string name;
//       RECORD(Stop, id, name)                  // a plain record
//   };
//   class Door : public Component {
//       COMPONENT(Door, Component)
//   public:
//       float openTime = 0.25f;
//       std::vector<Stop> stops;
//       FIELDS(openTime, stops)                 // directly below the members; also for data assets
//   };
//
// A self-saving asset also says which of its fields go into its save file:   SAVED_FIELDS(level, experience)
//
// A field may be a number, bool, string, named enumeration, record, Ref, Event, or a vector, array, map, optional or
// shared_ptr of these. A member left out of the list is neither cloned nor saved.

#include "engine/core/EachArgument.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Object.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

GAME_ENUM(ValueKind, std::uint8_t, Bool, Int, Float, Text, Enum, Record, List, Array, Map, Optional, Shared, Reference,
          Event)

struct RecordInfo;

// Describes one C++ type for code that handles every type alike. One constant table a type.
struct ValueInfo {
    ValueKind kind;
    std::uint32_t size = 0; // bytes, of numbers and enumerations
    bool isSigned = false;  // whole numbers and enumerations

    const ValueInfo* element = nullptr;         // of lists, arrays, maps, optional values and shared records
    const ValueInfo* key = nullptr;             // of maps
    const RecordInfo& (*record)() = nullptr;    // of records
    const EnumInfo& (*enumeration)() = nullptr; // of enumerations
    // Of records that can be written as a text as well, like a colour: those with a static TryParse(text, record).
    bool (*parse)(std::string_view text, void* record) = nullptr;

    // Of containers; optional and shared values count as lists of none or one.
    std::size_t (*getCount)(const void* container) = nullptr;
    void (*resize)(void* container, std::size_t count) = nullptr; // starts anew with default values; not for maps
    void* (*getElement)(void* container, std::size_t index) = nullptr;

    // Of maps: in the order of their keys.
    void (*visitMap)(const void* map, const std::function<void(const void* key, const void* value)>& visit) = nullptr;
    void* (*addToMap)(void* map, const void* key) = nullptr;
    void* (*makeKey)() = nullptr;
    void (*destroyKey)(void* key) = nullptr;

    // Of shared values and references: makes `target` the same as `source`.
    void (*assign)(void* target, const void* source) = nullptr;

    // Of references.
    ObjectId (*getId)(const void* reference) = nullptr;
    // Points the reference at `object`; false when that is of another type.
    bool (*setObject)(void* reference, Object* object) = nullptr;
    // Points the reference at the counterpart of its target, which has this id and lies `shift` bytes further on.
    void (*redirect)(void* reference, std::ptrdiff_t shift, ObjectId id) = nullptr;
};

struct Field {
    std::string_view name;
    const ValueInfo* type;
    std::uint32_t offset; // from the start of the class that lists it

    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
    void* In(void* record) const { return static_cast<char*>(record) + offset; }
};

struct RecordInfo {
    std::string_view name;
    const RecordInfo* base = nullptr;
    std::ptrdiff_t shift = 0; // from the address of the outermost base to that of this class
    const Field* fields = nullptr;
    std::size_t fieldCount = 0;
    const Field* savedFields = nullptr; // those named by SAVED_FIELDS
    std::size_t savedFieldCount = 0;

    const Field* begin() const { return fields; }
    const Field* end() const { return fields + fieldCount; }

    // Also in base classes.
    bool HasField(std::string_view fieldName) const {
        return std::any_of(begin(), end(), [&](const Field& field) { return field.name == fieldName; }) ||
               (base && base->HasField(fieldName));
    }

    // Visits all fields, those of base classes first. `object` is the address of the outermost base.
    template <class Visit>
    void VisitFields(void* object, Visit&& visit) const {
        if (base) {
            base->VisitFields(object, visit);
        }
        for (const Field& field : *this) {
            visit(field, field.In(static_cast<void*>(static_cast<char*>(object) + shift)));
        }
    }
};

// Calls `visit` with the id of every object that the fields refer to, also in nested records and containers.
void VisitReferences(const RecordInfo& info, const void* object, const std::function<void(ObjectId)>& visit);

// The objects of a tree that is being cloned, and those that take their places in the clone.
struct Counterpart {
    Object* object = nullptr;
    std::ptrdiff_t shift = 0; // from the original's address to that of `object`
};

using Counterparts = std::unordered_map<ObjectId, Counterpart>;

// Copies every field. References to an original are pointed at its counterpart, all others stay.
void CopyFields(const RecordInfo& info, const void* source, void* target, const Counterparts& counterparts);

template <class T>
concept HasRecordInfo = requires { T::GetRecordInfo(); };

template <class T>
struct ValueInfoOf;

template <class T>
inline constexpr ValueInfo valueInfo = ValueInfoOf<T>::Make();

template <class T>
struct ValueInfoOf {
    static constexpr ValueInfo Make() {
        ValueInfo info{};
        if constexpr (std::is_same_v<T, bool>) {
            info.kind = ValueKind::Bool;
        } else if constexpr (std::is_floating_point_v<T>) {
            info.kind = ValueKind::Float;
        } else if constexpr (std::is_enum_v<T>) {
            static_assert(NamedEnum<T>, "this enumeration has no names: declare it with GAME_ENUM");
            info.kind = ValueKind::Enum;
            info.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
            if constexpr (NamedEnum<T>) {
                info.enumeration = []() -> const EnumInfo& { return EnumInfoOf(T{}); };
            }
        } else if constexpr (std::is_integral_v<T>) {
            info.kind = ValueKind::Int;
            info.isSigned = std::is_signed_v<T>;
        } else {
            static_assert(!std::is_pointer_v<T>, "a raw pointer can't be a field: use a Ref");
            static_assert(std::is_pointer_v<T> || HasRecordInfo<T>,
                          "this type can't be a field: give it a RECORD list, or leave it out");
            info.kind = ValueKind::Record;
            if constexpr (HasRecordInfo<T>) {
                info.record = &T::GetRecordInfo;
            }
            if constexpr (requires(T& record) { T::TryParse(std::string_view(), record); }) {
                info.parse = [](std::string_view text, void* record) {
                    return T::TryParse(text, *static_cast<T*>(record));
                };
            }
        }
        info.size = sizeof(T);
        return info;
    }
};

template <>
struct ValueInfoOf<std::string> {
    static constexpr ValueInfo Make() { return {.kind = ValueKind::Text}; }
};

template <class E>
struct ValueInfoOf<std::vector<E>> {
    using List = std::vector<E>;

    static constexpr ValueInfo Make() {
        static_assert(!std::is_same_v<E, bool>, "a vector of bool has no elements to point at: use std::uint8_t");
        return {
            .kind = ValueKind::List,
            .element = &valueInfo<E>,
            .getCount = [](const void* list) { return static_cast<const List*>(list)->size(); },
            .resize =
                [](void* list, std::size_t count) {
                    static_cast<List*>(list)->clear();
                    static_cast<List*>(list)->resize(count);
                },
            .getElement = [](void* list, std::size_t index) -> void* { return &(*static_cast<List*>(list))[index]; }};
    }
};

template <class E, std::size_t N>
struct ValueInfoOf<std::array<E, N>> {
    static constexpr ValueInfo Make() {
        return {.kind = ValueKind::Array,
                .element = &valueInfo<E>,
                .getCount = [](const void*) { return N; },
                .getElement = [](void* array, std::size_t index) -> void* {
                    return &(*static_cast<std::array<E, N>*>(array))[index];
                }};
    }
};

template <class E>
struct ValueInfoOf<std::optional<E>> {
    using Value = std::optional<E>;

    static constexpr ValueInfo Make() {
        return {
            .kind = ValueKind::Optional,
            .element = &valueInfo<E>,
            .getCount = [](const void* value) -> std::size_t { return static_cast<const Value*>(value)->has_value(); },
            .resize =
                [](void* value, std::size_t count) {
                    static_cast<Value*>(value)->reset();
                    if (count > 0) {
                        static_cast<Value*>(value)->emplace();
                    }
                },
            .getElement = [](void* value, std::size_t) -> void* { return &**static_cast<Value*>(value); }};
    }
};

template <class T>
inline constexpr bool isList = false;
template <class E>
inline constexpr bool isList<std::vector<E>> = true;

// Shared records and lists are written out; shared meshes, textures and other things are only handed on.
template <class E>
struct ValueInfoOf<std::shared_ptr<E>> {
    using Value = std::shared_ptr<E>;

    static constexpr ValueInfo Make() {
        ValueInfo info{
            .kind = ValueKind::Shared,
            .getCount = [](const void* value) -> std::size_t { return *static_cast<const Value*>(value) != nullptr; },
            .assign = [](void* target,
                         const void* source) { *static_cast<Value*>(target) = *static_cast<const Value*>(source); }};
        if constexpr ((HasRecordInfo<E> || isList<E>) && !std::is_const_v<E>) {
            info.element = &valueInfo<E>;
            info.resize = [](void* value, std::size_t count) {
                *static_cast<Value*>(value) = count > 0 ? std::make_shared<E>() : nullptr;
            };
            info.getElement = [](void* value, std::size_t) -> void* { return static_cast<Value*>(value)->get(); };
        }
        return info;
    }
};

template <class K, class E>
struct ValueInfoOf<std::map<K, E>> {
    using Map = std::map<K, E>;

    static constexpr ValueInfo Make() {
        return {.kind = ValueKind::Map,
                .element = &valueInfo<E>,
                .key = &valueInfo<K>,
                .getCount = [](const void* map) { return static_cast<const Map*>(map)->size(); },
                .resize = [](void* map, std::size_t) { static_cast<Map*>(map)->clear(); },
                .visitMap =
                    [](const void* map, const std::function<void(const void*, const void*)>& visit) {
                        for (const auto& [key, value] : *static_cast<const Map*>(map)) {
                            visit(&key, &value);
                        }
                    },
                .addToMap = [](void* map, const void* key) -> void* {
                    return &(*static_cast<Map*>(map))[*static_cast<const K*>(key)];
                },
                .makeKey = []() -> void* { return new K(); },
                .destroyKey = [](void* key) { delete static_cast<K*>(key); }};
    }
};

template <class T>
struct ValueInfoOf<Ref<T>> {
    static constexpr ValueInfo Make() {
        return {
            .kind = ValueKind::Reference,
            .assign = [](void* target,
                         const void* source) { *static_cast<Ref<T>*>(target) = *static_cast<const Ref<T>*>(source); },
            .getId = [](const void* reference) { return static_cast<const Ref<T>*>(reference)->GetId(); },
            .setObject =
                [](void* reference, Object* object) {
                    static_assert(sizeof(T) > 0, "include the header of what this Ref field refers to");
                    T* target = dynamic_cast<T*>(object);
                    *static_cast<Ref<T>*>(reference) = target ? Ref<T>(target, object->GetId()) : Ref<T>();
                    return target != nullptr || object == nullptr;
                },
            .redirect =
                [](void* reference, std::ptrdiff_t shift, ObjectId id) {
                    Ref<T>& ref = *static_cast<Ref<T>*>(reference);
                    T* target = ref.Get();
                    ref = Ref<T>(reinterpret_cast<T*>(reinterpret_cast<std::uintptr_t>(target) + shift), id);
                }};
    }
};

template <class... Args>
struct ValueInfoOf<Event<Args...>> {
    static constexpr ValueInfo Make() { return {.kind = ValueKind::Event}; }
};

} // namespace engine

#define ENGINE_FIELD(name)                                                                                             \
    ::engine::Field{#name, &::engine::valueInfo<decltype(Self_::name)>, __builtin_offsetof(Self_, name)},

// A template, so that files which only include the header don't pay for the table.
#define ENGINE_FIELD_TABLE(GetTable, ...)                                                                              \
    template <class Self_>                                                                                             \
    static std::pair<const ::engine::Field*, std::size_t> GetTable() {                                                 \
        static constexpr ::engine::Field fields[] = {ENGINE_EACH(ENGINE_FIELD, __VA_ARGS__)};                          \
        return {fields, sizeof fields / sizeof fields[0]};                                                             \
    }

#define RECORD(Class, ...)                                                                                             \
    ENGINE_FIELD_TABLE(GetFieldTable_, __VA_ARGS__)                                                                    \
    template <class Self_ = Class>                                                                                     \
    static const ::engine::RecordInfo& GetRecordInfo() {                                                               \
        static const auto table = GetFieldTable_<Self_>();                                                             \
        static const ::engine::RecordInfo info{#Class, nullptr, 0, table.first, table.second, nullptr, 0};             \
        return info;                                                                                                   \
    }

#define FIELDS(...)                                                                                                    \
    using FieldsOwner_ = Self;                                                                                         \
    ENGINE_FIELD_TABLE(GetFieldTable_, __VA_ARGS__)

#define SAVED_FIELDS(...) ENGINE_FIELD_TABLE(GetSavedFieldTable_, __VA_ARGS__)
