#pragma once
// Amounts that are read at a glance: what is left of something, what a job will add, and stars.

#include "engine/animation/Tween.h"
#include "engine/ui/Graphic.h"
#include "game/ui/Icons.h"

namespace ui {

// A picture and a short bar: green, yellow below a half, red when hardly anything is left.
class ConditionBar : public engine::Graphic {
    COMPONENT(ConditionBar, Graphic)

public:
    static constexpr float little = 0.2f;

    float GetShare() const { return _share; }
    void SetShare(float share); // held within 0..1
    void SetAlarm(float alarm); // 0..1: it turns red, whatever is left

    Icon icon = Icon::Wrench;
    FIELDS(icon, _share)

protected:
    void Paint(engine::CanvasPainter& painter, engine::Color color) const override;

private:
    float _share = 1.0f;
    float _alarm = 0.0f;
};

// Over glass; `width` is that of its bar.
ConditionBar& AddCondition(engine::SceneObject& parent, Icon icon, float share, float width);

// A bar in which dots show what it will be.
class PreviewBar : public engine::Graphic {
    COMPONENT(PreviewBar, Graphic)

public:
    float GetShare() const { return _share; }
    float GetNextShare() const { return _nextShare; }
    void SetShares(float share, float nextShare); // held within 0..1

    engine::Color fillColor;
    FIELDS(fillColor, _share, _nextShare)

protected:
    void Paint(engine::CanvasPainter& painter, engine::Color color) const override;

private:
    float _share = 0.0f;
    float _nextShare = 0.0f;
};

// Lets it rise to a level, before the eyes of whoever has paid for that. Tweens::KillOf(bar) ends it.
engine::Tween& FillUp(PreviewBar& bar, float level);

// Takes what is left of a row.
PreviewBar& AddPreviewBar(engine::SceneObject& parent, float share, float nextShare, engine::Color color, float height);

// Five stars, of which the last one may be filled in part.
class StarRow : public engine::Graphic {
    COMPONENT(StarRow, Graphic)

public:
    float GetStars() const { return _stars; }
    void SetStars(float stars); // 0..5

    engine::Color emptyColor;
    FIELDS(emptyColor, _stars)

protected:
    void Paint(engine::CanvasPainter& painter, engine::Color color) const override;

private:
    float _stars = 0.0f;
};

// `size` is that of one star.
StarRow& AddStars(engine::SceneObject& parent, float stars, float size, engine::Color emptyColor);

} // namespace ui
