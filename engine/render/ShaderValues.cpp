#include "engine/render/ShaderValues.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <mutex>
#include <set>
#include <shared_mutex>
#include <unordered_map>

namespace engine {

namespace {

struct NameTable {
    std::shared_mutex mutex;
    std::deque<std::string> texts; // stay where they are
    std::unordered_map<std::string_view, int> indices;
};

NameTable& GetNames() {
    static NameTable* names = new NameTable; // outlives whatever asks for a name while the program ends
    return *names;
}

std::set<std::string, std::less<>> globalKeywords;
int globalKeywordsVersion = 0;

std::uint64_t NextVersion() {
    static std::atomic<std::uint64_t> last{0};
    return ++last;
}

bool IsSame(const ShaderValue& a, const ShaderValue& b) {
    if (a.index() != b.index()) {
        return false;
    }
    return std::visit(
        [&b]<class T>(const T& value) {
            if constexpr (std::is_same_v<T, Matrix4x4>) {
                return value.m == std::get<T>(b).m;
            } else {
                return value == std::get<T>(b);
            }
        },
        a);
}

template <class T>
T GetAs(const ShaderValue* value) {
    const T* held = value ? std::get_if<T>(value) : nullptr;
    return held ? *held : T{};
}

} // namespace

ShaderName::ShaderName(std::string_view text) {
    NameTable& names = GetNames();
    {
        const std::shared_lock lock(names.mutex);
        if (const auto known = names.indices.find(text); known != names.indices.end()) {
            _index = known->second;
            return;
        }
    }
    const std::unique_lock lock(names.mutex);
    if (const auto known = names.indices.find(text); known != names.indices.end()) {
        _index = known->second;
        return;
    }
    _index = static_cast<int>(names.texts.size());
    names.indices.emplace(names.texts.emplace_back(text), _index);
}

const std::string& ShaderName::GetText() const {
    NameTable& names = GetNames();
    const std::shared_lock lock(names.mutex);
    return names.texts[static_cast<std::size_t>(_index)];
}

const ShaderValue* ShaderValues::Find(ShaderName name) const {
    const auto place = std::ranges::lower_bound(_entries, name, {}, &Entry::name);
    return place != _entries.end() && place->name == name ? &place->value : nullptr;
}

void ShaderValues::Set(ShaderName name, ShaderValue value) {
    const auto place = std::ranges::lower_bound(_entries, name, {}, &Entry::name);
    if (place == _entries.end() || place->name != name) {
        _entries.insert(place, {name, std::move(value)});
    } else if (IsSame(place->value, value)) {
        return;
    } else {
        place->value = std::move(value);
    }
    _version = NextVersion();
}

float ShaderValues::GetFloat(std::string_view name) const {
    const ShaderValue* value = Find(ShaderName(name));
    const int* whole = value ? std::get_if<int>(value) : nullptr;
    return whole ? static_cast<float>(*whole) : GetAs<float>(value);
}

int ShaderValues::GetInt(std::string_view name) const {
    const ShaderValue* value = Find(ShaderName(name));
    const float* real = value ? std::get_if<float>(value) : nullptr;
    return real ? TruncateToInt(*real) : GetAs<int>(value);
}

Vector4 ShaderValues::GetVector(std::string_view name) const { return GetAs<Vector4>(Find(ShaderName(name))); }

Color ShaderValues::GetColor(std::string_view name) const {
    const Vector4 value = GetVector(name);
    return {value.x, value.y, value.z, value.w};
}

Matrix4x4 ShaderValues::GetMatrix(std::string_view name) const {
    const ShaderValue* value = Find(ShaderName(name));
    const Matrix4x4* matrix = value ? std::get_if<Matrix4x4>(value) : nullptr;
    return matrix ? *matrix : Matrix4x4{{}};
}

std::vector<Vector4> ShaderValues::GetVectors(std::string_view name) const {
    return GetAs<std::vector<Vector4>>(Find(ShaderName(name)));
}

std::shared_ptr<Texture> ShaderValues::GetTexture(std::string_view name) const {
    return GetAs<std::shared_ptr<Texture>>(Find(ShaderName(name)));
}

void ShaderValues::Remove(std::string_view name) {
    if (std::erase_if(_entries, [name = ShaderName(name)](const Entry& entry) { return entry.name == name; }) > 0) {
        _version = _entries.empty() ? 0 : NextVersion();
    }
}

void ShaderValues::Clear() {
    _entries.clear();
    _version = 0;
}

void ShaderValues::Merge(const ShaderValues& other) {
    for (const Entry& entry : other._entries) {
        Set(entry.name, entry.value);
    }
}

// --- Globals ---

ShaderValues& ShaderGlobals::Get() {
    static ShaderValues values;
    return values;
}

void ShaderGlobals::SetKeyword(std::string_view keyword, bool on) {
    const auto known = globalKeywords.find(keyword);
    if ((known != globalKeywords.end()) == on) {
        return;
    }
    if (on) {
        globalKeywords.emplace(keyword);
    } else {
        globalKeywords.erase(known);
    }
    ++globalKeywordsVersion;
}

bool ShaderGlobals::HasKeyword(std::string_view keyword) { return globalKeywords.contains(keyword); }

int ShaderGlobals::GetKeywordsVersion() { return globalKeywordsVersion; }

} // namespace engine
