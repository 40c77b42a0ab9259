// Builds what the screen of WashAreaUI has beside the usual: the stages of the wash, bubbles and sparkles.

#include "game/facilities/wash/WashAreaUI.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"

using namespace engine;
namespace colors = ui::colors;
namespace hud = vehicle::hud;

namespace facilities {

static constexpr Vector2 middle{0.5f, 0.5f};

WashAreaUI& WashAreaUI::Add(Scene& scene) {
    auto& screen = AddTo<WashAreaUI>(scene, "Wash Screen");
    // Needs _footerText, whose parent is the paper that the stages go on.
    screen.BuildStages(*screen._footerText->GetObject().GetParent());
    screen.BuildOrnaments();
    return screen;
}

void WashAreaUI::BuildStages(SceneObject& paper) {
    LinearLayout& row = ui::AddRow(paper, 16.0f);
    row.expandsWidth = true;
    // Takes the footer's index among its siblings, as a new row would otherwise stay where it was
    // added.
    row.GetObject().SetSiblingIndex(_footerText->GetObject().GetSiblingIndex());
    ui::FixHeight(row, 72.0f);
    // Kept so that SetState can show the row during the work and hide it otherwise.
    _processContainer = &row.GetObject();
    // The order counts: ShowProgress fills the bars by index, each over an equal part of the wash,
    // here a third.
    for (const char* name : {"FOAM", "WASH", "RINSE"}) {
        LinearLayout& stage = ui::AddColumn(row.GetObject(), 10.0f);
        stage.expandsWidth = true;
        Label& label = ui::AddLine(stage.GetObject(), name, 30.0f, colors::softInk, true, HorizontalAlignment::Center);
        Image& track = stage.GetObject().AddChild("Bar").AddComponent<Image>();
        track.box.radius = 8.0f;
        track.SetColor(colors::ink.WithAlpha(0.15f));
        ui::FixHeight(track, 16.0f);
        Image& bar = track.GetObject().AddChild("Done").AddComponent<Image>();
        bar.GetComponent<RectTransform>()->Stretch();
        // ShowProgress sets the fill amount of this image; the track behind it stays whole and
        // shows what is left.
        bar.kind = ImageKind::Filled;
        bar.box.radius = 8.0f;
        bar.SetColor(colors::sky);
        _stages.push_back({&label, &bar});
    }
}

// The order of the spots sets the rhythm too, since MoveBubbles and MoveSparkles derive phase,
// speed or delay from the index.
void WashAreaUI::BuildOrnaments() {
    struct Spot {
        Vector2 place;
        float size;
    };
    for (const Spot& spot : {Spot{{-190, 8}, 58},
                             {{-150, 62}, 40},
                             {{-96, 20}, 74},
                             {{-40, 78}, 46},
                             {{-8, 12}, 60},
                             {{52, 66}, 66},
                             {{96, 8}, 48},
                             {{142, 58}, 54},
                             {{196, 16}, 64},
                             {{170, 96}, 34}}) {
        // Half the size as the radius makes the box a circle: 58 wide gives 29.
        const BoxStyle bubble{.top = colors::snow, .bottom = colors::sky.WithAlpha(0.55f), .radius = spot.size / 2};
        _bubbles.push_back(&hud::AddBox(*_ground, middle, spot.place, {spot.size, spot.size}, bubble, Color::Clear()));
        // Must grow in step with _bubbles, because MoveBubbles reads both with one index and
        // drifts each bubble about its home.
        _bubbleHome.push_back(spot.place);
    }
    for (const Spot& spot : {Spot{{-176, 120}, 56},
                             {{-60, 142}, 40},
                             {{84, 128}, 62},
                             {{196, 96}, 44},
                             {{150, 6}, 36},
                             {{-206, 30}, 38}}) {
        Image& star = ui::AddIcon(*_ground, ui::Icon::Star, spot.size, colors::snow);
        // The pivot is in the middle so that a sparkle grows and tilts about its own centre.
        star.GetComponent<RectTransform>()->Place(middle, spot.place, {spot.size, spot.size}).SetPivot(middle);
        _sparkles.push_back(&star);
    }
}

} // namespace facilities
