/*
 * Runs the wash screen from offer to finished wash. Open measures the dirt, fixes the price and
 * shows the offer; a press on pay or ad has BusWashService wash the bus, and only then does
 * ShowWashing start the show. The bus is thus clean before the first bubble appears, and the
 * progress on screen is display alone, running from _cleanBefore to 100. SetState switches the
 * parts that belong to each state, while EachFrame moves bubbles during the work and sparkles
 * after it.
 */
#include "game/facilities/wash/WashAreaUI.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/facilities/wash/WashAnalytics.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/ui/Theme.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace facilities {

COMPONENT_CODE(WashAreaUI)

static float CleanFromDirt(float dirt) { return Clamp(100.0f - 100.0f * dirt, 0.0f, 100.0f); }

namespace {

// One range of cleanness and how it is shown. Ranges are told apart by their upper end alone, so
// they must stand in rising order.
struct Band {
    int most; // of 100, up to which it reaches
    const char* name;
    Color color;
    const char* heading; // before the wash
    Color ink;
};

// Takes the first band that reaches the value: 34 is still Dirty, 35 is Dusty, 99 is Light dust
// and only 100 is Clean. The value must not exceed 100, or no band is found and there is nothing
// to dereference; CleanFromDirt clamps for this.
const Band& GetBand(int clean) {
    constexpr Color good{0.0f, 0.851f, 1.0f};
    static const std::array<Band, 4> bands{{{34, "Dirty", {0.85f, 0.18f, 0.18f}, "DIRTY", ui::colors::snow},
                                            {74, "Dusty", {0.95f, 0.7f, 0.1f}, "DUSTY", ui::colors::ink},
                                            {99, "Light dust", good, "LIGHT DUST", ui::colors::ink},
                                            {100, "Clean", good, "CLEAN", ui::colors::ink}}};
    return *std::ranges::find_if(bands, [clean](const Band& band) { return clean <= band.most; });
}

// Band and number both come from this rounding, so that the screen cannot show 100 beside Light
// dust.
int Round(float clean) { return static_cast<int>(std::nearbyint(clean)); }

} // namespace

bool WashAreaUI::Open(const std::string& uniqueID, career::ICurrencyResolver& wallet, SceneObject& bus) {
    constexpr int blinkAtOrBelow = 20;
    float dirt = 0.0f;
    bool isOwned = false;
    if (!BusWashService::TryGetDirt(uniqueID, dirt, isOwned)) {
        foundation::GameDebug::LogWarning("[WashAreaUI] Bus '" + uniqueID + "' has no dirt record — nothing to wash.");
        return false;
    }
    // Refuses before anything on the screen is touched, so a wash in progress keeps its bus and
    // price.
    if (IsOpen() || dirt < _minDirtToWash) {
        return false;
    }
    CareScreen::Open(uniqueID, wallet, bus);
    // Fixed here for the whole visit: the sum shown, logged and later charged is the same. With
    // the default cost, a share of 0.64 gives 5120, so 5100, and a cleanness of 36, which is
    // Dusty.
    _price = BusWashService::GetPrice(dirt, _cashCost);
    _cleanBefore = CleanFromDirt(dirt);
    const Band& band = GetBand(Round(_cleanBefore));
    // Written after the base has opened, so the band's heading is the one that stays.
    _statusText->SetText(band.heading);
    _statusText->SetColor(band.ink);
    _statusBackground->SetColor(band.color);
    // Blinks from a share of about 0.8 upwards: 0.8 leaves 20 clean, while 0.78 leaves 22 and does
    // not blink.
    _isBlinking = Round(_cleanBefore) <= blinkAtOrBelow;
    ShowClean(_cleanBefore);
    ShowOffer(_price, _offerAd);
    WashAnalytics::LogPromptShown(dirt, _price, _offerAd, isOwned);
    return true;
}

// --- What it shows ---

const CareScreen::Headings& WashAreaUI::GetHeadings() const {
    // The second text can promise a clean bus at any time because the wash is done before the show
    // starts and MayEndEarly returns true.
    static const Headings headings{
        {{"DIRTY", ui::colors::berry, ui::colors::snow, "A clean bus looks better. It earns the same."},
         {"WASHING.....", ui::colors::sun, ui::colors::ink, "Take it any time: it will be clean."},
         {"WASH COMPLETE", ui::colors::leaf, ui::colors::snow, "Your bus is ready for the road."}}};
    return headings;
}

void WashAreaUI::SetState(CareState state) {
    CareScreen::SetState(state);
    if (state == CareState::Complete) {
        // Held in a variable so that it lives until the picture has been taken again; it ends with
        // this block.
        const auto clean = garage::VehicleDirt::CleanForCapture(); // the bus itself takes longer
        RecaptureBusPicture();
    }
    _processContainer->SetActive(state == CareState::Working);
    // Set on each change of state, though only MoveSparkles reads it, once the state is Complete.
    _completeSince = Time::GetUnscaledNow();
    // EachFrame leaves the bubbles alone outside Working, so they are made invisible by this one
    // call; without it they would keep their last opacity.
    _bubbleAlpha = 0.0f;
    MoveBubbles();
    for (const Ref<Image>& sparkle : _sparkles) {
        sparkle->GetObject().SetActive(state == CareState::Complete);
    }
}

void WashAreaUI::ShowClean(float clean) {
    constexpr float leastArc = 0.18f;
    const int rounded = Round(clean);
    const Band& band = GetBand(rounded);
    // The arc never shrinks below 0.18, so its colour can be seen even at 0; 50 gives 0.59 and 100
    // the full arc.
    ShowLevel({.share = Lerp(leastArc, 1.0f, clean / 100.0f),
               .color = band.color,
               .amount = GetState() == CareState::Complete ? "100%" : Format("{0} / 100", rounded),
               .name = band.name});
}

void WashAreaUI::ShowProgress(float share) {
    ShowClean(Lerp(_cleanBefore, 100.0f, share));
    // Counts in stages: a share of 0.5 with three stages is 1.5, so the first bar is full and
    // green, the second half full, and the third empty and faint.
    const float stage = share * static_cast<float>(_stages.size());
    for (std::size_t i = 0; i < _stages.size(); ++i) {
        const float done = stage - static_cast<float>(i);
        _stages[i].bar->SetFillAmount(Clamp01(done));
        _stages[i].label->SetColor(done >= 1.0f   ? ui::colors::leaf
                                   : done >= 0.0f ? ui::colors::ink
                                                  : ui::colors::softInk.WithAlpha(0.5f));
    }
    // Bubbles fade in over the first 12 percent and out over the last quarter: at a share of 0.06
    // the value is 0.5, at 0.9 it is 0.4.
    _bubbleAlpha = std::min(Clamp01(share / 0.12f), Clamp01((1.0f - share) * 4.0f));
}

// --- Bubbles and sparkles ---

void WashAreaUI::EachFrame() {
    CareScreen::EachFrame();
    if (IsOpen() && GetState() == CareState::Working) {
        MoveBubbles();
    } else if (IsOpen() && GetState() == CareState::Complete) {
        MoveSparkles();
    }
}

void WashAreaUI::MoveBubbles() {
    constexpr float drift = 6.0f;
    // The remainder is taken in double before narrowing, as a float of a long running time would
    // be too coarse for smooth sines.
    const auto now = static_cast<float>(std::fmod(Time::GetUnscaledNow(), 1000.0));
    for (std::size_t i = 0; i < _bubbles.size(); ++i) {
        const float phase = 1.7f * static_cast<float>(i);
        // Three speeds take turns, 1.6, 1.95 and 2.3, so that neighbours do not move in step.
        const float time = (static_cast<float>(i % 3) * 0.35f + 1.6f) * now;
        SceneObject& bubble = _bubbles[i]->GetObject();
        bubble.SetLocalScale(Vector3::One() * (1.0f + 0.06f * std::sin(phase + 1.3f * time)));
        _bubbles[i]->SetColor(Color::White().WithAlpha(0.8f * _bubbleAlpha));
        // Offsets from the home place, not from the last one, so the drift stays within 3.6
        // sideways and 6 up or down.
        bubble.GetComponent<RectTransform>()->SetAnchoredPosition(
            _bubbleHome[i] + Vector2{std::sin(phase + 0.7f * time) * 0.6f, std::sin(phase + time)} * drift);
    }
}

void WashAreaUI::MoveSparkles() {
    const auto clock = static_cast<float>(Time::GetUnscaledNow() - _completeSince);
    for (std::size_t i = 0; i < _sparkles.size(); ++i) {
        const auto number = static_cast<float>(i);
        // Each sparkle starts 0.12 seconds after the one before; until then its time is 0, which
        // keeps its size and opacity at 0.
        const float time = std::max(0.0f, clock - 0.12f * number);
        // Runs from 0 to 0.55, so a grown sparkle pulses between 0.55 and 1.1 in size and between
        // 0.45 and 1 in opacity.
        const float pulse = Clamp01(0.5f * std::sin(2.1f * number + 3.2f * time) + 0.5f) * 0.55f;
        const float grown = Clamp01(4.0f * time);
        SceneObject& sparkle = _sparkles[i]->GetObject();
        sparkle.SetLocalScale(Vector3::One() * (grown * (pulse + 0.55f)));
        sparkle.SetLocalRotation(Quaternion::Euler(0, 0, 15.0f * std::sin(0.8f * time + number)));
        _sparkles[i]->SetColor(Color::White().WithAlpha(grown * (pulse + 0.45f)));
    }
}

// --- Washing ---

void WashAreaUI::OnPayPressed() {
    if (!IsOpen() || GetState() != CareState::Needed) {
        return;
    }
    // Payment and wash both happen inside this one write. If cash is short, the state stays Needed
    // and the ad can still be chosen.
    _currencyResolver->InOneWrite([this] {
        if (BusWashService::WashWithCash(_uniqueID, _price, *_currencyResolver) == BusWashResult::Washed) {
            ShowWashing();
        }
    });
}

// The bus is washed whatever becomes of the screen meanwhile.
void WashAreaUI::OnAdPressed() {
    if (!IsOpen() || GetState() != CareState::Needed) {
        return;
    }
    // Holds a Ref and tests it, since the screen may be closed or gone when the ad ends. Without a
    // reward the offer simply stays.
    BusWashService::WashWithAd(_uniqueID, [screen = Ref<WashAreaUI>(this)](BusWashResult result) {
        if (result == BusWashResult::Washed && screen && screen->IsOpen()) {
            screen->ShowWashing();
        }
    });
}

void WashAreaUI::HandleDeclined() {
    float dirt = 0.0f;
    bool isOwned = false;
    // The result is not needed: for a bus no longer found, the report goes out with dirt 0 and not
    // owned.
    BusWashService::TryGetDirt(_uniqueID, dirt, isOwned);
    WashAnalytics::LogAction("closed", "none", 0, dirt, isOwned);
}

void WashAreaUI::ShowWashing() {
    // Listeners hear of it before the routine starts, so they can begin along with the screen.
    OnWashed.Raise();
    StartRoutine(Work(_washDuration, nullptr));
}

} // namespace facilities
