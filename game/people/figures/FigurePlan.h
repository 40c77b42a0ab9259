#pragma once
// FigurePlan: who a person is: body, clothes, hair, and what is carried along.

#include "engine/core/Enum.h"
#include "game/people/figures/Body.h"

namespace people {

// What a triangle is made of: a column of the table of looks.
GAME_ENUM(Stuff, int, Skin, Face, Hair, Shirt, Top, Bottom, Skirt, Cloth, Shoes, Bag, Trim, White, Headwear, Stick,
          Collar, Gold)

inline constexpr int stuffCount = engine::memberCount<Stuff>;

GAME_ENUM(BodyKind, int, Man, StoutMan, Woman, SariWoman, OldMan, OldWoman, Boy, Girl)

const Body& GetBody(BodyKind kind);

enum class TopKind {
    ShirtOut,
    ShirtIn,
    TShirt,
    Kurta,
    Kameez,
    Blouse,
    Pinafore
};
enum class BottomKind {
    Trousers,
    Jeans,
    Churidar,
    Dhoti,
    Sari,
    Shorts,
    SchoolSkirt
};
enum class HairKind {
    Short,
    Side,
    Curly,
    Balding,
    Bun,
    Braid,
    Ponytail,
    Plaits,
    Turban,
    GandhiCap,
    Cap,
    Veil
};

struct FigurePlan {
    BodyKind body = BodyKind::Man;
    TopKind top = TopKind::ShirtOut;
    BottomKind bottom = BottomKind::Trousers;
    HairKind hair = HairKind::Short;
    int face = 0; // layer of the painted faces
    bool hasBeard = false, hasGlasses = false, hasBackpack = false, hasShoulderBag = false;
    bool hasScarf = false, hasLongSleeves = false, hasSandals = false, hasPhone = false;
    bool isWoman = false, isAtWork = false;

    bool operator==(const FigurePlan&) const = default;
};

} // namespace people
