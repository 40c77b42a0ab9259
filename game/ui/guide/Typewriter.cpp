/*
 * Lays a line out as a whole, then uncovers it one character at a time.
 */
#include "game/ui/guide/Typewriter.h"

#include "engine/core/Time.h"

using namespace engine;

namespace ui {

// Where the second word ends.
static int GetFirstWords(const std::string& text) {
    const std::size_t first = text.find(' ');
    const std::size_t second = first == std::string::npos ? first : text.find(' ', first + 1);
    return static_cast<int>(std::min(second, text.size()));
}

Routine Typewriter::Write(Ref<Label> text, std::string line, float secondsALetter, std::function<void(char)> say) {
    text->SetText(line);
    const std::string shown = text->GetLayout().plainText;
    const auto count = static_cast<int>(text->GetLayout().characters.size());
    float debt = 0.0f;
    for (int i = std::min(GetFirstWords(shown), count); i < count; ++i) {
        text->SetVisibleCharacters(i);
        const char letter = shown[std::min(static_cast<std::size_t>(i), shown.size() - 1)];
        if (say) {
            say(letter);
        }
        debt += letter == ' ' ? secondsALetter / 2 : secondsALetter;
        // What a long frame overpays is kept: at 0.03 a letter, a frame of 0.1 leaves -0.07, and
        // the next two letters come without waiting.
        while (debt > 0.0f) {
            co_await NextFrame();
            debt -= Time::GetUnscaledDelta();
        }
    }
    text->SetVisibleCharacters(-1);
}

} // namespace ui
