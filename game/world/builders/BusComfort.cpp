// What passengers hold on to, and where their things are: rails with straps in a city bus, racks in a coach; and what
// stands on the boxes over the front wheels.

#include "game/world/builders/BusParts.h"

namespace world {

using engine::Color;
using engine::Matrix4x4;
using engine::MeshData;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int lining = Slot(BusSlot::Lining);

// Cloth and Metal take the same hex colours and differ in the surface that Coat gives them. Fabric
// in this file goes through Cloth, and shelves, tins and lids through Metal.
Color Cloth(std::uint32_t hex) { return Coat(Surface::Plaster, Color::FromHex(hex)); }
Color Metal(std::uint32_t hex) { return Coat(Surface::Metal, Color::FromHex(hex)); }

// Always the same for the same place, and different for its neighbour.
float Chance(float seed) {
    // The large factor moves the digits that differ between neighbouring seeds in front of the
    // point, and taking off the floor leaves a fraction. Floor rounds downwards, so negative
    // values work too: -2.25 gives -2.25 + 3 = 0.75. There is no state, so a bus built again gets
    // the same bags.
    const float value = std::sin(seed * 127.1f + 11.7f) * 43758.547f;
    return value - std::floor(value);
}

// `top` is where the band meets the rail. The band is 0.17 m long with its middle 0.085 m down,
// and the upper corner of the ring lies 0.235 - 0.07 = 0.165 m down, so the two overlap by 5 mm
// and no gap shows. The path ends with its first point again to close the triangle.
void AddStrap(MeshData& mesh, Vector3 top) {
    mesh.AddBox(top - Vector3{0, 0.085f, 0}, {0.010f, 0.17f, 0.028f}, Rubber(), lining, engine::BoxSides::around);
    const Vector3 ring = top - Vector3{0, 0.235f, 0};
    AddBar(mesh,
           {ring + Vector3{0, 0.07f, 0}, ring + Vector3{0, -0.045f, 0.075f}, ring + Vector3{0, -0.045f, -0.075f},
            ring + Vector3{0, 0.07f, 0}},
           Metal(0xECE7DA), 0.011f);
}

// Bars that one holds while standing. Each ends in the ceiling, the floor or another bar.
void AddRails(BusInside& inside, const BusMeasures& bus) {
    constexpr float radius = 0.0165f;
    const Color yellow = RailYellow();
    // For the default bus of 12 m this gives a rail at 0.86 + 1.84 = 2.70 m below a ceiling at
    // 3.03 m, running from z = -5.25 to 3.96. Its front end stays just behind the partition, which
    // stands at z = 4.0.
    const float top = bus.floor + 1.84f;
    const float ceiling = bus.height - 0.12f;
    const float front = bus.doorways.front().back - 0.42f;
    const float back = bus.back + 0.75f;
    const float atDoor = front - 0.35f;
    std::vector<float> poles{bus.back + 1.6f, bus.rearAxle + 0.8f, atDoor};
    if (bus.doorways.size() > 1) {
        // BusMeasures stores the front door first, so with more than one doorway the last entry is
        // the rear door. Its two poles stand 2 cm inside the edges of the opening.
        poles.insert(poles.end(), {bus.doorways.back().back + 0.02f, bus.doorways.back().front - 0.02f});
    }
    for (float side : {-0.46f, 0.46f}) {
        // The ends rise to the ceiling over a short slanted piece of 0.10 m, so that the rail
        // bends there instead of turning a square corner.
        AddBar(inside.cabin,
               {{side, ceiling, back},
                {side, top + 0.10f, back},
                {side, top, back + 0.10f},
                {side, top, front - 0.10f},
                {side, top + 0.10f, front},
                {side, ceiling, front}},
               yellow, radius);
        for (float z : poles) {
            // Comparing floats for equality holds here because atDoor itself was copied into the
            // list. If the pole's position were calculated a second time, a rounding difference
            // could put a pole in the way of the front door.
            if (side < 0 && z == atDoor) {
                continue; // people come in there
            }
            // Poles stand nearer to the middle of the bus at the foot than at the rail: 0.46 *
            // 0.72 = 0.33 m. They go straight up for 1.15 m, lean outwards, and are upright again
            // from 0.18 m below the rail, so that they cross it squarely.
            const float foot = side * 0.72f;
            AddBar(inside.cabin,
                   {{foot, bus.floor, z}, {foot, bus.floor + 1.15f, z}, {side, top - 0.18f, z}, {side, ceiling, z}},
                   yellow, radius);
            inside.details.AddCylinder({foot, bus.floor, z}, 0.045f, 0.03f, 0.02f, 8, Steel(), lining);
            // The rubber block hides where pole and rail run through each other; the steel disc
            // before it does the same at the floor.
            inside.details.AddBevelledBox({side, top, z}, {0.05f, 0.05f, 0.07f}, 0.015f, Rubber(), lining);
        }
        // In the default bus the straps begin at z = -4.70 and go on in steps of 0.52 m while z is
        // below 3.66. Those between z = 2.0 and 3.1 are left out, such as the one at 2.06, so that
        // none hangs right before the eyes.
        for (float z = back + 0.55f; z < front - 0.3f; z += 0.52f) {
            const bool isBeforeEyes = z > bus.front - 4.0f && z < bus.front - 2.9f; // of a view along the bus
            if (!isBeforeEyes) {
                AddStrap(inside.details, {side, top - 0.01f, z});
            }
        }
    }
}

// `place` is the point under the middle of the bag, because the bag is drawn standing on y = 0.
// Each property draws with its own offset to the seed, so a wide bag need not be a high one. Sizes
// run from 0.28 x 0.17 x 0.34 m up to about 0.34 x 0.30 x 0.60 m.
void AddBag(MeshData& mesh, Vector3 place, float seed) {
    static constexpr std::uint32_t colors[] = {0x7A2E2A, 0x2C4A6E, 0x3F5A38, 0xB0742C, 0x5A4A66, 0x8A8070, 0x22252A};
    const Vector3 size{0.28f + 0.06f * Chance(seed), 0.17f + 0.13f * Chance(seed + 1),
                       0.34f + 0.26f * Chance(seed + 2)};
    // The cast cuts off the fraction: a draw of 0.5 gives 0.5 * 7 = 3.5 and so index 3, the fourth
    // colour. Taking the factor from the array lets colours be added without a change here.
    const auto which = static_cast<std::size_t>(Chance(seed + 3) * static_cast<float>(std::size(colors)));
    MeshData bag;
    bag.AddBevelledBox({0, size.y * 0.5f, 0}, size, 0.05f, Cloth(colors[which]), lining);
    for (float belt : {-0.22f, 0.22f}) {
        // Belts are 6 mm wider and higher than the bag, which brings them 3 mm out of its faces;
        // at equal size the two surfaces would flicker through each other.
        bag.AddBox({0, size.y * 0.5f, size.z * belt}, {size.x + 0.006f, size.y + 0.006f, 0.03f}, Rubber(), lining);
    }
    // The turn lies between -7 and 7 degrees, enough to break the row without pushing a long bag
    // far over the edge.
    mesh.Append(bag, Matrix4x4::Trs(place, Quaternion::Euler(0, 14 * Chance(seed + 4) - 7, 0), Vector3::One()));
}

// A shelf with an edge of tubes, and bags on it; below it air and a lamp for each row of seats.
void AddRack(BusInside& inside, const BusMeasures& bus, float seatPitch, float side) {
    // `side` is -1 for the left rack and 1 for the right one. It mirrors every x below and also
    // starts the seed, so the two racks carry different bags.
    const float back = bus.back + 0.55f;
    const float front = bus.doorways.front().back - 0.35f;
    const float height = bus.floor + 1.72f;
    const float length = front - back;
    const float middle = (back + front) * 0.5f;
    inside.cabin.AddBevelledBox({side * 0.985f, height, middle}, {0.40f, 0.06f, length}, 0.025f, Metal(0xCDC7B8),
                                lining);
    AddBar(inside.cabin,
           {{side * 0.81f, height, back},
            {side * 0.79f, height + 0.11f, back + 0.05f},
            {side * 0.79f, height + 0.11f, front - 0.05f},
            {side * 0.81f, height, front}},
           Chrome(), 0.011f);
    for (float pillar : bus.pillars) {
        // Pillars beyond the ends of the rack would get a post that holds nothing, so only those
        // between back and front count. The post joins the upper tube to the shelf.
        if (pillar > back && pillar < front) {
            AddBar(inside.details, {{side * 0.79f, height + 0.11f, pillar}, {side * 0.80f, height + 0.01f, pillar}},
                   Chrome(), 0.009f);
        }
    }
    float seed = side * 3.0f;
    for (float z = back + 0.4f; z < front - 0.4f; z += 0.62f) {
        // About 62 of 100 places get a bag. A place is 0.62 m long, a little more than the longest
        // bag.
        if (Chance(seed + 9) < 0.62f) {
            AddBag(inside.details, {side * 0.985f, height + 0.035f, z}, seed);
        }
        // The seed moves on even where the place stays empty. Inside the condition, the first
        // empty place would repeat its own draw and leave the rest of the rack empty.
        seed += 1.37f;
    }
    // The lamps follow the rows of seats and not the bags, hence a second loop with its own start.
    // seatPitch must be above zero, or z would stand still and the loop would not end.
    for (float z = bus.back + 0.95f; z < front - 0.3f; z += seatPitch) {
        const float below = height - 0.032f;
        inside.details.AddBox({side * 0.90f, below, z}, {0.16f, 0.014f, 0.20f}, Metal(0x8C887E), lining);
        // Only the underside is drawn, since the panel above covers the top. The lamp hangs 5 mm
        // lower than the panel, so its face is not hidden in it.
        inside.details.AddBox({side * 0.90f, below - 0.009f, z}, {0.05f, 0.006f, 0.05f}, Color::White(),
                              Slot(BusSlot::CabinLamp), engine::BoxSides::bottom);
    }
}

// Behind the door: a churn of milk, a sack, and a basket with coconuts.
MeshData BuildMarketGoods() {
    MeshData goods;
    static constexpr Vector2 churn[] = {{0.0f, 0.0f},   {0.135f, 0.0f},  {0.14f, 0.02f}, {0.14f, 0.27f}, {0.09f, 0.35f},
                                        {0.08f, 0.40f}, {0.105f, 0.41f}, {0.10f, 0.44f}, {0.0f, 0.45f}};
    goods.AddLathe({-0.90f, 0, 0.42f}, churn, 14, Metal(0xA4A8AC), lining);
    static constexpr Vector2 sack[] = {{0.0f, 0.0f},   {0.17f, 0.0f},   {0.20f, 0.06f}, {0.195f, 0.20f}, {0.14f, 0.33f},
                                       {0.05f, 0.40f}, {0.045f, 0.42f}, {0.10f, 0.49f}, {0.0f, 0.47f}};
    goods.AddLathe({-0.96f, 0, 0.02f}, sack, 11, Cloth(0x9C8560), lining);
    goods.AddCylinder({-0.96f, 0.395f, 0.02f}, 0.056f, 0.056f, 0.02f, 10, Cloth(0x7A2A26), lining);
    static constexpr Vector2 basket[] = {{0.0f, 0.0f},    {0.15f, 0.0f},  {0.215f, 0.15f}, {0.23f, 0.16f},
                                         {0.215f, 0.17f}, {0.19f, 0.15f}, {0.0f, 0.13f}};
    goods.AddLathe({-0.94f, 0, -0.43f}, basket, 14, Cloth(0x8A6236), lining);
    constexpr int around = 6; // and one on top
    // The loop runs seven times. Nuts 0 to 5 lie 60 degrees apart on a circle of 0.125 m; nut 6
    // has `away` = 0, so its angle no longer matters and it lies in the middle, 5 cm higher. Nuts
    // 0, 3 and 6 have the brown colour.
    for (int nut = 0; nut <= around; ++nut) {
        const float angle = 2 * engine::pi * static_cast<float>(nut) / around;
        const float away = nut == around ? 0.0f : 0.125f;
        AddBall(goods,
                {-0.94f + away * std::cos(angle), nut == around ? 0.25f : 0.20f, -0.43f + away * std::sin(angle)},
                0.072f, Cloth(nut % 3 ? 0x5E8A34 : 0x8A6A34), 1.05f);
    }
    return goods;
}

// On the driver's side: a case with the red cross, and the extinguisher.
MeshData BuildSafetyKit() {
    const Color red = Metal(0xB82018);
    MeshData kit;
    kit.AddBevelledBox({0.98f, 0.12f, -0.25f}, {0.30f, 0.24f, 0.36f}, 0.02f, Metal(0xE8E6DE), lining);
    // Two crossed bars make the cross. The side of the case towards the aisle is at 0.98 - 0.15 =
    // 0.83 m, and the bars reach out to 0.826 m, so they show 4 mm before it.
    kit.AddBox({0.828f, 0.12f, -0.25f}, {0.004f, 0.13f, 0.04f}, red, lining);
    kit.AddBox({0.828f, 0.12f, -0.25f}, {0.004f, 0.04f, 0.13f}, red, lining);
    static constexpr Vector2 bottle[] = {{0.0f, 0.0f},   {0.065f, 0.0f},  {0.07f, 0.02f},  {0.07f, 0.30f},
                                         {0.04f, 0.36f}, {0.025f, 0.37f}, {0.025f, 0.42f}, {0.0f, 0.42f}};
    kit.AddLathe({1.08f, 0, 0.15f}, bottle, 10, red, lining);
    return kit;
}

// Heights here count from the road and not from the floor. The lid is 3 cm thick around y = 1.22,
// so its underside is at 1.205, just where the side panel of 0.33 m around 1.04 ends. The goods go
// to the upper face, 0.015 m above its middle, and only over the front axle.
void AddWheelBoxLids(BusInside& inside, const BusMeasures& bus, Color cloth) {
    constexpr float top = 1.22f;
    for (float axle : {bus.frontAxle, bus.rearAxle}) {
        for (float side : {-1.0f, 1.0f}) {
            inside.cabin.AddBevelledBox({side * 0.925f, top, axle}, {0.62f, 0.03f, 1.36f}, 0.012f, Metal(0x565A5E),
                                        lining);
            inside.cabin.AddBox({side * 0.628f, 1.04f, axle}, {0.012f, 0.33f, 1.30f},
                                Coat(Surface::Plaster, Lerp(cloth, Color::FromHex(0x4A4640), 0.55f)), lining);
        }
    }
    const Matrix4x4 place = MoveBy({0, top + 0.015f, bus.frontAxle});
    inside.details.Append(BuildMarketGoods(), place);
    inside.details.Append(BuildSafetyKit(), place);
}

} // namespace

// Straps decide first: a bus with them gets rails, one without straps and berths gets racks on
// both sides, and one with berths gets neither. The lids are a separate question, because a high
// floor with a hold below it leaves no wheel boxes inside. Large parts go to inside.cabin and
// small ones to inside.details.
void AddPassengerComfort(BusInside& inside, const BusDesign& design) {
    const BusMeasures bus(design);
    if (design.hasStraps) {
        AddRails(inside, bus);
    } else if (!design.hasBerths) {
        AddRack(inside, bus, design.seatPitch, -1);
        AddRack(inside, bus, design.seatPitch, 1);
    }
    if (!bus.hasHold) {
        AddWheelBoxLids(inside, bus, design.cloth);
    }
}

} // namespace world
