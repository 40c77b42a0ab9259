/*
 * Follows a smooth line through points at an even pace. The curve's own parameter does not run
 * evenly with distance, so the constructor measures the line once into a table of lengths.
 * GetAtDistance searches that table and lets GetInPiece compute the exact place, and
 * GetNearestDistance builds on both. Points and table must stay in step, as nothing measures again
 * after construction.
 */
#include "engine/maths/Spline.h"

#include <algorithm>

namespace engine {

static constexpr std::size_t samplesPerPiece = 16;

Spline::Spline(std::vector<Vector3> points, bool isClosed) : _points(std::move(points)), _isClosed(isClosed) {
    // The table stays empty here, which the other methods take as a line without length.
    if (_points.size() < 2) {
        return;
    }
    const std::size_t pieces = _isClosed ? _points.size() : _points.size() - 1;
    _lengths.reserve(pieces * samplesPerPiece + 1);
    _lengths.push_back(0.0f);
    Vector3 last = _points.front();
    for (std::size_t i = 1; i <= pieces * samplesPerPiece; ++i) {
        // The very last sample belongs to the end of the last piece: with 3 pieces, i = 48 gives
        // piece 2 and t = 1.
        const std::size_t piece = std::min(i / samplesPerPiece, pieces - 1);
        const float t = static_cast<float>(i - piece * samplesPerPiece) / samplesPerPiece;
        const Vector3 position = GetInPiece(piece, t).position;
        _lengths.push_back(_lengths.back() + Distance(last, position));
        last = position;
    }
}

SplineSample Spline::GetInPiece(std::size_t piece, float t) const {
    const auto point = [this](std::ptrdiff_t index) {
        const auto count = static_cast<std::ptrdiff_t>(_points.size());
        // A closed line takes its neighbours from round the joint; an open one repeats its end
        // points.
        index = _isClosed ? (index + count) % count : std::clamp<std::ptrdiff_t>(index, 0, count - 1);
        return _points[static_cast<std::size_t>(index)];
    };
    const auto i = static_cast<std::ptrdiff_t>(piece);
    const CurvePiece curve(point(i - 1), point(i), point(i + 1), point(i + 2));
    return {curve.GetPosition(t), curve.GetSlope(t).Normalized()};
}

SplineSample Spline::GetAtDistance(float distance) const {
    if (_lengths.empty()) {
        return {_points.empty() ? Vector3::Zero() : _points.front(), Vector3::Forward()};
    }
    const float held = Clamp(distance, 0.0f, GetLength());
    const auto after = std::ranges::upper_bound(_lengths, held);
    // The table starts with 0 and `held` is at least 0, so the index is at least 1 and index - 1
    // is valid. At the full length the search finds nothing greater, so the last entry is taken.
    const std::size_t index = std::min(static_cast<std::size_t>(after - _lengths.begin()), _lengths.size() - 1);
    const float step = _lengths[index] - _lengths[index - 1];
    // Points in the same place give samples without any distance between them.
    const float share = step > 0.0f ? (held - _lengths[index - 1]) / step : 0.0f;
    const float sample = static_cast<float>(index - 1) + share;
    const std::size_t piece = (index - 1) / samplesPerPiece;
    // Index 20 with a share of 0.5 is sample 19.5, thus piece 1 at t = 19.5 / 16 - 1 = 0.21875.
    return GetInPiece(piece, sample / samplesPerPiece - static_cast<float>(piece));
}

float Spline::GetNearestDistance(Vector3 point) const {
    float nearest = 0.0f;
    float shortest = infinity;
    // Trying all samples first finds the right stretch of the line; the search below only improves
    // on it locally.
    for (const float distance : _lengths) {
        const float square = (GetAtDistance(distance).position - point).SquareLength();
        if (square < shortest) {
            shortest = square;
            nearest = distance;
        }
    }
    // Starts at about the spacing of the samples and halves whenever neither side is nearer, down
    // to a centimetre. Each move must lower `shortest`, so the search cannot swing back and forth.
    for (float step = GetLength() / static_cast<float>(std::max<std::size_t>(_lengths.size(), 1)); step > 0.01f;) {
        const float before = (GetAtDistance(nearest - step).position - point).SquareLength();
        const float behind = (GetAtDistance(nearest + step).position - point).SquareLength();
        if (std::min(before, behind) < shortest) {
            shortest = std::min(before, behind);
            // The way is held at both ends, so on a closed line the search does not cross the
            // joint.
            nearest = Clamp(nearest + (before < behind ? -step : step), 0.0f, GetLength());
        } else {
            step *= 0.5f;
        }
    }
    return nearest;
}

} // namespace engine
