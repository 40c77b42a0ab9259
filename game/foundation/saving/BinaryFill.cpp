// Puts the values of an object graph into the fields of a record.

#include "game/foundation/saving/BinaryObjects.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cstring>
#include <deque>
#include <map>
#include <memory>

using engine::RecordInfo;
using engine::ValueInfo;
using engine::ValueKind;

namespace foundation {

namespace {

// Counts records that lie within each other, as each takes another round of recursion on the
// stack. The 65th level throws.
constexpr int deepestNesting = 64;

// Bytes that a record may take in memory. A list that is referred to again and again, in lists that are referred to
// again and again, could else ask for any amount.
constexpr std::size_t mostMemory = 256 << 20;
constexpr std::size_t smallestItem = 32; // texts and containers don't tell their size

// Serves a single Fill, as depth, memory and known shared objects are counted over the whole
// graph. Values that lie inside a record are filled at once by recursion through FillValue; shared
// objects are made at once but filled later from a queue. It keeps pointers into the graph and the
// record, so both must stay in place until it ends.
class Filler {
public:
    void FillRoot(const BinaryValue& value, const RecordInfo& info, void* record) {
        FillRecord(value, info, record);
        // A chain of shared records may be as long as it likes: they don't lie in each other.
        while (!_waiting.empty()) {
            // Copied, because pop_front destroys the entry and filling it may add new ones to the
            // queue.
            const Waiting next = _waiting.front();
            _waiting.pop_front();
            if (!FillValue(next.value, *next.type, next.target)) {
                throw BinaryFormatError("a shared value is of another kind");
            }
        }
    }

private:
    // The target is the shared object itself, not the member that points to it.
    struct Waiting {
        const BinaryValue* value;
        const ValueInfo* type;
        void* target;
    };

    // Fields are matched by name, so their order may differ from the stored one. A field without a
    // stored member keeps the value it had, and a stored member without a field is ignored.
    void FillRecord(const BinaryValue& value, const RecordInfo& info, void* record) {
        const auto* object = std::get_if<BinaryValue::Object>(&value.content);
        if (!object) {
            throw BinaryFormatError("an object of the class " + std::string(info.name) + " was expected");
        }
        if (++_depth > deepestNesting) {
            throw BinaryFormatError("it is nested too deeply");
        }
        info.VisitFields(record, [&](const engine::Field& field, void* target) {
            const std::vector<std::string>& names = object->type->memberNames;
            const auto name = std::ranges::find(names, field.name);
            if (name == names.end() || field.type->kind == ValueKind::Event) {
                return;
            }
            // Members stand in the same order as the names of their type, so the index of the name
            // finds the value.
            const BinaryValue* member = object->members[static_cast<std::size_t>(name - names.begin())];
            if (!FillValue(member, *field.type, target)) {
                throw BinaryFormatError(std::string(info.name) + "." + std::string(field.name) + " is of another kind");
            }
        });
        // A throw skips this, which does no harm as the Filler is then given up.
        --_depth;
    }

    // False means that the value is of another kind; the caller throws, as it knows the name of
    // the place. A null value empties texts, optionals, shared members, lists and maps and leaves
    // records and fixed arrays alone, but for bools, numbers and enums it is a mismatch.
    bool FillValue(const BinaryValue* value, const ValueInfo& type, void* target) {
        switch (type.kind) {
        case ValueKind::Bool:
            return Take<bool>(value, [target](bool truth) { *static_cast<bool*>(target) = truth; });
        case ValueKind::Int:
        case ValueKind::Enum:
            return Take<std::int64_t>(value, [&](std::int64_t whole) {
                // Must come before the copy, which takes only the low bytes: 300 in an unsigned
                // field of one byte would become 44.
                if (type.kind == ValueKind::Int && !Fits(whole, type)) {
                    throw BinaryFormatError("a number is too large for its field");
                }
                std::memcpy(target, &whole, type.size);
            });
        case ValueKind::Float:
            return FillReal(value, type, target);
        case ValueKind::Text:
            static_cast<std::string*>(target)->clear();
            return !value || Take<std::string>(value, [&](const std::string& text) {
                TakeMemory(text.size());
                *static_cast<std::string*>(target) = text;
            });
        case ValueKind::Record:
            if (value) {
                FillRecord(*value, type.record(), target);
            }
            return true;
        case ValueKind::Optional:
            // Makes the element first, so that there is something to fill.
            type.resize(target, value ? 1 : 0);
            return !value || FillValue(value, *type.element, type.getElement(target, 0));
        case ValueKind::Shared:
            return FillShared(value, type, target);
        case ValueKind::List:
        case ValueKind::Array:
            return FillList(value, type, target);
        case ValueKind::Map:
            return FillMap(value, type, target);
        default:
            return true; // references and events aren't stored
        }
    }

    template <class T, class Use>
    static bool Take(const BinaryValue* value, Use use) {
        // Kinds must match exactly, without conversion: a whole number isn't accepted for a Float
        // field.
        const T* content = value ? std::get_if<T>(&value->content) : nullptr;
        if (content) {
            use(*content);
        }
        return content != nullptr;
    }

    // Shifts the field's highest bit up to bit 63 and back again, which gives the same number only
    // if it fits. In one signed byte 200 comes back as -56 and is refused; unsigned it stays 200,
    // while -1 comes back as 255. With eight bytes nothing is shifted and every number passes.
    static bool Fits(std::int64_t whole, const ValueInfo& type) {
        const int unused = 64 - static_cast<int>(type.size) * 8;
        const std::uint64_t cut = static_cast<std::uint64_t>(whole) << unused;
        return whole ==
               (type.isSigned ? static_cast<std::int64_t>(cut) >> unused : static_cast<std::int64_t>(cut >> unused));
    }

    void TakeMemory(std::size_t bytes) {
        // Compared before subtracting, as the unsigned rest would wrap round to a huge one.
        if (bytes > _memoryLeft) {
            throw BinaryFormatError("it would fill the memory");
        }
        _memoryLeft -= bytes;
    }

    static bool FillReal(const BinaryValue* value, const ValueInfo& type, void* target) {
        return Take<double>(value, [&](double real) {
            // Stored reals are doubles; a field of four bytes gets the nearest float, a larger one
            // the double itself.
            const auto single = static_cast<float>(real);
            std::memcpy(target, type.size == 4 ? static_cast<const void*>(&single) : &real, type.size);
        });
    }

    // Members that shared one object share one again. It is known before it is filled, as it may refer to itself.
    bool FillShared(const BinaryValue* value, const ValueInfo& type, void* target) {
        if (!type.element) {
            return true;
        }
        if (!value) {
            type.resize(target, 0);
            return true;
        }
        // The type belongs to the key, so a value met under another ValueInfo gets an object of
        // its own.
        const auto key = std::pair(value, &type);
        if (const auto known = _shared.find(key); known != _shared.end()) {
            type.assign(target, known->second);
            return true;
        }
        type.resize(target, 1);
        _shared.emplace(key, target);
        // Queued instead of filled here, so a linked list of 1000 records needs no recursion. The
        // entry in _shared is already made, so a record that leads back to itself finds its own
        // object.
        _waiting.push_back({value, type.element, type.getElement(target, 0)});
        return true;
    }

    bool FillList(const BinaryValue* value, const ValueInfo& type, void* target) {
        if (!value) {
            if (type.resize) {
                type.resize(target, 0);
            }
            return true;
        }
        return Take<BinaryValue::List>(value, [&](const BinaryValue::List& list) {
            // Charged before the list grows. Small items count as 32 bytes, so a list of ints can
            // have at most 8388608 items.
            TakeMemory(list.size() * std::max<std::size_t>(type.element->size, smallestItem));
            // Sized once, before any item is filled: _shared keeps the addresses of members inside
            // the items, and growing later could move them.
            if (type.resize) {
                type.resize(target, list.size());
            }
            // A fixed array keeps its size: of five stored items an array of three takes the first
            // three, and of two stored items it leaves its third as it was.
            const std::size_t count = std::min(list.size(), type.getCount(target));
            for (std::size_t i = 0; i < count; ++i) {
                if (!FillValue(list[i], *type.element, type.getElement(target, i))) {
                    throw BinaryFormatError("an item of a list is of another kind");
                }
            }
        });
    }

    bool FillMap(const BinaryValue* value, const ValueInfo& type, void* target) {
        // Emptied first, as the check for equal keys below counts the entries from zero.
        type.resize(target, 0);
        if (!value) {
            return true;
        }
        return Take<BinaryValue::List>(value, [&](const BinaryValue::List& list) {
            TakeMemory(list.size() * std::max<std::size_t>(type.element->size, smallestItem));
            // Keys and values take turns in the list: items 0 and 1 are the first entry, 2 and 3
            // the second. A last key without a value is ignored.
            for (std::size_t i = 0; i + 1 < list.size(); i += 2) {
                // The pointer destroys the key through the type's own function, even when filling
                // throws.
                const std::unique_ptr<void, void (*)(void*)> key(type.makeKey(), type.destroyKey);
                const bool isKeyFine = FillValue(list[i], *type.key, key.get());
                void* element = type.addToMap(target, key.get());
                // Each new key must raise the count by one: at i = 2 the map must hold two
                // entries, and a repeated key leaves it at one.
                if (type.getCount(target) !=
                    i / 2 + 1) { // what shares the first one's parts would be left without them
                    throw BinaryFormatError("a map has the same key twice");
                }
                if (!isKeyFine || !FillValue(list[i + 1], *type.element, element)) {
                    throw BinaryFormatError("an entry of a map is of another kind");
                }
            }
        });
    }

    int _depth = 0;
    std::deque<Waiting> _waiting;
    std::size_t _memoryLeft = mostMemory;
    std::map<std::pair<const BinaryValue*, const ValueInfo*>, const void*> _shared; // the first member that holds it
};

} // namespace

// Each call starts with a new Filler and so with the full memory allowance. Fields are written as
// they are read, so after a throw the record may be partly filled.
void BinaryObjects::Fill(const BinaryValue& value, const RecordInfo& info, void* record) {
    Filler().FillRoot(value, info, record);
}

} // namespace foundation
