#pragma once
// Json: a document that keeps the order of its members and tells whole numbers from real ones. Records are written and
// read by their field lists: members by name, enumerations as numbers, references to data assets by resource path.
// Files written by hand may name the member of an enumeration, and write colours as "#FF8800" and dates as
// "2026-12-22".

#include "engine/core/Fields.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

class Json {
public:
    using List = std::vector<Json>;
    using Members = std::vector<std::pair<std::string, Json>>;

    Json() = default; // null

    Json(std::nullptr_t) {}
    Json(bool value) : _value(value) {}
    Json(double value) : _value(value) {}

    // With the digits that it is printed with: 0.1f is 0.1, not 0.10000000149011612.
    Json(float value);

    Json(std::string value) : _value(std::move(value)) {}
    Json(std::string_view value) : _value(std::string(value)) {}
    Json(const char* value) : _value(std::string(value)) {}

    Json(const void*) = delete; // would become true

    Json(List value) : _value(std::move(value)) {}
    Json(Members value) : _value(std::move(value)) {}

    template <class T>
        requires(std::is_integral_v<T> && !std::is_same_v<T, bool>)
    Json(T value) : _value(static_cast<std::int64_t>(value)) {}

    // False with a reason that names line and column; the result stays as it was. Of members with the same name the
    // last counts. Nesting deeper than 128 is refused.
    static bool TryParse(std::string_view text, Json& result, std::string& error);
    // `indent` of 0 prints everything on one line without blanks. "NaN" and "Infinity" become texts.
    std::string Print(int indent = 0) const;
    bool IsNull() const { return std::holds_alternative<std::monostate>(_value); }
    bool IsBool() const { return std::holds_alternative<bool>(_value); }
    bool IsInteger() const { return std::holds_alternative<std::int64_t>(_value); }
    bool IsNumber() const { return IsInteger() || std::holds_alternative<double>(_value); }
    bool IsText() const { return std::holds_alternative<std::string>(_value); }
    bool IsList() const { return std::holds_alternative<List>(_value); }
    bool IsObject() const { return std::holds_alternative<Members>(_value); }

    // The value, or `otherwise` when this is of another kind.
    bool AsBool(bool otherwise = false) const;
    std::int64_t AsInteger(std::int64_t otherwise = 0) const;
    double AsNumber(double otherwise = 0.0) const;
    std::string AsText(std::string_view otherwise = {}) const;
    const List& AsList() const;       // empty when it is none
    const Members& AsMembers() const; // empty when it is none

    // The member with this name; null when there is none.
    const Json& operator[](std::string_view name) const;
    bool Has(std::string_view name) const;
    // Adds the member, or replaces its value. A null becomes an object.
    void Set(std::string_view name, Json value);
    // A null becomes a list.
    void Append(Json value);

private:
    void PrintTo(std::string& output, int indent, int depth) const;

    std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Members> _value;
};

// The fields of a record, in their order; missing optional values as null.
Json ToJson(const RecordInfo& info, const void* object);
// Sets the fields that the document has; the others keep their values. False with the field's path and the reason when
// a member has the wrong kind; the fields before it are then already set. What was saved by another version of the game
// may have members that no field knows: they are skipped. What people write is checked: there, in nested records, an
// unknown member is a typing error.
enum class UnknownMembers {
    Skip,
    Refuse
};
bool FromJson(const Json& json, const RecordInfo& info, void* object, std::string& error,
              UnknownMembers unknown = UnknownMembers::Skip);

template <HasRecordInfo T>
Json ToJson(const T& record) {
    return ToJson(T::GetRecordInfo(), &record);
}

template <HasRecordInfo T>
bool FromJson(const Json& json, T& record, std::string& error) {
    return FromJson(json, T::GetRecordInfo(), &record, error);
}

} // namespace engine
