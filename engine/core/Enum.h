#pragma once
// Enumerations that know the names of their members.
//
//   GAME_ENUM(Gear, int, Reverse = -1, Neutral, First)
//   ToText(Gear::First)              "First"
//   FromText<Gear>("Neutral")        Gear::Neutral, or nothing for an unknown name
//   for (Gear gear : EnumValues<Gear>()) ...   in the order of their declaration
//   static_assert(std::size(ratios) == memberCount<Gear>);   below a table, so that no row is forgotten
//
// Inside a class the same with CLASS_ENUM.

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

struct EnumMember {
    std::string_view name;
    std::int64_t value;
};

struct EnumInfo {
    std::string_view name;
    std::vector<EnumMember> members; // in the order of their declaration

    // The name of the first member with this value; empty when there is none.
    std::string_view Print(std::int64_t value) const;

    std::optional<std::int64_t> Parse(std::string_view text) const;
};

// Reads the member list of a declaration, once, at first use. Values may be numbers, earlier members, and | or << of
// these.
EnumInfo MakeEnumInfo(std::string_view name, std::string_view members);

constexpr std::size_t CountMembers(std::string_view members) {
    std::size_t count = 1;
    for (const char letter : members) {
        count += letter == ',' ? 1 : 0;
    }
    return count;
}

template <class E>
concept NamedEnum = requires(E value) { EnumInfoOf(value); };

template <NamedEnum E>
std::string_view ToText(E value) {
    return EnumInfoOf(E{}).Print(static_cast<std::int64_t>(value));
}

template <NamedEnum E>
std::optional<E> FromText(std::string_view text) {
    const auto value = EnumInfoOf(E{}).Parse(text);
    return value ? std::optional<E>(static_cast<E>(*value)) : std::nullopt;
}

template <NamedEnum E>
const std::vector<E>& EnumValues() {
    static const std::vector<E> values = [] {
        std::vector<E> all;
        for (const EnumMember& member : EnumInfoOf(E{}).members) {
            all.push_back(static_cast<E>(member.value));
        }
        return all;
    }();
    return values;
}

template <NamedEnum E>
inline constexpr std::size_t memberCount = MemberCountOf(E{});

} // namespace engine

#define GAME_ENUM(Name, Underlying, ...)                                                                               \
    enum class Name : Underlying {                                                                                     \
        __VA_ARGS__                                                                                                    \
    };                                                                                                                 \
    inline const ::engine::EnumInfo& EnumInfoOf(Name) {                                                                \
        static const ::engine::EnumInfo info = ::engine::MakeEnumInfo(#Name, #__VA_ARGS__);                            \
        return info;                                                                                                   \
    }                                                                                                                  \
    [[maybe_unused]] constexpr std::size_t MemberCountOf(Name) { return ::engine::CountMembers(#__VA_ARGS__); }

#define CLASS_ENUM(Name, Underlying, ...)                                                                              \
    enum class Name : Underlying {                                                                                     \
        __VA_ARGS__                                                                                                    \
    };                                                                                                                 \
    friend const ::engine::EnumInfo& EnumInfoOf(Name) {                                                                \
        static const ::engine::EnumInfo info = ::engine::MakeEnumInfo(#Name, #__VA_ARGS__);                            \
        return info;                                                                                                   \
    }                                                                                                                  \
    friend constexpr std::size_t MemberCountOf(Name) { return ::engine::CountMembers(#__VA_ARGS__); }
