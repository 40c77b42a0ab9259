// Takes object graphs apart. The bytes come from files that anyone may have written: every length is held against what
// is left of them before anything is made.

#include "game/foundation/saving/BinaryFormat.h"
#include "game/foundation/saving/BinaryObjects.h"

#include <algorithm>
#include <cstring>
#include <map>

namespace foundation {

using namespace binary_format;

namespace {

// ReadRecord calls itself through members and list items, so nesting in the bytes uses up the
// program's stack. Depth 64 is still read, 65 fails.
constexpr int deepestNesting = 64;

using ValuePointer = const BinaryValue*;

// Nobody stores more; a few bytes could else ask for any amount of memory.
constexpr std::size_t mostNullsInRows = 100'000;

class Reader {
public:
    // Keeps a view, not a copy, so the bytes must outlive the reader.
    explicit Reader(std::string_view bytes) : _bytes(bytes) {}

    BinaryGraph Read() {
        if (TakeRecordType() != RecordType::Header) {
            Fail("it doesn't begin like an object graph");
        }
        const auto rootId = Take<std::int32_t>();
        Take<std::int32_t>(); // the header's id
        if (Take<std::int32_t>() != 1 || Take<std::int32_t>() != 0) {
            Fail("its version is unknown");
        }
        // The returned pointers can be dropped here, since Keep has filed the objects by number
        // and the root is looked up among them.
        for (RecordType type = TakeRecordType(); type != RecordType::MessageEnd; type = TakeRecordType()) {
            ReadRecord(type, 0);
        }
        if (!_bytes.empty()) {
            Fail("there is something behind its end");
        }
        // Has to wait until the last record is read, because a reference may name an object that
        // stands behind it.
        Resolve();
        const auto root = _objects.find(rootId);
        if (root == _objects.end()) {
            Fail("its root is missing");
        }
        _graph.root = root->second;
        // The pointers between the values survive this: a moved deque hands over its elements
        // where they are.
        return std::move(_graph);
    }

private:
    // What later objects of the class need, as they bring only its number. `primitives` has one
    // entry per member, in the order of the names.
    struct ClassShape {
        const BinaryClass* type;
        std::vector<PrimitiveType> primitives; // None for members that are objects
    };

    [[noreturn]] static void Fail(const char* reason) { throw BinaryFormatError(reason); }

    template <class T>
    T Take() {
        if (_bytes.size() < sizeof(T)) {
            Fail("it ends too early");
        }
        T value{};
        // Copying works at any alignment. It takes the machine's byte order, so that must be low
        // byte first, as in the format.
        std::memcpy(&value, _bytes.data(), sizeof(T));
        _bytes.remove_prefix(sizeof(T));
        return value;
    }

    // The cast lets any byte through; ReadRecord turns down the ones it has no case for, a
    // MessageEnd in the middle of an object included.
    RecordType TakeRecordType() { return static_cast<RecordType>(Take<std::uint8_t>()); }

    // The length comes in groups of seven bits, lowest first, with the high bit set while more
    // follow: 0xAC 0x02 is 0x2C + (2 << 7) = 300.
    std::string TakeText() {
        std::uint64_t length = 0;
        for (int shift = 0;; shift += 7) {
            const auto byte = Take<std::uint8_t>();
            length |= static_cast<std::uint64_t>(byte & 0x7F) << shift;
            if ((byte & 0x80) == 0) {
                break;
            }
            // A fifth byte, at shift 28, must be the last one, which also keeps the shifts well
            // within 64 bits.
            if (shift >= 28) {
                Fail("a text's length makes no sense");
            }
        }
        if (length > _bytes.size()) {
            Fail("a text is longer than the file");
        }
        std::string text(_bytes.substr(0, length));
        _bytes.remove_prefix(length);
        return text;
    }

    // A count of things that take at least `smallest` bytes each.
    std::size_t TakeCount(std::size_t smallest) {
        const auto count = Take<std::int32_t>();
        // With `smallest` at 2, a count of 10 needs 20 bytes to be left. The sign is checked
        // first, as a negative count would turn into a huge one in the cast.
        if (count < 0 || static_cast<std::size_t>(count) * smallest > _bytes.size()) {
            Fail("a list is longer than the file");
        }
        return static_cast<std::size_t>(count);
    }

    // Null when the record isn't a value. Nulls that stand for several set `_nullsLeft`.
    ValuePointer ReadRecord(RecordType type, int depth) {
        if (depth > deepestNesting) {
            Fail("it is nested too deeply");
        }
        switch (type) {
        case RecordType::Library:
            // Number and name are taken only to get past them; nothing keeps them.
            Take<std::int32_t>();
            TakeText();
            return nullptr;
        case RecordType::ObjectText: {
            // Taken in a statement of its own, because the order in which a call's arguments are
            // evaluated is open and the number stands before the text.
            const auto id = Take<std::int32_t>();
            return Keep(id, TakeText());
        }
        case RecordType::TypedPrimitive:
            return TakePrimitive(static_cast<PrimitiveType>(Take<std::uint8_t>()));
        case RecordType::Reference:
            return MakeReference(Take<std::int32_t>());
        case RecordType::Null:
            return nullptr;
        case RecordType::ManyNulls256:
            return BeginNulls(Take<std::uint8_t>());
        case RecordType::ManyNulls:
            return BeginNulls(Take<std::int32_t>());
        case RecordType::ClassWithMembersAndTypes:
            return ReadNewClass(depth);
        case RecordType::ClassWithId: {
            const auto id = Take<std::int32_t>();
            // This second number is that of an earlier object, the one that brought the class's
            // names and types.
            const auto shape = _shapes.find(Take<std::int32_t>());
            if (shape == _shapes.end()) {
                Fail("an object is of an unknown class");
            }
            return ReadMembers(id, shape->second, depth);
        }
        case RecordType::PrimitiveArray:
            return ReadPrimitiveArray();
        case RecordType::ObjectArray:
        case RecordType::TextArray:
            return ReadObjectArray(depth);
        default:
            Fail("it holds an unknown record");
        }
    }

    // Gives out the first null of a row and leaves the rest to ReadValue: a count of 3 returns one
    // and leaves 2, which the next two values take without touching the bytes. A negative count
    // becomes 0, which TakeNull refuses.
    ValuePointer BeginNulls(std::int32_t count) {
        _nullsLeft = static_cast<std::size_t>(std::max(count, 0));
        // Summed over the whole graph, since many short rows could ask for as much memory as one
        // long one.
        _nullsInRows += _nullsLeft;
        if (_nullsInRows > mostNullsInRows) {
            Fail("it holds too many nulls");
        }
        return TakeNull();
    }

    ValuePointer TakeNull() {
        if (_nullsLeft == 0) {
            Fail("a row of nulls is empty");
        }
        --_nullsLeft;
        return nullptr;
    }

    // Nulls left over from a row come first: they stand for the next values, and the bytes go on
    // only after them.
    ValuePointer ReadValue(int depth) {
        if (_nullsLeft > 0) {
            return TakeNull();
        }
        RecordType type = TakeRecordType();
        // ReadRecord returns null for a library too, which would pass for an empty member if it
        // weren't skipped here.
        while (type == RecordType::Library) { // may stand before the first object that needs it
            ReadRecord(type, depth);
            type = TakeRecordType();
        }
        return ReadRecord(type, depth);
    }

    // The type of `content` picks the kind of value. The returned pointer stays good while more
    // values are added, because a deque doesn't move its elements when it grows at the end.
    template <class T>
    BinaryValue* Add(T content) {
        _graph.values.push_back({std::move(content)});
        return &_graph.values.back();
    }

    template <class T>
    BinaryValue* Keep(std::int32_t id, T content) {
        BinaryValue* value = Add(std::move(content));
        if (!_objects.emplace(id, value).second) {
            Fail("two objects have the same number");
        }
        return value;
    }

    // The parts stand in a fixed order: all names, one byte of kind per member, the details of
    // those kinds that have some, the library's number, and then the values of this first object.
    ValuePointer ReadNewClass(int depth) {
        const auto id = Take<std::int32_t>();
        BinaryClass& newClass = _graph.classes.emplace_back();
        newClass.name = TakeText();
        // A member takes at least two bytes, one for the length of its name and one for its kind.
        const std::size_t count = TakeCount(2);
        for (std::size_t i = 0; i < count; ++i) {
            newClass.memberNames.push_back(TakeText());
        }
        ClassShape shape{&newClass, {}};
        std::vector<MemberType> types;
        // The kinds are collected first because the details begin only behind the last of them.
        for (std::size_t i = 0; i < count; ++i) {
            types.push_back(static_cast<MemberType>(Take<std::uint8_t>()));
        }
        for (const MemberType type : types) {
            shape.primitives.push_back(PrimitiveType::None);
            if (type == MemberType::Primitive) {
                shape.primitives.back() = static_cast<PrimitiveType>(Take<std::uint8_t>());
            } else if (type == MemberType::PrimitiveArray) {
                // The declared types of arrays and classes are read past and not kept: the values
                // bring their own when they come.
                Take<std::uint8_t>();
            } else if (type == MemberType::SystemClass) {
                TakeText();
            } else if (type == MemberType::Class) {
                TakeText();
                Take<std::int32_t>();
            } else if (type > MemberType::PrimitiveArray) {
                Fail("a member is of an unknown kind");
            }
        }
        Take<std::int32_t>(); // the library
        // Entered before the members are read, so that a nested object of the same class can
        // already refer to it.
        const auto [place, isNew] = _shapes.emplace(id, std::move(shape));
        if (!isNew) {
            Fail("two classes have the same number");
        }
        return ReadMembers(id, place->second, depth);
    }

    // `shape` points into `_shapes`. Nested objects may add classes there meanwhile, which is fine
    // as a map's entries stay in place.
    ValuePointer ReadMembers(std::int32_t id, const ClassShape& shape, int depth) {
        BinaryValue* object = Keep(id, BinaryValue::Object{shape.type, {}});
        auto& members = std::get<BinaryValue::Object>(object->content).members;
        for (const PrimitiveType primitive : shape.primitives) {
            // Numbers stand bare, as their kind is known from the class; anything else is a record
            // of its own, one level deeper.
            members.push_back(primitive != PrimitiveType::None ? TakePrimitive(primitive) : ReadValue(depth + 1));
        }
        NoticeEndOfList();
        return object;
    }

    ValuePointer ReadPrimitiveArray() {
        const auto id = Take<std::int32_t>();
        // The smallest number takes one byte, so a short file that claims a billion of them fails
        // before the first is made.
        const std::size_t count = TakeCount(1);
        const auto type = static_cast<PrimitiveType>(Take<std::uint8_t>());
        BinaryValue::List list;
        for (std::size_t i = 0; i < count; ++i) {
            list.push_back(TakePrimitive(type));
        }
        return Keep(id, std::move(list));
    }

    ValuePointer ReadObjectArray(int depth) {
        const auto id = Take<std::int32_t>();
        // Not held against the bytes that are left, because a row of nulls fills many places with
        // a five-byte record. A count that is too large fails on the way, when the bytes run out
        // or the nulls exceed their limit.
        const auto count = Take<std::int32_t>();
        if (count < 0) {
            Fail("a list's length makes no sense");
        }
        BinaryValue* array = Keep(id, BinaryValue::List());
        auto& list = std::get<BinaryValue::List>(array->content);
        for (std::int32_t i = 0; i < count; ++i) {
            list.push_back(ReadValue(depth + 1));
        }
        NoticeEndOfList();
        return array;
    }

    // A row may cover several neighbouring members or items, but not run on into whatever follows
    // their owner.
    void NoticeEndOfList() const {
        if (_nullsLeft > 0) {
            Fail("a row of nulls is longer than its list");
        }
    }

    // Widens whole numbers to 64 bits and float to double, so that a graph holds just two types of
    // numbers.
    template <class T>
    ValuePointer MakeNumber() {
        if constexpr (std::is_floating_point_v<T>) {
            return Add(static_cast<double>(Take<T>()));
        } else {
            return Add(static_cast<std::int64_t>(Take<T>()));
        }
    }

    ValuePointer TakePrimitive(PrimitiveType type) {
        switch (type) {
        case PrimitiveType::Boolean:
            return Add(Take<std::uint8_t>() != 0);
        case PrimitiveType::Byte:
            return MakeNumber<std::uint8_t>();
        case PrimitiveType::SByte:
            return MakeNumber<std::int8_t>();
        case PrimitiveType::Int16:
            return MakeNumber<std::int16_t>();
        case PrimitiveType::UInt16:
            return MakeNumber<std::uint16_t>();
        case PrimitiveType::Int32:
            return MakeNumber<std::int32_t>();
        case PrimitiveType::UInt32:
            return MakeNumber<std::uint32_t>();
        // All four are kept as the same signed 64 bits: a UInt64 of 2^64 - 1 is held as -1, and
        // times stay raw numbers.
        case PrimitiveType::Int64:
        case PrimitiveType::UInt64:
        case PrimitiveType::TimeSpan:
        case PrimitiveType::DateTime:
            return MakeNumber<std::int64_t>();
        case PrimitiveType::Single:
            return MakeNumber<float>();
        case PrimitiveType::Double:
            return MakeNumber<double>();
        default:
            Fail("a number is of an unknown kind");
        }
    }

    // The object may come later; Resolve puts it in the reference's place.
    ValuePointer MakeReference(std::int32_t id) {
        // A fresh value for every reference, since its address is the key under which Resolve
        // finds the number.
        const BinaryValue* placeholder = Add(std::monostate());
        _references.emplace(placeholder, id);
        return placeholder;
    }

    void Resolve() {
        for (const auto& [id, object] : _objects) {
            if (auto* instance = std::get_if<BinaryValue::Object>(&object->content)) {
                Resolve(instance->members);
            } else if (auto* list = std::get_if<BinaryValue::List>(&object->content)) {
                Resolve(*list);
            }
        }
    }

    void Resolve(std::vector<ValuePointer>& values) const {
        for (ValuePointer& value : values) {
            const auto reference = value ? _references.find(value) : _references.end();
            if (reference == _references.end()) {
                continue;
            }
            const auto target = _objects.find(reference->second);
            if (target == _objects.end()) {
                Fail("it refers to an object that it doesn't hold");
            }
            value = target->second;
        }
    }

    std::string_view _bytes; // what is left
    BinaryGraph _graph;
    // Points into `_graph.values`, so it is of use only until the graph is moved out.
    std::map<std::int32_t, BinaryValue*> _objects;
    std::map<std::int32_t, ClassShape> _shapes; // by the first object of the class
    std::map<const BinaryValue*, std::int32_t> _references;
    std::size_t _nullsLeft = 0; // of the row that is being read
    std::size_t _nullsInRows = 0;
};

} // namespace

BinaryGraph BinaryObjects::Read(std::string_view bytes) { return Reader(bytes).Read(); }

} // namespace foundation
