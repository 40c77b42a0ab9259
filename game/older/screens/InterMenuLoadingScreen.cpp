/*
 * Builds a half-clear night-coloured cover with a card in its middle that holds a turning wheel
 * and a line of text. Add makes all parts once and leaves them closed; Open and Close then only
 * switch the CanvasGroup and the wheel, so the same cover serves again and again with another
 * message.
 */
#include "game/older/screens/InterMenuLoadingScreen.h"

#include "game/ui/ride/RideParts.h"

using namespace engine;
using namespace ui;

namespace older {

COMPONENT_CODE(InterMenuLoadingScreen)

InterMenuLoadingScreen& InterMenuLoadingScreen::Add(SceneObject& root) {
    Image& cover = root.AddChild("Busy").AddComponent<Image>();
    cover.SetColor(colors::night.WithAlpha(0.35f));
    cover.GetComponent<RectTransform>()->Stretch();
    SceneObject& object = cover.GetObject();
    InterMenuLoadingScreen& screen = object.AddComponent<InterMenuLoadingScreen>();
    // Sits on the cover itself, so one call to Show reaches the card, the wheel and the text
    // together.
    screen._container = &object.AddComponent<CanvasGroup>();
    LinearLayout& card = AddGlass(object, "Message", false, 24.0f, {36, 26, 42, 26});
    card.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {620, 110});
    card.alignment = ChildAlignment::MiddleCenter;
    Image& wheel = AddIcon(card.GetObject(), Icon::Refresh, 58.0f, colors::sun);
    screen._loadingImage = &wheel.GetObject().AddComponent<foundation::RotateAroundLocalAxis>();
    screen._loadingImage->localAxisToRotateAround = foundation::LocalAxis::backward;
    screen._loadingImage->speed = 6.0f;
    screen._text = &AddLine(card.GetObject(), " ", 34.0f, colors::snow);
    // Must come after _container and _loadingImage are set, as Close uses both.
    screen.Close();
    return screen;
}

void InterMenuLoadingScreen::Open(const std::string& message) {
    _text->SetText(message);
    _loadingImage->SetEnabled(true);
    _container->Show(true);
}

void InterMenuLoadingScreen::Close() {
    // The wheel turns only while the cover is open.
    _loadingImage->SetEnabled(false);
    _container->Show(false);
}

} // namespace older
