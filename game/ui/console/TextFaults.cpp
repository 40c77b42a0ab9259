/*
 * Looks for texts that are hard to read on the present screen. FindShownTexts collects the labels
 * that can be seen, each with the area of its letters in pixels. FindFault then tests each one
 * alone, against its own room, the screen and its button, and FindTextFaults compares them in
 * pairs for overlaps. The result is one sentence for each fault, which "texts.check" prints line
 * by line.
 */
#include "game/ui/console/TextFaults.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/device/Window.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Mask.h"
#include "game/ui/console/TapCommand.h"

#include <algorithm>

using namespace engine;

namespace ui {

namespace {

struct ShownText {
    Ref<Label> label;
    std::string words;
    Rect area; // of its letters, in pixels
};

Rect GetPixels(const Label& label, Rect area) {
    const SceneObject& object = label.GetObject();
    // World positions serve as pixels here, which fits canvases of the kind Screen; IsOnScreen
    // lets no others through.
    const Vector3 min = object.TransformPoint({area.min.x, area.min.y, 0});
    const Vector3 max = object.TransformPoint({area.max.x, area.max.y, 0});
    return {{min.x, min.y}, {max.x, max.y}};
}

// Capitals and what hangs below the line take about so much of its height.
Rect GetLetters(const Label& label) {
    constexpr float free = 0.14f;
    const TextLayout& layout = label.GetLayout();
    const Rect box = label.GetTextRect();
    // Starts inside out, so that the first character sets all four sides. Without characters it
    // would stay infinite, which is why FindShownTexts drops blank labels before it asks for the
    // letters.
    Rect letters{{infinity, infinity}, {-infinity, -infinity}};
    for (const PlacedCharacter& character : layout.characters) {
        const float margin = free * (character.max.y - character.min.y);
        // The layout counts y downwards from the top of the box, while the box counts upwards, so
        // min and max change places. For a character from 0 to 20 in a box with its top at 50 the
        // margin is 2.8, and its letters reach from 32.8 to 47.2.
        letters.min = {std::min(letters.min.x, box.min.x + character.min.x),
                       std::min(letters.min.y, box.max.y - character.max.y + margin)};
        letters.max = {std::max(letters.max.x, box.min.x + character.max.x),
                       std::max(letters.max.y, box.max.y - character.min.y - margin)};
    }
    return GetPixels(label, letters);
}

// What has been scrolled out of its list can't be read, and needn't be.
bool IsMaskedOut(const Label& label, Vector2 pixel) {
    // Begins at the label itself and goes up to the root, as one mask anywhere on the way is
    // enough to hide the point.
    for (const SceneObject* object = &label.GetObject(); object; object = object->GetParent()) {
        const Ref<Mask> mask = object->GetComponent<Mask>();
        Vector2 local;
        if (mask && mask->IsEnabled() && mask->GetComponent<RectTransform>()->ScreenToLocal(pixel, local) &&
            mask->GetArea().Contains(local) == mask->isInverted) {
            return true;
        }
    }
    return false;
}

bool IsOnScreen(const Label& label) {
    const Canvas* canvas = Canvas::FindOutermost(label.GetObject());
    return canvas && canvas->kind == CanvasKind::Screen && label.GetColor().a > 0.0f &&
           GroupState::At(label.GetObject()).alpha >= 0.99f;
}

std::vector<ShownText> FindShownTexts() {
    std::vector<ShownText> texts;
    for (const Ref<Label>& label : Scenes::FindAll<Label>()) {
        if (!label->IsActiveAndEnabled() || Trim(label->GetLayout().plainText).empty() || !IsOnScreen(*label) ||
            label->GetObject().GetComponentInParents<InputField>()) { // what is written there scrolls
            continue;
        }
        const Rect letters = GetLetters(*label);
        // The middle of the letters must be on the screen, so a text that is mostly outside is
        // left out, and one that only crosses the edge stays for FindFault. Both corners are
        // tested against masks, so a line that is half scrolled away is left out too.
        if (Rect{{}, Window::GetSize()}.Contains(letters.GetCenter()) &&
            IsUncovered(*label->GetComponent<RectTransform>()) && !IsMaskedOut(*label, letters.min) &&
            !IsMaskedOut(*label, letters.max)) {
            texts.push_back({label, Join(Split(label->GetLayout().plainText, '\n'), " "), letters});
        }
    }
    return texts;
}

// What stands on the edge, as the name of a key, belongs there.
bool SticksOut(const ShownText& text) {
    constexpr float tolerance = 2.0f; // pixels
    const Ref<Button> button = text.label->GetComponentInParents<Button>();
    if (!button) {
        return false;
    }
    // The loop ends at the button because that was found among the label's parents. An ignored
    // LayoutElement on the label or anything between them marks a part that is placed freely.
    for (const SceneObject* part = &text.label->GetObject(); part != &button->GetObject(); part = part->GetParent()) {
        const Ref<LayoutElement> place = part->GetComponent<LayoutElement>();
        if (place && place->isIgnored) {
            return false;
        }
    }
    const auto corners = button->GetComponent<RectTransform>()->GetWorldCorners();
    // Only the left and right sides count. With a button from 100 to 300, letters that begin at 97
    // stick out, and those at 99 don't.
    return text.area.min.x < corners[0].x - tolerance || text.area.max.x > corners[2].x + tolerance;
}

std::string FindFault(const ShownText& text) {
    constexpr float tolerance = 2.0f; // units, and pixels
    const Vector2 room = text.label->GetTextRect().GetSize();
    const Vector2 screen = Window::GetSize();
    TextStyle whole = text.label->GetStyle();
    // Laid out again without cutting: the label's own layout may have been shortened to fit, and
    // its size would then hide the fault.
    whole.overflow = TextOverflow::Overflow;
    const TextLayout layout = TextLayout::Make(text.label->GetText(), whole, room);
    if (layout.size.x > room.x + tolerance) {
        return Format("is {0:0} wide and has room for {1:0}", layout.size.x, room.x);
    }
    // A single line is never called too high. Several lines may exceed the room by half the font
    // size: with size 30 and room for 60, the fault begins above 75.
    if (layout.lines.size() > 1 && layout.size.y > room.y + 0.5f * layout.fontSize) {
        return Format("is {0:0} high and has room for {1:0}", layout.size.y, room.y);
    }
    if (text.area.min.x < -tolerance || text.area.min.y < -tolerance || text.area.max.x > screen.x + tolerance ||
        text.area.max.y > screen.y + tolerance) {
        return "leaves the screen";
    }
    if (SticksOut(text)) {
        return "sticks out of its button";
    }
    return "";
}

bool Overlap(const Rect& a, const Rect& b) {
    constexpr float share = 0.2f; // of the smaller one's height
    const Vector2 common{std::min(a.max.x, b.max.x) - std::max(a.min.x, b.min.x),
                         std::min(a.max.y, b.max.y) - std::max(a.min.y, b.min.y)};
    // For heights of 40 and 20 the least is 4, so a common area 10 wide and 3 high is let pass.
    // Rectangles that lie apart have a negative common side and fail the test as well.
    const float least = share * std::min(a.GetSize().y, b.GetSize().y);
    return common.x > least && common.y > least;
}

std::string CheckTexts(const std::vector<std::string>&) {
    const std::vector<std::string> faults = FindTextFaults();
    return faults.empty() ? "all texts can be read" : Join(faults, "\n");
}

} // namespace

std::vector<std::string> FindTextFaults() {
    const std::vector<ShownText> texts = FindShownTexts();
    std::vector<std::string> faults;
    for (std::size_t i = 0; i < texts.size(); ++i) {
        if (const std::string fault = FindFault(texts[i]); !fault.empty()) {
            faults.push_back(Format("\"{0}\" {1}", texts[i].words, fault));
        }
        // Going only up to i compares each pair once and no text with itself. Two labels with the
        // same words aren't reported.
        for (std::size_t j = 0; j < i; ++j) {
            if (texts[i].words != texts[j].words && Overlap(texts[i].area, texts[j].area)) {
                faults.push_back(Format("\"{0}\" lies over \"{1}\"", texts[i].words, texts[j].words));
            }
        }
    }
    return faults;
}

void AddTextsCommand() {
    Console::Add("texts.check", "lists the texts on the screen that can't be read well", &CheckTexts);
}

} // namespace ui
