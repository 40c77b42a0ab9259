/*
 * Builds, applies, inverts and multiplies matrices for column vectors. Trs writes the turned and
 * scaled axes as columns, so its result scales first, then rotates, then moves. In a product the
 * right matrix acts first, so a parent's matrix stands left of its child's. Inverse works for any
 * invertible matrix, not just for those of Trs.
 */
#include "engine/maths/Matrix4x4.h"

namespace engine {

Matrix4x4 Matrix4x4::Trs(Vector3 position, Quaternion rotation, Vector3 scale) {
    // Each column is the place to which the matrix sends one unit axis. Scaling the axis after
    // turning it stretches the object along its own axes, not along those of the world.
    const Vector3 right = rotation * Vector3::Right() * scale.x;
    const Vector3 up = rotation * Vector3::Up() * scale.y;
    const Vector3 forward = rotation * Vector3::Forward() * scale.z;
    return {{right.x, right.y, right.z, 0, up.x, up.y, up.z, 0, forward.x, forward.y, forward.z, 0, position.x,
             position.y, position.z, 1}};
}

Vector4 Matrix4x4::Transform(Vector4 v) const {
    const auto row = [&](int r) { return At(r, 0) * v.x + At(r, 1) * v.y + At(r, 2) * v.z + At(r, 3) * v.w; };
    return {row(0), row(1), row(2), row(3)};
}

Matrix4x4 Matrix4x4::Inverse() const {
    // By the determinants of the upper and the lower two rows of each pair of columns.
    const auto& a = m;
    // The s values come from rows 0 and 1, the c values from rows 2 and 3. An s and a c whose
    // numbers add up to 5 cover complementary columns: s0 has columns 0 and 1, c5 has 2 and 3.
    const float s0 = a[0] * a[5] - a[4] * a[1];
    const float s1 = a[0] * a[9] - a[8] * a[1];
    const float s2 = a[0] * a[13] - a[12] * a[1];
    const float s3 = a[4] * a[9] - a[8] * a[5];
    const float s4 = a[4] * a[13] - a[12] * a[5];
    const float s5 = a[8] * a[13] - a[12] * a[9];
    const float c5 = a[10] * a[15] - a[14] * a[11];
    const float c4 = a[6] * a[15] - a[14] * a[7];
    const float c3 = a[6] * a[11] - a[10] * a[7];
    const float c2 = a[2] * a[15] - a[14] * a[3];
    const float c1 = a[2] * a[11] - a[10] * a[3];
    const float c0 = a[2] * a[7] - a[6] * a[3];
    const float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    const float d = 1.0f / determinant;
    Matrix4x4 result;
    // A determinant of 0, or one so small that its reciprocal overflows, ends here, as does NaN.
    if (!std::isfinite(d)) {
        result.m.fill(0.0f);
        return result;
    }
    // Each entry is the cofactor of the mirrored place, divided by the determinant. For a scale of
    // (2, 4, 5), s0 is 8, c5 is 5 and the determinant 40, so this entry is 4 * 5 / 40 = 0.5.
    result.At(0, 0) = (a[5] * c5 - a[9] * c4 + a[13] * c3) * d;
    result.At(0, 1) = (-a[4] * c5 + a[8] * c4 - a[12] * c3) * d;
    result.At(0, 2) = (a[7] * s5 - a[11] * s4 + a[15] * s3) * d;
    result.At(0, 3) = (-a[6] * s5 + a[10] * s4 - a[14] * s3) * d;
    result.At(1, 0) = (-a[1] * c5 + a[9] * c2 - a[13] * c1) * d;
    result.At(1, 1) = (a[0] * c5 - a[8] * c2 + a[12] * c1) * d;
    result.At(1, 2) = (-a[3] * s5 + a[11] * s2 - a[15] * s1) * d;
    result.At(1, 3) = (a[2] * s5 - a[10] * s2 + a[14] * s1) * d;
    result.At(2, 0) = (a[1] * c4 - a[5] * c2 + a[13] * c0) * d;
    result.At(2, 1) = (-a[0] * c4 + a[4] * c2 - a[12] * c0) * d;
    result.At(2, 2) = (a[3] * s4 - a[7] * s2 + a[15] * s0) * d;
    result.At(2, 3) = (-a[2] * s4 + a[6] * s2 - a[14] * s0) * d;
    result.At(3, 0) = (-a[1] * c3 + a[5] * c1 - a[9] * c0) * d;
    result.At(3, 1) = (a[0] * c3 - a[4] * c1 + a[8] * c0) * d;
    result.At(3, 2) = (-a[3] * s3 + a[7] * s1 - a[11] * s0) * d;
    result.At(3, 3) = (a[2] * s3 - a[6] * s1 + a[10] * s0) * d;
    return result;
}

Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b) {
    // A separate result keeps a and b readable to the end, even when the caller assigns the
    // product to one of them.
    Matrix4x4 product;
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 4; ++row) {
            product.At(row, column) = a.At(row, 0) * b.At(0, column) + a.At(row, 1) * b.At(1, column) +
                                      a.At(row, 2) * b.At(2, column) + a.At(row, 3) * b.At(3, column);
        }
    }
    return product;
}

} // namespace engine
