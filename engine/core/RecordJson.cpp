// Records as JSON documents, by their field lists.

#include "engine/core/Json.h"
#include "engine/core/ReferencePaths.h"

#include <cmath>
#include <cstring>
#include <limits>
#include <utility>

namespace engine {

namespace {

// Copies the bytes, since reading through a cast pointer would break the aliasing rules where the
// field has another type, such as an enum.
template <class T>
T Load(const void* place) {
    T value;
    std::memcpy(&value, place, sizeof value);
    return value;
}

// Its name, and its members if they are few: "Gear (Reverse, Neutral, First)".
std::string Describe(const EnumInfo& enumeration) {
    constexpr std::size_t few = 20;
    std::string text(enumeration.name);
    if (enumeration.members.size() <= few) {
        const char* before = " (";
        for (const EnumMember& member : enumeration.members) {
            // The first member takes " (" and leaves ", " for those after it.
            text.append(std::exchange(before, ", ")).append(member.name);
        }
        text += ")";
    }
    return text;
}

// Widens by the field's own size and sign: the byte 0xFF gives -1 when signed and 255 when not.
// Sizes other than 1, 2 and 4 are read as eight bytes.
std::int64_t LoadWhole(const void* place, std::uint32_t size, bool isSigned) {
    switch (size) {
    case 1:
        return isSigned ? Load<std::int8_t>(place) : Load<std::uint8_t>(place);
    case 2:
        return isSigned ? Load<std::int16_t>(place) : Load<std::uint16_t>(place);
    case 4:
        return isSigned ? std::int64_t{Load<std::int32_t>(place)} : std::int64_t{Load<std::uint32_t>(place)};
    default:
        return Load<std::int64_t>(place);
    }
}

// Turns one value into JSON by its kind and calls itself for elements and map keys. An enum is
// written as its number, which ReadEnum takes as well as a name.
Json ToJsonValue(const ValueInfo& type, const void* value) {
    void* const container = const_cast<void*>(value);
    switch (type.kind) {
    case ValueKind::Bool:
        return *static_cast<const bool*>(value);
    case ValueKind::Int:
    case ValueKind::Enum:
        return LoadWhole(value, type.size, type.isSigned);
    case ValueKind::Float:
        return type.size == 4 ? Json(Load<float>(value)) : Json(Load<double>(value));
    case ValueKind::Text:
        return *static_cast<const std::string*>(value);
    case ValueKind::Record:
        return ToJson(type.record(), value);
    case ValueKind::List:
    case ValueKind::Array: {
        Json::List list;
        list.reserve(type.getCount(value));
        for (std::size_t i = 0; i < type.getCount(value); ++i) {
            list.push_back(ToJsonValue(*type.element, type.getElement(container, i)));
        }
        return list;
    }
    case ValueKind::Optional:
    case ValueKind::Shared:
        // A type without an element, or a value that holds nothing, becomes null, and ReadOptional
        // takes null back as nothing held.
        return type.element && type.getCount(value) > 0 ? ToJsonValue(*type.element, type.getElement(container, 0))
                                                        : Json();
    case ValueKind::Map: {
        Json::Members members;
        type.visitMap(value, [&](const void* key, const void* element) {
            const Json name = ToJsonValue(*type.key, key);
            // A member's name has to be a text, so the key 7 is printed as "7". ReadKey turns it
            // back.
            members.emplace_back(name.IsText() ? name.AsText() : name.Print(), ToJsonValue(*type.element, element));
        });
        return members;
    }
    case ValueKind::Reference: {
        // getPath starts out as null and must be set before a record with a reference is written.
        const std::string path = ReferencePaths::getPath(type.getId(value));
        return path.empty() ? Json() : Json(path);
    }
    case ValueKind::Event:
        break;
    }
    return {};
}

// Fills an object's fields from JSON and stops at the first failure. Fail notes the reason at the
// innermost place, then the callers put their steps before the path on the way out. Path and
// reason are not cleared in between, so each document needs a new reader.
class FieldReader {
public:
    explicit FieldReader(UnknownMembers unknown) : _unknown(unknown) {}

    // Goes by the fields, not by the members: a field without a member keeps its value, so
    // defaults set beforehand survive. After a failure the visits still to come do nothing.
    bool ReadRecord(const Json& json, const RecordInfo& info, void* object) {
        if (!json.IsObject()) {
            return Fail("an object with members was expected");
        }
        const Json::Members& members = json.AsMembers();
        std::size_t next = 0; // most documents have their members in the order of the fields
        bool isFine = true;
        info.VisitFields(object, [&](const Field& field, void* value) {
            for (std::size_t i = 0; isFine && i < members.size(); ++i) {
                // Starts behind the last hit and wraps round, so members in field order cost one
                // comparison each. With members a, c, b and fields a, b, c: a is hit at once and
                // `next` is 1; b is found on the second try and `next` is 3; c starts over at
                // index 0 and is found at 1.
                const auto& [name, member] = members[(next + i) % members.size()];
                if (name == field.name) {
                    next += i + 1;
                    isFine = ReadValue(member, *field.type, value) || AddToPath("." + name);
                    return;
                }
            }
        });
        return isFine;
    }

    // The field's whole path and what is wrong with it, as "stops[2].name: a text was expected".
    std::string GetError() const {
        // A step into a field brings its own dot, so a path that begins with one loses it here.
        // The path is empty when the document itself is no object.
        const std::string_view path = _path.starts_with('.') ? std::string_view(_path).substr(1) : _path;
        return path.empty() ? _reason : std::string(path) + ": " + _reason;
    }

private:
    // A null leaves a value as it is, but for those that can be missing.
    bool ReadValue(const Json& json, const ValueInfo& type, void* value) {
        switch (type.kind) {
        case ValueKind::Optional:
        case ValueKind::Shared:
            return ReadOptional(json, type, value);
        case ValueKind::Reference:
            return ReadReference(json, type, value);
        default:
            return json.IsNull() || ReadPresent(json, type, value);
        }
    }

    bool ReadPresent(const Json& json, const ValueInfo& type, void* value) {
        switch (type.kind) {
        case ValueKind::Bool:
            *static_cast<bool*>(value) = json.AsBool(*static_cast<bool*>(value));
            return json.IsBool() || Fail("true or false was expected");
        case ValueKind::Int:
            return ReadWhole(json, type, value);
        case ValueKind::Float:
            return ReadReal(json, type, value);
        case ValueKind::Enum:
            return ReadEnum(json, type, value);
        case ValueKind::Text:
            *static_cast<std::string*>(value) = json.AsText(*static_cast<std::string*>(value));
            return json.IsText() || Fail("a text was expected");
        case ValueKind::Record:
            return ReadNested(json, type, value);
        case ValueKind::List:
        case ValueKind::Array:
            return ReadList(json, type, value);
        case ValueKind::Map:
            return ReadMap(json, type, value);
        // ReadValue has already dealt with Optional, Shared and Reference, so an Event ends up
        // here.
        default:
            return Fail("this can't be read from a file");
        }
    }

    bool ReadWhole(const Json& json, const ValueInfo& type, void* value) {
        const std::int64_t whole = json.AsInteger();
        // 1.5 equals no whole number and fails, while 2.0 equals 2 and passes.
        if (!json.IsNumber() || json.AsNumber() != static_cast<double>(whole)) {
            return Fail("a whole number was expected");
        }
        if (type.size < 8) {
            // The sign costs one bit: a single byte has 7 bits and takes -128..127 when signed, or
            // 8 bits and 0..255 when not. Eight bytes are left out because their limit can't be
            // worked out this way in 64 bits.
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
        double real = json.AsNumber();
        // JSON has no numbers for infinity and NaN, so they come as texts. TryReadEndless puts its
        // result into `real`, which is used below.
        if (!json.IsNumber() && !TryReadEndless(json.AsText(), real)) {
            return Fail("a number was expected");
        }
        const auto single = static_cast<float>(real);
        std::memcpy(value, type.size == 4 ? static_cast<const void*>(&single) : &real, type.size);
        return true;
    }

    static bool TryReadEndless(std::string_view text, double& real) {
        constexpr double infinite = std::numeric_limits<double>::infinity();
        constexpr double none = std::numeric_limits<double>::quiet_NaN();
        real = text == "Infinity" ? infinite : text == "-Infinity" ? -infinite : none;
        // Every other text has set NaN too, so only comparing the text tells a written "NaN" from
        // a wrong word.
        return std::isinf(real) || text == "NaN";
    }

    // A list of names stands for all these flags together.
    bool ReadFlags(const Json& json, const ValueInfo& type, void* value) {
        std::int64_t flags = 0;
        for (const Json& name : json.AsList()) {
            // Zeroed in full width, because ReadEnum fills only the first type.size bytes of it.
            std::int64_t flag = 0;
            // ReadEnum would also take a number or a nested list, which are not allowed inside a
            // list of flags.
            if (!name.IsText()) {
                return Fail("the name of a flag was expected");
            }
            if (!ReadEnum(name, type, &flag)) {
                return false;
            }
            flags |= flag;
        }
        // Reached only when all names were known, so a bad list leaves the old value. Flags 1 and
        // 4 give 5, and an empty list gives 0.
        std::memcpy(value, &flags, type.size);
        return true;
    }

    // Takes a list of flags, a member's name or a number. A number is checked against the range of
    // the type, not against the members.
    bool ReadEnum(const Json& json, const ValueInfo& type, void* value) {
        if (json.IsList()) {
            return ReadFlags(json, type, value);
        }
        if (!json.IsText()) {
            return ReadWhole(json, type, value);
        }
        const auto member = type.enumeration().Parse(json.AsText());
        if (!member) {
            return Fail("\"" + json.AsText() + "\" is no " + Describe(type.enumeration()));
        }
        std::memcpy(value, &*member, type.size);
        return true;
    }

    // A record with a parse function may also be written as one text. Otherwise its fields are
    // read first and unknown members looked for afterwards, so a wrong value is reported before an
    // unknown name.
    bool ReadNested(const Json& json, const ValueInfo& type, void* value) {
        if (type.parse && json.IsText()) {
            return type.parse(json.AsText(), value) ||
                   Fail("\"" + json.AsText() + "\" is no " + std::string(type.record().name));
        }
        return ReadRecord(json, type.record(), value) && (_unknown == UnknownMembers::Skip || IsKnown(json, type));
    }

    bool IsKnown(const Json& json, const ValueInfo& type) {
        for (const auto& [name, value] : json.AsMembers()) {
            if (!type.record().HasField(name)) {
                // Fail returns false, which makes || go on to AddToPath, so both the reason and
                // the path are set.
                return Fail("there is no such field") || AddToPath("." + name);
            }
        }
        return true;
    }

    bool ReadOptional(const Json& json, const ValueInfo& type, void* value) {
        if (!type.element) {
            return json.IsNull() || Fail("this can't be read from a file");
        }
        // The place for the element must exist before it is read into, and a null removes what was
        // held.
        type.resize(value, json.IsNull() ? 0 : 1);
        return json.IsNull() || ReadValue(json, *type.element, type.getElement(value, 0));
    }

    bool ReadList(const Json& json, const ValueInfo& type, void* value) {
        if (!json.IsList()) {
            return Fail("a list was expected");
        }
        const Json::List& list = json.AsList();
        // A list takes the document's length before its elements are filled. An array has no
        // resize, so its count must match exactly.
        if (type.resize) {
            type.resize(value, list.size());
        } else if (list.size() != type.getCount(value)) {
            return Fail(std::to_string(type.getCount(value)) + " items were expected");
        }
        for (std::size_t i = 0; i < list.size(); ++i) {
            if (!ReadValue(list[i], *type.element, type.getElement(value, i))) {
                return AddToPath("[" + std::to_string(i) + "]");
            }
        }
        return true;
    }

    bool ReadMap(const Json& json, const ValueInfo& type, void* value) {
        if (!json.IsObject()) {
            return Fail("an object with members was expected");
        }
        // Entries from before are dropped, so the map doesn't mix them with those of the document.
        type.resize(value, 0);
        for (const auto& [name, element] : json.AsMembers()) {
            // Only the ValueInfo knows the key's real type, so its own functions make and destroy
            // the key, also on the early return.
            const std::unique_ptr<void, void (*)(void*)> key(type.makeKey(), type.destroyKey);
            // The order matters: the key must be filled before addToMap gets it, and a key that
            // can't be read adds no entry.
            if (!ReadValue(ReadKey(name, *type.key), *type.key, key.get()) ||
                !ReadValue(element, *type.element, type.addToMap(value, key.get()))) {
                return AddToPath("[\"" + name + "\"]");
            }
        }
        return true;
    }

    // The names of members are texts, also where a map goes by numbers.
    static Json ReadKey(const std::string& name, const ValueInfo& type) {
        // A text key "12" stays a text, and a member's name is left for ReadEnum. Other names are
        // read as JSON, so "7" gives the number 7. What doesn't parse stays a text and is left for
        // ReadValue to judge.
        const bool isName =
            type.kind == ValueKind::Text || (type.kind == ValueKind::Enum && type.enumeration().Parse(name));
        Json key;
        std::string error;
        return !isName && Json::TryParse(name, key, error) ? key : Json(name);
    }

    // An empty path sets the reference to null. Otherwise the resource must be found, and
    // setObject must accept its type.
    bool ReadReference(const Json& json, const ValueInfo& type, void* value) {
        if (!json.IsNull() && !json.IsText()) {
            return Fail("a resource's path was expected");
        }
        const std::string path = json.AsText();
        Object* object = path.empty() ? nullptr : ReferencePaths::load(path).Get();
        if (!object && !path.empty()) {
            return Fail("there is no resource \"" + path + "\"");
        }
        return type.setObject(value, object) || Fail("the resource \"" + path + "\" is of another type");
    }

    // Returns false so that callers can write `return Fail(...)` or `condition || Fail(...)`.
    bool Fail(std::string reason) {
        _reason = std::move(reason);
        return false;
    }

    // On the way back out of a field that couldn't be read.
    bool AddToPath(const std::string& step) {
        // Steps arrive from the inside out, so each goes to the front: ".name", then "[2]", then
        // ".stops" give ".stops[2].name".
        _path.insert(0, step);
        return false;
    }

    UnknownMembers _unknown;
    std::string _path;
    std::string _reason;
};

} // namespace

Json ToJson(const RecordInfo& info, const void* object) {
    Json::Members members;
    info.VisitFields(const_cast<void*>(object), [&members](const Field& field, const void* value) {
        // Events are left out altogether, not written as null.
        if (field.type->kind != ValueKind::Event) {
            members.emplace_back(std::string(field.name), ToJsonValue(*field.type, value));
        }
    });
    return members;
}

// Undoes nothing on failure: fields read up to then keep their new values, so a caller who can't
// use half a document should read into a spare object. `error` is touched only on failure.
bool FromJson(const Json& json, const RecordInfo& info, void* object, std::string& error, UnknownMembers unknown) {
    FieldReader reader(unknown);
    const bool isFine = reader.ReadRecord(json, info, object);
    if (!isFine) {
        error = reader.GetError();
    }
    return isFine;
}

} // namespace engine
