#include "game/menus/career/PickerWheel.h"

#include "engine/animation/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/ui/UiTweens.h"
#include "game/career/wheel/PrizeWheel.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/menus/career/FestiveParts.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/sounds/ButtonSoundManager.h"

#include <cmath>

using namespace engine;
using namespace ui;
using career::PrizeWheel;

namespace menus {

COMPONENT_CODE(PickerWheel)

namespace {

constexpr int lampCount = 16;
constexpr Vector2 middle{0, 18};

float GetPieceAngle() { return 360.0f / static_cast<float>(PrizeWheel::Get().wheelPieces.size()); }

void Center(Component& part, Vector2 size) { part.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, middle, size); }

void AddPiece(SceneObject& circle, int index, const career::ItemBuyValueData& prize, bool isBest) {
    SceneObject& object = circle.AddChild("Piece");
    object.AddComponent<RectTransform>().SetSize({10, 10});
    object.SetLocalRotation(Quaternion::Euler(0, 0, -GetPieceAngle() * static_cast<float>(index)));
    const float size = isBest ? 104.0f : 88.0f;
    const Icon icon = prize.itemBuyValue == career::ItemBuyValue::Cash   ? Icon::Cash
                      : prize.itemBuyValue == career::ItemBuyValue::Gems ? Icon::Gem
                                                                         : Icon::Key;
    AddIcon(object, icon, size).GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, 218}, {size, size});
    const bool isPale = index % 2 == 1;
    AddLine(object, foundation::CashFormatUtility::ToCashFormat(prize.buyingValue), isBest ? 52.0f : 46.0f,
            isPale || isBest ? colors::ink : colors::snow, true, HorizontalAlignment::Center)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0.5f}, {0, 312}, {240, 60});
}

Ref<SceneObject> AddCircle(SceneObject& stage) {
    const PrizeWheel& table = PrizeWheel::Get();
    const auto count = static_cast<int>(table.wheelPieces.size());
    const int best = table.GetBest();
    SceneObject& circle = stage.AddChild("Circle");
    Center(circle.AddComponent<RectTransform>(), {10, 10});
    const Vector2 disc = Vector2{1, 1} * (2 * wheelRadius + 8);
    AddPainted(
        circle, "Wheel", [count, best] { return PaintWheel(count, best); }, disc)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0.5f}, {}, disc);
    for (int i = 0; i < count; ++i) {
        AddPiece(circle, i, table.wheelPieces[static_cast<std::size_t>(i)].itemBuyValueData, i == best);
    }
    return &circle;
}

Ref<Image> AddLamp(SceneObject& stage, int index) {
    const float angle = 360.0f / lampCount * static_cast<float>(index) * degreesToRadians;
    Image& lamp = stage.AddChild("Lamp").AddComponent<Image>();
    lamp.takesPointers = false;
    lamp.box = {.top = Color::FromHex(0xFFFBE6),
                .bottom = Color::FromHex(0xFFD35A),
                .radius = 15,
                .shadowSize = 26,
                .shadowColor = Color::FromHex(0xFFC84A).WithAlpha(0.85f)};
    lamp.GetComponent<RectTransform>()->Place(
        {0.5f, 0.5f}, middle + Vector2{std::sin(angle), std::cos(angle)} * (wheelRadius + 27), {28, 28});
    return &lamp;
}

void AddHub(SceneObject& stage) {
    Image& hub = stage.AddChild("Hub").AddComponent<Image>();
    hub.takesPointers = false;
    hub.box = {.top = Shade(colors::berry, 1.15f),
               .bottom = Shade(colors::berry, 0.85f),
               .radius = 84,
               .border = 12,
               .borderTop = Color::FromHex(0xFFE9A0),
               .borderBottom = Color::FromHex(0xD08A10),
               .shadowSize = 22,
               .shadowOffset = {0, -10}};
    Center(hub, {168, 168});
    AddIcon(hub.GetObject(), Icon::Bus, 96).GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {96, 96});
}

} // namespace

PickerWheel& PickerWheel::Build(SceneObject& stage) {
    PickerWheel& wheel = stage.AddComponent<PickerWheel>();
    AddPainted(stage, "Wheel Stand", [] { return PaintWheelStand(); }, {900, 640})
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0}, {0, -24}, {900, 640});
    Image& shadow = stage.AddChild("Shadow").AddComponent<Image>();
    shadow.takesPointers = false;
    shadow.box = {.top = colors::night,
                  .bottom = colors::night,
                  .radius = 440,
                  .shadowSize = 70,
                  .shadowOffset = {0, -26},
                  .shadowColor = Shade(colors::night, 0.5f).WithAlpha(0.6f)};
    Center(shadow, {860, 860});
    wheel.wheelCircle = AddCircle(stage);
    Center(AddPainted(stage, "Wheel Frame", [] { return PaintWheelFrame(); }, {920, 920}), {920, 920});
    for (int i = 0; i < lampCount; ++i) {
        wheel.lamps.push_back(AddLamp(stage, i));
    }
    AddHub(stage);
    Image& pointer = AddPainted(stage, "Pointer", [] { return PaintPointer(); }, {132, 168});
    pointer.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {132, 168}).SetPivot({0.5f, 0.7f});
    pointer.GetComponent<RectTransform>()->SetAnchoredPosition(middle + Vector2{0, 444});
    wheel.pointer = &pointer.GetObject();
    return wheel;
}

void PickerWheel::TurnTo(int piece) {
    constexpr float clearance = 0.375f; // of a piece, to both sides of its middle
    const auto seconds = static_cast<float>(PrizeWheel::Get().spinDuration);
    const float landing = GetPieceAngle() * (static_cast<float>(piece) + Random::Shared().Range(-clearance, clearance));
    const float goal = std::floor(_turn / 360.0f) * 360.0f + 720.0f * seconds + landing;
    _isSpinning = true;
    TweenValue(
        this, [this] { return _turn; }, [this](float turn) { SetTurn(turn); }, goal, seconds)
        .SetEase(Ease::InOutQuart)
        .OnCompleted.Add(this, [this] {
            _isSpinning = false;
            OnSpinEnd.Raise();
        });
}

void PickerWheel::SetTurn(float turn) {
    const float piece = GetPieceAngle();
    if (std::floor(turn / piece + 0.5f) != std::floor(_turn / piece + 0.5f)) { // a brass line passes
        _flick = 1.0f;
        ButtonSoundManager::Play(ButtonSoundType::Tick);
    }
    _turn = turn;
    wheelCircle->SetLocalRotation(Quaternion::Euler(0, 0, turn));
}

// The prize is paid already: only the wheel stops.
void PickerWheel::WhenDisabled() {
    Tweens::KillOf(*this);
    _isSpinning = false;
}

// The lamps run round; while it spins, faster. The pointer falls back.
void PickerWheel::EachFrame() {
    const float now = static_cast<float>(Time::GetNow()) * (_isSpinning ? 24.0f : 5.0f);
    for (std::size_t i = 0; i < lamps.size(); ++i) {
        const float wave = 0.5f + 0.5f * std::cos((static_cast<float>(i) - now) * 2.0f * pi / 4.0f);
        lamps[i]->SetColor(Color::White().WithAlpha(0.25f + 0.75f * wave));
    }
    _flick = std::max(0.0f, _flick - 7.0f * Time::GetDelta());
    pointer->SetLocalRotation(Quaternion::Euler(0, 0, -24.0f * _flick));
}

} // namespace menus
