#include "game/ui/ride/RideParts.h"

#include "engine/scene/SceneObject.h"
#include "game/ui/ShrinkToFit.h"

using namespace engine;

namespace ui {

Label& AddLine(SceneObject& parent, std::string text, float size, Color color, bool isBold, HorizontalAlignment side) {
    Label& label = AddText(parent, std::move(text), isBold ? TextKind::Title : TextKind::Body, color);
    TextStyle style = label.GetStyle();
    style.size = size;
    style.wraps = false;
    style.horizontal = side;
    label.SetStyle(style);
    label.GetComponent<RectTransform>()->SetSize(label.GetPreferredSize());
    return label;
}

Label& FillRow(Label& label) {
    TextStyle style = label.GetStyle();
    style.overflow = TextOverflow::Ellipsis;
    style.wraps = true; // two small lines are as high as one
    if (!style.isAutoSized) {
        style.isAutoSized = true;
        style.largestSize = style.size;
        style.smallestSize = style.size * 0.5f;
    }
    label.SetStyle(style);
    FixHeight(label, style.size * 1.4f);
    LayoutElement& element = *label.GetComponent<LayoutElement>();
    element.smallestSize.x = 0.0f;
    element.flexibleSize.x = 1.0f;
    return label;
}

Label& AddFact(SceneObject& parent, Icon icon, std::string text, Color iconColor, Color textColor, float size) {
    LinearLayout& row = AddRow(parent, size * 0.32f);
    AddIcon(row.GetObject(), icon, size * 1.2f, iconColor);
    return AddLine(row.GetObject(), std::move(text), size, textColor, false);
}

void FixSize(Component& part, Vector2 size) {
    part.GetComponent<RectTransform>()->SetSize(size);
    LayoutElement& element = part.GetObject().GetOrAddComponent<LayoutElement>();
    element.smallestSize = size;
    element.preferredSize = size;
}

void FixHeight(Component& part, float height) {
    LayoutElement& element = part.GetObject().GetOrAddComponent<LayoutElement>();
    element.smallestSize.y = height;
    element.preferredSize.y = height;
}

void FitIntoRow(Button& button, bool isEqual) {
    LayoutElement& element = button.GetObject().GetOrAddComponent<LayoutElement>();
    element.smallestSize.x = 0.0f;
    element.flexibleSize.x = 1.0f;
    if (isEqual) {
        element.preferredSize.x = 0.0f;
    }
    Vector4& padding = button.GetComponent<LinearLayout>()->padding;
    padding.x = padding.z = 20.0f;
    Label& label = *button.GetComponentInChildren<Label>(true);
    ShrinkToFit(label);
}

LinearLayout& AddGlass(SceneObject& parent, std::string name, bool isVertical, float spacing, Vector4 padding) {
    Image& glass = AddPanel(parent, std::move(name), PanelKind::Glass);
    LinearLayout& content = glass.GetObject().AddComponent<LinearLayout>();
    content.isVertical = isVertical;
    content.spacing = spacing;
    content.padding = padding;
    content.alignment = isVertical ? ChildAlignment::UpperLeft : ChildAlignment::MiddleLeft;
    return content;
}

} // namespace ui
