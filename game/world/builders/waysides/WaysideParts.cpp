/*
 * Adds the shapes that the waysides share to the Mason that is passed in, and keeps no state of
 * its own. The larger parts are made of the smaller ones: a kiosk is posts, a slab and a dome, and
 * an arcade is a row of arches. Solid parts are placed by the middle of their underside, while
 * arches are measured along a Wall, which MakeFace can make from the middle of its foot.
 */
#include "game/world/builders/waysides/WaysideParts.h"

#include <array>
#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

Color Paint(std::uint32_t color, Surface surface) { return Coat(surface, Color::FromHex(color)); }

void AddBlock(Mason& mason, Vector3 foot, Vector3 size, Color coat, Detail last) {
    // Only a foot at exactly y = 0 gets the footing. The box grows downwards while its top stays
    // at size.y: with a footing of 0.5, a block of 2 m would be 2.5 high around 0.75, from -0.5 to
    // 2.
    const float below = foot.y == 0 ? footing : 0.0f;
    mason.AddBox(foot + Vector3{0, (size.y - below) * 0.5f, 0}, {size.x, size.y + below, size.z}, coat, last,
                 engine::BoxSides::standing);
}

void AddHipRoof(Mason& mason, Vector3 foot, Vector2 size, float rise, Color coat) {
    // Half the length of the ridge. A roof of 5.6 by 4.4 gets 2.8 - 1.76 = 1.04, but one of 21 by
    // 27 would get -0.3, so it is held at 0 and the roof becomes a pyramid instead of crossing its
    // own ridge.
    const float x = size.x * 0.5f, z = size.y * 0.5f, ridge = std::max(0.0f, x - z * 0.8f);
    const Vector3 frontRight = foot + Vector3{x, 0, z}, frontLeft = foot + Vector3{-x, 0, z};
    const Vector3 backRight = foot + Vector3{x, 0, -z}, backLeft = foot + Vector3{-x, 0, -z};
    const Vector3 right = foot + Vector3{ridge, rise, 0}, left = foot + Vector3{-ridge, rise, 0};
    mason.AddSheet({frontRight, right, left, frontLeft}, coat, Detail::Far);
    mason.AddSheet({backLeft, left, right, backRight}, coat, Detail::Far);
    // The ends are triangles: the ridge point is given twice to fill the four corners of a sheet.
    // All four sheets list their corners in the same turn as seen from outside; keep that order.
    mason.AddSheet({backRight, right, right, frontRight}, coat, Detail::Far);
    mason.AddSheet({frontLeft, left, left, backLeft}, coat, Detail::Far);
}

void AddOnionDome(Mason& mason, Vector3 foot, float radius, Color coat) {
    const Vector2 dome[] = {{radius, 0},
                            {radius * 1.1f, radius * 0.35f},
                            {radius * 1.05f, radius * 0.62f},
                            {radius * 0.86f, radius * 0.95f},
                            {radius * 0.5f, radius * 1.25f},
                            {radius * 0.14f, radius * 1.5f}};
    const Vector2 pot[] = {{radius * 0.13f, 0},
                           {radius * 0.2f, radius * 0.1f},
                           {radius * 0.07f, radius * 0.22f},
                           {radius * 0.1f, radius * 0.3f},
                           {0, radius * 0.62f}};
    mason.AddLathe(foot, dome, coat, Detail::Far);
    // The dome's profile stops at a radius of 0.14 and leaves a hole at 1.5. The pot starts a
    // little lower, at 1.46, and is already wider than the hole where it comes out, so it covers
    // it.
    mason.AddLathe(foot + Vector3{0, radius * 1.46f, 0}, pot, Paint(0xE8B23A, Surface::Metal));
}

void AddKiosk(Mason& mason, Vector3 foot, float width, Color stone, Color dome) {
    const float height = width * 0.95f, half = width * 0.4f;
    AddPosts(mason, foot, {2 * half, height, 2 * half}, 2, width * 0.09f, stone);
    AddBlock(mason, foot + Vector3{0, height, 0}, {width * 1.25f, width * 0.09f, width * 1.25f}, stone);
    // The slab ends at 1.04 times the width and the dome starts at 0.95 * 1.09 = 1.0355 times, so
    // it sinks in slightly and no gap shows.
    AddOnionDome(mason, foot + Vector3{0, height * 1.09f, 0}, width * 0.45f, dome);
}

void AddPosts(Mason& mason, Vector3 foot, Vector3 size, int count, float thickness, Color coat) {
    for (int i = 0; i < count; ++i) {
        // Spreads the posts from edge to edge: three over 6.5 m stand at -3.25, 0 and 3.25. One
        // post alone would divide by zero, so count must be at least 2. The size goes to the
        // middles of the posts, whose outer faces lie half a thickness further out.
        const float x = size.x * (static_cast<float>(i) / static_cast<float>(count - 1) - 0.5f);
        for (const float z : {-0.5f, 0.5f}) {
            AddBlock(mason, foot + Vector3{x, 0, z * size.z}, {thickness, size.y, thickness}, coat);
        }
    }
}

Wall MakeFace(Vector3 middle, Vector3 outside, float width, float height) {
    // `outside` must not point straight up or down, as the cross product would then have no length
    // to normalize. Distances along the wall start at the corner, so its middle is at half the
    // width.
    const Vector3 right = Cross(outside, Vector3::Up()).Normalized();
    return {.corner = middle - right * (width * 0.5f), .right = right, .width = width, .height = height};
}

void AddArch(Mason& mason, const Wall& wall, const Arch& arch, Color coat, float out) {
    constexpr std::array<Vector2, 9> head{Vector2{-1, 0}, {-0.94f, 0.34f}, {-0.76f, 0.62f}, {-0.42f, 0.84f}, {0, 1},
                                          {0.42f, 0.84f}, {0.76f, 0.62f},  {0.94f, 0.34f},  {1, 0}};
    // Height at which the head begins, so that its tip ends at arch.height: for 1.7 by 2.1 it is
    // 2.1 - 0.935 = 1.165. An arch lower than 0.55 of its width would begin below its own bottom.
    const float half = arch.width * 0.5f, spring = arch.height - half * 1.1f;
    const float middle = wall.width * 0.5f + arch.middle;
    for (const Detail detail : {Detail::Near, Detail::Middle, Detail::Far}) {
        MeshData& mesh = mason.GetLevel(detail);
        const auto add = [&](float x, float up) {
            return mesh.AddVertex({wall.At(middle + x, arch.bottom + up, out), wall.GetOutside(), {}, coat});
        };
        const std::uint32_t first = add(-half, 0);
        std::uint32_t last = first;
        // From afar only points 0, 4 and 8 are taken, the two shoulders and the tip. Another
        // number of points must keep these on the step of 4.
        for (std::size_t i = 0; i < head.size(); i += detail == Detail::Far ? 4 : 1) {
            const std::uint32_t next = add(head[i].x * half, spring + head[i].y * half * 1.1f);
            // A fan around the lower left corner: the first point of the head only starts it, and
            // the lower right corner closes it after the loop. That makes nine triangles near by
            // and three from afar.
            if (last != first) {
                mesh.AddTriangle(first, last, next);
            }
            last = next;
        }
        mesh.AddTriangle(first, last, add(half, 0));
    }
}

void AddArcade(Mason& mason, const Wall& wall, Arch arch, int count, float spacing, Color coat, float out) {
    for (int i = 0; i < count; ++i) {
        // Replaces whatever middle the caller has set; `arch` is a copy, so the caller's own
        // stays. Nine arches 3.8 apart run from -15.2 to 15.2.
        arch.middle = spacing * (static_cast<float>(i) - 0.5f * static_cast<float>(count - 1));
        AddArch(mason, wall, arch, coat, out);
    }
}

void AddToAll(Mason& mason, const MeshData& mesh, const engine::Matrix4x4& place) {
    for (const Detail detail : {Detail::Near, Detail::Middle, Detail::Far}) {
        mason.GetLevel(detail).Append(mesh, place);
    }
}

} // namespace world
