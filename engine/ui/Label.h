#pragma once
// Label: a text on a canvas, with the tags of engine/text/TextTags.h.

#include "engine/text/TextLayout.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

#include <string>

namespace engine {

class Label : public Graphic {
    COMPONENT(Label, Graphic)

public:
    const std::string& GetText() const { return _text; }
    void SetText(std::string text);
    const TextStyle& GetStyle() const { return _style; }
    void SetStyle(const TextStyle& style);
    // Makes the rectangle that the text has smaller: left, bottom, right, top.
    Vector4 GetMargin() const { return _margin; }
    void SetMargin(Vector4 margin);
    // How many characters show, as a reader counts them; -1 for all.
    void SetVisibleCharacters(int count);

    // As laid out in the rectangle it has now. Its places count from the top left corner of GetTextRect, with y going
    // down.
    const TextLayout& GetLayout() const;
    Rect GetTextRect() const;

    // With its margins; lines wrap at the width if there is one.
    Vector2 GetPreferredSize(float width = 0.0f) const;
    // What it needs to be read as it should be: the smallest that its style allows.
    Vector2 GetSmallestSize(float width = 0.0f) const;

    FIELDS(_text, _style, _margin, _visibleCharacters)

protected:
    void Paint(CanvasPainter& painter, Color color) const override;

private:
    void NoticeTextChanged();
    TextLayout Measure(float width) const;

    std::string _text;
    TextStyle _style;
    Vector4 _margin;
    int _visibleCharacters = -1;
    mutable TextLayout _layout;
    mutable Vector2 _layoutSize;
    mutable bool _isLaidOut = false;
};

} // namespace engine
