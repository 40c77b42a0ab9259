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

    // Where the line enters two boxes, and whether it does before `reach`: all shares of the way.
    struct Pair {
        bool meetsA, meetsB;
        float entryA, entryB;
    };

    // A box has `min` and `max`, each aligned and followed by four bytes of anything. Two take hardly longer than one.
    template <class Box>
    Pair Meet(const Box& a, const Box& b, float reach) const {
        const Sides sidesA = Cut(a.min, a.max);
        const Sides sidesB = Cut(b.min, b.max);
        const __m128 ins = _mm_unpacklo_ps(sidesA.in, sidesB.in); // x and y of both
        const __m128 outs = _mm_unpacklo_ps(sidesA.out, sidesB.out);
        const __m128 in = _mm_max_ps(_mm_max_ps(ins, _mm_movehl_ps(ins, ins)), _mm_unpackhi_ps(sidesA.in, sidesB.in));
        const __m128 out =
            _mm_min_ps(_mm_min_ps(outs, _mm_movehl_ps(outs, outs)), _mm_unpackhi_ps(sidesA.out, sidesB.out));
        const __m128 entry = _mm_max_ps(in, _mm_setzero_ps());
        const int meets = _mm_movemask_ps(_mm_cmple_ps(entry, _mm_min_ps(out, _mm_set1_ps(reach))));
        return {(meets & 1) != 0, (meets & 2) != 0, _mm_cvtss_f32(entry),
                _mm_cvtss_f32(_mm_shuffle_ps(entry, entry, 1))};
    }

private:
    struct Sides { // of a box, where the line crosses their planes
        __m128 in, out;
    };

    Sides Cut(const Vector3& min, const Vector3& max) const {
        const __m128 from = _mm_sub_ps(_mm_load_ps(&min.x), _extents);
        const __m128 to = _mm_add_ps(_mm_load_ps(&max.x), _extents);
        const __m128 a = _mm_mul_ps(_mm_sub_ps(from, _origin), _inverse);
        const __m128 b = _mm_mul_ps(_mm_sub_ps(to, _origin), _inverse);
        return {_mm_min_ps(a, b), _mm_max_ps(a, b)};
    }

    // Stays finite, or a line that runs exactly along the side of a box would miss it.
    static float Invert(float way) { return 1.0f / (std::abs(way) > 1e-20f ? way : std::copysign(1e-20f, way)); }

    __m128 _origin;
    __m128 _inverse;
    __m128 _extents;
};

} // namespace engine
