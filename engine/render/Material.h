#pragma once
// Material: a shader with the values that it is drawn with. Shared by all that look the same.

#include "engine/core/Object.h"
#include "engine/render/Shader.h"
#include "engine/render/ShaderValues.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

// Where in the frame a material is drawn.
namespace RenderQueue {
inline constexpr int opaque = 2000;
inline constexpr int cutout = 2450;
inline constexpr int lastOpaque = 2500;
inline constexpr int transparent = 3000;
} // namespace RenderQueue

// What a draw does with its targets.
enum class DrawStyle {
    Solid,
    SolidWithoutDepth, // others show through what it covers
    Blended,
    Whole, // all of the target, without a mesh
    BlendedWhole,
    WholeOnWater // see Blending
};

class Material final : public Object {
public:
    explicit Material(std::shared_ptr<Shader> shader, std::string name = {});
    // A missing shader is logged, and drawn in plain magenta.
    static std::shared_ptr<Material> Create(std::string_view shaderName, std::string name = {});
    std::shared_ptr<Material> Copy() const;

    std::string name;
    ShaderValues values;
    int renderQueue = RenderQueue::opaque; // from 2501 on sorted from far to near and blended
    bool isTwoSided = false;
    bool writesDepth = true; // unless it is blended
    bool castsShadow = true;
    bool allowsInstancing = true; // tells code that gathers draws by itself; the renderer always does

    const std::shared_ptr<Shader>& GetShader() const { return _shader; }
    void SetShader(std::shared_ptr<Shader> shader);
    bool HasProperty(std::string_view property) const;
    std::string_view GetDisplayName() const override { return name; }

    void SetKeyword(std::string_view keyword, bool on);
    bool HasKeyword(std::string_view keyword) const { return _keywords.find(keyword) != _keywords.end(); }

    // For drawing code, when all else is set: makes the program for its keywords and the global ones the current one.
    // While that is rehearsed, it is the last one. False when there is none yet: then it's left out
    // (ShaderRehearsal.h).
    bool Use(ShaderPass pass, const ShaderSources& values, DrawStyle style) const;
    bool WasUsed(ShaderPass pass) const { return _variants[static_cast<std::size_t>(pass)].variant != nullptr; }
    // Whether it has holes or moves, so that its shadow takes a program of its own.
    bool HasOwnShadow() const { return _hasOwnShadow; }

private:
    // Found again only when keywords have changed.
    struct FoundVariant {
        ShaderVariant* variant = nullptr;
        int keywordsVersion = -1;
    };

    void NoticeKeywords();

    std::shared_ptr<Shader> _shader;
    KeywordSet _keywords;
    bool _hasOwnShadow = false;
    mutable std::array<FoundVariant, 2> _variants; // by pass
};

} // namespace engine
