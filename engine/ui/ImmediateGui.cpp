#include "engine/ui/ImmediateGui.h"

#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/ui/CanvasPainter.h"
#include "engine/ui/EventSystem.h"

#include <algorithm>
#include <chrono>

namespace engine {

COMPONENT_CODE(ImmediateGui)

namespace {

// Adds the time of its life to a number.
class CostTimer {
public:
    explicit CostTimer(float& milliseconds) : _milliseconds(milliseconds) {}
    ~CostTimer() { _milliseconds += std::chrono::duration<float, std::milli>(Clock::now() - _start).count(); }
    CostTimer(const CostTimer&) = delete;
    CostTimer& operator=(const CostTimer&) = delete;

private:
    using Clock = std::chrono::steady_clock;
    float& _milliseconds;
    Clock::time_point _start = Clock::now();
};

} // namespace

bool GuiRect::Touches(const GuiRect& other) const {
    return x < other.GetRight() && other.x < GetRight() && y < other.GetBottom() && other.y < GetBottom();
}

// --- The screen ---

GuiRect ImmediateGui::GetSafeArea() const {
    const Vector4 safe = Window::GetSafeArea();
    const float top = Window::GetSize().y - safe.w;
    return {safe.x / _scale, top / _scale, (safe.z - safe.x) / _scale, (safe.w - safe.y) / _scale};
}

Vector2 ImmediateGui::ToGui(Vector2 pixel) const { return Vector2{pixel.x, Window::GetSize().y - pixel.y} / _scale; }

// --- A frame ---

void ImmediateGui::EachLateFrame() {
    _costMs = 0.0f;
    const CostTimer timer(_costMs);
    ++_drawing;
    _pieces.clear();
    _clip.reset();
    _origin = {};
    OnDraw.Raise(*this);
    _tap.reset();
    _dragged = _wheel = 0.0f;
    GetComponent<Canvas>()->referenceSize = Window::GetSize() / _scale;
    if (_pieces != _shown) {
        std::swap(_pieces, _shown);
        NoticeChanged();
    }
    ForgetOldTexts();
}

void ImmediateGui::Add(Piece piece) {
    if (!piece.rect.IsEmpty() && (!_clip || _clip->Touches(piece.rect))) {
        _pieces.push_back(std::move(piece));
    }
}

GuiRect ImmediateGui::Place(GuiRect rect) const {
    return {rect.x + _origin.x, rect.y + _origin.y, rect.width, rect.height};
}

void ImmediateGui::Fill(GuiRect rect, Color color, float radius) {
    Add({.kind = Kind::Box, .rect = Place(rect), .color = color, .radius = radius});
}

void ImmediateGui::Outline(GuiRect rect, Color color, float width, float radius) {
    Add({.kind = Kind::Box, .rect = Place(rect), .color = color, .radius = radius, .border = width});
}

void ImmediateGui::Show(GuiRect rect, const Sprite& sprite, float radius) {
    Add({.kind = Kind::Picture, .rect = Place(rect), .radius = radius, .picture = &sprite});
}

// --- Texts ---

std::size_t ImmediateGui::TextHash::operator()(const TextKey& key) const {
    return std::hash<std::string_view>()(key.text) * 31 + std::hash<float>()(key.size + 100.0f * key.width);
}

const TextLayout& ImmediateGui::LayOut(std::string_view text, const GuiStyle& style, float width) {
    TextKey key{text, style.size, style.weight, style.wraps, width};
    auto found = _texts.find(key);
    if (found == _texts.end()) {
        auto made = std::make_unique<LaidOutText>(std::string(text));
        made->layout = TextLayout::Make(text,
                                        {.weight = style.weight,
                                         .size = style.size,
                                         .wraps = style.wraps,
                                         .hasTags = false,
                                         .overflow = style.wraps ? TextOverflow::Overflow : TextOverflow::Ellipsis},
                                        {width, 0.0f});
        key.text = made->text;
        found = _texts.emplace(key, std::move(made)).first;
    }
    found->second->lastUsed = _drawing;
    return found->second->layout;
}

void ImmediateGui::ForgetOldTexts() {
    constexpr std::size_t many = 600; // numbers change all the time
    if (_texts.size() > many) {
        std::erase_if(_texts, [this](const auto& entry) { return entry.second->lastUsed != _drawing; });
    }
}

void ImmediateGui::Text(GuiRect rect, std::string_view text, const GuiStyle& style, Color color) {
    const GuiRect room = Place(rect);
    if (text.empty() || room.IsEmpty() || (_clip && !_clip->Touches(room))) {
        return;
    }
    const TextLayout* layout = &LayOut(text, style, style.wraps ? room.width : 0.0f);
    if (layout->size.x > room.width + 0.5f) {
        layout = &LayOut(text, style, room.width);
    }
    const Vector2 free{room.width - layout->size.x, room.height - layout->size.y};
    GuiRect place{room.x, room.y, layout->size.x, layout->size.y};
    place.x += free.x * 0.5f * static_cast<float>(style.horizontal);
    place.y += free.y * 0.5f * static_cast<float>(style.vertical);
    Add({.kind = Kind::Text, .rect = place, .color = color, .text = layout});
}

Vector2 ImmediateGui::Measure(std::string_view text, const GuiStyle& style, float width) {
    return text.empty() ? Vector2() : LayOut(text, style, style.wraps ? width : 0.0f).size;
}

std::optional<GuiRect> ImmediateGui::Find(std::string_view text) const {
    const auto found = std::ranges::find_if(_shown, [text](const Piece& piece) {
        return piece.kind == Kind::Text && piece.text->plainText.find(text) != std::string::npos;
    });
    return found == _shown.end() ? std::nullopt : std::optional(found->rect);
}

// --- Fingers ---

bool ImmediateGui::IsWithinReach(GuiRect placed, Vector2 point) const {
    return placed.Contains(point) && (!_clip || _clip->Contains(point));
}

bool ImmediateGui::Button(GuiRect rect) {
    const bool isTapped = _tap && IsWithinReach(Place(rect), *_tap);
    if (isTapped) {
        _tap.reset();
    }
    return isTapped;
}

bool ImmediateGui::IsHovered(GuiRect rect) const {
    return IsWithinReach(Place(rect), ToGui(Input::GetMousePosition()));
}

void ImmediateGui::WhenPointerClicked(PointerEvent& event) {
    const float way = Distance(event.position, event.pressPosition);
    if (way <= EventSystem::dragThreshold * Window::GetSize().y) {
        _tap = ToGui(event.pressPosition);
    }
}

void ImmediateGui::WhenDragged(PointerEvent& event) {
    _dragFrom = ToGui(event.pressPosition);
    _dragged += event.delta.y / _scale;
}

void ImmediateGui::WhenScrolled(PointerEvent& event) { _wheel += event.scroll.y; }

bool ImmediateGui::Covers(Vector2 place) const {
    const Rect screen = GetRect();
    const Vector2 point{place.x - screen.min.x, screen.max.y - place.y};
    return std::ranges::any_of(
        _shown, [point](const Piece& piece) { return piece.kind == Kind::Box && piece.rect.Contains(point); });
}

// --- Scrolling ---

void ImmediateGui::BeginScroll(GuiRect view, float contentHeight, float& scroll) {
    constexpr float notch = 40.0f; // as far as one turns the content
    const float hidden = std::max(contentHeight - view.height, 0.0f);
    scroll -= IsHovered(view) ? _wheel * notch : 0.0f;
    scroll += view.Contains(_dragFrom) ? _dragged : 0.0f;
    scroll = Clamp(scroll, 0.0f, hidden);
    if (hidden > 0.0f) {
        constexpr float thickness = 4.0f;
        const float length = view.height * view.height / contentHeight;
        const float place = view.y + (view.height - length) * scroll / hidden;
        Fill({view.GetRight() - thickness, place, thickness, length}, Color::White().WithAlpha(0.25f), thickness / 2);
    }
    _pieces.push_back({.kind = Kind::BeginClip, .rect = view});
    _clip = view;
    _origin = {view.x, view.y - scroll};
}

void ImmediateGui::EndScroll() {
    _pieces.push_back({.kind = Kind::EndClip});
    _clip.reset();
    _origin = {};
}

// --- Its picture ---

void ImmediateGui::Paint(CanvasPainter& painter, Color color) const {
    const CostTimer timer(_costMs);
    const Vector2 corner{GetRect().min.x, GetRect().max.y};
    for (const Piece& piece : _shown) {
        const Vector2 topLeft{corner.x + piece.rect.x, corner.y - piece.rect.y};
        const Rect rect{{topLeft.x, topLeft.y - piece.rect.height}, {topLeft.x + piece.rect.width, topLeft.y}};
        const Color shown = piece.color * color;
        switch (piece.kind) {
        case Kind::Box:
            painter.AddPlainBox(rect, {.radius = piece.radius, .thickness = piece.border}, shown, shown);
            break;
        case Kind::Text:
            painter.AddText(*piece.text, topLeft, shown);
            break;
        case Kind::Picture:
            if (piece.picture) {
                painter.AddSprite(rect, *piece.picture, shown, piece.radius);
            }
            break;
        case Kind::BeginClip:
            painter.BeginClip(
                std::array{rect.min, Vector2{rect.max.x, rect.min.y}, rect.max, Vector2{rect.min.x, rect.max.y}});
            break;
        case Kind::EndClip:
            painter.EndClip();
            break;
        }
    }
}

} // namespace engine
