/*
 * Turns texts into meshes that stand in the world. Most setters only mark the label; before a
 * camera draws, BuildChanged lays out the marked labels among the enabled ones and replaces their
 * meshes. A new generation of the glyph atlas makes it rebuild them all, since the meshes hold
 * texture coordinates from the atlas. The glyph texture is updated last, after the labels have
 * asked for their glyphs.
 */
#include "engine/ui/WorldLabel.h"

#include "engine/render/Camera.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/ui/GlyphTexture.h"
#include "engine/ui/RectTransform.h"

#include <algorithm>

namespace engine {

COMPONENT_CODE(WorldLabel)

namespace {

std::vector<Ref<WorldLabel>> enabledLabels;

const Token builds = Camera::OnBeforeAny.Add([](Camera&) { WorldLabel::BuildChanged(); });

// Facing the reader, who looks along z.
void AddGlyph(MeshData& mesh, Rect rect, const AtlasSign& sign, Color color) {
    const auto add = [&](float x, float y, float u, float v) {
        return mesh.AddVertex({{x, y, 0}, Vector3::Back(), {u, v}, color});
    };
    // The bottom corners take uvMax.y, because v in the atlas runs against the label's y.
    const std::uint32_t bottomLeft = add(rect.min.x, rect.min.y, sign.uvMin.x, sign.uvMax.y);
    const std::uint32_t topLeft = add(rect.min.x, rect.max.y, sign.uvMin.x, sign.uvMin.y);
    const std::uint32_t topRight = add(rect.max.x, rect.max.y, sign.uvMax.x, sign.uvMin.y);
    const std::uint32_t bottomRight = add(rect.max.x, rect.min.y, sign.uvMax.x, sign.uvMax.y);
    mesh.AddTriangle(bottomLeft, topLeft, topRight);
    mesh.AddTriangle(bottomLeft, topRight, bottomRight);
}

} // namespace

void WorldLabel::SetText(std::string text) {
    if (text != _text) {
        _text = std::move(text);
        _isChanged = true;
    }
}

void WorldLabel::SetStyle(const TextStyle& style) {
    _style = style;
    _isChanged = true;
}

void WorldLabel::SetColor(Color color) {
    if (color != _color) {
        _color = color;
        _isChanged = true;
    }
}

void WorldLabel::SetBox(Vector2 box) {
    _box = box;
    _isChanged = true;
}

void WorldLabel::SetGlow(float glow) { GetMaterial().values.SetFloat("_Glow", glow); }

Material& WorldLabel::GetMaterial() {
    if (!_material) {
        // A copied label has been given the original's.
        std::vector<std::shared_ptr<Material>>& materials = GetComponent<MeshRenderer>()->materials;
        // Copies the material instead of sharing it, or the glow of one label would change the
        // other's as well.
        _material = materials.empty() ? Material::Create("text", "Text") : materials[0]->Copy();
        _material->renderQueue = RenderQueue::transparent;
        _material->castsShadow = false;
        materials = {_material};
    }
    return *_material;
}

// Measured without _box, so it tells how much room the text would take if nothing limited it.
Vector2 WorldLabel::GetPreferredSize() const { return TextLayout::Make(_text, _style, {}).size; }

// --- Its mesh ---

void WorldLabel::WhenEnabled() {
    enabledLabels.emplace_back(this);
    GetMaterial();
}

void WorldLabel::WhenDisabled() { std::erase(enabledLabels, Ref<WorldLabel>(this)); }

void WorldLabel::BuildChanged() {
    static int generation = 0; // of the atlas that all stand in
    const bool isAtlasNew = generation != GlyphAtlas::GetGeneration();
    for (const Ref<WorldLabel>& label : enabledLabels) {
        if (label->_isChanged || isAtlasNew) {
            label->Build();
        }
    }
    // When the atlas wasn't new at the start, the old number stays. A generation that changes
    // while the labels are built is then noticed by the next call.
    generation = isAtlasNew ? GlyphAtlas::GetGeneration() : generation;
    GlyphTexture::Update();
}

void WorldLabel::Build() {
    _isChanged = false;
    const TextLayout layout = TextLayout::Make(_text, _style, _box);
    const Vector2 room{_box.x > 0.0f ? _box.x : layout.size.x, _box.y > 0.0f ? _box.y : layout.size.y};
    // Alignment counts in halves of the room: with a width of 4, the values 0, 1 and 2 put the
    // left edge at 0, -2 and -4, so that the text begins, has its middle or ends at the object.
    const Vector2 topLeft{-room.x * 0.5f * static_cast<float>(_style.horizontal),
                          room.y * 0.5f * static_cast<float>(_style.vertical)};
    MeshData data;
    for (const PlacedGlyph& glyph : layout.glyphs) {
        const AtlasSign sign = GlyphAtlas::GetGlyph(*glyph.face, glyph.glyph);
        if (!sign.isEmpty) {
            // The layout counts y downward from its top, the mesh upward, hence the minus.
            const Vector2 origin{topLeft.x + glyph.origin.x, topLeft.y - glyph.origin.y};
            // A glyph with a colour of its own keeps it, but still fades with the label: alpha 0.5
            // under a label's 0.5 gives 0.25.
            AddGlyph(data, {origin + sign.min * glyph.size, origin + sign.max * glyph.size}, sign,
                     glyph.color ? glyph.color->WithAlpha(glyph.color->a * _color.a) : _color);
        }
    }
    const Ref<MeshRenderer> renderer = GetComponent<MeshRenderer>();
    renderer->shadowCasting = ShadowCasting::Off;
    renderer->mesh = Mesh::Create(std::move(data), "Text");
}

} // namespace engine
