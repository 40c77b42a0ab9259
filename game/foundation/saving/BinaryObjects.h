#pragma once
// BinaryObjects: object graphs in the .NET Remoting Binary Format ([MS-NRBF]), which records are stored in.
//
// Records are written by their field lists: members by name, enumerations as 32-bit numbers, lists as arrays, missing
// optional and shared values as null, and a record that several members share once. Reading first takes the bytes apart
// into values, within strict bounds, and then fills the fields that both sides know; the others keep their defaults.
// Nothing in the bytes can name a class to be made.

#include "engine/core/Fields.h"

#include <cstdint>
#include <deque>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace foundation {

// What bytes that aren't a whole and sound object graph throw.
struct BinaryFormatError : std::runtime_error {
    using runtime_error::runtime_error;
};

struct BinaryClass {
    std::string name;
    std::vector<std::string> memberNames;
};

// One value of a graph.
struct BinaryValue {
    using List = std::vector<const BinaryValue*>; // null for nothing
    struct Object {
        const BinaryClass* type;
        List members; // in the order of the class's names
    };

    std::variant<std::monostate, bool, std::int64_t, double, std::string, Object, List> content;

    bool IsText() const { return std::holds_alternative<std::string>(content); }
    const std::string& GetText() const { return std::get<std::string>(content); }
    bool IsObject() const { return std::holds_alternative<Object>(content); }
};

// What was read. Its values may refer to each other, also in circles.
struct BinaryGraph {
    std::deque<BinaryValue> values;
    std::deque<BinaryClass> classes;
    const BinaryValue* root = nullptr;

    BinaryGraph() = default;
    BinaryGraph(BinaryGraph&&) = default; // a copy would point into the original
    BinaryGraph& operator=(BinaryGraph&&) = default;
};

class BinaryObjects {
public:
    // The container of the save files: a graph whose root is one text.
    static std::string WriteText(std::string_view text);
    static std::string WriteRecord(const engine::RecordInfo& info, const void* record);

    // Throws BinaryFormatError.
    static BinaryGraph Read(std::string_view bytes);
    // Fills a record from a root object. Members of another kind than the field's throw BinaryFormatError.
    static void Fill(const BinaryValue& value, const engine::RecordInfo& info, void* record);
};

} // namespace foundation
