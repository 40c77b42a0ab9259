#include "game/people/figures/DriverFigure.h"

#include "game/people/figures/FigureTable.h"
#include "game/ui/painting/Portraits.h"

namespace people {

using ui::BeardStyle;
using ui::Hairstyle;

static HairKind GetHair(const ui::Sitter& portrait) {
    switch (portrait.hair) {
    case Hairstyle::Short:
        return HairKind::Short;
    case Hairstyle::Parted:
        return HairKind::Side;
    case Hairstyle::Curly:
        return HairKind::Curly;
    case Hairstyle::Long:
        return HairKind::Braid;
    case Hairstyle::Bun:
        return HairKind::Bun;
    case Hairstyle::Turban:
        return HairKind::Turban;
    case Hairstyle::Cap:
        return HairKind::Cap;
    case Hairstyle::Bald:
        return HairKind::Balding;
    }
    return HairKind::Short;
}

// A layer of the painted faces.
static int GetFace(const ui::Sitter& portrait) {
    constexpr int woman = 2, shaven = 7, moustache = 1, moustacheWithoutHairline = 8;
    if (portrait.isWoman) {
        return woman;
    }
    if (portrait.beard == BeardStyle::None) {
        return shaven;
    }
    const bool hasHairline = portrait.hair != Hairstyle::Turban && portrait.hair != Hairstyle::Bald;
    return hasHairline ? moustache : moustacheWithoutHairline;
}

Figure GetDriver(const ui::Sitter& portrait) { return portrait.isWoman ? Figure::WomanDriver : Figure::Driver; }

FigurePlan PlanDriver(const ui::Sitter& portrait) {
    FigurePlan plan = GetPlan(GetDriver(portrait));
    plan.hair = GetHair(portrait);
    plan.face = GetFace(portrait);
    plan.hasBeard = portrait.beard == BeardStyle::Full;
    plan.hasGlasses = portrait.hasGlasses;
    return plan;
}

} // namespace people
