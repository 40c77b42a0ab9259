#include "game/services/rules/StatTable.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace services {

StatTable::StatTable(std::vector<std::int32_t>& ids, std::vector<std::int64_t>& values) : _ids(ids), _values(values) {
    const std::size_t length = std::min(ids.size(), values.size());
    ids.resize(length);
    values.resize(length);
}

std::optional<std::int64_t> StatTable::TryGet(std::int32_t id) const {
    const auto found = std::ranges::find(_ids, id);
    return found == _ids.end() ? std::nullopt : std::optional(_values[static_cast<std::size_t>(found - _ids.begin())]);
}

void StatTable::Set(std::int32_t id, std::int64_t value) {
    if (const auto found = std::ranges::find(_ids, id); found != _ids.end()) {
        _values[static_cast<std::size_t>(found - _ids.begin())] = value;
    } else {
        _ids.push_back(id);
        _values.push_back(value);
    }
}

void StatTable::SetMax(std::int32_t id, std::int64_t value) {
    if (TryGet(id).value_or(std::numeric_limits<std::int64_t>::min()) < value) {
        Set(id, value);
    }
}

void StatTable::MergeMax(const StatTable& other, std::span<const Follower> followers,
                         std::span<const std::int32_t> minMerged) {
    for (const std::int32_t id : minMerged) {
        const std::int64_t theirs = other.Get(id);
        if (theirs > 0 && (Get(id) < 1 || Get(id) > theirs)) {
            Set(id, theirs);
        }
    }
    for (const auto& [follower, leader] : followers) { // while the leaders still are what they were
        if (other.TryGet(leader) && other.TryGet(follower) && Get(leader) < other.Get(leader)) {
            Set(follower, other.Get(follower));
        }
    }
    for (std::size_t i = 0; i < other._ids.size(); ++i) {
        const std::int32_t id = other._ids[i];
        const bool follows = std::ranges::find(followers, id, &Follower::first) != followers.end();
        if (std::ranges::find(minMerged, id) == minMerged.end() && (!follows || !TryGet(id))) {
            SetMax(id, other._values[i]);
        }
    }
}

DailyTable::DailyTable(std::vector<std::int32_t>& ids, std::vector<std::int32_t>& days,
                       std::vector<std::int64_t>& values)
    : _ids(ids), _days(days), _values(values) {
    const std::size_t length = std::min({ids.size(), days.size(), values.size()});
    ids.resize(length);
    days.resize(length);
    values.resize(length);
}

std::int64_t* DailyTable::Find(std::int32_t id, std::int32_t day) {
    for (std::size_t i = 0; i < _ids.size(); ++i) {
        if (_ids[i] == id && _days[i] == day) {
            return &_values[i];
        }
    }
    return nullptr;
}

void DailyTable::Append(std::int32_t id, std::int32_t day, std::int64_t value) {
    _ids.push_back(id);
    _days.push_back(day);
    _values.push_back(value);
}

void DailyTable::Prune(std::int32_t oldestDay, std::int32_t newestDay) {
    std::size_t kept = 0;
    for (std::size_t i = 0; i < _ids.size(); ++i) {
        if (_days[i] >= oldestDay && _days[i] <= newestDay) {
            _ids[kept] = _ids[i];
            _days[kept] = _days[i];
            _values[kept++] = _values[i];
        }
    }
    _ids.resize(kept);
    _days.resize(kept);
    _values.resize(kept);
}

void DailyTable::Add(std::int32_t id, std::int32_t day, std::int64_t delta) {
    if (std::int64_t* value = Find(id, day)) {
        *value += delta;
        return;
    }
    Append(id, day, delta);
    Prune(day - daysKept + 1, day);
}

std::int64_t DailyTable::Sum(std::int32_t id, std::int32_t firstDay, std::int32_t lastDay) const {
    std::int64_t sum = 0;
    for (std::size_t i = 0; i < _ids.size(); ++i) {
        sum += _ids[i] == id && _days[i] >= firstDay && _days[i] <= lastDay ? _values[i] : 0;
    }
    return sum;
}

int DailyTable::CountActiveDays(std::int32_t id, std::int32_t firstDay, std::int32_t lastDay) const {
    int count = 0;
    for (std::size_t i = 0; i < _ids.size(); ++i) {
        count += _ids[i] == id && _days[i] >= firstDay && _days[i] <= lastDay && _values[i] > 0;
    }
    return count;
}

std::optional<int> DailyTable::GetVelocityPercent(std::int32_t id, std::int32_t today,
                                                  std::int32_t firstTrackedDay) const {
    const std::int32_t from = std::max(today - 27, firstTrackedDay);
    const int days = today - 7 - from + 1;
    const std::int64_t before = days > 6 ? Sum(id, from, today - 7) : 0;
    if (before <= 0) {
        return std::nullopt;
    }
    const double recent = static_cast<double>(Sum(id, today - 6, today)) / 7.0;
    return static_cast<int>(std::nearbyint(recent / (static_cast<double>(before) / days) * 100.0));
}

void DailyTable::MergeMax(const DailyTable& other) {
    for (std::size_t i = 0; i < other._ids.size(); ++i) {
        if (std::int64_t* value = Find(other._ids[i], other._days[i])) {
            *value = std::max(*value, other._values[i]);
        } else {
            Append(other._ids[i], other._days[i], other._values[i]);
        }
    }
    if (!_days.empty()) {
        const std::int32_t newest = *std::ranges::max_element(_days);
        Prune(newest - daysKept + 1, newest);
    }
}

} // namespace services
