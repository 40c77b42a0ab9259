#pragma once
// PortraitSheet: what faces and hair are painted on. Only for the files that paint portraits.

#include "game/ui/painting/Motifs.h"
#include "game/ui/painting/Portraits.h"

namespace ui::portraits {

using motifs::Darker;
using motifs::Hex;
using motifs::Lighter;
using motifs::Mix;

// Paints in lengths of its own: the head's middle is 0, 0 and its half width about 100.
class Sheet {
public:
    Sheet(Painting& painting, engine::Vector2 place, float scale) : _painting(painting), _place(place), _scale(scale) {}

    void Fill(const Outline& outline, Brush brush) {
        brush.reach *= _scale;
        brush.blur *= _scale;
        _painting.Fill(Lay(outline), brush);
    }
    void FillBoth(const Outline& outline, const Brush& brush) { // and the same on the other side
        Fill(outline, brush);
        Fill(Mirror(outline), brush);
    }
    void Shadow(const Outline& outline, engine::Vector2 by, float blur, float strength = 0.35f) {
        _painting.Shadow(Lay(outline), by * _scale, blur * _scale, strength);
    }
    void SetTilt(float degrees) { _tilt = degrees; } // of the head, about its neck
    void Within(const Outline& outline) { _painting.Within(outline.empty() ? outline : Lay(outline)); }

    static Outline Mirror(Outline outline) {
        for (engine::Vector2& p : outline) {
            p.x = -p.x;
        }
        return outline;
    }

private:
    static constexpr engine::Vector2 neck{0, -130};

    Outline Lay(const Outline& outline) const { return Moved(Turned(outline, neck, _tilt), _place, _scale); }

    Painting& _painting;
    engine::Vector2 _place;
    float _scale;
    float _tilt = 0.0f;
};

void PaintFace(Sheet& sheet, const Sitter& sitter); // and his neck
void PaintMouth(Sheet& sheet, const Sitter& sitter);
void PaintBeard(Sheet& sheet, const Sitter& sitter);
void PaintGlasses(Sheet& sheet, std::uint32_t frame);

void PaintHairBehind(Sheet& sheet, const Sitter& sitter);
void PaintHairInFront(Sheet& sheet, const Sitter& sitter);

} // namespace ui::portraits
