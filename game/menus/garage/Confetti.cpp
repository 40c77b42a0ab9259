#include "game/menus/garage/Confetti.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/foundation/helpers/Placing.h"
#include "game/ui/Theme.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(Confetti)

Confetti& Confetti::Add(SceneObject& root) {
    SceneObject& place = root.AddChild("Confetti");
    place.AddComponent<RectTransform>().Place({0.5f, 1.0f}, {}, {10.0f, 10.0f});
    return place.AddComponent<Confetti>();
}

void Confetti::Play() {
    Stop();
    static constexpr Color paints[] = {colors::sun, colors::berry, colors::leaf, colors::sky, colors::snow};
    constexpr int count = 70;
    Random random(7);
    for (int i = 0; i < count; ++i) {
        Image& paper = GetObject().AddChild("Paper").AddComponent<Image>();
        paper.takesPointers = false;
        const Color paint = paints[i % static_cast<int>(std::size(paints))];
        paper.box = {.top = paint, .bottom = Shade(paint, 0.85f), .radius = 4.0f};
        paper.GetComponent<RectTransform>()->SetSize({random.Range(12.0f, 22.0f), random.Range(18.0f, 30.0f)});
        _pieces.push_back({&paper,
                           {random.Range(-900.0f, 900.0f), random.Range(30.0f, 900.0f)},
                           {random.Range(-40.0f, 40.0f), -random.Range(260.0f, 420.0f)},
                           random.Range(0.0f, 360.0f),
                           random.Range(-260.0f, 260.0f)});
    }
}

void Confetti::Stop() {
    foundation::DestroyAllChild(GetObject());
    _pieces.clear();
}

// Each swings to and fro as it falls, and shows its edge while it turns over.
void Confetti::EachFrame() {
    constexpr float floor = -1200.0f;
    const float seconds = Time::GetUnscaledDelta();
    for (Piece& piece : _pieces) {
        piece.turn += piece.spin * seconds;
        piece.place += piece.speed * seconds;
        SceneObject& paper = piece.image->GetObject();
        const float swing = 26.0f * std::sin(piece.turn / 57.29578f);
        paper.GetComponent<RectTransform>()->SetAnchoredPosition(piece.place + Vector2{swing, 0});
        paper.SetLocalEulerAngles({0, 0, piece.turn});
        paper.SetLocalScale({1.0f, 0.25f + 0.75f * std::fabs(std::cos(piece.turn / 40.0f)), 1.0f});
    }
    if (!_pieces.empty() && std::ranges::all_of(_pieces, [](const Piece& piece) { return piece.place.y < floor; })) {
        Stop();
    }
}

} // namespace menus
