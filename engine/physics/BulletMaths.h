/*
 * Copies vectors, rotations and poses into Bullet's types and back, where a Frame's three axes
 * stand for the rotation matrix.
 */
#pragma once
// Between the engine's vectors and Bullet's. Both worlds have the same axes, so nothing is turned.

#include "engine/physics/Shape.h"

#include <LinearMath/btTransform.h>

namespace engine {

inline btVector3 ToBullet(Vector3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(Quaternion q) { return {q.x, q.y, q.z, q.w}; }
inline btTransform ToBullet(Vector3 position, Quaternion rotation) {
    return btTransform(ToBullet(rotation), ToBullet(position));
}

inline btTransform ToBullet(const Frame& frame) {
    // btMatrix3x3 takes its numbers row by row, so each axis goes down a column: right fills the
    // first, up the second, forward the third. FromBullet reads the same columns back, so the two
    // have to change together.
    const btMatrix3x3 basis(frame.right.x, frame.up.x, frame.forward.x, frame.right.y, frame.up.y, frame.forward.y,
                            frame.right.z, frame.up.z, frame.forward.z);
    return btTransform(basis, ToBullet(frame.origin));
}

inline Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

inline Frame FromBullet(const btTransform& pose) {
    const btMatrix3x3& basis = pose.getBasis();
    return {FromBullet(pose.getOrigin()), FromBullet(basis.getColumn(0)), FromBullet(basis.getColumn(1)),
            FromBullet(basis.getColumn(2))};
}

inline Quaternion FromBullet(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }

} // namespace engine
