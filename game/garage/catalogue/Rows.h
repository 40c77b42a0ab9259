#pragma once
// Finding things in the catalogues' tables, and in the records that follow them.

#include <algorithm>
#include <vector>

namespace garage {

// Points `found` at the first row with this value, or at none. Returns whether there is one.
template <class Row, class Table, class Value>
bool FindRow(const std::vector<Row>& rows, Value Table::* field, const Value& value, const Row*& found) {
    const auto row = std::ranges::find(rows, value, field);
    found = row != rows.end() ? &*row : nullptr;
    return found != nullptr;
}

// The first element whose `field` has this value, or null.
template <class List, class T, class Value>
auto* Find(List& list, Value T::* field, const Value& value) {
    const auto place = std::ranges::find(list, value, field);
    return place != list.end() ? &*place : nullptr;
}

// The rows that `fits` accepts, in the order of the table.
template <class Row, class Condition>
std::vector<const Row*> SelectRows(const std::vector<Row>& rows, Condition fits) {
    std::vector<const Row*> selected;
    for (const Row& row : rows) {
        if (fits(row)) {
            selected.push_back(&row);
        }
    }
    return selected;
}

} // namespace garage
