#include "game/weatherfx/skylife/FireworkShell.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"

#include <cmath>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(FireworkShell)

namespace {

Gradient Fade(std::initializer_list<std::uint32_t> colors) {
    Gradient gradient;
    for (const std::uint32_t color : colors) {
        const float place =
            static_cast<float>(gradient.keys.size()) / static_cast<float>(std::max<std::size_t>(colors.size() - 1, 1));
        gradient.keys.push_back({place, Color::FromHex(color)});
    }
    return gradient;
}

using Shell = FireworkShell;

const std::vector<Shell::Palette>& GetPalettes() {
    static const Gradient shining = Fade({0xFFFFFF, 0xFFFFFF, 0xE0E0E0, 0x909090});
    static const std::vector<Shell::Palette> palettes{
        {"saffron", Fade({0xFF8A1E, 0xFFB347}), shining, Color::FromHex(0xFFB060)},
        {"tricolour", Fade({0xFF8A1E, 0xFFFFFF, 0x35C04A}), shining, Color::FromHex(0xFFF0D8)},
        {"magenta", Fade({0xFF3D9A, 0xC65BFF}), shining, Color::FromHex(0xFF90D0)},
        {"sea", Fade({0x35A0FF, 0x3DF0D0}), shining, Color::FromHex(0x90D0FF)},
        {"red", Fade({0xFF3020, 0xFF6040}), shining, Color::FromHex(0xFF8060)}};
    return palettes;
}

const std::vector<Shell::Pattern>& GetPatterns() {
    static const std::vector<Shell::Palette> gold{
        {"gold", Fade({0xFFC85A, 0xFFDF9A}), Fade({0xFFFFFF, 0xFFE0A0, 0xC07030}), Color::FromHex(0xFFD080)}};
    static const std::vector<Shell::Pattern> patterns{
        {.name = "Peony", .shape = Shell::Shape::Shell, .palettes = GetPalettes()},
        {.name = "Willow",
         .heads = 70,
         .speed = {14, 18},
         .headLife = {2.4f, 2.8f},
         .gravity = 0.4f,
         .trailRate = 26.0f,
         .trailLife = 1.1f,
         .palettes = gold},
        {.name = "Ring",
         .shape = Shell::Shape::Ring,
         .heads = 48,
         .speed = {20, 20},
         .headLife = {1.7f, 1.9f},
         .palettes = GetPalettes()},
        {.name = "Crackle",
         .heads = 60,
         .speed = {18, 18},
         .headLife = {1.7f, 1.9f},
         .crackle = 0.6f,
         .palettes = gold}};
    return patterns;
}

// Its own, so that what is only seen changes nothing else.
Random& GetDice() {
    static Random dice(23);
    return dice;
}

template <class T>
const T& Choose(const std::vector<T>& all) {
    return all[static_cast<std::size_t>(GetDice().Range(0, static_cast<int>(all.size())))];
}

float Between(Vector2 range) { return GetDice().Range(range.x, range.y); }

Particles& AddSparks(SceneObject& shell, const char* name, float size, float lifetime) {
    auto& sparks = shell.AddChild(name).AddComponent<Particles>();
    sparks.isLocal = true;
    sparks.startSize = size;
    sparks.endSize = 0.4f * size;
    sparks.lifetime = lifetime;
    sparks.gravity = 0.03f;
    sparks.glow = 4.0f;
    return sparks;
}

} // namespace

FireworkShell& FireworkShell::Add(SceneObject& parent) {
    SceneObject& object = parent.AddChild("Firework");
    auto& shell = object.AddComponent<FireworkShell>();
    shell._trail = &AddSparks(object, "Trail", 1.7f, 0.6f);
    shell._trail->glow = 3.0f;
    shell._rocket = &AddSparks(object, "Rocket", 2.0f, 0.4f);
    shell._heads = &AddSparks(object, "Heads", 3.4f, 2.0f);
    shell._heads->drag = 0.9f;
    shell._heads->trail = shell._trail;
    shell._glow = &AddSparks(object, "Glow", 1.0f, 0.35f);
    shell._crackle = &AddSparks(object, "Crackle", 3.0f, 0.12f);
    return shell;
}

std::string FireworkShell::Configure(Vector3 toCamera) {
    const std::vector<Pattern>& patterns = GetPatterns();
    const int count = static_cast<int>(patterns.size());
    const int chosen = GetDice().Range(0, count);
    _last = chosen == _last ? (chosen + 1) % count : chosen; // never the same twice
    _pattern = &patterns[static_cast<std::size_t>(_last)];
    _palette = &Choose(_pattern->palettes);
    const Vector3 astray{GetDice().Range(-0.3f, 0.3f), GetDice().Range(-0.3f, 0.3f), GetDice().Range(-0.3f, 0.3f)};
    _ringTurn = Quaternion::LookRotation(toCamera.Normalized() + astray);
    return _pattern->name + " " + _palette->name;
}

void FireworkShell::Clear() {
    for (const Ref<Particles>& sparks : {_rocket, _heads, _trail, _glow, _crackle}) {
        sparks->Clear();
    }
    _crackles.clear();
    _isFlying = _hasBurst = false;
}

void FireworkShell::Launch(float climb, float life) {
    Clear();
    _climb = climb;
    _life = life;
    _age = 0.0f;
    _isFlying = true;
}

void FireworkShell::EachFrame() {
    _age += Time::GetDelta();
    if (_isFlying) {
        const float share = _age / _life;
        const Vector3 place{0.0f, _climb * (1.0f - (1.0f - share) * (1.0f - share)), 0.0f}; // slower towards the top
        _rocket->Emit({.position = place, .velocity = {0, -2, 0}, .color = Color::FromHex(0xFFC070), .lifetime = 0.4f});
        if (share >= 1.0f) {
            _isFlying = false;
            Burst();
        }
    }
    while (!_crackles.empty() && _crackles.back() <= _age) {
        _crackles.pop_back();
        const Vector3 place = GetDirection() * GetDice().Range(18.0f, 27.0f) + Vector3{0, _climb - 3.0f, 0};
        _crackle->Emit({.position = place, .velocity = {}, .color = Color::FromHex(0xFFF0C8), .lifetime = 0.12f});
    }
}

Vector3 FireworkShell::GetDirection() const {
    if (_pattern->shape == Shape::Ring) {
        const float angle = GetDice().Range(0.0f, 2.0f * pi);
        return _ringTurn * Vector3{std::cos(angle), std::sin(angle), 0.0f};
    }
    const float height = GetDice().Range(-1.0f, 1.0f), angle = GetDice().Range(0.0f, 2.0f * pi);
    const float flat = std::sqrt(1.0f - height * height);
    return {flat * std::cos(angle), height, flat * std::sin(angle)};
}

void FireworkShell::Burst() {
    const Vector3 middle{0, _climb, 0};
    _heads->overLife = _palette->overLife;
    _heads->gravity = _pattern->gravity;
    _heads->trailRate = _pattern->trailRate;
    _trail->lifetime = _pattern->trailLife;
    for (int i = 0; i < _pattern->heads; ++i) {
        // From the middle of a ball some fly less far than others.
        const float share = _pattern->shape == Shape::Ball ? std::cbrt(GetDice().Range(0.15f, 1.0f)) : 1.0f;
        const float life = Between(_pattern->headLife);
        _heads->Emit({.position = middle,
                      .velocity = GetDirection() * (share * Between(_pattern->speed) * 1.7f),
                      .color = _palette->perHead.Evaluate(GetDice().Range(0.0f, 1.0f)),
                      .lifetime = life,
                      .size = _pattern->headSize / 1.3f});
        if (GetDice().Range(0.0f, 1.0f) < _pattern->crackle) {
            for (int j = 0; j < 4; ++j) {
                _crackles.push_back(_age + 0.7f * life + GetDice().Range(0.0f, 0.9f));
            }
        }
    }
    std::ranges::sort(_crackles, std::greater());
    _glow->Emit({.position = middle, .velocity = {}, .color = _palette->glow, .lifetime = 0.35f, .size = 45.0f});
    _hasBurst = true;
}

} // namespace weatherfx
