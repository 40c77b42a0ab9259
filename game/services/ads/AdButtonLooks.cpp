#include "game/services/ads/AdButtonLooks.h"

#include "game/ui/Theme.h"

using namespace engine;
using namespace ui;

namespace services {

WatchAdButtonArray& AddWatchAdButton(SceneObject& parent, std::string text, RewardGiven placement) {
    Button& button = AddButton(parent, std::move(text), ButtonKind::Good, Icon::Ad);
    button.GetObject().AddComponent<ButtonArray>().SetBtns({&button});
    WatchAdButtonArray& array = button.GetObject().AddComponent<WatchAdButtonArray>();
    array.rewardGiven = placement;
    return array;
}

namespace {

// In the middle of a line that the two groups take turns on.
SceneObject& AddLine(SceneObject& parent, std::string name, Ref<CanvasGroup>& group) {
    LinearLayout& row = AddRow(parent, 8.0f);
    row.GetObject().SetName(std::move(name));
    row.alignment = ChildAlignment::MiddleCenter;
    row.GetComponent<RectTransform>()->Stretch();
    group = &row.GetObject().AddComponent<CanvasGroup>();
    return row.GetObject();
}

} // namespace

WatchAdButtonArray& AddLimitedAdButton(SceneObject& parent, std::string text, RewardGiven placement,
                                       std::string settingName, int presses, foundation::SerializableTimeSpan span) {
    LinearLayout& column = AddColumn(parent, smallGap);
    column.expandsWidth = true;
    column.GetObject().SetActive(false); // until it knows its settings
    WatchAdButtonArray& array = AddWatchAdButton(column.GetObject(), std::move(text), placement);

    ConstrainedButton& limit = column.GetObject().AddComponent<ConstrainedButton>();
    limit._buttonArray = &array;
    limit._storedSettingName = std::move(settingName);
    limit._maxNoOfAttempts = presses;
    limit._refreshTimeSpan = span;

    SceneObject& line = column.GetObject().AddChild("Details");
    line.AddComponent<RectTransform>();
    LayoutElement& height = line.AddComponent<LayoutElement>();
    height.smallestSize.y = height.preferredSize.y = 44.0f;
    ConstraintButtonDetails& details = column.GetObject().AddComponent<ConstraintButtonDetails>();
    SceneObject& attempts = AddLine(line, "Attempts", details._noOfAttemptsContainer);
    details._remainingAttempts = &AddText(attempts, "0", TextKind::Title);
    AddText(attempts, "of", TextKind::Body, colors::softInk);
    details._maxAttempts = &AddText(attempts, "0", TextKind::Title);
    AddText(attempts, "left", TextKind::Body, colors::softInk);
    SceneObject& timer = AddLine(line, "Timer", details._refreshTimerContainer);
    AddIcon(timer, Icon::Clock, 36.0f, colors::berry);
    AddText(timer, "More in", TextKind::Body, colors::softInk);
    details._refreshTimerText = &AddText(timer, "00:00:00", TextKind::Title, colors::berry);
    column.GetObject().SetActive(true);
    return array;
}

} // namespace services
