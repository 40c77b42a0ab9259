/*
 * The one-byte codes that the writer puts out and the reader takes in: what a record is, what kind
 * a class's member has, and how a number is stored. Both cast straight between these enumerations
 * and bytes, so the values are the file layout itself, and changing one makes existing files
 * unreadable.
 */
#pragma once
// The numbers of the binary object format, as far as records use it.

#include <cstddef>
#include <cstdint>

namespace foundation::binary_format {

enum class RecordType : std::uint8_t {
    Header = 0x00,
    ClassWithId = 0x01,
    ClassWithMembersAndTypes = 0x05,
    ObjectText = 0x06,
    TypedPrimitive = 0x08,
    Reference = 0x09,
    Null = 0x0A,
    MessageEnd = 0x0B,
    Library = 0x0C,
    ManyNulls256 = 0x0D,
    ManyNulls = 0x0E,
    PrimitiveArray = 0x0F,
    ObjectArray = 0x10,
    TextArray = 0x11
};

enum class MemberType : std::uint8_t {
    Primitive = 0,
    Text = 1,
    Object = 2,
    SystemClass = 3,
    Class = 4,
    ObjectArray = 5,
    TextArray = 6,
    PrimitiveArray = 7
};

enum class PrimitiveType : std::uint8_t {
    None = 0,
    Boolean = 1,
    Byte = 2,
    Char = 3,
    Double = 6,
    Int16 = 7,
    Int32 = 8,
    Int64 = 9,
    SByte = 10,
    Single = 11,
    TimeSpan = 12,
    DateTime = 13,
    UInt16 = 14,
    UInt32 = 15,
    UInt64 = 16
};

// Sizes other than 1, 2 and 4 count as 64-bit: 4 and signed gives Int32, 8 and unsigned gives
// UInt64.
constexpr PrimitiveType GetWholeType(std::size_t size, bool isSigned) {
    switch (size) {
    case 1:
        return isSigned ? PrimitiveType::SByte : PrimitiveType::Byte;
    case 2:
        return isSigned ? PrimitiveType::Int16 : PrimitiveType::UInt16;
    case 4:
        return isSigned ? PrimitiveType::Int32 : PrimitiveType::UInt32;
    default:
        return isSigned ? PrimitiveType::Int64 : PrimitiveType::UInt64;
    }
}

} // namespace foundation::binary_format
