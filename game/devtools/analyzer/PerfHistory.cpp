/*
 * Keeps samples in a ring of fixed size and answers questions about the newest of them. Aggregate,
 * OnePercentLowFps and DetectModes begin with Sort, which fills one shared buffer with the values
 * that are there, in rising order, so a span from it is lost with the next such call.
 * LowModeRenderMeans takes the result of DetectModes and walks the ring itself, without that
 * buffer.
 */
#include "game/devtools/analyzer/PerfHistory.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace devtools {

// Needs at least one value, as it divides by their number. The sum is a double so that many small
// values do not lose precision.
static float Mean(std::span<const float> values) {
    return static_cast<float>(std::accumulate(values.begin(), values.end(), 0.0) / static_cast<double>(values.size()));
}

float PerfModeSplit::GetHighShare() const {
    return GetTotal() >= 1 ? static_cast<float>(highCount) / static_cast<float>(GetTotal()) : 0.0f;
}

int PerfModeSplit::GetMultiple() const {
    const float ratio = GetRatio();
    // These bounds leave only 2, 3 and 4 as the nearest whole number. A ratio of 2.05 gives 2,
    // while 2.3 is too far from it and gives 0.
    if (ratio < 1.5f || ratio > 4.5f) {
        return 0;
    }
    const float nearest = std::nearbyint(ratio);
    return std::abs(ratio - nearest) <= 0.08f ? static_cast<int>(nearest) : 0;
}

PerfHistory::PerfHistory(int capacity) : _ring(static_cast<std::size_t>(std::max(capacity, 8))) {
    // Sort never gathers more values than the ring has slots, so the buffer need not grow later.
    _scratch.reserve(_ring.size());
}

void PerfHistory::Add(const PerfSample& sample) {
    const auto size = static_cast<int>(_ring.size());
    _ring[static_cast<std::size_t>(_head)] = sample;
    // The head is the slot to be written next; once the ring is full, that is the oldest sample.
    _head = (_head + 1) % size;
    _count = std::min(_count + 1, size);
}

const PerfSample& PerfHistory::GetNewest(int back) const {
    const auto size = static_cast<int>(_ring.size());
    // Adding the size keeps the remainder from going negative: with 8 slots, a head of 0 and 0
    // back, it is slot 7.
    return _ring[static_cast<std::size_t>((_head - 1 - back + size) % size)];
}

PerfSample PerfHistory::GetItem(int index) const {
    return index < 0 || index >= _count ? PerfSample::CreateEmpty() : GetNewest(_count - 1 - index);
}

float PerfHistory::Get(const PerfSample& sample, PerfField field) {
    using enum PerfField;
    switch (field) {
    case FrameMs:
        return sample.frameMs;
    case Fps:
        return sample.fps;
    case CpuMainBusyMs:
        return sample.CpuMainBusyMs();
    case CpuRenderMs:
        return sample.cpuRenderMs;
    case GpuMs:
        return sample.gpuMs;
    case CpuPresentWaitMs:
        return sample.cpuPresentWaitMs;
    default: // from here on both are in one order
        break;
    }
    constexpr int firstCounter = 6;
    const int index = static_cast<int>(field);
    // A new counter needs the same place in PerfField and in measuredFields, or this reads another
    // field's values. Fields beyond the table count as missing.
    return index >= firstCounter && index < static_cast<int>(std::size(measuredFields)) ? sample.*measuredFields[index]
                                                                                        : PerfSample::Missing;
}

std::span<const float> PerfHistory::Sort(PerfField field, int count) {
    _scratch.clear();
    for (int i = 0; i < std::min(count, _count); ++i) {
        // Missing values are skipped and not replaced by older ones, so the result may hold fewer
        // than were asked for.
        if (const float value = Get(GetNewest(i), field); PerfSample::Has(value)) {
            _scratch.push_back(value);
        }
    }
    std::ranges::sort(_scratch);
    return _scratch;
}

float PerfHistory::Percentile(std::span<const float> sorted, float share) {
    // Needs at least one value, since the size is unsigned and 0 minus 1 would wrap. Five values
    // with a share of 0.95 give place 3.8, which is four fifths of the way from the fourth to the
    // fifth.
    const float place = static_cast<float>(sorted.size() - 1) * share;
    const auto below = static_cast<std::size_t>(place);
    const std::size_t above = std::min(below + 1, sorted.size() - 1);
    return std::lerp(sorted[below], sorted[above], std::clamp(place - static_cast<float>(below), 0.0f, 1.0f));
}

PerfStats PerfHistory::Aggregate(PerfField field, int count) {
    const std::span<const float> values = Sort(field, count);
    if (values.empty()) {
        return {};
    }
    return {.min = values.front(),
            .max = values.back(),
            .avg = Mean(values),
            .p50 = Percentile(values, 0.5f),
            .p95 = Percentile(values, 0.95f),
            .p99 = Percentile(values, 0.99f),
            .count = static_cast<int>(values.size())};
}

float PerfHistory::AverageFps(int count) {
    const PerfStats stats = Aggregate(PerfField::FrameMs, count);
    // Taken from the mean time and not from the mean of the rates: frames of 10 and 40 ms run at
    // 40 fps together, not at 62.5.
    return stats.avg > 0.0f ? 1000.0f / stats.avg : PerfSample::Missing;
}

float PerfHistory::OnePercentLowFps(int count) {
    std::span<const float> times = Sort(PerfField::FrameMs, count);
    // The values are sorted, so this cuts off those of zero or less at the front, which would
    // spoil the division below.
    times = times.subspan(static_cast<std::size_t>(std::ranges::upper_bound(times, 0.0f) - times.begin()));
    if (times.empty()) {
        return PerfSample::Missing;
    }
    // The slowest are at the end. Of 250 frames the last 2 count; below 200 it is just the slowest
    // one.
    return 1000.0f / Mean(times.last(std::max<std::size_t>(1, times.size() / 100)));
}

PerfModeSplit PerfHistory::DetectModes(PerfField field, int count) {
    const std::span<const float> values = Sort(field, count);
    const auto size = static_cast<int>(values.size());
    if (size < MinSamplesForSplit) {
        return {};
    }
    // The widest gap that leaves enough on both sides.
    const int edge = std::max(1, static_cast<int>(static_cast<float>(size) * MinClusterShare));
    float widest = 0.0f;
    std::size_t lastLow = 0;
    // With 100 values the edge is 15, so at least 16 stay below the gap and 15 above it. A few
    // outliers therefore cannot form a kind of their own.
    for (int i = edge; i < size - edge; ++i) {
        const auto place = static_cast<std::size_t>(i);
        if (values[place + 1] - values[place] > widest) {
            widest = values[place + 1] - values[place];
            lastLow = place;
        }
    }
    if (widest <= 0.0f) {
        return {};
    }
    const std::span<const float> low = values.first(lastLow + 1);
    const std::span<const float> high = values.subspan(lastLow + 1);
    const float lowMean = Mean(low);
    const float highMean = Mean(high);
    // Two kinds must be clearly apart: for means of 100 and 200 the high one has to reach 125, and
    // the gap has to span at least 50. A gap that is small against that distance points to one
    // broad spread.
    if (lowMean <= 0.0f || highMean < MinSeparation * lowMean || widest < MinGapFraction * (highMean - lowMean)) {
        return {};
    }
    // The threshold is the middle of the gap, so no value of this selection lies on it: 110 and
    // 190 around the gap give 150.
    return {.detected = true,
            .lowMean = lowMean,
            .highMean = highMean,
            .lowCount = static_cast<int>(low.size()),
            .highCount = static_cast<int>(high.size()),
            .threshold = (low.back() + high.front()) / 2.0f,
            .field = field};
}

PerfSample PerfHistory::LowModeRenderMeans(int count, const PerfModeSplit& split) const {
    PerfSample means;
    if (!split.detected) {
        return means;
    }
    for (const auto field : renderFields) {
        double sum = 0.0;
        int found = 0;
        for (int i = 0; i < std::min(count, _count); ++i) {
            const PerfSample& sample = GetNewest(i);
            const float value = Get(sample, split.field);
            // A sample without the split's own field belongs to neither kind and is left out. Each
            // render field has its own count, as it may be missing where others are present.
            if (PerfSample::Has(value) && value < split.threshold && PerfSample::Has(sample.*field)) {
                sum += sample.*field;
                ++found;
            }
        }
        means.*field = found > 0 ? static_cast<float>(sum / found) : PerfSample::Missing;
    }
    return means;
}

} // namespace devtools
