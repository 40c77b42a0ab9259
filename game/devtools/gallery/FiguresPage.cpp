/*
 * Fills a page with two windows of widgets that show numbers. In the first, a button moves one
 * stop counter on, and from that single number the bars, the pips and the distance are worked out
 * afresh. In the second, a routine counts seconds down and hands the same number to two texts.
 * Both components hold references to widgets that are created after them, so the window functions
 * must set these before the components are enabled.
 */
#include "engine/core/Format.h"
#include "game/devtools/gallery/GalleryPages.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;
using namespace ui;

namespace devtools {

namespace {

constexpr int stops = 5;
constexpr int greenPhase = 30; // seconds

// A ride that goes on by one stop with each tap.
class RideFigures : public Component {
    COMPONENT(RideFigures, Component)

public:
    Ref<AnimatedFillBar> experience;
    Ref<AnimatedUIColoredFillBar> fuel;
    Ref<AnimatedSlider> comfort;
    Ref<MultiImageFillBar> route;
    Ref<LevelBarUI> reputation;
    Ref<CustomText> distance;
    FIELDS(experience, fuel, comfort, route, reputation, distance)

    void DriveOn() {
        // Keeps the stop within 1 to 5 without ever reaching 0: from 2 it goes to 2 % 5 + 1 = 3,
        // and from 5 to 5 % 5 + 1 = 1.
        stop = stop % stops + 1;
        Show();
    }

private:
    void WhenEnabled() { Show(); }

    // Derives each figure from the stop alone, so calling it again changes nothing. The factors
    // keep the values inside 0 to 1 for stops 1 to 5: experience runs from 0.35 to 0.95, fuel from
    // 0.82 down to 0.1, comfort from 0.85 down to 0.45. More stops need smaller factors.
    void Show() {
        const float share = static_cast<float>(stop) / stops;
        experience->UpdateFillAmount(0.2f + 0.15f * static_cast<float>(stop), 0.8f);
        fuel->UpdateNormalizedUpgradeLevel(1.0f - 0.18f * static_cast<float>(stop));
        comfort->UpdateNormalizedUpgradeLevel(0.95f - 0.1f * static_cast<float>(stop));
        // Half a piece is taken off so that the fill ends in the middle of the current piece: stop
        // 2 gives 0.4 - 0.1 = 0.3, halfway between 0.2 and 0.4.
        route->SetFillAmount(share - 0.5f / stops);
        reputation->Initialize(stops, stop);
        distance->UpdateText(Format("{0} km", stop * 68));
    }

    int stop = 2;
};

// Counts down while it is looked at.
class Waiting : public Component {
    COMPONENT(Waiting, Component)

public:
    Ref<TwoDigitNumberText> light;
    Ref<TimerText> nextJob;
    FIELDS(light, nextJob)

private:
    void WhenEnabled() { StartRoutine(CountDown()); }

    Routine CountDown() {
        // 7510 is 2 hours, 5 minutes and 10 seconds for the job timer. The light shows the
        // remainder by 30, so it begins at 10, falls to 0 and goes on at 29.
        for (int seconds = 7510;; --seconds) {
            light->SetValue(seconds % greenPhase);
            nextJob->UpdateTimer(static_cast<float>(seconds));
            co_await Seconds(1.0);
        }
    }
};

COMPONENT_CODE(RideFigures)
COMPONENT_CODE(Waiting)

// A name over what shows the figure.
SceneObject& AddFigure(SceneObject& window, Icon icon, std::string name, Color color) {
    LinearLayout& column = AddColumn(window, 4.0f);
    column.expandsWidth = true;
    LinearLayout& row = AddRow(column.GetObject(), smallGap);
    AddIcon(row.GetObject(), icon, 40.0f, color);
    AddText(row.GetObject(), std::move(name));
    // Hands back the column and not the row, so that the caller's widget lands below the name.
    return column.GetObject();
}

void AddRide(SceneObject& windows) {
    SceneObject& window = AddGalleryWindow(windows, "A ride in figures", 1.5f);
    RideFigures& ride = window.AddComponent<RideFigures>();
    ride.experience = &AddAnimatedBar(AddFigure(window, Icon::Star, "Experience", colors::sun), colors::sun);
    ride.fuel = &AddConditionBar(AddFigure(window, Icon::Fuel, "Fuel", colors::berry));
    // The range of 0 to 1 fits the shares that Show passes to the AnimatedSlider on the same
    // object.
    Slider& slider = AddSlider(AddFigure(window, Icon::Seat, "Comfort", colors::sky), 0.0f, 1.0f, 0.0f);
    ride.comfort = &slider.GetObject().AddComponent<AnimatedSlider>();
    ride.route = &AddPieceBar(AddFigure(window, Icon::Route, "Stops on the way", colors::leaf), stops, colors::leaf);
    ride.reputation = &AddLevelPips(AddFigure(window, Icon::Crown, "Reputation", colors::sun));

    AddSpace(window);
    LinearLayout& foot = AddRow(window);
    AddButton(foot.GetObject(), "Drive on", ButtonKind::Primary, Icon::Bus)
        .OnClicked.AddAuthored(&ride, &RideFigures::DriveOn);
    // The text is a placeholder until Show writes the distance, 136 km for the starting stop 2.
    ride.distance = &AddText(foot.GetObject(), "0 km", TextKind::Number).GetObject().AddComponent<CustomText>();
}

void AddWaiting(SceneObject& windows) {
    SceneObject& window = AddGalleryWindow(windows, "While you wait", 1.0f);
    Waiting& waiting = window.AddComponent<Waiting>();
    AddSpace(window);
    // Returns the label so that a caller can go on to its object and add what animates or updates
    // the text.
    const auto addCentered = [&window](std::string text, TextKind kind, Color color) -> Label& {
        Label& label = AddText(window, std::move(text), kind, color);
        CenterText(label);
        return label;
    };
    addCentered("The light turns green in", TextKind::Body, colors::softInk);
    LinearLayout& middle = AddRow(window);
    middle.alignment = ChildAlignment::MiddleCenter;
    waiting.light = &AddCountdown(middle.GetObject());
    AddSpace(window);
    addCentered("New jobs in", TextKind::Body, colors::softInk);
    waiting.nextJob = &addCentered("0", TextKind::Heading, colors::ink).GetObject().AddComponent<TimerText>();
    AddSpace(window);
    addCentered("Tap to go on", TextKind::Title, colors::sky).GetObject().AddComponent<PulsateText>();
    AddSpace(window);
}

} // namespace

void BuildFiguresPage(SceneObject& page) {
    SceneObject& windows = AddGalleryWindows(page, galleryMargin);
    AddRide(windows);
    AddWaiting(windows);
}

} // namespace devtools
