// Records as JSON documents, by their field lists.

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"

#include <algorithm>
#include <cstring>

namespace engine {

namespace {

template <class T>
T Load(const void* place) {
    T value;
    std::memcpy(&value, place, sizeof value);
    return value;
}

std::int64_t LoadWhole(const void* place, std::uint32_t size, bool isSigned) {
    switch (size) {
    case 1:
        return isSigned ? Load<std::int8_t>(place) : Load<std::uint8_t>(place);
    case 2:
        return isSigned ? Load<std::int16_t>(place) : Load<std::uint16_t>(place);
    case 4:
        return isSigned ? Load<std::int32_t>(place) : Load<std::uint32_t>(place);
    default:
        return Load<std::int64_t>(place);
    }
}

Json ToJsonValue(const ValueInfo& type, const void* value) {
    void* const container = const_cast<void*>(value);
    switch (type.kind) {
    case ValueKind::Bool:
        return *static_cast<const bool*>(value);
    case ValueKind::Int:
    case ValueKind::Enum:
        return LoadWhole(value, type.size, type.isSigned);
    case ValueKind::Float:
        return type.size == 4 ? static_cast<double>(Load<float>(value)) : Load<double>(value);
    case ValueKind::Text:
        return *static_cast<const std::string*>(value);
    case ValueKind::Record:
        return ToJson(type.record(), value);
    case ValueKind::List:
    case ValueKind::Array: {
        Json::List list;
        for (std::size_t i = 0; i < type.getCount(value); ++i) {
            list.push_back(ToJsonValue(*type.element, type.getElement(container, i)));
        }
        return list;
    }
    case ValueKind::Optional:
    case ValueKind::Shared:
        return type.element && type.getCount(value) > 0 ? ToJsonValue(*type.element, type.getElement(container, 0))
                                                        : Json();
    case ValueKind::Map: {
        Json::Members members;
        type.visitMap(value, [&](const void* key, const void* element) {
            const Json name = ToJsonValue(*type.key, key);
            members.emplace_back(name.IsText() ? name.AsText() : name.Print(), ToJsonValue(*type.element, element));
        });
        return members;
    }
    case ValueKind::Reference: {
        const std::string path = Resources::GetPathOf(type.getId(value));
        return path.empty() ? Json() : Json(path);
    }
    case ValueKind::Event:
        break;
    }
    return {};
}

class FieldReader {
public:
    explicit FieldReader(std::string& error) : _error(error) {}

    bool ReadRecord(const Json& json, const RecordInfo& info, void* object) {
        if (!json.IsObject()) {
            return Fail("an object with members was expected");
        }
        bool isFine = true;
        info.VisitFields(object, [&](const Field& field, void* value) {
            if (isFine && json.Has(field.name)) {
                isFine = ReadIn("." + std::string(field.name), json[field.name], *field.type, value);
            }
        });
        return isFine;
    }

private:
    // A null leaves a value as it is, but for those that can be missing.
    bool ReadValue(const Json& json, const ValueInfo& type, void* value) {
        switch (type.kind) {
        case ValueKind::Bool:
            *static_cast<bool*>(value) = json.AsBool(*static_cast<bool*>(value));
            return json.IsBool() || json.IsNull() || Fail("true or false was expected");
        case ValueKind::Int:
            return json.IsNull() || ReadWhole(json, type, value);
        case ValueKind::Float:
            return ReadReal(json, type, value);
        case ValueKind::Enum:
            return json.IsNull() || ReadEnum(json, type, value);
        case ValueKind::Text:
            *static_cast<std::string*>(value) = json.AsText();
            return json.IsText() || json.IsNull() || Fail("a text was expected");
        case ValueKind::Record:
            return json.IsNull() || ReadRecord(json, type.record(), value);
        case ValueKind::List:
        case ValueKind::Array:
            return json.IsNull() || ReadList(json, type, value);
        case ValueKind::Optional:
        case ValueKind::Shared:
            if (!type.element) {
                return json.IsNull() || Fail("this can't be read from a file");
            }
            type.resize(value, json.IsNull() ? 0 : 1);
            return json.IsNull() || ReadValue(json, *type.element, type.getElement(value, 0));
        case ValueKind::Map:
            return json.IsNull() || ReadMap(json, type, value);
        case ValueKind::Reference:
            return ReadReference(json, type, value);
        case ValueKind::Event:
            return json.IsNull() || Fail("an event can't be read from a file");
        }
        return false;
    }

    bool ReadWhole(const Json& json, const ValueInfo& type, void* value) {
        if (!json.IsNumber()) {
            return Fail("a number was expected");
        }
        const std::int64_t whole = json.AsInteger();
        if (type.size < 8) {
            const int bits = static_cast<int>(type.size * 8) - type.isSigned;
            const std::int64_t highest = (std::int64_t(1) << bits) - 1;
            if (whole > highest || whole < (type.isSigned ? -highest - 1 : 0)) {
                return Fail("the number is out of range");
            }
        }
        std::memcpy(value, &whole, type.size); // the low bytes come first on all machines that we run on
        return true;
    }

    bool ReadReal(const Json& json, const ValueInfo& type, void* value) {
        if (json.IsNull()) {
            return true;
        }
        if (!json.IsNumber()) {
            return Fail("a number was expected");
        }
        const double real = json.AsNumber();
        const auto single = static_cast<float>(real);
        std::memcpy(value, type.size == 4 ? static_cast<const void*>(&single) : &real, type.size);
        return true;
    }

    bool ReadEnum(const Json& json, const ValueInfo& type, void* value) {
        if (!json.IsText()) {
            return ReadWhole(json, type, value);
        }
        const auto member = type.enumeration().Parse(json.AsText());
        if (!member) {
            return Fail("\"" + json.AsText() + "\" is no " + std::string(type.enumeration().name));
        }
        std::memcpy(value, &*member, type.size);
        return true;
    }

    bool ReadList(const Json& json, const ValueInfo& type, void* value) {
        if (!json.IsList()) {
            return Fail("a list was expected");
        }
        const Json::List& list = json.AsList();
        if (type.resize) {
            type.resize(value, list.size());
        } else if (list.size() != type.getCount(value)) {
            return Fail(std::to_string(type.getCount(value)) + " items were expected");
        }
        for (std::size_t i = 0; i < list.size(); ++i) {
            if (!ReadIn("[" + std::to_string(i) + "]", list[i], *type.element, type.getElement(value, i))) {
                return false;
            }
        }
        return true;
    }

    bool ReadMap(const Json& json, const ValueInfo& type, void* value) {
        if (!json.IsObject()) {
            return Fail("an object with members was expected");
        }
        type.resize(value, 0);
        for (const auto& [name, element] : json.AsMembers()) {
            const std::unique_ptr<void, void (*)(void*)> key(type.makeKey(), type.destroyKey);
            Json keyValue = name;
            if (type.key->kind != ValueKind::Text && type.key->kind != ValueKind::Enum) {
                std::string ignored;
                Json::TryParse(name, keyValue, ignored);
            } else if (type.key->kind == ValueKind::Enum && !type.key->enumeration().Parse(name)) {
                std::string ignored;
                Json::TryParse(name, keyValue, ignored);
            }
            if (!ReadIn("[\"" + name + "\"]", keyValue, *type.key, key.get()) ||
                !ReadIn("[\"" + name + "\"]", element, *type.element, type.addToMap(value, key.get()))) {
                return false;
            }
        }
        return true;
    }

    bool ReadReference(const Json& json, const ValueInfo& type, void* value) {
        if (json.IsNull() || json.AsText().empty()) {
            type.setObject(value, nullptr);
            return json.IsNull() || json.IsText() || Fail("a resource's path was expected");
        }
        Object* object = Resources::LoadAny(json.AsText()).Get();
        if (!object) {
            return Fail("there is no resource \"" + json.AsText() + "\"");
        }
        return type.setObject(value, object) || Fail("the resource \"" + json.AsText() + "\" is of another type");
    }

    // Errors name the whole way, as "stops[2].name".
    bool ReadIn(const std::string& step, const Json& json, const ValueInfo& type, void* value) {
        const std::size_t length = _path.size();
        _path += step;
        const bool isFine = ReadValue(json, type, value);
        _path.resize(length);
        return isFine;
    }

    bool Fail(const std::string& reason) {
        const std::string_view path = _path.starts_with('.') ? std::string_view(_path).substr(1) : _path;
        _error = path.empty() ? reason : std::string(path) + ": " + reason;
        return false;
    }

    std::string& _error;
    std::string _path;
};

} // namespace

Json ToJson(const RecordInfo& info, const void* object) {
    Json::Members members;
    info.VisitFields(const_cast<void*>(object), [&members](const Field& field, const void* value) {
        if (field.type->kind != ValueKind::Event) {
            members.emplace_back(std::string(field.name), ToJsonValue(*field.type, value));
        }
    });
    return members;
}

bool FromJson(const Json& json, const RecordInfo& info, void* object, std::string& error) {
    return FieldReader(error).ReadRecord(json, info, object);
}

} // namespace engine
