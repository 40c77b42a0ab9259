#pragma once
// LineTest: one line against many boxes along the axes, all three pairs of sides at once.

#include "engine/maths/Vector.h"

#include <immintrin.h>

namespace engine {

class LineTest {
public:
    // The boxes are grown by `extents` on all sides: that is how a box is swept.
    LineTest(Vector3 origin, Vector3 way, Vector3 extents)
        : _origin(Spread(origin)), _inverse(Spread({Invert(way.x), Invert(way.y), Invert(way.z)})),
          _extents(Spread(extents)) {}

    static __m128 Spread(Vector3 v) { return _mm_setr_ps(v.x, v.y, v.z, v.z); }

    // Whether the line meets the box before `reach`, a share of the way, and where. Both corners are aligned and
    // followed by four bytes of anything.
    bool Meets(const Vector3& min, const Vector3& max, float reach, float& entry) const {
        const __m128 from = _mm_sub_ps(_mm_load_ps(&min.x), _extents);
        const __m128 to = _mm_add_ps(_mm_load_ps(&max.x), _extents);
        const __m128 a = _mm_mul_ps(_mm_sub_ps(from, _origin), _inverse);
        const __m128 b = _mm_mul_ps(_mm_sub_ps(to, _origin), _inverse);
        const __m128 ins = _mm_min_ps(a, b);
        const __m128 outs = _mm_max_ps(a, b);
        const __m128 in = _mm_max_ss(_mm_max_ss(ins, _mm_movehl_ps(ins, ins)), _mm_shuffle_ps(ins, ins, 1));
        const __m128 out = _mm_min_ss(_mm_min_ss(outs, _mm_movehl_ps(outs, outs)), _mm_shuffle_ps(outs, outs, 1));
        entry = _mm_cvtss_f32(in) > 0.0f ? _mm_cvtss_f32(in) : 0.0f;
        return entry <= _mm_cvtss_f32(out) && entry <= reach;
    }

private:
    // Stays finite, or a line that runs exactly along the side of a box would miss it.
    static float Invert(float way) { return 1.0f / (std::abs(way) > 1e-20f ? way : std::copysign(1e-20f, way)); }

    __m128 _origin;
    __m128 _inverse;
    __m128 _extents;
};

} // namespace engine
