#include "game/menus/jobs/QuickJobCategoryPopup.h"

#include "engine/ui/UiTweens.h"
#include "game/menus/jobs/NewJobCard.h"
#include "game/ui/popups/Dialog.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using namespace ui;
using jobs::DistanceType;

namespace menus {

COMPONENT_CODE(QuickJobCategoryPopup)

static SceneObject& AddCard(SceneObject& row, DistanceType length) {
    constexpr Vector2 size = {280.0f, 250.0f};
    const JobDistanceLook look = NewJobCard::GetJobDistanceColor(length);
    Image& card = AddPanel(row, look.label, PanelKind::Card);
    FixSize(*card.GetComponent<RectTransform>(), size);
    SceneObject& object = card.GetObject();
    object.AddComponent<Button>();
    object.AddComponent<CanvasGroup>();
    LinearLayout& column = object.AddComponent<LinearLayout>();
    column.alignment = ChildAlignment::MiddleCenter;
    column.spacing = gap;
    AddIcon(object, Icon::Route, 110.0f, look.color);
    AddLine(object, look.label + " Route", 30.0f, colors::ink);
    return object;
}

QuickJobCategoryPopup& QuickJobCategoryPopup::Add(SceneObject& screen) {
    SceneObject& root = screen.AddChild("Lengths");
    root.AddComponent<RectTransform>().Stretch();
    QuickJobCategoryPopup& popup = root.AddComponent<QuickJobCategoryPopup>();
    popup.group = &root.AddComponent<CanvasGroup>();
    popup.group->Show(false);
    const Dialog dialog = AddDialog(root, 1300.0f);
    dialog.title.SetText("How far do you want to drive?");
    AddDialogMessage(dialog.window)
        .SetText("Longer routes take more time and pay more. You can change this on the board.");
    LinearLayout& row = AddRow(dialog.window, gap);
    row.alignment = ChildAlignment::MiddleCenter;
    for (const DistanceType length : EnumValues<DistanceType>()) {
        popup.cards.push_back(&AddCard(row.GetObject(), length));
    }
    const DialogButton close = AddDialogButton(AddDialogButtons(dialog.window), ButtonKind::Quiet);
    close.label.SetText("Show me the board");
    AddMenuKey(close.button, MenuKey::Yes);
    popup.close = &close.button;
    return popup;
}

void QuickJobCategoryPopup::WhenCreated() {
    close->OnClicked.Add(this, [this] { OnClosed.Raise(); });
    for (const DistanceType length : EnumValues<DistanceType>()) {
        cards[static_cast<std::size_t>(length)]->GetComponent<Button>()->OnClicked.Add(this, [this, length] {
            Hide();
            OnPicked.Raise(length);
        });
    }
}

void QuickJobCategoryPopup::Show() {
    group->Show(true);
    AnimateCards();
}

void QuickJobCategoryPopup::Hide() {
    if (_animation) {
        _animation->Kill();
    }
    group->Show(false);
}

// One after the other, and none can be tapped before it has come.
void QuickJobCategoryPopup::AnimateCards() {
    constexpr float firstScale = 0.7f;
    constexpr float seconds = 0.28f;
    constexpr float stagger = 0.07f;
    Sequence& animation = Sequence::Create(this);
    float start = 0.0f;
    for (const Ref<SceneObject>& card : cards) {
        CanvasGroup& shown = *card->GetComponent<CanvasGroup>();
        card->SetLocalScale(Vector3::One() * firstScale);
        shown.Show(false);
        animation.Insert(start, ScaleTo(*card, Vector3::One(), seconds).SetEase(Ease::OutBack));
        animation.Insert(start, FadeTo(shown, 1.0f, seconds));
        animation.InsertCallback(start + seconds, [&shown] { shown.Show(true); });
        start += stagger;
    }
    animation.SetUnscaled();
    _animation = &animation;
}

} // namespace menus
