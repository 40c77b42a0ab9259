// Poles with wires, flags, signals and signs.

#include "game/world/builders/Mason.h"
#include "game/world/builders/PropParts.h"
#include "game/world/builders/StreetProps.h"

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace {

const Color dark = Coat(Surface::Metal, Color::FromHex(0x2C2E32));

// BuildWires gives this radius to the tubes and GetWireMaterial hands the same value to the
// material, so both change together.
constexpr float wireRadius = 0.012f; // metres

// In the frame of the pole: three points over the upper arm and four over the lower one. BuildPole
// stands an insulator under each, and GetWirePoints hands them out in this order, which BuildWires
// relies on when it pairs points by index.
constexpr Vector3 wirePoints[] = {{-0.75f, 8.35f, 0}, {0, 8.62f, 0},     {0.75f, 8.35f, 0}, {-0.45f, 7.35f, 0},
                                  {-0.15f, 7.35f, 0}, {0.15f, 7.35f, 0}, {0.45f, 7.35f, 0}};

// A flat round plate that looks along +z.
void AddDisc(MeshData& mesh, Vector3 center, float radius, Color coat) {
    constexpr int sides = 20;
    std::vector<Vector2> outline;
    for (int side = 0; side < sides; ++side) {
        // The angle falls, so the outline runs the same way round as the triangles in
        // BuildRoadSign: clockwise with x to the right and y up.
        const float angle = -2 * engine::pi * static_cast<float>(side) / sides;
        outline.push_back({center.x + std::cos(angle) * radius, center.y + std::sin(angle) * radius});
    }
    // The front lies exactly at center.z and the thickness goes behind it, so that callers can
    // stack discs by their z alone.
    mesh.AddPlate(outline, center.z - 0.01f, center.z, coat);
}

// Each digit as one line, from the lower left to the upper right of a square.
const std::vector<Vector2> digits[] = {
    {{0.5f, 0}, {0.1f, 0.15f}, {0, 0.5f}, {0.1f, 0.85f}, {0.5f, 1}, {0.9f, 0.85f}, {1, 0.5f}, {0.9f, 0.15f}, {0.5f, 0}},
    {{0.2f, 0.8f}, {0.6f, 1}, {0.6f, 0}},
    {{0, 0.8f}, {0.3f, 1}, {0.8f, 0.95f}, {0.95f, 0.7f}, {0, 0}, {1, 0}},
    {{0, 1}, {1, 1}, {0.4f, 0.6f}, {0.9f, 0.5f}, {1, 0.25f}, {0.75f, 0}, {0.3f, 0}, {0, 0.15f}},
    {{0.7f, 0}, {0.7f, 1}, {0, 0.3f}, {1, 0.3f}},
    {{0.95f, 1}, {0.15f, 1}, {0.05f, 0.55f}, {0.6f, 0.62f}, {1, 0.4f}, {0.9f, 0.1f}, {0.5f, 0}, {0, 0.12f}},
    {{0.8f, 1}, {0.2f, 0.7f}, {0, 0.3f}, {0.4f, 0}, {0.8f, 0.05f}, {1, 0.3f}, {0.7f, 0.58f}, {0.1f, 0.45f}},
    {{0, 1}, {1, 1}, {0.35f, 0}},
    {{0.5f, 0.53f},
     {0.1f, 0.75f},
     {0.5f, 1},
     {0.9f, 0.75f},
     {0.5f, 0.53f},
     {0, 0.25f},
     {0.5f, 0},
     {1, 0.25f},
     {0.5f, 0.53f}},
    {{0.2f, 0}, {0.8f, 0.3f}, {1, 0.7f}, {0.6f, 1}, {0.2f, 0.95f}, {0, 0.7f}, {0.3f, 0.42f}, {0.9f, 0.55f}}};

// Flat figures, to be read against z.
void AddNumber(MeshData& mesh, int number, Vector3 middle, Vector2 digitSize, Color coat) {
    const float stroke = digitSize.x * 0.14f; // half its width
    const std::string text = std::to_string(number);
    const float spacing = digitSize.x * 1.55f;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // Someone who looks against z has +x on the left, so the first digit gets the largest x.
        // With two digits 0.15 wide the spacing is 0.2325, which puts them at +0.116 and -0.116
        // from the middle.
        const float aside = spacing * (0.5f * static_cast<float>(text.size() - 1) - static_cast<float>(i));
        // Maps a point of the unit square to the sign; x is mirrored for the same reason as the
        // order of the digits.
        const auto place = [&](Vector2 point) {
            return Vector2{middle.x + aside + digitSize.x * (0.5f - point.x),
                           middle.y + digitSize.y * (point.y - 0.5f)};
        };
        // Each character serves as an index from 0 to 9, so the number must not be negative: a
        // minus sign has no entry in the table.
        const std::vector<Vector2>& line = digits[text[i] - '0'];
        for (std::size_t point = 1; point < line.size(); ++point) {
            const Vector2 from = place(line[point - 1]), to = place(line[point]);
            // Each stroke is lengthened by half its width at both ends, which fills the corners
            // where two strokes of a digit meet. Neighbouring points of a digit must differ, or
            // there is no direction to normalize.
            const Vector2 along = (to - from).Normalized() * stroke, side{along.y, -along.x};
            const auto corner = [&](Vector2 at) { return Vector3{at.x, at.y, middle.z}; };
            mesh.AddQuad(corner(from - along + side), corner(to + along + side), corner(to + along - side),
                         corner(from - along - side), coat);
        }
    }
}

const Color signRed = Coat(Surface::Metal, Color::FromHex(0xC8241C));
const Color signWhite = Coat(Surface::Metal, Color::FromHex(0xF6F4EE));
const Color signBlack = Coat(Surface::Metal, Color::FromHex(0x16171A));

// The post starts 0.4 m below the ground. Its axis lies one radius behind z = 0, so that it stands
// behind the plates and doesn't show through them.
void AddSignPost(Mason& mason) {
    AddRod(mason, {0, -0.4f, -0.03f}, {0, 2.75f, -0.03f}, 0.03f, steel);
    mason.AddCollider({0, 1.3f, 0}, {0.1f, 2.6f, 0.1f});
}

} // namespace

// Builds the shaft into every level itself and leaves the other parts to the Mason. The lamp hangs
// out along -x and the transformer stands on the -z side, so that both fit on one pole.
Model BuildPole(const PolePlan& plan) {
    Mason mason;
    for (Detail detail : {Detail::Near, Detail::Middle, Detail::Far}) {
        // Four sides, tapered, turned so that its faces look along the axes.
        MeshData shaft;
        // It starts 1 m below the ground and ends at 8.6 m, a little above the upper arm.
        shaft.AddCylinder({0, -1, 0}, 0.19f, 0.11f, 9.6f, 4, concrete, 0, false);
        mason.GetLevel(detail).Append(shaft,
                                      engine::Matrix4x4::Trs({}, engine::Quaternion::Euler(0, 45, 0), Vector3::One()));
    }
    mason.AddBox({0, 8.2f, 0}, {1.75f, 0.09f, 0.09f}, steel);
    mason.AddBox({0, 7.25f, 0}, {1.15f, 0.07f, 0.07f}, steel);
    static constexpr Vector2 insulator[] = {{0.03f, 0}, {0.055f, 0.03f}, {0.03f, 0.06f}, {0.05f, 0.09f}, {0.0f, 0.14f}};
    // An insulator is 0.14 m high and starts 0.13 m below its point, so the wire meets it just
    // under the tip. On the upper arm that foot is at 8.22 m, sunk into a beam whose top is at
    // 8.245 m, which leaves no gap.
    for (const Vector3& point : wirePoints) {
        mason.AddLathe(point - Vector3{0, 0.13f, 0}, insulator, Coat(Surface::Metal, Color::FromHex(0x6E4A3A)),
                       Detail::Near);
    }
    if (plan.hasLamp) {
        AddRod(mason, {0, 6.3f, 0}, {-1.7f, 6.9f, 0}, 0.035f, steel);
        mason.AddBox({-1.95f, 6.90f, 0}, {0.55f, 0.10f, 0.20f}, steel);
        // The glowing plate reaches 0.025 m out of the underside of the housing, otherwise it
        // would be hidden inside it.
        mason.AddBox({-1.95f, 6.84f, 0}, {0.45f, 0.03f, 0.15f}, Coat(Surface::Lamplight));
    }
    if (plan.hasTransformer) {
        // The platform reaches from just behind the pole's axis to z = -1.25, where the steel leg
        // added at the end of this block holds its far edge.
        mason.AddBox({0, 4.0f, -0.65f}, {1.5f, 0.10f, 1.2f}, steel);
        mason.AddBox({0, 4.62f, -0.65f}, {0.95f, 1.05f, 0.7f}, Coat(Surface::Metal, Color::FromHex(0x7C8A88)));
        // The fins are 1.0 m deep and the tank only 0.7 m, so each one sticks out 0.15 m at the
        // front and at the back.
        for (int fin = 0; fin < 7; ++fin) {
            const float x = -0.42f + 0.14f * static_cast<float>(fin);
            mason.AddBox({x, 4.6f, -0.65f}, {0.03f, 0.8f, 1.0f}, Coat(Surface::Metal, Color::FromHex(0x6C7A78)),
                         Detail::Near);
        }
        for (float x : {-0.3f, 0.0f, 0.3f}) {
            mason.AddLathe({x, 5.14f, -0.65f}, insulator, Coat(Surface::Metal, Color::FromHex(0x6E4A3A)));
            // The leads fan out on their way up: x = 0.3 becomes 0.72 at the upper arm, close to
            // the wire point at 0.75.
            AddRod(mason, {x, 5.26f, -0.65f}, {x * 2.4f, 8.2f, 0}, 0.012f, dark, Detail::Near);
        }
        AddRod(mason, {0, -0.5f, -1.25f}, {0, 4.0f, -1.25f}, 0.08f, steel);
    }
    // Only the lowest 4 m of the shaft get a collider; the lamp and the transformer add none.
    mason.AddCollider({0, 2, 0}, {0.36f, 4, 0.36f});
    return mason.Finish();
}

// One shaft with a lamp on either side, both placed from medianLampHead, which is mirrored in x.
// The shaft has eight sides up close and four in the other levels.
Model BuildMedianLamp() {
    const Color paint = Coat(Surface::Metal, Color::FromHex(0x8E979C));
    Mason mason;
    for (const Detail detail : {Detail::Near, Detail::Middle, Detail::Far}) {
        mason.GetLevel(detail).AddCylinder({0, -0.3f, 0}, 0.11f, 0.06f, 8.9f, detail == Detail::Near ? 8 : 4, paint, 0,
                                           false);
    }
    mason.AddBox({0, 0.25f, 0}, {0.36f, 0.5f, 0.36f}, concrete);
    for (const float side : {-1.0f, 1.0f}) {
        const Vector3 head{side * medianLampHead.x, medianLampHead.y, 0};
        // The arm ends 0.3 m short of the middle of the head, which is still inside the housing,
        // as that reaches 0.35 m to each side.
        AddRod(mason, {0, 8.3f, 0}, head - Vector3{side * 0.3f, 0, 0}, 0.035f, paint);
        // Housing and light name Detail::Far explicitly, so that the lamps stay on the shaft in
        // the last level too.
        mason.AddBox(head + Vector3{0, 0.06f, 0}, {0.7f, 0.10f, 0.24f}, paint, Detail::Far);
        mason.AddBox(head, {0.58f, 0.03f, 0.19f}, Coat(Surface::Lamplight), Detail::Far);
    }
    mason.AddCollider({0, 2, 0}, {0.36f, 4, 0.36f});
    return mason.Finish();
}

// The span looks at a constant array and stays valid for the whole run. The points are relative to
// the pole, so a caller must move them to where each pole stands before passing them to
// BuildWires.
std::span<const Vector3> GetWirePoints() { return wirePoints; }

// The material is made on the first call, not while the program loads, and every later call shares
// it.
std::shared_ptr<engine::Material> GetWireMaterial() {
    static const std::shared_ptr<engine::Material> material = [] {
        std::shared_ptr<engine::Material> made = engine::Material::Create("wire", "Wires");
        made->renderQueue = engine::RenderQueue::transparent;
        made->values.SetFloat("_Radius", wireRadius);
        return made;
    }();
    return material;
}

// Joins from[i] to to[i] and stops at the end of the shorter span. The result has two levels, with
// ten and with five pieces per wire, and its colour isn't wrapped in a Coat, unlike the painted
// parts here.
Model BuildWires(std::span<const Vector3> from, std::span<const Vector3> to, float sag) {
    const Color rubber = Color::FromHex(0x1E1F22);
    Model model;
    for (int pieces : {10, 5}) {
        MeshData mesh;
        for (std::size_t wire = 0; wire < from.size() && wire < to.size(); ++wire) {
            std::vector<Vector3> path;
            // Wires hang at 1, 1.18, 1.36 and 1.54 times the sag, then the pattern repeats, so
            // that neighbours don't run exactly parallel.
            const float depth = sag * (1.0f + 0.18f * static_cast<float>(wire % 4));
            for (int i = 0; i <= pieces; ++i) {
                const float share = static_cast<float>(i) / static_cast<float>(pieces);
                // The parabola 4s(1 - s) is 0 at both ends and 1 in the middle, so the wire still
                // meets its points. With a depth of 0.5 m it hangs 0.18 m at a tenth of the way
                // and 0.5 m halfway.
                path.push_back(Lerp(from[wire], to[wire], share) - Vector3{0, depth * 4 * share * (1 - share), 0});
            }
            const float radius[] = {wireRadius};
            mesh.AddTube(path, radius, 3, rubber);
        }
        model.levels.push_back(std::move(mesh));
    }
    return model;
}

// The two ends must lie apart as seen from above: on a vertical line the corners of a flag would
// coincide in one line and have no normal.
Model BuildBunting(Vector3 from, Vector3 to) {
    static constexpr std::uint32_t paints[] = {0xE8502A, 0xF2B824, 0x2E8A4A, 0xC8286A, 0x2A6AB8, 0xF4EFE2};
    constexpr float sag = 0.45f;
    constexpr float flag = 0.30f;
    const auto at = [&](float share) { return Lerp(from, to, share) - Vector3{0, sag * 4 * share * (1 - share), 0}; };
    // One flag per 0.375 m, rounded, and at least two: 10 m give 27 flags.
    const int flags = std::max(2, engine::RoundToInt(engine::Distance(from, to) / (flag * 1.25f)));
    MeshData mesh;
    for (int i = 0; i < flags; ++i) {
        const Vector3 a = at(static_cast<float>(i) / static_cast<float>(flags));
        // A flag fills 0.8 of its share of the string and the rest is the gap to the next. Both
        // upper corners lie on the sagging curve, so the flags follow it.
        const Vector3 b = at((static_cast<float>(i) + 0.8f) / static_cast<float>(flags));
        const Vector3 tip = (a + b) * 0.5f - Vector3{0, flag * 1.2f, 0};
        const Color coat = Coat(Surface::Plaster, Color::FromHex(paints[i % 6]));
        const Vector3 normal = Cross(b - a, tip - a).Normalized();
        // Each flag is two triangles with opposite normals and opposite winding, so that it is lit
        // and drawn from both sides. They can't share vertices because the normals differ.
        for (const Vector3 side : {normal, -normal}) {
            const std::uint32_t first = mesh.AddVertex({a, side, {}, coat});
            const bool isFront = Dot(side, normal) > 0;
            mesh.AddVertex({isFront ? b : tip, side, {}, coat});
            mesh.AddVertex({isFront ? tip : b, side, {}, coat});
            mesh.AddTriangle(first, first + 1, first + 2);
        }
    }
    // The vertices above were added with empty texture coordinates, so this has to come after the
    // last flag and before the mesh is moved away.
    LaySurfaces(mesh);
    Model model;
    model.levels.push_back(std::move(mesh));
    return model;
}

// `lit` is 0 for red, 1 for amber and 2 for green; with any other value all three lamps stay dim.
Model BuildSignal(int lit) {
    static constexpr std::uint32_t lamps[] = {0xE02818, 0xF0A018, 0x20C858};
    Mason mason;
    // Six bands of 0.6 m run from -0.3 m to 3.3 m, so the lowest is half buried and the top one
    // ends inside the housing, which starts at 2.86 m.
    for (int band = 0; band < 6; ++band) { // painted black and yellow
        const float bottom = 0.6f * static_cast<float>(band) - 0.3f;
        mason.AddLathe({0, bottom, 0}, std::initializer_list<Vector2>{{0.06f, 0}, {0.06f, 0.6f}},
                       Coat(Surface::Metal, Color::FromHex(band % 2 ? 0xE8B020 : 0x1E1F22)));
    }
    mason.AddBox({0, 3.45f, 0.02f}, {0.44f, 1.18f, 0.24f}, dark);
    mason.AddBox({0, signalCountdownHeight, 0.02f}, {0.56f, 0.48f, 0.24f}, dark);
    for (int lamp = 0; lamp < 3; ++lamp) {
        const float y = GetSignalLampHeight(lamp);
        const Color color = Color::FromHex(lamps[lamp]);
        // An unlit lamp keeps 28% of its colour; the alpha is set back to 1 whatever the scaling
        // made of it.
        const Color glass = lamp == lit ? color : (color * 0.28f).WithAlpha(1.0f);
        // Round glass up close and a plain square on the housing's front in the middle level; the
        // far level gets no lamps here.
        AddDisc(mason.GetLevel(Detail::Near), {0, y, signalLampFront}, signalLampRadius, Coat(Surface::Metal, glass));
        mason.GetLevel(Detail::Middle).AddBox({0, y, 0.15f}, {0.24f, 0.24f, 0.02f}, Coat(Surface::Metal, glass));
        mason.AddBox({0, y + 0.165f, 0.22f}, {0.32f, 0.015f, 0.18f}, dark, Detail::Near);
    }
    mason.AddCollider({0, 1.8f, 0}, {0.2f, 3.6f, 0.2f});
    return mason.Finish();
}

Model BuildLimitSign(int limit) {
    Mason mason;
    AddSignPost(mason);
    for (Detail detail : {Detail::Near, Detail::Middle, Detail::Far}) {
        MeshData& mesh = mason.GetLevel(detail);
        // Every layer ends 0.01 m in front of the one before it, and the digits another 0.005 m
        // on, so that no two faces share a plane and flicker. The red shows as a rim 0.08 m wide.
        AddDisc(mesh, {0, 2.45f, 0.01f}, 0.36f, steel); // its back
        AddDisc(mesh, {0, 2.45f, 0.02f}, 0.36f, signRed);
        AddDisc(mesh, {0, 2.45f, 0.03f}, 0.28f, signWhite);
        // Two digits reach about 0.21 m to each side and fit on the white disc of 0.28 m; a third
        // would run onto the rim.
        AddNumber(mesh, limit, {0, 2.45f, 0.035f}, {0.15f, 0.26f}, signBlack);
    }
    return mason.Finish();
}

Model BuildRoadSign(RoadSign sign) {
    Mason mason;
    AddSignPost(mason);
    // The plates go into the two nearer levels only, unlike those of BuildLimitSign.
    for (Detail detail : {Detail::Near, Detail::Middle}) {
        MeshData& mesh = mason.GetLevel(detail);
        if (sign == RoadSign::BusStop) {
            const Color blue = Coat(Surface::Metal, Color::FromHex(0x1C4F9E));
            mesh.AddBox({0, 2.45f, 0.01f}, {0.56f, 0.70f, 0.02f}, blue);
            // From here on each picture layer lies 0.004 m in front of the last, and only its
            // front is built because the rest would hardly be seen.
            mesh.AddBox({0, 2.50f, 0.022f}, {0.40f, 0.40f, 0.004f}, signWhite, 0, engine::BoxSides::front);
            mesh.AddBox({0, 2.49f, 0.026f}, {0.30f, 0.22f, 0.004f}, signBlack, 0, engine::BoxSides::front);
            mesh.AddBox({0, 2.54f, 0.030f}, {0.26f, 0.08f, 0.004f}, signWhite, 0, engine::BoxSides::front);
        } else {
            const Vector2 outer[] = {{-0.40f, 2.12f}, {0, 2.80f}, {0.40f, 2.12f}};
            const Vector2 inner[] = {{-0.29f, 2.18f}, {0, 2.67f}, {0.29f, 2.18f}};
            mesh.AddPlate(outer, -0.01f, 0.01f, steel); // its back
            mesh.AddPlate(outer, 0.01f, 0.02f, signRed);
            mesh.AddPlate(inner, 0.02f, 0.03f, signWhite);
            if (sign == RoadSign::Narrows) {
                // Two bars that lean together: the gap between them shrinks from 0.20 m at the
                // bottom to 0.04 m at the top.
                const Vector2 left[] = {{-0.16f, 2.23f}, {-0.08f, 2.48f}, {-0.02f, 2.48f}, {-0.10f, 2.23f}};
                const Vector2 right[] = {{0.10f, 2.23f}, {0.02f, 2.48f}, {0.08f, 2.48f}, {0.16f, 2.23f}};
                mesh.AddPlate(left, 0.03f, 0.035f, signBlack);
                mesh.AddPlate(right, 0.03f, 0.035f, signBlack);
                // Goes on to the next level, past the two upright bars that every other triangular
                // sign gets.
                continue;
            }
            for (float x : {-0.07f, 0.08f}) {
                mesh.AddBox({x, 2.32f, 0.033f}, {0.06f, 0.20f, 0.004f}, signBlack, 0, engine::BoxSides::front);
            }
        }
    }
    return mason.Finish();
}

} // namespace world
