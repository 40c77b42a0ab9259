#include "game/people/figures/FigureBuilder.h"

#include "game/people/figures/CornerShade.h"
#include "game/people/figures/FigureParts.h"

namespace people {

static engine::MeshData BuildLevel(const FigurePlan& plan, int level) {
    Sculptor to(GetBody(plan.body), level);
    AddHead(to, plan);
    AddHair(to, plan);
    AddTop(to, plan);
    AddBottom(to, plan);
    AddArms(to, plan);
    if (level < Detail::far) {
        AddFeet(to, plan);
        AddLuggage(to, plan);
        if (plan.hasScarf) {
            AddScarf(to);
        }
    }
    return std::move(to.mesh);
}

std::array<engine::MeshData, detailLevels> BuildFigure(const FigurePlan& plan) {
    std::array<engine::MeshData, detailLevels> levels{BuildLevel(plan, Detail::near), BuildLevel(plan, Detail::middle),
                                                      BuildLevel(plan, Detail::far)};
    // The middle level is too coarse to say what lies in the dark: chins would look dirty.
    ShadeCorners(levels[Detail::middle], levels[Detail::near]);
    const engine::MeshData around = levels[Detail::near];
    ShadeCorners(levels[Detail::near], around);
    return levels;
}

} // namespace people
