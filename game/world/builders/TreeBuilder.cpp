#include "game/world/builders/TreeBuilder.h"

#include "engine/core/Random.h"
#include "game/world/builders/CrownBuilder.h"
#include "game/world/builders/Foliage.h"
#include "game/world/builders/PalmBuilder.h"

namespace world {

using engine::Color;
using engine::Random;
using engine::Vector3;

namespace {

Color PickGreen(Random& random) {
    const Color shades[] = {Color::FromHex(0xE8F0D0), Color::FromHex(0xD0E0A8), Color::FromHex(0xF0E8B0),
                            Color::FromHex(0xC8DCC0)};
    return shades[random.Range(0, 4)];
}

Model GrowMango(const TreePlan& plan, Random& random) {
    const bool isNeem = plan.kind == TreeKind::Neem;
    const float reach = plan.height * (isNeem ? 0.27f : 0.30f);
    Crown crown;
    crown.center = {0, plan.height * 0.6f, 0};
    crown.clumps.push_back({{0, plan.height - reach * 0.72f, 0}, Vector3{1, 0.72f, 1} * reach});
    const int around = random.Range(4, 7);
    for (int i = 0; i < around; ++i) {
        const float angle =
            2 * engine::pi * (static_cast<float>(i) + random.Range(-0.2f, 0.2f)) / static_cast<float>(around);
        const float out = reach * random.Range(0.65f, 0.95f);
        const float size = reach * random.Range(0.55f, 0.8f);
        crown.clumps.push_back(
            {{std::cos(angle) * out, plan.height * random.Range(0.48f, 0.72f), std::sin(angle) * out},
             Vector3{1, 0.75f, 1} * size});
    }
    crown.leaves = isNeem ? Tint(Leaf::Fine, Color::FromHex(0xECF4A8))
                          : Tint(random.Chance(0.5f) ? Leaf::Broad : Leaf::Fine, PickGreen(random));
    crown.cardSize = plan.height * 0.096f;
    crown.cards = 105;
    return GrowCrown(plan, crown, {plan.height * 0.032f, 0.40f});
}

Model GrowUmbrella(const TreePlan& plan, Random& random) {
    const bool isInBlossom = plan.kind == TreeKind::Flame;
    const float reach = plan.height * 0.62f;
    Crown crown;
    crown.center = {0, plan.height * 0.35f, 0};
    const int around = 7;
    for (int i = 0; i < around; ++i) {
        const float angle = 2 * engine::pi * (static_cast<float>(i) + random.Range(-0.25f, 0.25f)) / around;
        const float out = reach * (i % 2 ? random.Range(0.55f, 0.72f) : random.Range(0.25f, 0.4f));
        crown.clumps.push_back(
            {{std::cos(angle) * out, plan.height * random.Range(0.74f, 0.86f), std::sin(angle) * out},
             {reach * 0.42f, plan.height * 0.13f, reach * 0.42f}});
    }
    crown.leaves = Tint(Leaf::Fine, plan.kind == TreeKind::Thorn ? Color::FromHex(0xE4C8A8) : PickGreen(random));
    crown.blossom = Tint(Leaf::Blossom, Color::FromHex(0xE8502A));
    crown.blossomShare = isInBlossom ? 0.6f : 0.0f;
    crown.cardSize = plan.height * 0.106f;
    crown.cards = 115;
    return GrowCrown(plan, crown, {plan.height * 0.036f, 0.42f});
}

Model GrowColumn(const TreePlan& plan, Random& random) {
    Crown crown;
    crown.center = {0, plan.height * 0.45f, 0};
    crown.halfHeight = plan.height * 0.4f;
    constexpr int clumps = 6;
    for (int i = 0; i < clumps; ++i) {
        const float share = static_cast<float>(i) / (clumps - 1);
        const float width = plan.height * (0.105f - 0.07f * share) * random.Range(0.9f, 1.1f);
        crown.clumps.push_back({{0, plan.height * (0.20f + 0.72f * share), 0}, {width, plan.height * 0.1f, width}});
    }
    crown.leaves = Tint(Leaf::Broad, Color::FromHex(0xB8CC98));
    crown.cardSize = plan.height * 0.05f;
    crown.cards = 110;
    return GrowCrown(plan, crown, {plan.height * 0.014f, 0.9f});
}

// In tiers that get smaller to the top.
Model GrowConifer(const TreePlan& plan, Random& random) {
    Crown crown;
    crown.center = {0, plan.height * 0.3f, 0};
    crown.halfHeight = plan.height * 0.3f;
    constexpr int tiers = 8;
    for (int i = 0; i < tiers; ++i) {
        const float share = static_cast<float>(i) / (tiers - 1);
        const float width = plan.height * (0.2f - 0.175f * share) * random.Range(0.88f, 1.15f);
        const float aside = 0.12f * width * random.Range(-1.0f, 1.0f);
        crown.clumps.push_back(
            {{aside, plan.height * (0.19f + 0.76f * share), -aside}, {width, plan.height * 0.04f, width}});
    }
    crown.leaves = Tint(Leaf::Fine, Color::FromHex(0x7E9C80));
    crown.cardSize = plan.height * 0.058f;
    crown.cards = 120;
    return GrowCrown(plan, crown, {plan.height * 0.016f, 0.9f});
}

Model GrowBush(const TreePlan& plan, Random& random) {
    const bool isInBlossom = plan.kind == TreeKind::Bougainvillea;
    Crown crown;
    crown.center = {0, 0, 0};
    for (int i = 0; i < 4; ++i) {
        const float angle = random.Range(0.0f, 2 * engine::pi);
        const float out = plan.height * random.Range(0.1f, 0.45f);
        crown.clumps.push_back({{std::cos(angle) * out, plan.height * random.Range(0.35f, 0.6f), std::sin(angle) * out},
                                Vector3{1, 0.85f, 1} * (plan.height * random.Range(0.35f, 0.48f))});
    }
    static constexpr std::uint32_t petals[] = {0xE0408A, 0xF08A30, 0xF4ECF0};
    crown.leaves = Tint(random.Chance(0.5f) ? Leaf::Fine : Leaf::Broad, PickGreen(random));
    crown.blossom = Tint(Leaf::Blossom, Color::FromHex(petals[random.Range(0, 3)]));
    crown.blossomShare = isInBlossom ? 0.65f : 0.0f;
    crown.cardSize = plan.height * 0.20f;
    crown.cards = 46;
    Model model = GrowCrown(plan, crown, {plan.height * 0.02f, 0.3f});
    model.boxes.clear();
    return model;
}

// Tall and pale, with little shade.
Model GrowEucalyptus(const TreePlan& plan, Random& random) {
    Crown crown;
    crown.center = {0, plan.height * 0.68f, 0};
    crown.halfHeight = plan.height * 0.2f;
    for (int i = 0; i < 7; ++i) {
        const float share = static_cast<float>(i) / 6.0f;
        const float angle = 2.4f * static_cast<float>(i) + random.Range(-0.4f, 0.4f);
        const float out = plan.height * 0.13f * (1 - 0.7f * share) * random.Range(0.8f, 1.2f);
        const float size = plan.height * random.Range(0.075f, 0.10f);
        crown.clumps.push_back({{std::cos(angle) * out, plan.height * (0.52f + 0.41f * share), std::sin(angle) * out},
                                {size, size * 1.25f, size}});
    }
    crown.leaves = Tint(Leaf::Fine, Color::FromHex(0xB4CCB0));
    crown.cardSize = plan.height * 0.062f;
    crown.cards = 90;
    return GrowCrown(plan, crown, {plan.height * 0.016f, 0.62f, Color::FromHex(0xFFF2DC)});
}

} // namespace

Model BuildTree(const TreePlan& plan) {
    Random random(plan.seed * 6151u + static_cast<std::uint32_t>(plan.kind));
    switch (plan.kind) {
    case TreeKind::Mango:
    case TreeKind::Neem:
        return GrowMango(plan, random);
    case TreeKind::Rain:
    case TreeKind::Flame:
    case TreeKind::Thorn:
        return GrowUmbrella(plan, random);
    case TreeKind::Conifer:
        return GrowConifer(plan, random);
    case TreeKind::Column:
    case TreeKind::Poplar:
        return GrowColumn(plan, random);
    case TreeKind::Coconut:
        return GrowCoconut(plan, random);
    case TreeKind::Palmyra:
        return GrowPalmyra(plan, random);
    case TreeKind::Areca:
        return GrowAreca(plan, random);
    case TreeKind::Date:
        return GrowDate(plan, random);
    case TreeKind::Eucalyptus:
        return GrowEucalyptus(plan, random);
    case TreeKind::Banana:
        return GrowBanana(plan, random);
    case TreeKind::Bush:
    case TreeKind::Bougainvillea:
        return GrowBush(plan, random);
    }
    return {};
}

FarPlant ShowFromAfar(Model& tree, int number) {
    const FarPlant far = PaintFarPlant(tree.levels[1], number);
    tree.levels.resize(3);
    tree.levels[2] = {};
    AddFarPlant(tree.levels[2], far);
    tree.shadowLevels = tree.levels.size(); // a card that turns to the camera can't
    return far;
}

} // namespace world
