#include "game/services/ads/AdFilm.h"

#include "engine/assets/Resources.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;

namespace services {

COMPONENT_CODE(AdFilm)

namespace {

struct Film {
    const char* path;
    bool isBus;
    const char* line;
};

constexpr std::array<Film, AdFilm::count> films = {{{"UI/Loading/Town", false, "Every village has a stop."},
                                                    {"UI/Films/Karo Express", true, "Own ten buses. Start with one."},
                                                    {"UI/Loading/Dusk", false, "Rain is just another passenger."},
                                                    {"UI/Films/Vega AC", true, "Fuel up before the hills."},
                                                    {"UI/Loading/Yard", false, "Drivers wanted. Good ones."},
                                                    {"UI/Films/Strider Sleeper", true, "See you at the next stand."}}};

Image& AddPicture(SceneObject& parent, std::string name) {
    Image& picture = parent.AddChild(std::move(name)).AddComponent<Image>();
    picture.takesPointers = false;
    picture.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {1, 1});
    return picture;
}

} // namespace

AdFilm& AdFilm::Build(SceneObject& root) {
    SceneObject& screen = root.AddChild("Film");
    screen.AddComponent<RectTransform>().Stretch();
    AdFilm& film = screen.AddComponent<AdFilm>();
    film.screen = &screen.AddComponent<CanvasGroup>();
    film.background = &ui::AddBackdrop(screen);
    film.picture = &AddPicture(screen, "Picture");
    film.bus = &AddPicture(screen, "Bus");
    film.bus->keepsAspect = true;

    Image& foot = screen.AddChild("Foot").AddComponent<Image>(); // so that the line is read on any picture
    foot.takesPointers = false;
    foot.GetComponent<RectTransform>()->SetAnchors({0, 0}, {1, 0.5f}).SetOffsets({}, {});
    foot.box = {.top = ui::colors::night.WithAlpha(0.0f), .bottom = ui::colors::night.WithAlpha(0.95f)};
    LinearLayout& words = ui::AddColumn(screen, 10.0f);
    words.alignment = ChildAlignment::LowerCenter;
    words.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 90}, {1700, 300});
    ui::AddLine(words.GetObject(), "Marigold Travels", 44.0f, ui::colors::sun, true, HorizontalAlignment::Center);
    film.line = &ui::AddLine(words.GetObject(), " ", 92.0f, ui::colors::snow, true, HorizontalAlignment::Center);

    const ui::Gauge gauge = ui::AddGauge(screen, "sec", 132.0f);
    gauge.object.GetComponent<RectTransform>()->Place({1, 1}, {-40, -40}, {132, 132});
    film.ring = &gauge.ring;
    film.seconds = &gauge.number;
    film.close = &ui::AddButton(screen, "Close without the reward", ui::ButtonKind::Dark, ui::Icon::Close);
    film.close->GetComponent<RectTransform>()->Place({0, 1}, {40, -52}, {650, 96});
    ui::AddMenuKey(*film.close, ui::MenuKey::No);
    film.close->OnClicked.Add(&film, [&film] { film.OnClosed.Raise(); });
    film.screen->Show(false);
    return film;
}

void AdFilm::Begin(int film) {
    const Film& chosen = films[static_cast<std::size_t>(film) % films.size()];
    const Ref<Sprite> sprite = Resources::Load<Sprite>(chosen.path);
    picture->GetObject().SetActive(!chosen.isBus && sprite);
    bus->GetObject().SetActive(chosen.isBus && sprite);
    (chosen.isBus ? bus : picture)->SetSprite(sprite);
    line->SetText(chosen.line);
    Show(0.0f, 0.0f, false);
    screen->Show(true);
}

void AdFilm::Show(float share, float secondsLeft, bool canClose) {
    const Vector2 size = GetComponent<RectTransform>()->GetSize();
    const float width = std::max(size.x, size.y * 16.0f / 9.0f) * (1.02f + 0.14f * share);
    picture->GetComponent<RectTransform>()->SetSize({width, width * 9.0f / 16.0f});
    const float arrived = 1.0f - std::pow(1.0f - std::min(share * 2.5f, 1.0f), 3.0f); // the bus drives in and stops
    bus->GetComponent<RectTransform>()->SetSize(Vector2{1300, 800} * (0.9f + 0.1f * share));
    bus->GetComponent<RectTransform>()->SetAnchoredPosition({(1.0f - arrived) * -1700.0f, 110.0f});
    ring->SetFillAmount(share);
    seconds->SetText(std::to_string(CeilToInt(secondsLeft)));
    close->GetObject().SetActive(canClose);
}

void AdFilm::End() {
    screen->Show(false);
    picture->SetSprite({});
    bus->SetSprite({});
}

} // namespace services
