#include "game/menus/career/FestiveParts.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/Theme.h"
#include "game/ui/painting/Festive.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(FitInside)
COMPONENT_CODE(Sway)
COMPONENT_CODE(Turning)
COMPONENT_CODE(PetalRain)
COMPONENT_CODE(Fireflies)
COMPONENT_CODE(CoinFountain)

// --- Room ---

void FitInside::EachLateFrame() {
    const Vector2 room = GetObject().GetParent()->GetComponent<RectTransform>()->GetSize();
    const float scale = std::min({room.x / size.x, room.y / size.y, largest});
    if (std::abs(GetObject().GetLocalScale().x - scale) > 0.001f) {
        GetObject().SetLocalScale({scale, scale, 1});
    }
}

SceneObject& AddStage(SceneObject& root, Vector4 room, Vector2 size) {
    SceneObject& free = root.AddChild("Room");
    free.AddComponent<RectTransform>().Stretch(room.x, room.y, room.z, room.w);
    SceneObject& stage = free.AddChild("Stage");
    stage.AddComponent<RectTransform>().Place({0.5f, 0}, {0, 0}, size);
    stage.AddComponent<FitInside>().size = size;
    return stage;
}

// --- Motion ---

void Sway::EachFrame() {
    const auto now = static_cast<float>(Time::GetNow());
    const float turn = 2.0f * pi * (now / seconds + phase);
    _push *= std::exp(-1.6f * Time::GetDelta());
    GetObject().SetLocalRotation(Quaternion::Euler(0, 0, degrees * std::sin(turn) + _push * std::sin(5.0f * now)));
}

void Turning::EachFrame() {
    GetObject().SetLocalRotation(GetObject().GetLocalRotation() *
                                 Quaternion::Euler(0, 0, degreesASecond * Time::GetDelta()));
}

void AddPetalRain(SceneObject& root) {
    constexpr int count = 34;
    SceneObject& sky = root.AddChild("Petals");
    sky.AddComponent<RectTransform>().Stretch();
    PetalRain& rain = sky.AddComponent<PetalRain>();
    for (int i = 0; i < count; ++i) {
        const bool isRed = i % 3 == 0;
        Image& petal = AddPainted(sky, isRed ? "Red Petal" : "Petal", [isRed] { return PaintPetal(isRed); }, {34, 34});
        petal.GetComponent<RectTransform>()->SetAnchors({0, 1}, {0, 1});
        rain.petals.emplace_back(petal.GetComponent<RectTransform>());
    }
}

// Each falls its own way, which follows from its number alone.
void PetalRain::EachFrame() {
    const Vector2 size = GetComponent<RectTransform>()->GetSize();
    const auto now = static_cast<float>(Time::GetNow());
    const auto count = static_cast<int>(petals.size());
    for (int i = 0; i < count; ++i) {
        const float seed = static_cast<float>(i) * 0.618034f;
        const float own = seed - std::floor(seed);
        const float way = std::fmod(now * (130.0f + 120.0f * own) + own * 7919.0f, size.y + 120.0f);
        const float column = static_cast<float>((i * 13) % count) / static_cast<float>(count);
        const float drift = 46.0f * std::sin(now * (0.8f + own) + 9.0f * own);
        const float flat = 0.35f + 0.65f * std::abs(std::sin(now * (1.4f + own) + 5.0f * own)); // it tumbles
        RectTransform& petal = *petals[static_cast<std::size_t>(i)];
        petal.SetAnchoredPosition({column * size.x + drift, 60.0f - way});
        petal.GetObject().SetLocalScale({(0.6f + 0.6f * own) * flat, 0.6f + 0.6f * own, 1});
        petal.GetObject().SetLocalRotation(Quaternion::Euler(0, 0, 360.0f * own + 60.0f * now * (own - 0.5f)));
    }
}

void AddFireflies(SceneObject& parent) {
    Fireflies& swarm = parent.AddChild("Fireflies").AddComponent<Fireflies>();
    swarm.GetObject().AddComponent<RectTransform>().Stretch();
    for (int i = 0; i < 18; ++i) {
        Image& fly = swarm.GetObject().AddChild("Firefly").AddComponent<Image>();
        fly.takesPointers = false;
        fly.box = {.top = Color::FromHex(0xFFFAD0),
                   .bottom = Color::FromHex(0xFFE070),
                   .radius = 4,
                   .shadowSize = 18,
                   .shadowColor = Color::FromHex(0xFFD84A).WithAlpha(0.8f)};
        fly.GetComponent<RectTransform>()->Place({0, 0}, {}, {8, 8});
        swarm.flies.emplace_back(&fly);
    }
}

void Fireflies::EachFrame() {
    const Vector2 size = GetComponent<RectTransform>()->GetSize();
    const auto now = static_cast<float>(Time::GetNow());
    for (std::size_t i = 0; i < flies.size(); ++i) {
        const float own = static_cast<float>(i) * 2.399963f; // no two alike
        const Vector2 place{0.5f + 0.47f * std::sin(own * 3.1f + now * 0.09f),
                            0.26f + 0.24f * std::sin(own * 1.7f + now * 0.13f)};
        const Vector2 flutter = Vector2{std::sin(now * 0.9f + own), std::cos(now * 1.3f + own * 2)} * 26.0f;
        flies[i]->GetComponent<RectTransform>()->SetAnchoredPosition(
            {place.x * size.x + flutter.x, place.y * size.y + flutter.y});
        flies[i]->SetColor(
            Color::White().WithAlpha(std::clamp(0.5f + 0.7f * std::sin(now * 1.6f + own * 5), 0.0f, 1.0f)));
    }
}

CoinFountain& AddCoinFountain(SceneObject& parent, Vector2 mouth) {
    constexpr int count = 26;
    SceneObject& object = parent.AddChild("Coins");
    object.AddComponent<RectTransform>().Place({0.5f, 0}, mouth, {1, 1});
    CoinFountain& fountain = object.AddComponent<CoinFountain>();
    for (int i = 0; i < count; ++i) {
        Image& coin = AddIcon(object, Icon::Cash, 58);
        coin.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {58, 58});
        fountain.coins.emplace_back(coin.GetComponent<RectTransform>());
    }
    fountain.Hide();
    return fountain;
}

void CoinFountain::Leap() {
    _passed = 0.0f;
    GetObject().SetActive(true);
}

void CoinFountain::Hide() { GetObject().SetActive(false); }

void CoinFountain::EachFrame() {
    constexpr float gravity = 2600.0f, longest = 2.2f; // until the last one has left the screen
    _passed += Time::GetUnscaledDelta();
    if (_passed > longest) {
        return Hide();
    }
    const auto choose = [](std::size_t coin, float step) { // 0..1, spread evenly over all of them
        const float seed = static_cast<float>(coin) * step;
        return seed - std::floor(seed);
    };
    for (std::size_t i = 0; i < coins.size(); ++i) {
        const float aside = choose(i, 0.618034f), high = choose(i, 0.754878f);
        const float flown = std::max(_passed - 0.3f * choose(i, 0.569840f), 0.0f);
        coins[i]->SetAnchoredPosition(
            {(1500.0f * aside - 750.0f) * flown, (800.0f + 800.0f * high) * flown - 0.5f * gravity * flown * flown});
        const float turned = std::abs(std::cos(flown * (5.0f + 7.0f * high))); // from its front to its edge
        coins[i]->GetObject().SetLocalScale(Vector3{turned, 1, 1} * (0.7f + 0.5f * aside));
    }
}

Tween& PopIn(SceneObject& object, float delay, float seconds) {
    Tweens::KillOf(object);
    object.SetLocalScale({0, 0, 1});
    return ScaleTo(object, Vector3::One(), seconds).SetDelay(delay).SetEase(Ease::OutBack).SetUnscaled();
}

Routine JumpIn(Ref<RectTransform> panel, Vector2 from, Vector2 over, Vector2 to) {
    struct Leg {
        Vector2 from, to;
        float fromScale, toScale, seconds;
    };
    for (const Leg& leg : {Leg{from, over, 0.5f, 0.7f, 0.2f}, {over, to, 0.7f, 1.0f, 0.4f}}) {
        panel->SetAnchoredPosition(leg.from);
        panel->GetObject().SetLocalScale(Vector3::One() * leg.fromScale);
        AnchoredMoveTo(*panel, leg.to, leg.seconds).SetUnscaled();
        ScaleTo(panel->GetObject(), Vector3::One() * leg.toScale, leg.seconds).SetUnscaled();
        co_await RealSeconds(leg.seconds);
    }
}

std::string ToClockText(TimeSpan left) {
    return Format("{0:D2}:{1:D2}:{2:D2}", static_cast<int>(left.GetTotalHours()), left.GetMinutes(), left.GetSeconds());
}

} // namespace menus
