#pragma once
// Named values for shaders: a material's, those of one renderer, and the global ones.
//
// A value is looked for by its name in the renderer's overrides for the slot, in its overrides for all slots, in the
// material, and among the global values. One that stands nowhere reads as the shader's default, which is 0 unless it
// says otherwise.

#include "engine/maths/Color.h"
#include "engine/maths/Matrix4x4.h"
#include "engine/render/Texture.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

using ShaderValue = std::variant<float, int, Vector4, Matrix4x4, std::vector<Vector4>, std::shared_ptr<Texture>>;

// A name that is kept once for the whole game, so that names are compared as numbers.
class ShaderName {
public:
    explicit ShaderName(std::string_view text);
    const std::string& GetText() const;
    auto operator<=>(const ShaderName&) const = default;

private:
    int _index;
};

// Merging replaces the values that the other set has and keeps the rest.
class ShaderValues {
public:
    struct Entry {
        ShaderName name;
        ShaderValue value;
    };

    void SetFloat(std::string_view name, float value) { Set(name, value); }
    void SetInt(std::string_view name, int value) { Set(name, value); }
    void SetVector(std::string_view name, Vector4 value) { Set(name, value); }
    void SetVector(std::string_view name, Vector3 value) { Set(name, Vector4{value.x, value.y, value.z, 0}); }

    // As it is: shaders turn what is shown into light themselves.
    void SetColor(std::string_view name, Color value) { Set(name, Vector4{value.r, value.g, value.b, value.a}); }
    void SetMatrix(std::string_view name, const Matrix4x4& value) { Set(name, value); }

    // Of more than the shader has room for, the rest is left out.
    void SetVectors(std::string_view name, std::vector<Vector4> value) { Set(name, std::move(value)); }
    void SetTexture(std::string_view name, std::shared_ptr<Texture> value) { Set(name, std::move(value)); }

    // 0 or none when there is no such value, or one of another kind; floats and ints read as each other.
    float GetFloat(std::string_view name) const;
    int GetInt(std::string_view name) const;
    Vector4 GetVector(std::string_view name) const;
    Color GetColor(std::string_view name) const;
    Matrix4x4 GetMatrix(std::string_view name) const;
    std::vector<Vector4> GetVectors(std::string_view name) const;
    std::shared_ptr<Texture> GetTexture(std::string_view name) const;

    bool Has(std::string_view name) const { return Find(ShaderName(name)) != nullptr; }
    bool IsEmpty() const { return _entries.empty(); }
    void Remove(std::string_view name);
    void Clear();
    void Merge(const ShaderValues& other);
    const std::vector<Entry>& GetAll() const { return _entries; }

    // Null when there is none.
    const ShaderValue* Find(ShaderName name) const;

    // Sets of the same version hold the same values; 0 is the empty one.
    std::uint64_t GetVersion() const { return _version; }

private:
    void Set(std::string_view name, ShaderValue value) { Set(ShaderName(name), std::move(value)); }
    void Set(ShaderName name, ShaderValue value);

    std::vector<Entry> _entries; // by name
    std::uint64_t _version = 0;
};

// What a draw reads its values from: what comes first to what comes last. Null ones are skipped.
using ShaderSources = std::array<const ShaderValues*, 4>;

// The values that every shader of the game can read, and the keywords that hold for all materials. Game code reads them
// back.
class ShaderGlobals {
public:
    static ShaderValues& Get();
    static void SetKeyword(std::string_view keyword, bool on);
    static bool HasKeyword(std::string_view keyword);
    static int GetKeywordsVersion(); // another one after each change
};

} // namespace engine
