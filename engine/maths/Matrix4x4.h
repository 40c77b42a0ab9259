#pragma once
// Matrix4x4: columns, with the translation in the last one; multiplies column vectors.

#include "engine/maths/Quaternion.h"

#include <array>

namespace engine {

struct Matrix4x4 {
    // m[column * 4 + row], as shaders take it.
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static constexpr Matrix4x4 Identity() { return {}; }
    static Matrix4x4 Trs(Vector3 position, Quaternion rotation, Vector3 scale);
    constexpr float At(int row, int column) const { return m[static_cast<std::size_t>(column * 4 + row)]; }
    constexpr float& At(int row, int column) { return m[static_cast<std::size_t>(column * 4 + row)]; }
    constexpr Vector3 GetPosition() const { return {m[12], m[13], m[14]}; }
    constexpr Vector3 GetColumn(int column) const { return {At(0, column), At(1, column), At(2, column)}; }

    // For affine matrices, which is what scene objects have.
    constexpr Vector3 TransformPoint(Vector3 p) const {
        return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
                m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
    }

    constexpr Vector3 TransformVector(Vector3 v) const {
        return {m[0] * v.x + m[4] * v.y + m[8] * v.z, m[1] * v.x + m[5] * v.y + m[9] * v.z,
                m[2] * v.x + m[6] * v.y + m[10] * v.z};
    }

    Vector4 Transform(Vector4 v) const;

    // All zeros when there is none, as for an object with a scale of 0 on some axis.
    Matrix4x4 Inverse() const;

    RECORD(Matrix4x4, m)
};

Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b);

} // namespace engine
