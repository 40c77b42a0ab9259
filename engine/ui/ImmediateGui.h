#pragma once
// ImmediateGui: a panel for developers that is written down anew in each frame, and that answers at once what was
// pressed. Its rows may come and go as they like; screens of the game are built of controls instead.
//
//   ImmediateGui& gui = SceneObject::Create("Panel").AddComponent<ImmediateGui>();
//   gui.OnDraw.Add(this, &Tool::Draw);
//
//   void Tool::Draw(ImmediateGui& gui) {
//       gui.Fill({10, 10, 200, 40}, Color::Black(), 8);
//       gui.Text({20, 10, 100, 40}, Format("Draws: {0}", _draws), _style);
//       if (gui.Button({150, 10, 60, 40})) ...
//   }
//
// Places count from the upper left corner of the screen, with y going down. It costs little while it looks as before:
// texts are laid out once, and the panel paints itself anew only after a change.

#include "engine/core/Event.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

struct GuiRect {
    float x = 0.0f;
    float y = 0.0f; // of the upper edge
    float width = 0.0f;
    float height = 0.0f;

    float GetRight() const { return x + width; }
    float GetBottom() const { return y + height; }
    bool IsEmpty() const { return !(width > 0.0f) || !(height > 0.0f); }
    bool Contains(Vector2 p) const { return p.x >= x && p.x < GetRight() && p.y >= y && p.y < GetBottom(); }
    bool Touches(const GuiRect& other) const;
    GuiRect Shrunk(float by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
    bool operator==(const GuiRect&) const = default;
};

struct GuiStyle {
    float size = 12.0f;
    FontStyle weight = FontStyle::Regular;
    HorizontalAlignment horizontal = HorizontalAlignment::Left;
    VerticalAlignment vertical = VerticalAlignment::Middle;
    bool wraps = false; // else a text that is too long ends in dots
    Color color = Color::White();
};

class ImmediateGui : public Graphic {
    COMPONENT(ImmediateGui, Graphic)

public:
    using RequiredComponents = ComponentList<Canvas>;

    // In each frame, after all that changes what is to be shown.
    Event<ImmediateGui&> OnDraw;

    // --- The screen ---

    // Pixels a unit.
    void SetScale(float scale) { _scale = scale; }
    float GetScale() const { return _scale; }
    // What no notch or rounded corner covers.
    GuiRect GetSafeArea() const;

    // --- What is on it: only while it is drawn ---

    void Fill(GuiRect rect, Color color, float radius = 0.0f);
    void Outline(GuiRect rect, Color color, float width, float radius = 0.0f);
    void Text(GuiRect rect, std::string_view text, const GuiStyle& style) { Text(rect, text, style, style.color); }
    void Text(GuiRect rect, std::string_view text, const GuiStyle& style, Color color);
    void Show(GuiRect rect, const Sprite& sprite, float radius = 0.0f); // stretched; whoever shows it keeps it alive

    // Can't be seen: true once after it was tapped.
    bool Button(GuiRect rect);
    bool IsHovered(GuiRect rect) const;

    // Until the end, places count from the upper left corner of the content, which moves with wheel and finger.
    void BeginScroll(GuiRect view, float contentHeight, float& scroll);
    void EndScroll();

    // What a text takes; it wraps at the width if there is one and the style says so.
    Vector2 Measure(std::string_view text, const GuiStyle& style, float width = 0.0f);

    // --- To be looked at ---

    bool Covers(Vector2 place) const override; // where boxes are
    // Where the screen says this; none when it doesn't.
    std::optional<GuiRect> Find(std::string_view text) const;
    // Milliseconds that the last frame took for all of this.
    float GetCostMs() const { return _costMs; }

    FIELDS(OnDraw)

protected:
    void Paint(CanvasPainter& painter, Color color) const override;

private:
    enum class Kind : std::uint8_t {
        Box,
        Text,
        Picture,
        BeginClip,
        EndClip
    };

    struct Piece {
        Kind kind = Kind::Box;
        GuiRect rect = {};
        Color color = {};
        float radius = 0.0f;
        float border = 0.0f; // 0 fills it
        const TextLayout* text = nullptr;
        Ref<const Sprite> picture = {};
        bool operator==(const Piece&) const = default;
    };

    // What a text's layout depends on.
    struct TextKey {
        std::string_view text;
        float size;
        FontStyle weight;
        bool wraps;
        float width; // 0 is without limit
        bool operator==(const TextKey&) const = default;
    };
    struct TextHash {
        std::size_t operator()(const TextKey& key) const;
    };
    struct LaidOutText {
        std::string text; // to which its key points
        TextLayout layout;
        int lastUsed = 0; // the number of a drawing
    };

    void WhenPointerClicked(PointerEvent& event);
    void WhenDragged(PointerEvent& event);
    void WhenScrolled(PointerEvent& event);
    void EachLateFrame();

    Vector2 ToGui(Vector2 pixel) const;
    GuiRect Place(GuiRect rect) const; // on the screen
    bool IsWithinReach(GuiRect placed, Vector2 point) const;
    void Add(Piece piece);
    const TextLayout& LayOut(std::string_view text, const GuiStyle& style, float width);
    void ForgetOldTexts();

    // All made at run time.
    float _scale = 1.0f;
    std::vector<Piece> _pieces; // as they are drawn
    std::vector<Piece> _shown;  // in the last frame
    std::unordered_map<TextKey, std::unique_ptr<LaidOutText>, TextHash> _texts;
    int _drawing = 0; // its number
    std::optional<GuiRect> _clip;
    Vector2 _origin;

    std::optional<Vector2> _tap;
    Vector2 _dragFrom;
    float _dragged = 0.0f; // since the last frame, as its neighbour
    float _wheel = 0.0f;   // notches
    mutable float _costMs = 0.0f;
};

} // namespace engine
