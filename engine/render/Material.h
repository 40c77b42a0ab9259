#pragma once
// Shaders, materials, and the values that they are drawn with.
//
// A value is looked for by its name in the renderer's overrides for the slot, in its overrides for all slots, in the
// material, and last among the global shader values. Missing ones read as 0.

#include "engine/core/Object.h"
#include "engine/maths/Color.h"
#include "engine/maths/Matrix4x4.h"
#include "engine/render/Texture.h"

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

using ShaderValue = std::variant<float, int, Vector4, Matrix4x4, std::vector<Vector4>, std::shared_ptr<Texture>>;

// Named values. Merging replaces those that the other set has and keeps the rest.
class ShaderValues {
public:
    void SetFloat(std::string_view name, float value) { Set(name, value); }
    void SetInt(std::string_view name, int value) { Set(name, value); }
    void SetVector(std::string_view name, Vector4 value) { Set(name, value); }
    void SetVector(std::string_view name, Vector3 value) { Set(name, Vector4{value.x, value.y, value.z, 0}); }

    // As it is: shaders turn what is shown into light themselves.
    void SetColor(std::string_view name, Color value) { Set(name, Vector4{value.r, value.g, value.b, value.a}); }
    void SetMatrix(std::string_view name, const Matrix4x4& value) { Set(name, value); }
    void SetVectors(std::string_view name, std::vector<Vector4> value) { Set(name, std::move(value)); }
    void SetTexture(std::string_view name, std::shared_ptr<Texture> value) { Set(name, std::move(value)); }
    float GetFloat(std::string_view name) const;
    int GetInt(std::string_view name) const;
    Vector4 GetVector(std::string_view name) const;
    Color GetColor(std::string_view name) const;
    Matrix4x4 GetMatrix(std::string_view name) const;
    std::shared_ptr<Texture> GetTexture(std::string_view name) const;
    bool Has(std::string_view name) const { return _values.find(name) != _values.end(); }
    bool IsEmpty() const { return _values.empty(); }
    void Remove(std::string_view name);
    void Clear() { _values.clear(); }
    void Merge(const ShaderValues& other);
    const std::map<std::string, ShaderValue, std::less<>>& GetAll() const { return _values; }

private:
    void Set(std::string_view name, ShaderValue value);

    std::map<std::string, ShaderValue, std::less<>> _values;
};

// The values that every shader of the game can read, and the keywords that hold for all materials. Game code reads them
// back.
class ShaderGlobals {
public:
    static ShaderValues& Get();
    static void SetKeyword(std::string_view keyword, bool on);
    static bool HasKeyword(std::string_view keyword);
};

// A program on the graphics card, made from content/shaders/NAME.glsl; one variant for each set of keywords, compiled
// at first use. One that doesn't compile is logged with file and line, and a plain magenta one is drawn in its place.
class Shader final : public Object {
public:
    // None when there is no such file.
    static std::shared_ptr<Shader> Find(std::string_view name);
    static std::shared_ptr<Shader> FromSource(std::string name, std::string source);
    const std::string& GetName() const { return _name; }
    bool HasProperty(std::string_view name) const;

private:
    friend class Renderer;
    friend class ShaderCompiler;
    Shader() = default;

    std::string _name;
    std::string _source;
    std::map<std::string, unsigned> _programs; // by their sorted keywords
};

// Where in the frame a material is drawn.
namespace RenderQueue {
inline constexpr int opaque = 2000;
inline constexpr int cutout = 2450;
inline constexpr int lastOpaque = 2500;
inline constexpr int transparent = 3000;
} // namespace RenderQueue

class Material final : public Object {
public:
    explicit Material(std::shared_ptr<Shader> shader, std::string name = {});
    static std::shared_ptr<Material> Create(std::string_view shaderName, std::string name = {});
    std::shared_ptr<Material> Copy() const;

    std::string name;
    ShaderValues values;
    int renderQueue = RenderQueue::opaque; // from 2501 on sorted from far to near and blended
    bool isTwoSided = false;
    bool writesDepth = true;
    bool castsShadow = true;
    bool allowsInstancing = true;

    const std::shared_ptr<Shader>& GetShader() const { return _shader; }
    void SetShader(std::shared_ptr<Shader> shader) { _shader = std::move(shader); }
    bool HasProperty(std::string_view property) const;

    void SetKeyword(std::string_view keyword, bool on);
    bool HasKeyword(std::string_view keyword) const { return _keywords.find(keyword) != _keywords.end(); }
    const std::set<std::string, std::less<>>& GetKeywords() const { return _keywords; }

private:
    std::shared_ptr<Shader> _shader;
    std::set<std::string, std::less<>> _keywords;
};

} // namespace engine
