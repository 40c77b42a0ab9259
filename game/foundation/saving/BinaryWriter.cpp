// Writes object graphs.

#include "game/foundation/saving/BinaryFormat.h"
#include "game/foundation/saving/BinaryObjects.h"

#include <cstring>
#include <deque>
#include <map>
#include <unordered_map>

using engine::Field;
using engine::RecordInfo;
using engine::ValueInfo;
using engine::ValueKind;

namespace foundation {

using namespace binary_format;

namespace {

constexpr int libraryId = 1'000'000'000; // far from the objects' ids, which count from 1
constexpr std::string_view libraryName = "BusGame";

// The constructor puts the header, then one call of PutTextObject or PutRoot the content, and
// Finish the end. Finish moves the bytes out, so a writer makes one graph.
class Writer {
public:
    // `rootId` is promised before the root exists and must be the number that it gets later.
    // Behind it stand the header's id and version 1.0, the one that the reader accepts.
    explicit Writer(int rootId) {
        PutRecord(RecordType::Header);
        Put<std::int32_t>(rootId);
        Put<std::int32_t>(-1);
        Put<std::int32_t>(1);
        Put<std::int32_t>(0);
    }

    std::string Finish() {
        PutRecord(RecordType::MessageEnd);
        return std::move(_bytes);
    }

    // Serves as root and as member alike. Equal texts aren't shared: each gets a number and is
    // written in full.
    void PutTextObject(std::string_view text) {
        PutRecord(RecordType::ObjectText);
        Put<std::int32_t>(++_lastId);
        PutText(text);
    }

    void PutRoot(const RecordInfo& info, const void* record) {
        PutRecord(RecordType::Library);
        Put<std::int32_t>(libraryId);
        PutText(libraryName);
        // The first number given out, 1, which is what the header names as the root.
        PutObject(info, record, ++_lastId);
        // Objects that others refer to follow after all that have come before.
        while (!_waiting.empty()) {
            // Copied before it is taken off, as PutObject may add to the queue while it writes.
            const Waiting next = _waiting.front();
            _waiting.pop_front();
            PutObject(*next.info, next.record, next.id);
        }
    }

private:
    // An object whose number has already been given to a reference, while its content is still to
    // be written.
    struct Waiting {
        const RecordInfo* info;
        const void* record;
        std::int32_t id;
    };

    struct Member {
        const Field* field;
        const void* value;
    };

    // The type decides how many bytes go out, which is why constants are put with theirs spelled
    // out.
    template <class T>
    void Put(T value) {
        char bytes[sizeof(T)];
        std::memcpy(bytes, &value, sizeof(T)); // all machines that we run on store the low byte first
        _bytes.append(bytes, sizeof(T));
    }

    void PutRecord(RecordType type) { _bytes += static_cast<char>(type); }

    // Seven bits at a time, lowest first, the high bit meaning that more follow. A length of 300
    // gives 0xAC, as the cast drops what is above the low byte, and then 300 >> 7 = 2.
    void PutText(std::string_view text) {
        std::size_t length = text.size();
        for (; length >= 0x80; length >>= 7) {
            _bytes += static_cast<char>(length | 0x80);
        }
        _bytes += static_cast<char>(length);
        _bytes += text;
    }

    // The first object of a class brings the names and types of its members, the others refer to it.
    void PutObject(const RecordInfo& info, const void* record, std::int32_t id) {
        std::vector<Member> members;
        // Events are left out here, before names, types and values are written from the same list,
        // so that the three stay in step.
        info.VisitFields(const_cast<void*>(record), [&members](const Field& field, const void* value) {
            if (field.type->kind != ValueKind::Event) {
                members.push_back({&field, value});
            }
        });
        // Classes are told apart by the address of their RecordInfo. The entry is made before the
        // members are written, so a nested object of the same class finds it. If objects 1 and 4
        // share a class, the second begins with ClassWithId, 4, 1.
        const auto [known, isNew] = _classes.try_emplace(&info, id);
        if (!isNew) {
            PutRecord(RecordType::ClassWithId);
            Put(id);
            Put(known->second);
        } else {
            PutRecord(RecordType::ClassWithMembersAndTypes);
            Put(id);
            PutText(info.name);
            Put(static_cast<std::int32_t>(members.size()));
            for (const Member& member : members) {
                PutText(member.field->name);
            }
            PutTypes(members);
            Put<std::int32_t>(libraryId);
        }
        // Values carry no names; they belong to them by their order alone.
        for (const Member& member : members) {
            PutValue(*member.field->type, member.value);
        }
    }

    // First a byte of kind for each member, then the exact kind of the numbers only. An int, a
    // text and a bool give 0, 1, 0 and then 8, 1. Records, lists and the rest count as Object,
    // which needs no details.
    void PutTypes(const std::vector<Member>& members) {
        for (const Member& member : members) {
            const PrimitiveType primitive = GetPrimitive(*member.field->type);
            const bool isText = member.field->type->kind == ValueKind::Text;
            const MemberType type = primitive != PrimitiveType::None ? MemberType::Primitive
                                    : isText                         ? MemberType::Text
                                                                     : MemberType::Object;
            _bytes += static_cast<char>(type);
        }
        for (const Member& member : members) {
            if (const PrimitiveType primitive = GetPrimitive(*member.field->type); primitive != PrimitiveType::None) {
                _bytes += static_cast<char>(primitive);
            }
        }
    }

    // None means that the value is written as a record of its own. PutTypes announces by this
    // answer what PutValue then writes, so both must go on asking here.
    static PrimitiveType GetPrimitive(const ValueInfo& type) {
        switch (type.kind) {
        case ValueKind::Bool:
            return PrimitiveType::Boolean;
        case ValueKind::Enum:
            return PrimitiveType::Int32;
        case ValueKind::Int:
            return GetWholeType(type.size, type.isSigned);
        case ValueKind::Float:
            return type.size == 4 ? PrimitiveType::Single : PrimitiveType::Double;
        default:
            return PrimitiveType::None;
        }
    }

    void PutValue(const ValueInfo& type, const void* value) {
        if (GetPrimitive(type) != PrimitiveType::None) {
            PutPrimitive(type, value);
            return;
        }
        void* const container = const_cast<void*>(value);
        switch (type.kind) {
        case ValueKind::Text:
            PutTextObject(*static_cast<const std::string*>(value));
            break;
        case ValueKind::Record:
            // A record held by value is written right here, inside its owner, and not queued like
            // a shared one.
            PutObject(type.record(), value, ++_lastId);
            break;
        case ValueKind::Optional:
            if (type.getCount(value) > 0) {
                // The member was announced as Object, so a number in it has to say its kind, which
                // PutElement sees to.
                PutElement(*type.element, type.getElement(container, 0));
            } else {
                PutRecord(RecordType::Null);
            }
            break;
        case ValueKind::Shared:
            PutShared(type, container);
            break;
        case ValueKind::List:
        case ValueKind::Array:
            PutList(type, container);
            break;
        case ValueKind::Map:
            PutMap(type, value);
            break;
        default: // references belong to the running game
            PutRecord(RecordType::Null);
            break;
        }
    }

    void PutPrimitive(const ValueInfo& type, const void* value) {
        // Enumerations are announced as Int32 whatever their size. A smaller one fills the low
        // bytes and the rest stay zero: a single byte of 3 goes out as 03 00 00 00.
        if (type.kind == ValueKind::Enum && type.size != 4) {
            std::int32_t number = 0;
            std::memcpy(&number, value, std::min<std::size_t>(type.size, 4));
            Put(number);
            return;
        }
        // The bytes go out as they lie in memory, so `size` has to match the kind that
        // GetPrimitive gives.
        _bytes.append(static_cast<const char*>(value), type.size);
    }

    // Where any kind of object may stand, a number says what it is.
    void PutElement(const ValueInfo& type, const void* value) {
        // The int 7 becomes 08 08 07 00 00 00: the record, the kind Int32, and the number that
        // PutValue adds.
        if (const PrimitiveType primitive = GetPrimitive(type); primitive != PrimitiveType::None) {
            PutRecord(RecordType::TypedPrimitive);
            _bytes += static_cast<char>(primitive);
        }
        PutValue(type, value);
    }

    void PutShared(const ValueInfo& type, void* value) {
        if (!type.element || type.getCount(value) == 0) {
            PutRecord(RecordType::Null);
            return;
        }
        const void* target = type.getElement(value, 0);
        // Only records are written once for all their holders. Another shared value is written in
        // place, again for each member that holds it.
        if (type.element->kind != ValueKind::Record) {
            PutElement(*type.element, target);
            return;
        }
        // Known by its address. With `_lastId` at 5, the first member that holds a record gives it
        // number 6 and queues it; a second one finds 6 and writes just the reference. As nothing
        // is written from here, records that share each other in a circle come to an end.
        const auto [known, isNew] = _sharedIds.try_emplace(target, _lastId + 1);
        if (isNew) {
            ++_lastId;
            _waiting.push_back({&type.element->record(), target, known->second});
        }
        PutRecord(RecordType::Reference);
        Put(known->second);
    }

    void PutList(const ValueInfo& type, void* list) {
        const auto count = static_cast<std::int32_t>(type.getCount(list));
        const PrimitiveType primitive = GetPrimitive(*type.element);
        // Numbers follow each other bare behind one byte for their kind; other items are records
        // of their own, with a Null for each empty one.
        PutRecord(primitive != PrimitiveType::None ? RecordType::PrimitiveArray : RecordType::ObjectArray);
        Put(++_lastId);
        Put(count);
        if (primitive != PrimitiveType::None) {
            _bytes += static_cast<char>(primitive);
        }
        for (std::int32_t i = 0; i < count; ++i) {
            PutValue(*type.element, type.getElement(list, static_cast<std::size_t>(i)));
        }
    }

    // Keys and values in turns.
    void PutMap(const ValueInfo& type, const void* map) {
        PutRecord(RecordType::ObjectArray);
        Put(++_lastId);
        // Three entries make a list of six items. Keys and values may differ in kind, so they go
        // through PutElement, where numbers name theirs.
        Put(static_cast<std::int32_t>(type.getCount(map) * 2));
        type.visitMap(map, [&](const void* key, const void* value) {
            PutElement(*type.key, key);
            PutElement(*type.element, value);
        });
    }

    std::string _bytes;
    // The last number given out. Shared records get theirs when they are first referred to, so
    // numbers needn't rise through the file.
    std::int32_t _lastId = 0;
    std::map<const RecordInfo*, std::int32_t> _classes; // and the first object of each
    // By address, so the records must stay where they are until writing is done.
    std::unordered_map<const void*, std::int32_t> _sharedIds;
    std::deque<Waiting> _waiting;
};

} // namespace

std::string BinaryObjects::WriteText(std::string_view text) {
    Writer writer(1);
    writer.PutTextObject(text);
    return writer.Finish();
}

// The 1 fits because PutRoot numbers the root before anything else.
std::string BinaryObjects::WriteRecord(const RecordInfo& info, const void* record) {
    Writer writer(1);
    writer.PutRoot(info, record);
    return writer.Finish();
}

} // namespace foundation
