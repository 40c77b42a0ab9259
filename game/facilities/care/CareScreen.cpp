#include "game/facilities/care/CareScreen.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/buttons/Price.h"
#include "game/vehicle/hud/RideHudParts.h"

#include <cmath>

using namespace engine;
using foundation::CashFormatUtility;

namespace facilities {

COMPONENT_CODE(CareScreen)

void CareScreen::Open(const std::string& uniqueID, career::ICurrencyResolver& wallet, SceneObject& bus) {
    _uniqueID = uniqueID;
    _currencyResolver = &wallet;
    _isOpen = true;
    _busCapture = std::make_unique<BusPictureCapture>(_busImage);
    _bus = &bus;
    RecaptureBusPicture();
    SetState(CareState::Needed);
    ShowCash();
    _container->Show(true);
    vehicle::hud::SlidePanelsIn(GetObject());
}

void CareScreen::RecaptureBusPicture() {
    if (_busCapture && _bus) {
        _busCapture->Show(*_bus, {});
    }
}

void CareScreen::Close() {
    if (!_isOpen || IsBusHeld()) {
        return;
    }
    if (_state == CareState::Needed) {
        HandleDeclined();
    }
    _isOpen = false;
    _busCapture.reset();
    _container->Show(false);
    OnClosed.Raise();
}

void CareScreen::TakeBus() {
    if (_stateLook.IsOver()) {
        Close();
    }
}

void CareScreen::SetState(CareState state) {
    const Heading& heading = GetHeadings().at(static_cast<std::size_t>(state));
    _state = state;
    if (state != CareState::Complete || !MayEndEarly()) { // else that button was there before
        _stateLook.Begin();
    }
    _isBlinking = false;
    _statusText->SetText(heading.text);
    _statusText->SetColor(heading.ink);
    _statusBackground->SetColor(heading.bar);
    _gearContainer->SetActive(state == CareState::Working);
    _buttonsContainer->SetActive(state == CareState::Needed);
    _takeBusButton->GetObject().SetActive(state != CareState::Needed && !IsBusHeld());
    _closeButton->SetInteractable(!IsBusHeld());
    _footerText->SetText(heading.note);
}

void CareScreen::ShowOffer(int cash, bool hasAd) {
    _payButton->GetObject().SetActive(cash > 0);
    _payButton->SetInteractable(_currencyResolver->CanBuy({career::ItemBuyValueData::Cash(cash)}));
    SetOffer(*_payButton, "", ui::Cost{ui::Icon::Cash, cash});
    _adButton->GetObject().SetActive(hasAd);
}

void CareScreen::ShowCash() { _cash->SetText(CashFormatUtility::ToCashFormat(career::PlayerData::Instance()->cash)); }

void CareScreen::ShowLevel(const Level& level) {
    _amount->SetText(level.amount);
    _arc->SetFillAmount(level.share);
    _arc->SetColor(level.color);
    _glow->SetColor(level.color.WithAlpha(0.22f));
    _levelBox->SetColor(level.color);
    _level->SetText(level.name);
}

Routine CareScreen::Work(float seconds, Ref<AudioSource> sound) {
    SetState(CareState::Working);
    ShowCash();
    if (sound) {
        sound->Play();
    }
    for (float time = 0.0f; time < seconds && _isOpen; time += Time::GetDelta()) {
        ShowProgress(time / seconds);
        co_await NextFrame();
    }
    if (sound) {
        sound->Stop();
    }
    if (_isOpen) {
        SetState(CareState::Complete);
        ShowProgress(1.0f);
    }
}

void CareScreen::EachFrame() {
    constexpr double blinkSeconds = 0.5;
    constexpr float gearSpeed = 140.0f; // degrees a second
    if (!_isOpen) {
        return;
    }
    const bool isDim = _isBlinking && std::fmod(Time::GetUnscaledNow(), 2 * blinkSeconds) < blinkSeconds;
    _statusText->SetColor(_statusText->GetColor().WithAlpha(isDim ? 0.25f : 1.0f));
    if (_state == CareState::Working) {
        float way = gearSpeed * Time::GetUnscaledDelta();
        for (int i = 0; i < _gearContainer->GetChildCount(); ++i, way = -way) {
            SceneObject& gear = _gearContainer->GetChild(i);
            gear.SetLocalRotation(gear.GetLocalRotation() * Quaternion::Euler(0, 0, way));
        }
    }
}

} // namespace facilities
