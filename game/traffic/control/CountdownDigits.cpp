/*
 * Shows the last figures of a text on digits of seven bars. Build makes a child with its own
 * renderer for each digit, all dark at first; SetText then picks a mesh for each place or hides
 * it, and SetColor tints them all. The ten meshes and the material are made on first use and
 * shared by all displays, which is why the colour goes into the tint of each renderer and not into
 * the material.
 */
#include "game/traffic/control/CountdownDigits.h"

#include <cctype>

namespace traffic {

using engine::Mesh;
using engine::MeshRenderer;
using engine::SceneObject;
using engine::Vector3;

COMPONENT_CODE(CountdownDigits)

namespace {

// Seven bars, each lit or dark. One metre high.
std::shared_ptr<Mesh> BuildDigit(int digit) {
    constexpr float width = 0.5f, bar = 0.13f, half = 0.5f;
    // Top, upper right, lower right, bottom, lower left, upper left, middle.
    static constexpr std::uint8_t lit[] = {0b0111111, 0b0000110, 0b1011011, 0b1001111, 0b1100110,
                                           0b1101101, 0b1111101, 0b0000111, 0b1111111, 0b1101111};
    struct Bar {
        Vector3 center, size;
    };
    // Centres of the outer bars, drawn in by half a bar: 0.25 - 0.065 = 0.185 and 0.5 - 0.065 =
    // 0.435. The outer edges thus lie exactly at the half width and the half height.
    constexpr float side = width * 0.5f - bar * 0.5f, level = half - bar * 0.5f;
    // In the order of the bits above. The bars on the right have a negative x, because the viewer
    // sees +x on his left.
    static constexpr Bar bars[] = {{{0, level, 0}, {width - bar, bar, 0}},
                                   {{-side, level * 0.5f, 0}, {bar, level - bar * 0.6f, 0}},
                                   {{-side, -level * 0.5f, 0}, {bar, level - bar * 0.6f, 0}},
                                   {{0, -level, 0}, {width - bar, bar, 0}},
                                   {{side, -level * 0.5f, 0}, {bar, level - bar * 0.6f, 0}},
                                   {{side, level * 0.5f, 0}, {bar, level - bar * 0.6f, 0}},
                                   {{0, 0, 0}, {width - bar, bar, 0}}};
    engine::MeshData mesh;
    for (int i = 0; i < 7; ++i) {
        // Bit i, counted from the lowest, belongs to bar i: the 1 is 0b0000110 and lights bars 1
        // and 2, the two on the right.
        if (lit[digit] >> i & 1) {
            mesh.AddBox(bars[i].center, bars[i].size, engine::Color::White(), 0, engine::BoxSides::front);
        }
    }
    return Mesh::Create(std::move(mesh), "Digit");
}

// `digit` has to be 0 to 9, as nothing is checked here; SetText makes sure of it with isdigit.
const std::shared_ptr<Mesh>& GetDigit(int digit) {
    static const std::array<std::shared_ptr<Mesh>, 10> meshes = [] {
        std::array<std::shared_ptr<Mesh>, 10> made;
        for (int i = 0; i < 10; ++i) {
            made[static_cast<std::size_t>(i)] = BuildDigit(i);
        }
        return made;
    }();
    return meshes[static_cast<std::size_t>(digit)];
}

const std::shared_ptr<engine::Material>& GetDigitMaterial() {
    static const std::shared_ptr<engine::Material> material = [] {
        std::shared_ptr<engine::Material> made = engine::Material::Create("unlit", "Countdown");
        made->castsShadow = false;
        return made;
    }();
    return material;
}

} // namespace

// Whoever looks at them sees +x on his left.
CountdownDigits& CountdownDigits::Build(SceneObject& parent, Vector3 place, float height) {
    SceneObject& object = parent.AddChild("Countdown");
    object.SetLocalPosition(place);
    // The meshes are one metre high, so the scale is the height in metres. It also stretches the
    // gap between the digits.
    object.SetLocalScale(Vector3::One() * height);
    auto& countdown = object.AddComponent<CountdownDigits>();
    for (std::size_t i = 0; i < countdown.digits.size(); ++i) {
        SceneObject& digit = object.AddChild("Digit");
        digit.SetLayer(parent.GetLayer());
        // The first digit goes to +x, the viewer's left. The centres are 0.64 apart and a digit is
        // 0.5 wide, which leaves a gap of 0.14.
        digit.SetLocalPosition({i == 0 ? 0.32f : -0.32f, 0, 0});
        auto& renderer = digit.AddComponent<MeshRenderer>();
        // The 8 only gives the renderer a mesh to begin with; it stays hidden until SetText brings
        // a figure.
        renderer.SetMesh(GetDigit(8), GetDigitMaterial());
        renderer.shadowCasting = engine::ShadowCasting::Off;
        renderer.isForcedOff = true;
        countdown.digits[i] = &renderer;
    }
    return countdown;
}

void CountdownDigits::SetText(const std::string& text) {
    for (std::size_t i = 0; i < digits.size(); ++i) {
        // Aligns the text to the right. With two digits, "7" leaves the first place dark and puts
        // the 7 in the second, and "123" shows 23.
        const std::size_t fromEnd = digits.size() - i;
        const char character = text.size() >= fromEnd ? text[text.size() - fromEnd] : ' ';
        // The cast is needed because isdigit is undefined for negative values, which a plain char
        // may have.
        const bool isDigit = std::isdigit(static_cast<unsigned char>(character)) != 0;
        // Anything but a figure darkens its place, so an empty text switches the whole display
        // off.
        digits[i]->isForcedOff = !isDigit;
        if (isDigit) {
            digits[i]->mesh = GetDigit(character - '0');
        }
    }
}

void CountdownDigits::SetColor(engine::Color color) {
    for (const engine::Ref<MeshRenderer>& digit : digits) {
        digit->tint = color;
    }
}

} // namespace traffic
