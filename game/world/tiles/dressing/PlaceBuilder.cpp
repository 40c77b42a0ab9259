#include "game/world/tiles/dressing/PlaceBuilder.h"

#include "game/world/builders/Surfaces.h"

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector3;

static Model Finish(MeshData mesh, std::vector<ColliderBox> boxes) {
    LaySurfaces(mesh);
    Model model;
    model.levels.push_back(std::move(mesh));
    model.boxes = std::move(boxes);
    return model;
}

static const Color white = Coat(Surface::Plaster, Color::FromHex(0xEDEBE2));
static const Color blue = Coat(Surface::Metal, Color::FromHex(0x3F6E9E));
static const Color yellow = Coat(Surface::Plaster, Color::FromHex(0xC9A227));
static const Color sheet = Coat(Surface::Sheet, Color::FromHex(0xD8DEE2));

Model BuildPlatformRoof(float length) {
    const float half = length * 0.5f;
    const float spacing = (length - 3) / 5;
    Model model;
    for (const bool isNear : {true, false}) {
        MeshData mesh;
        for (int post = 0; post < 6; ++post) {
            const float along = -half + 1.5f + spacing * static_cast<float>(post);
            mesh.AddBox({along, 2.1f, 0}, {0.26f, 4.2f, 0.26f}, white);
            if (isNear) {
                mesh.AddBox({along, 0.25f, 0}, {0.5f, 0.5f, 0.5f}, yellow);
                mesh.AddBox({along, 4.15f, 0}, {0.16f, 0.2f, 3.4f}, blue);
                model.boxes.push_back({{along, 2.1f, 0}, {0.3f, 4.2f, 0.3f}});
            }
        }
        mesh.AddBox({0, 4.36f, 0}, {length, 0.16f, 3.8f}, sheet);
        for (float side : {-1.0f, 1.0f}) {
            mesh.AddBox({0, 4.36f, side * 1.9f}, {length + 0.1f, 0.44f, 0.1f}, blue);
            mesh.AddBox({side * half, 4.36f, 0}, {0.1f, 0.44f, 3.9f}, blue);
        }
        LaySurfaces(mesh);
        model.levels.push_back(std::move(mesh));
    }
    return model;
}

Model BuildPump() {
    MeshData mesh;
    mesh.AddBevelledBox({0, 0.8f, 0}, {0.8f, 1.6f, 0.5f}, 0.04f, Coat(Surface::Metal, Color::FromHex(0xC8362E)));
    mesh.AddBox({0, 1.25f, 0}, {0.6f, 0.4f, 0.54f}, Coat(Surface::Metal, Color::FromHex(0xE8E8E0)));
    return Finish(std::move(mesh), {{{0, 0.8f, 0}, {0.8f, 1.6f, 0.5f}}});
}

Model BuildTollBooth() {
    MeshData mesh;
    mesh.AddBox({0, 0.55f, 0}, {1.2f, 1.1f, 2.6f}, white);
    mesh.AddBox({0, 1.6f, 0}, {1.1f, 1.0f, 2.4f}, Coat(Surface::Metal, Color::FromHex(0x2B3A44)));
    mesh.AddBox({0, 2.2f, 0}, {1.3f, 0.2f, 2.8f}, blue);
    mesh.AddBox({0, 0.5f, 2.2f}, {0.5f, 1.0f, 0.5f}, yellow); // takes the blow of careless drivers
    mesh.AddBox({0, 0.5f, -2.2f}, {0.5f, 1.0f, 0.5f}, yellow);
    return Finish(std::move(mesh), {{{0, 1.2f, 0}, {1.2f, 2.4f, 5.0f}}});
}

Model BuildTollRoof(float reach) {
    constexpr float height = 6.0f; // to its lower edge
    MeshData mesh;
    std::vector<ColliderBox> boxes;
    mesh.AddBox({0, height + 0.4f, 0}, {2 * reach + 3, 0.8f, 10}, blue);
    mesh.AddBox({0, height + 0.5f, 0}, {2 * reach + 3.1f, 0.3f, 10.1f}, white);
    for (float across : {-reach - 0.8f, 0.0f, reach + 0.8f}) {
        for (float along : {-3.6f, 3.6f}) {
            const Vector3 middle{across, height * 0.5f, along};
            mesh.AddBox(middle, {0.4f, height, 0.4f}, white);
            boxes.push_back({middle, {0.4f, height, 0.4f}});
        }
    }
    return Finish(std::move(mesh), std::move(boxes));
}

Model BuildScale() {
    MeshData mesh;
    mesh.AddBox({0, 0.005f, 0}, {3.2f, 0.02f, 13}, Coat(Surface::Metal, Color::FromHex(0x8A8F92)));
    mesh.AddBox({2.2f, 1.0f, 5}, {0.14f, 2.0f, 0.14f}, white);
    mesh.AddBox({2.2f, 2.2f, 5}, {1.0f, 0.6f, 0.2f}, Coat(Surface::Metal, Color::FromHex(0x20262A)));
    return Finish(std::move(mesh), {});
}

Model BuildDirectionBoard() {
    MeshData mesh;
    for (float side : {-1.5f, 1.5f}) {
        mesh.AddBox({side, 1.9f, 0}, {0.12f, 3.8f, 0.12f}, Coat(Surface::Metal, Color::FromHex(0xB8BCBE)));
    }
    mesh.AddBox({0, 3.0f, 0.08f}, {3.8f, 1.7f, 0.05f}, Coat(Surface::Metal, Color::FromHex(0xF2F2EC)));
    mesh.AddBox({0, 3.0f, 0.1f}, {3.64f, 1.54f, 0.05f}, Coat(Surface::Metal, Color::FromHex(0x0F6B3C)));
    return Finish(std::move(mesh), {{{-1.5f, 1.9f, 0}, {0.15f, 3.8f, 0.15f}}, {{1.5f, 1.9f, 0}, {0.15f, 3.8f, 0.15f}}});
}

} // namespace world
