#include "game/ui/ride/Ticket.h"

#include "game/ui/ride/RideParts.h"
#include "game/ui/sounds/ButtonSoundManager.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(Ticket)

namespace {

constexpr float height = 164.0f;
constexpr float stubWidth = 212.0f;
constexpr float busWidth = 168.0f;

// Through which the bus is seen.
SceneObject& AddWindow(SceneObject& card, Color paint) {
    const Vector2 size = BusPicture::shape * (busWidth / BusPicture::shape.x);
    SceneObject& window = card.AddChild("Picture");
    FixSize(window.AddComponent<RectTransform>(), size);
    window.AddComponent<Mask>();
    AddBusPicture(window, busWidth, paint).GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, size);
    return window;
}

void AddWay(SceneObject& card, const TicketContent& content) {
    LinearLayout& column = AddColumn(card, 6.0f);
    LayoutElement& element = column.GetObject().AddComponent<LayoutElement>();
    element.smallestSize.x = 0.0f;
    element.flexibleSize.x = 1.0f;
    const Color color = content.lockReason.empty() ? colors::ink : colors::softInk;
    if (!content.title.empty()) {
        FillRow(AddLine(column.GetObject(), content.title, 26.0f, colors::softInk));
    }
    FillRow(AddLine(column.GetObject(), content.way, 40.0f, color));
    LinearLayout& facts = AddRow(column.GetObject(), 18.0f);
    for (const TicketFact& fact : content.facts) {
        AddFact(facts.GetObject(), fact.icon, fact.text, colors::softInk, color, 28.0f);
    }
}

// High pay is written smaller.
Label& AddStubLine(SceneObject& column, std::string text, float size, Color color) {
    return FillRow(AddLine(column, std::move(text), size, color, true, HorizontalAlignment::Center));
}

// Returns the line below the pay.
Ref<Label> AddStub(SceneObject& card, const TicketContent& content) {
    SceneObject& stub = card.AddChild("Stub");
    FixSize(stub.AddComponent<RectTransform>(), {stubWidth, height});
    for (float y = 18.0f; y < height - 18.0f; y += 15.0f) { // where it is torn off
        Image& hole = stub.AddChild("Hole").AddComponent<Image>();
        hole.takesPointers = false;
        hole.box.radius = 2.0f;
        hole.SetColor(colors::track);
        hole.GetComponent<RectTransform>()->Place({0, 0}, {0, y}, {4, 8});
    }
    LinearLayout& pay = AddColumn(stub, 4.0f);
    pay.alignment = ChildAlignment::MiddleCenter;
    pay.padding = {12, 0, 10, 0};
    pay.GetComponent<RectTransform>()->Stretch();
    if (!content.pay.empty()) {
        AddStubLine(pay.GetObject(), (content.isForGems ? "<sprite name=Gem> " : "<sprite name=Cash> ") + content.pay,
                    38.0f, content.lockReason.empty() ? colors::ink : colors::softInk);
    }
    if (!content.lockReason.empty()) {
        AddStubLine(pay.GetObject(), "<sprite name=Lock> " + content.lockReason, 28.0f, colors::softInk);
        return {};
    }
    if (content.details.empty()) {
        return {};
    }
    return &AddStubLine(pay.GetObject(), content.details, content.detailsColor ? 23.0f : 28.0f,
                        content.detailsColor.value_or(colors::sky));
}

} // namespace

Ticket& AddTicket(SceneObject& parent, const TicketContent& content) {
    Image& card = AddPanel(parent, content.way, PanelKind::Card);
    SceneObject& object = card.GetObject();
    FixHeight(card, height);
    LinearLayout& row = object.AddComponent<LinearLayout>();
    row.isVertical = false;
    row.spacing = 22.0f;
    row.alignment = ChildAlignment::MiddleLeft;
    row.padding = {26, 0, 0, 0};
    SceneObject& window = AddWindow(object, content.lockReason.empty() ? content.paint : colors::softInk);
    AddWay(object, content);
    const Ref<Label> details = AddStub(object, content);

    Image& edge = object.AddChild("Chosen").AddComponent<Image>();
    edge.takesPointers = false;
    edge.GetObject().AddComponent<LayoutElement>().isIgnored = true;
    edge.GetComponent<RectTransform>()->Stretch(-5, -5, -5, -5);
    edge.box = {.radius = 33.0f, .ring = 7.0f};
    edge.SetColor(colors::sun);
    edge.GetObject().SetActive(false);

    Button& button = object.AddComponent<Button>();
    button.OnClicked.AddAuthored(&object.AddComponent<ButtonOnClickSound>(), &ButtonOnClickSound::OnClick);
    Ticket& ticket = object.AddComponent<Ticket>();
    ticket.edge = &edge;
    ticket.picture = &window;
    ticket.details = details;
    return ticket;
}

} // namespace ui
