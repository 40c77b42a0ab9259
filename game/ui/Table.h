#pragma once
// Table: rows of texts in columns, with headings, in the look of the theme. It scrolls when it is too long.
//
//   const Table table = AddTable(window, "Rivals", {{"Company"}, {"Buses", 0.0f, HorizontalAlignment::Right}});
//   AddTableRow(table, {"Marigold Travels", "12"});
//
// A column is never so narrow that its heading is cut; other texts that are too long end in dots.

#include "game/ui/Theme.h"

namespace ui {

struct TableColumn {
    std::string heading;
    float share = 1.0f; // of the width that the headings leave; 0 is as wide as its heading
    engine::HorizontalAlignment alignment = engine::HorizontalAlignment::Left;
};

struct Table {
    engine::SceneObject& object;
    engine::SceneObject& rows; // can be emptied and filled again
    std::vector<TableColumn> columns;
};

// Takes what is left of a column's height.
Table AddTable(engine::SceneObject& parent, std::string name, std::vector<TableColumn> columns);

// One text for each column; returns them. What is missing stays empty.
std::vector<engine::Label*> AddTableRow(const Table& table, std::vector<std::string> texts);

} // namespace ui
