/*
 * Lays out a text when its layout is first asked for and keeps the result until the text, style,
 * margin or size changes. Painting uses that kept layout, while the size questions of layout
 * groups make one of their own through Measure.
 */
#include "engine/ui/Label.h"

#include "engine/ui/CanvasPainter.h"
#include "engine/ui/Layout.h"

namespace engine {

COMPONENT_CODE(Label)

void Label::NoticeTextChanged() {
    _isLaidOut = false;
    NoticeChanged();
    NoticeLayoutChanged(GetObject());
}

void Label::SetText(std::string text) {
    if (text != _text) {
        _text = std::move(text);
        NoticeTextChanged();
    }
}

void Label::SetStyle(const TextStyle& style) {
    _style = style;
    NoticeTextChanged();
}

void Label::SetMargin(Vector4 margin) {
    _margin = margin;
    NoticeTextChanged();
}

// Changes only what is painted: the layout and the groups around it stay as they are.
void Label::SetVisibleCharacters(int count) {
    if (count != _visibleCharacters) {
        _visibleCharacters = count;
        NoticeChanged();
    }
}

Rect Label::GetTextRect() const {
    const Rect rect = GetRect();
    // Y goes up here, so the top margin comes off max.y.
    return {{rect.min.x + _margin.x, rect.min.y + _margin.y}, {rect.max.x - _margin.z, rect.max.y - _margin.w}};
}

const TextLayout& Label::GetLayout() const {
    const Vector2 size = GetTextRect().GetSize();
    // The rectangle can change without word to the label, so its size is compared as well.
    if (!_isLaidOut || !AreSame(size, _layoutSize)) {
        // A rectangle without any room is not one without limits.
        _layout = TextLayout::Make(_text, _style, {std::max(size.x, 1.0f), std::max(size.y, 1.0f)});
        _layoutSize = size;
        _isLaidOut = true;
    }
    return _layout;
}

TextLayout Label::Measure(float width) const {
    TextStyle style = _style;
    style.overflow = TextOverflow::Overflow;
    // A width of 100 with margins of 10 on both sides leaves 80. The least is 1, as 0 would mean
    // no limit.
    const float room = width > 0.0f ? std::max(width - _margin.x - _margin.z, 1.0f) : 0.0f;
    return TextLayout::Make(_text, style, {room, 0});
}

Vector2 Label::GetPreferredSize(float width) const {
    return Measure(width).size + Vector2{_margin.x + _margin.z, _margin.y + _margin.w};
}

Vector2 Label::GetSmallestSize(float width) const {
    // Such a style can make do with less room, so it sets no least size.
    if (_style.isAutoSized || _style.overflow != TextOverflow::Overflow) {
        return {};
    }
    const TextLayout layout = Measure(width);
    return Vector2{_style.wraps ? layout.longestWord : layout.size.x, layout.size.y} +
           Vector2{_margin.x + _margin.z, _margin.y + _margin.w};
}

void Label::Paint(CanvasPainter& painter, Color color) const {
    const Rect rect = GetTextRect();
    painter.AddText(GetLayout(), {rect.min.x, rect.max.y}, color, _visibleCharacters);
}

} // namespace engine
