#include "game/ui/Table.h"

#include "engine/scene/SceneObject.h"

#include <algorithm>

using namespace engine;

namespace ui {

namespace {

constexpr float lineHeight = 76.0f;
constexpr float headHeight = 44.0f;

SceneObject& AddLine(SceneObject& parent, const char* name, float height) {
    Image& panel = parent.AddChild(name).AddComponent<Image>();
    panel.takesPointers = false;
    panel.box.radius = 18.0f;
    LinearLayout& line = panel.GetObject().AddComponent<LinearLayout>();
    line.isVertical = false;
    line.spacing = 16.0f;
    line.alignment = ChildAlignment::MiddleLeft;
    line.padding = {18.0f, 0.0f, 18.0f, 0.0f};
    panel.GetObject().AddComponent<LayoutElement>().preferredSize.y = height;
    return panel.GetObject();
}

float MeasureHeading(const TableColumn& column) {
    return TextLayout::Make(column.heading, MakeTextStyle(TextKind::Small), {}).size.x;
}

Label& AddCell(SceneObject& line, const TableColumn& column, std::string text, TextKind kind, Color color) {
    Label& label = AddText(line, std::move(text), kind, color);
    TextStyle style = label.GetStyle();
    style.wraps = false;
    style.overflow = TextOverflow::Ellipsis;
    style.horizontal = column.alignment;
    label.SetStyle(style);
    LayoutElement& element = label.GetObject().AddComponent<LayoutElement>();
    element.smallestSize.x = MeasureHeading(column);
    element.preferredSize.x = element.smallestSize.x;
    element.flexibleSize.x = column.share;
    return label;
}

} // namespace

Table AddTable(SceneObject& parent, std::string name, std::vector<TableColumn> columns) {
    LinearLayout& table = AddColumn(parent, 4.0f);
    table.expandsWidth = true;
    SceneObject& object = table.GetObject();
    object.SetName(name);
    object.AddComponent<LayoutElement>().flexibleSize.y = 1.0f;

    SceneObject& head = AddLine(object, "Head", headHeight);
    head.GetComponent<Image>()->SetColor(Color::White().WithAlpha(0.0f));
    head.GetComponent<LinearLayout>()->padding.x += 12.0f; // as the list below it
    head.GetComponent<LinearLayout>()->padding.z += 12.0f;
    for (const TableColumn& column : columns) {
        AddCell(head, column, column.heading, TextKind::Small, colors::softInk);
    }
    LinearLayout& rows = AddList(object, "Rows", 6.0f);
    rows.padding.w = 4.0f;
    LayoutElement& room = rows.GetObject().GetParent()->AddComponent<LayoutElement>();
    room.preferredSize = {0, 0};
    room.flexibleSize.y = 1.0f;
    return {object, rows.GetObject(), std::move(columns)};
}

std::vector<Label*> AddTableRow(const Table& table, std::vector<std::string> texts) {
    texts.resize(table.columns.size());
    SceneObject& line = AddLine(table.rows, "Row", lineHeight);
    const bool isOdd = table.rows.GetChildCount() % 2 == 1;
    line.GetComponent<Image>()->SetColor(isOdd ? colors::paper : Shade(colors::shadedPaper, 0.98f));
    std::vector<Label*> labels;
    for (std::size_t i = 0; i < texts.size(); ++i) {
        labels.push_back(&AddCell(line, table.columns[i], std::move(texts[i]), TextKind::Body, colors::ink));
    }
    return labels;
}

} // namespace ui
