#pragma once
// Helpers for UTF-8 text.

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Random;

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
std::string_view Trim(std::string_view text);
// Empty, or nothing but white space.
inline bool IsBlank(std::string_view text) { return Trim(text).empty(); }
std::vector<std::string> Split(std::string_view text, char separator);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string ReplaceAll(std::string text, std::string_view what, std::string_view with);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

// The first `count` characters, never cutting one in the middle.
std::string_view FirstCharacters(std::string_view text, std::size_t count);
std::size_t CountCharacters(std::string_view text);
// Takes one character off the front of a text that isn't empty.
char32_t TakeCharacter(std::string_view& text);
// What is no character, as half of a pair of UTF-16, becomes U+FFFD.
void AppendCharacter(std::string& text, char32_t character);

// Broken sequences read as U+FFFD.
std::u32string ToUtf32(std::string_view text);
std::u16string ToUtf16(std::string_view text);
std::string FromUtf32(std::u32string_view text);
// Whether no sequence is broken.
bool IsUtf8(std::string_view text);

// Two digits a byte: "3f25".
std::string ToHex(std::string_view bytes);
std::string ToBase64(std::string_view bytes);
// Blanks count as "+". False when the text isn't Base64.
bool TryFromBase64(std::string_view text, std::string& bytes);

// A random id like "3f2504e0-4f89-41d3-9a0c-0305e82c3301". With a generator it is the same for the same seed.
std::string NewGuid();
std::string NewGuid(Random& random);

} // namespace engine
