#include "game/people/figures/Wardrobe.h"

#include "engine/core/Random.h"
#include "game/people/figures/FigureTable.h"

#include <array>

namespace people {

using engine::Random;

namespace {

struct Dye {
    std::uint32_t color;
    int pattern = 0; // 1 stripes, 2 checks, 3 dots, 4 bands
};

using Look = std::array<Dye, stuffCount>; // by stuff

template <std::size_t n>
Dye Pick(Random& random, const Dye (&dyes)[n]) {
    return dyes[random.Range(0, static_cast<int>(n))];
}

// For what one sees from afar: the looks of a figure take turns, or half a stand would wear the same sari.
template <std::size_t n>
Dye Deal(int row, const Dye (&dyes)[n]) {
    return dyes[static_cast<std::size_t>(row) % n];
}

constexpr Dye skins[] = {{0x9C7055}, {0xB0835F}, {0x855B42}, {0xC39A78}, {0x6F4B37}, {0xA67A5C}};
constexpr Dye shirts[] = {{0xE9EDF0},    {0x9FC0DC}, {0xE8E2C8, 1}, {0xC9DCE8, 2}, {0x3F6A94},
                          {0xD9A8A0, 2}, {0x6E8F76}, {0xE6C66A, 1}, {0x8C4A4A, 2}, {0xB9A6CF}};
constexpr Dye tops[] = {{0xD84A3A}, {0x2E7F8C}, {0xF0B030}, {0x3A4E8C},   {0xE8E4DC},
                        {0x4E8C56}, {0xE07A3A}, {0x2C2E36}, {0x9C3E6E, 4}};
constexpr Dye trousers[] = {{0x2F3440}, {0x5A4E42}, {0x78705E}, {0x3C4450}, {0x23262C}, {0x8A8272}};
constexpr Dye jeans[] = {{0x35506E}, {0x27384E}, {0x5B7A98}, {0x24262C}};
constexpr Dye silks[] = {{0xC2185B},    {0x0F7B6C}, {0xE07B1A},    {0x6A1F7A},    {0x1F5FA8},
                         {0xB3261E, 3}, {0x2E8B3D}, {0xF2B51E, 3}, {0xE8618C, 3}, {0x14808C}};
constexpr Dye blouses[] = {{0x8C1D3C}, {0xE0A020}, {0x1F4E79}, {0x2E6B3A}, {0x5A1F5E}, {0xD8502A}};
constexpr Dye cottons[] = {{0xE2DED4}, {0xE0D4B2}, {0xD6E2EA}, {0xF0D9A0}, {0xC8D8C0},
                           {0xB8603A}, {0x8FA9C2}, {0xE6BFA6}, {0xA99CC0}, {0xC7A24E}};
constexpr Dye bags[] = {{0x2A3F66}, {0x9C2F2A}, {0x3E5A3A}, {0x4A3524}, {0x1E1F24}, {0xD87A2A}};

void Put(Look& look, Stuff stuff, Dye dye) { look[static_cast<std::size_t>(stuff)] = dye; }

// What most men wear.
void DressAsUsual(Look& look, int row, Random& random) {
    Put(look, Stuff::Skin, Pick(random, skins));
    Put(look, Stuff::Hair, {0x1A1310});
    Put(look, Stuff::Shirt, Deal(row, shirts));
    Put(look, Stuff::Top, Deal(row, tops));
    Put(look, Stuff::Bottom, Pick(random, trousers));
    Put(look, Stuff::Skirt, {0xDEDACE});
    Put(look, Stuff::Shoes, random.Chance(0.5f) ? Dye{0x2A1E18} : Dye{0x1A1A1C});
    Put(look, Stuff::Bag, Pick(random, bags));
    Put(look, Stuff::Trim, {0x3A2418});
    Put(look, Stuff::White, {0xF6F4EC});
    Put(look, Stuff::Headwear, {0xF4F1E8});
    Put(look, Stuff::Stick, {0x2A2020});
    Put(look, Stuff::Gold, {0xE8B040});
}

void DressAs(Figure who, Look& look, int row, Random& random) {
    switch (who) {
    case Figure::Student:
    case Figure::Youth:
        Put(look, Stuff::Bottom, Pick(random, jeans));
        Put(look, Stuff::Shoes, random.Chance(0.5f) ? Dye{0xE8E8E8} : Dye{0x8C2A2A});
        Put(look, Stuff::Headwear, Pick(random, tops));
        Put(look, Stuff::Trim, {0xF4F0E4});
        break;
    case Figure::OldGentleman:
        Put(look, Stuff::Hair, {0xD6D3CC});
        Put(look, Stuff::Top, Deal(row, cottons));
        Put(look, Stuff::Trim, random.Chance(0.5f) ? Dye{0xB3462A} : Dye{0x2E6B4A});
        Put(look, Stuff::Shoes, {0x5A3A22});
        Put(look, Stuff::Stick, {0x6A4424});
        break;
    case Figure::Sikh:
        Put(look, Stuff::Headwear, {Deal(row, silks).color, 1});
        break;
    case Figure::Lady:
    case Figure::Grandmother: {
        const Dye silk = who == Figure::Lady ? Deal(row, silks) : Deal(row, cottons);
        Put(look, Stuff::Skirt, silk);
        Put(look, Stuff::Cloth, silk);
        Put(look, Stuff::Top, Pick(random, blouses));
        Put(look, Stuff::Trim, who == Figure::Lady ? Dye{0xE0B040} : Pick(random, blouses));
        Put(look, Stuff::Shoes, {0x6A3A22});
        if (who == Figure::Grandmother) {
            Put(look, Stuff::Hair, {0xB8B4AE});
        }
        break;
    }
    case Figure::Teacher: {
        Put(look, Stuff::Top, random.Chance(0.4f) ? Dye{Deal(row, silks).color, 3} : Deal(row, silks));
        const Dye scarf = random.Chance(0.5f) ? Pick(random, cottons) : Pick(random, silks);
        Put(look, Stuff::Cloth, {scarf.color, 0});
        Put(look, Stuff::Bottom, {scarf.color, 0});
        Put(look, Stuff::Trim, {0xE8C060});
        Put(look, Stuff::Shoes, {0x5A2E1E});
        break;
    }
    case Figure::CollegeGirl:
        Put(look, Stuff::Bottom, Pick(random, jeans));
        Put(look, Stuff::Trim, {0xF4F0E4});
        Put(look, Stuff::Shoes, {0xE8E4E0});
        break;
    case Figure::SchoolBoy:
    case Figure::SchoolGirl:
        Put(look, Stuff::Shirt, {0xDFE3E6});
        Put(look, Stuff::Bottom, {0x24365E});
        Put(look, Stuff::Trim, {0xB3261E});
        Put(look, Stuff::Shoes, {0x161618});
        break;
    case Figure::KurtaMan:
        Put(look, Stuff::Top, Deal(row, cottons));
        Put(look, Stuff::Bottom, {0xF0EDE4});
        Put(look, Stuff::Shoes, {0x5A3A22});
        break;
    case Figure::Conductor:
    case Figure::Driver:
    case Figure::WomanDriver:
        Put(look, Stuff::Shirt, {0xA88A58});
        Put(look, Stuff::Bottom, {0x8C7248});
        Put(look, Stuff::Bag, {0x5A341C});
        break;
    case Figure::Policeman:
        Put(look, Stuff::Shirt, {0xB08E54});
        Put(look, Stuff::Bottom, {0xA07E46});
        Put(look, Stuff::Headwear, {0x1E2E55});
        Put(look, Stuff::Trim, {0xB3261E});
        Put(look, Stuff::Shoes, {0x4A2416});
        break;
    default:
        break;
    }
}

Look Dress(int row) {
    const Figure who = static_cast<Figure>(row / Figures::looksEach);
    Random random(static_cast<std::uint64_t>(row) * 77 + 5);
    Look look{};
    DressAsUsual(look, row, random);
    DressAs(who, look, row, random);
    const TopKind kind = GetPlan(who).top;
    const bool isShirt = kind == TopKind::ShirtIn || kind == TopKind::ShirtOut || kind == TopKind::Pinafore;
    Put(look, Stuff::Collar,
        !isShirt ? look[static_cast<std::size_t>(Stuff::Top)] : look[static_cast<std::size_t>(Stuff::Shirt)]);
    Put(look, Stuff::White, {0xF6F4EC, GetPlan(who).hasSandals ? 1 : 0});
    if (who <= Figure::Uncle || who == Figure::Sikh) { // lines on a shirt
        Put(look, Stuff::Trim, {0x33404E});
    }
    return look;
}

} // namespace

engine::Picture DyeLooks() {
    engine::Picture table =
        engine::Picture::Filled(stuffCount, figureCount * Figures::looksEach, engine::Color::White());
    for (int row = 0; row < table.height; ++row) {
        const Look look = Dress(row);
        for (int stuff = 0; stuff < stuffCount; ++stuff) {
            const Dye dye = look[static_cast<std::size_t>(stuff)];
            const float pattern = static_cast<float>(dye.pattern) / 255.0f;
            table.SetPixel(stuff, row, engine::Color::FromHex(dye.color).WithAlpha(pattern));
        }
    }
    return table;
}

} // namespace people
