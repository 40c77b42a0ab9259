#include "game/facilities/foot/WalkPanel.h"

#include "engine/core/Format.h"
#include "engine/maths/Flat.h"
#include "engine/render/Camera.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/helpers/Utils.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

#include <algorithm>
#include <cmath>

using namespace engine;
namespace colors = ui::colors;
namespace hud = vehicle::hud;
using ui::Icon;

namespace facilities {

COMPONENT_CODE(WalkPanel)

static constexpr float lowest = 0.5f; // of the picture, for signs: over what passengers say and the stick

static std::string TellOfBreak(const WalkPanel::State& state) {
    const std::string count = Format("{0} of {1} back", state.back, state.visitors);
    return state.wait > 0.0f ? count + ", " + foundation::Utils::TimeFormat(std::ceil(state.wait)) + " left" : count;
}

void WalkPanel::Show(const State& state) {
    _position = state.position;
    _isCovered = state.isCovered;
    _food->GetObject().GetParent()->SetActive(!state.isCovered);
    _cash->SetText(foundation::CashFormatUtility::ToCashFormat(state.cash));
    _food->SetShare(state.food);
    _sleep->SetShare(state.sleep);
    _passengers->SetText(state.areAllBack ? "All are back, and wait" : TellOfBreak(state));
    _passengers->SetColor(state.areAllBack ? colors::sun : colors::snow);
    _timeLeft->GetObject().GetParent()->SetActive(state.timeLeft > 0.0f);
    _timeLeft->SetText(foundation::Utils::TimeFormat(std::ceil(state.timeLeft)) + ", paused");
}

// --- Signs ---

void WalkPanel::SetPlaces(std::vector<Place> places) {
    _places = std::move(places);
    while (_signs->GetChildCount() < static_cast<int>(_places.size())) {
        LinearLayout& glass = ui::AddGlass(*_signs, "Sign", false, 0.0f, {20, 6, 20, 8});
        SizeFitter& fitter = glass.GetObject().AddComponent<SizeFitter>();
        fitter.fitsWidth = fitter.fitsHeight = true;
        ui::AddLine(glass.GetObject(), "", 30.0f, colors::snow, true, HorizontalAlignment::Center);
    }
    EachLateFrame();
}

void WalkPanel::EachLateFrame() {
    _howTo->GetObject().GetParent()->SetActive(!_isCovered && ui::GetHands() != ui::Hands::Fingers);
    _howTo->SetText(ui::ForHands("", "Walk: {Throttle} {SteerLeft} {Brake} {SteerRight}", "Walk: {SteerLeft}"));
    for (int i = 0; i < _signs->GetChildCount(); ++i) {
        const auto number = static_cast<std::size_t>(i);
        const bool isUsed = !_isCovered && number < _places.size() && _places[number].point && Camera::GetMain();
        _signs->GetChild(i).SetActive(isUsed);
        if (isUsed) {
            PutSign(_places[number], _signs->GetChild(i));
        }
    }
    KeepSignsApart();
}

// Those that would cover another one step down, or up where that would be too low.
void WalkPanel::KeepSignsApart() const {
    constexpr Vector2 room{0.16f, 0.065f}; // of the picture, for one sign
    std::vector<Vector2> taken;
    for (std::size_t i = 0; i < _places.size(); ++i) {
        RectTransform& sign = *_signs->GetChild(static_cast<int>(i)).GetComponent<RectTransform>();
        Vector2 place = sign.GetAnchorMin();
        const auto isCovered = [&](Vector2 other) {
            return std::abs(other.x - place.x) < room.x && std::abs(other.y - place.y) < room.y;
        };
        const float start = place.y;
        float step = -room.y;
        while (std::ranges::any_of(taken, isCovered)) {
            place.y += step;
            if (place.y < lowest) {
                step = room.y;
                place.y = start + step;
            }
        }
        sign.SetAnchors(place, place);
        taken.push_back(place);
    }
}

// Where he has to turn to see it, in degrees to the right. What lies right behind him stays on the side on which its
// sign hangs, so that it doesn't jump from edge to edge.
float WalkPanel::GetTurnTo(Vector3 point, const RectTransform& sign) const {
    constexpr float eitherWay = 160.0f;
    const Vector3 ahead = Flat(Camera::GetMain()->GetObject().GetForward());
    const float turn = SignedAngle(ahead, Flat(point - _position), Vector3::Up());
    return std::abs(turn) < eitherWay ? turn : std::copysign(turn, sign.GetAnchorMin().x - 0.5f);
}

// What lies beside the picture or behind him waits at its edge, with an arrow; also what is between him and the camera.
void WalkPanel::PutSign(const Place& place, SceneObject& sign) const {
    constexpr float left = 0.09f, right = 0.91f, high = 0.65f; // of the picture, below the card
    constexpr float halfPicture = 40.0f, behind = 100.0f;      // degrees
    RectTransform& rect = *sign.GetComponent<RectTransform>();
    const Vector3 point = place.point->GetPosition();
    const Vector3 seen = Camera::GetMain()->WorldToViewport(point);
    const float aside = GetTurnTo(point, rect);
    const bool isInPicture = seen.z > 0.0f && seen.x > 0.0f && seen.x < 1.0f && std::abs(aside) < behind;
    const float turn = isInPicture ? 0.0f : aside;
    const float x = isInPicture ? seen.x : 0.5f + 0.5f * turn / halfPicture;
    const Vector2 anchor{std::clamp(x, left, right), std::clamp(isInPicture ? seen.y : high, lowest, high)};
    rect.SetAnchors(anchor, anchor);
    rect.SetAnchoredPosition({});
    const float metres = std::hypot(point.x - _position.x, point.z - _position.z); // the point may hang above it
    sign.GetComponentInChildren<Label>(true)->SetText(Format("{0}{1} · {2} m{3}", turn < -halfPicture ? "← " : "",
                                                             place.name, std::lround(metres),
                                                             turn > halfPicture ? " →" : ""));
}

// --- Building ---

WalkPanel& WalkPanel::Add(SceneObject& canvas, SceneObject& safeArea) {
    constexpr float belowPurse = hud::topMargin + 88.0f;
    WalkPanel& panel = safeArea.AddComponent<WalkPanel>();
    SceneObject& signs = safeArea.AddChild("Signs");
    signs.AddComponent<RectTransform>().Stretch();
    panel._signs = &signs;
    panel._cash = &hud::AddPurse(canvas);

    LinearLayout& card = ui::AddGlass(safeArea, "Driver", true, 12.0f, {24, 18, 28, 20});
    SizeFitter& fitter = card.GetObject().AddComponent<SizeFitter>();
    fitter.fitsWidth = fitter.fitsHeight = true;
    card.GetComponent<RectTransform>()->Place({0, 1}, {hud::margin, -belowPurse}, {300, 200});
    SceneObject& rows = card.GetObject();
    panel._food = &ui::AddCondition(rows, Icon::Food, 1.0f, 180.0f);
    panel._sleep = &ui::AddCondition(rows, Icon::Sleep, 1.0f, 180.0f);
    panel._passengers = &ui::AddFact(rows, Icon::People, "", colors::snow, colors::snow, 30.0f);
    panel._timeLeft = &ui::AddFact(rows, Icon::Clock, "", colors::snow, colors::snow, 30.0f);

    LinearLayout& chip = ui::AddGlass(safeArea, "How To", false, 0.0f, {28, 12, 28, 12});
    chip.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    chip.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, hud::margin}, {300, 64});
    panel._howTo = &ui::AddLine(chip.GetObject(), " ", 32.0f, colors::snow);
    return panel;
}

} // namespace facilities
