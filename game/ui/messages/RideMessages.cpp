#include "game/ui/messages/RideMessages.h"

#include "engine/assets/Resources.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/Theme.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/ui/messages/InGameMessageService.h"
#include "game/ui/messages/ObjectiveMessageSystem.h"
#include "game/ui/messages/ToastMessageSystem.h"

using namespace engine;

namespace ui {

namespace {

constexpr float toastHeight = 100.0f;
constexpr float belowDriver = 466.0f; // below the map and what the driver needs, above his wheel

SceneObject& AddGlass(SceneObject& parent, float radius) {
    Image& glass = AddPanel(parent, "Glass", PanelKind::Glass);
    glass.takesPointers = false;
    glass.box.radius = radius;
    glass.box.shadowSize = 26.0f;
    glass.box.shadowOffset = {0, -8};
    return glass.GetObject();
}

// In a column; inactive, as a sample. Its look is a child in the middle, so that it keeps its height while the place
// grows or shrinks.
SceneObject& AddPlace(SceneObject& column, const char* name, Vector2 size) {
    SceneObject& place = column.AddChild(name);
    place.SetActive(false);
    place.AddComponent<RectTransform>().SetSize(size);
    LayoutElement& element = place.AddComponent<LayoutElement>();
    element.smallestSize = {0, 0};
    element.preferredSize = size;
    return place;
}

// The card reaches far beyond the edge of the screen, so that it looks like a tab there while it swings in.
ObjectiveMessage& AddObjectiveSample(SceneObject& parent) {
    constexpr Vector2 size{620, 88};
    constexpr float beyondEdge = 300.0f;
    SceneObject& place = AddPlace(parent, "Objective", size + Vector2{0, smallGap});
    SceneObject& card = place.AddChild("Card");
    card.AddComponent<RectTransform>().Place({0, 0.5f}, {}, size);
    AddGlass(card, 30.0f).GetComponent<RectTransform>()->Stretch(-beyondEdge);

    LinearLayout& texts = AddColumn(card, 0.0f);
    texts.alignment = ChildAlignment::MiddleLeft;
    texts.GetComponent<RectTransform>()->Stretch(48, 0, 66, 0); // up to the tick
    ObjectiveMessage& sample = place.AddComponent<ObjectiveMessage>();
    sample._animateRect = card.GetComponent<RectTransform>();
    Label& title = AddText(texts.GetObject(), {}, TextKind::Title, colors::snow);
    ShrinkToFit(title);
    sample._messageTitle = &title;
    Image& tick = AddIcon(card, Icon::Check, 52.0f, colors::leaf);
    tick.GetComponent<RectTransform>()->Place({1, 0.5f}, {-10, 0}, {52, 52});
    sample._tick = &tick;
    sample._objectiveInfo = &AddText(texts.GetObject(), {}, TextKind::Small, colors::softSnow);
    return sample;
}

ObjectiveMessageSystem& AddObjectives(SceneObject& screen) {
    LinearLayout& column = AddColumn(screen, 0.0f);
    column.GetComponent<RectTransform>()->Place({0, 1}, {0, -belowDriver}, {660, 500});
    column.GetObject().AddComponent<CanvasGroup>();
    ObjectiveMessageSystem& objectives = screen.AddComponent<ObjectiveMessageSystem>();
    objectives._sampleObjectiveMessage = &AddObjectiveSample(column.GetObject());
    objectives._parent = &column.GetObject();
    return objectives;
}

} // namespace

ToastMessageSystem& AddToasts(SceneObject& screen, float top) {
    LinearLayout& column = AddColumn(screen, 0.0f);
    column.alignment = ChildAlignment::UpperCenter;
    column.GetComponent<RectTransform>()->Place({0.5f, 1.0f}, {0, -top}, {1200, 300});

    SceneObject& toast = AddPlace(column.GetObject(), "Toast", {1200, toastHeight});
    SceneObject& pill = AddGlass(toast, 100.0f);
    pill.AddComponent<LinearLayout>().padding = {44, 20, 44, 20};
    pill.AddComponent<SizeFitter>().fitsWidth = true;
    ToastMessage& sample = toast.AddComponent<ToastMessage>();
    sample._messageTxt = &AddText(pill, {}, TextKind::Title, colors::snow);

    ToastMessageSystem& toasts = screen.AddComponent<ToastMessageSystem>();
    toasts._sampleToastMessage = &sample;
    toasts._toastParent = &column.GetObject();
    return toasts;
}

GamePlayNotification& AddGamePlayNotification(SceneObject& parent) {
    SceneObject& object = parent.AddChild("Notification");
    object.AddComponent<RectTransform>().SetSize({1200, 116});
    object.AddComponent<LayoutElement>().smallestSize = {0, 0};
    SceneObject& slide = AddGlass(object, 34.0f);
    slide.GetComponent<RectTransform>()->Place({0.5f, 1.0f}, {0, 200}, {900, 104});
    LinearLayout& row = slide.AddComponent<LinearLayout>();
    row.isVertical = false;
    row.spacing = gap;
    row.alignment = ChildAlignment::MiddleCenter;
    row.padding = {36, 18, 36, 18};
    SizeFitter& fitter = slide.AddComponent<SizeFitter>();
    fitter.fitsWidth = true;
    fitter.fitsHeight = false;

    GamePlayNotification& banner = object.AddComponent<GamePlayNotification>();
    banner._notificationParent = slide.GetComponent<RectTransform>();
    banner._notificationParentContainer = &slide.AddComponent<CanvasGroup>();
    banner._notificationParentContainer->alpha = 0.0f;
    banner._notificationBG = slide.GetComponent<Image>();
    banner._notificationBG->box.top = Color::White();
    banner._notificationBG->box.bottom = Shade(Color::White(), 0.86f);
    banner._positiveNotificationColor = colors::leaf;
    banner._negativeNotificationColor = colors::berry;
    banner._notificationIcon = &AddIcon(slide, Icon::Info, 60.0f);
    banner._notificationText = &AddText(slide, {}, TextKind::Title, colors::snow);
    SceneObject& currency = AddRow(slide, smallGap).GetObject();
    banner._currencyContainer = &currency;
    banner._currencyIcon = &AddIcon(currency, Icon::Cash, 52.0f);
    banner._currencyAmountText = &AddText(currency, {}, TextKind::Number, colors::snow);
    return banner;
}

SceneObject& AddRideMessages(Scene& scene, float top) {
    SceneObject& object = scene.AddObject("Ride Messages");
    object.AddComponent<Canvas>().order = 20;
    SceneObject& screen = AddSafeArea(object);
    object.AddComponent<InGameMessageService>()._database = Resources::Load<MessageDatabase>("Ride/Messages");
    MessageRouter& router = object.AddComponent<MessageRouter>();
    router._toastSystem = &AddToasts(screen, top);
    router._objectiveSystem = &AddObjectives(screen);
    AddGamePlayNotification(*router._toastSystem->_toastParent);
    return object;
}

} // namespace ui
