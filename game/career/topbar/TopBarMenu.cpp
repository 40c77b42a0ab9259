#include "game/career/topbar/TopBarMenu.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/ui/Layout.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/OnboardingEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CanvasGroups.h"
#include "game/foundation/helpers/CommonExtension.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>
#include <array>
#include <utility>

using namespace engine;
using namespace ui;

namespace career {

COMPONENT_CODE(TopBarMenu)

static constexpr float countSeconds = 1.5f;

std::string TopBarMenuAnimationInputData::ToString() const {
    return Format("Item Buy Value is {0}\nstart value : {1}\nendValue : {2}\nduration : {3}\nnoOfDigits : {4}\n",
                  ToText(itemBuyValue), startValue, endValue, duration, noOfDigits);
}

// --- Balances ---

void TopBarMenu::WritePlayerCash(int cash) {
    _playerCash = cash;
    playerUpdateCashText->Write(cash);
    if (_barCashCounter) {
        _barCashCounter->Write(cash);
    }
}

void TopBarMenu::WritePlayerGems(int gems) {
    _playerGems = gems;
    playerUpdateGemsText->Write(gems);
}

void TopBarMenu::CountCash(int targetCash, float seconds) {
    playerUpdateCashText->Begin(_playerCash, targetCash, seconds);
    if (_barCashCounter) {
        _barCashCounter->Begin(_playerCash, targetCash, seconds);
    }
    _playerCash = targetCash;
}

void TopBarMenu::UpdateCash() { playerUpdateCashText->Begin(_playerCash, PlayerData::Instance()->cash, countSeconds); }

// --- Counting several at once ---

void TopBarMenu::SetAnimationData(TopBarMenuAnimationInput input) {
    for (const TopBarMenuAnimationInputData& data : input.topBarMenuAnimationInputDatas) {
        if (data.itemBuyValue == ItemBuyValue::Gems) {
            WritePlayerGems(data.startValue);
        } else if (data.itemBuyValue == ItemBuyValue::Cash) {
            WritePlayerCash(data.startValue);
        }
    }
    _topBarMenuAnimationInput = std::move(input);
}

void TopBarMenu::Animate() {
    StopRoutine(_animationCoroutine);
    _animationCoroutine = StartRoutine(PlayAnimation());
}

Routine TopBarMenu::PlayAnimation() {
    if (!_topBarMenuAnimationInput) {
        foundation::GameDebug::LogError("[TopBarMenu/Animate]:Animation Data not set!");
        co_return;
    }
    float shortest = 0.0f;
    const auto& datas = _topBarMenuAnimationInput->topBarMenuAnimationInputDatas;
    if (datas.empty()) {
        foundation::GameDebug::LogError("[TopBarMenu/Animate]: there is nothing to count");
    } else {
        shortest = std::ranges::min(datas, {}, &TopBarMenuAnimationInputData::duration).duration;
    }
    for (const TopBarMenuAnimationInputData& data : datas) {
        const Ref<UpdateNumbersTextOverTime> counter = data.itemBuyValue == ItemBuyValue::Gems   ? playerUpdateGemsText
                                                       : data.itemBuyValue == ItemBuyValue::Cash ? playerUpdateCashText
                                                                                                 : nullptr;
        if (counter && data.startValue != data.endValue) {
            counter->Begin(data.startValue, data.endValue, data.duration);
        }
    }
    co_await Seconds(shortest);
    if (_topBarMenuAnimationInput->closeTopBarAfterAnimation) {
        Close();
    }
    _topBarMenuAnimationInput.reset();
}

// --- The bar itself ---

void TopBarMenu::RebuildLayout() { foundation::RebuildLayout(_currencyContainer); }

void TopBarMenu::Open() {
    canvasGroup->Show(true);
    _isOpen = true;
    RebuildLayout();
}

void TopBarMenu::Close() {
    canvasGroup->Show(false);
    _isOpen = false;
    RebuildLayout();
}

void TopBarMenu::SetStatus(bool status) { foundation::SetCanvasGroupStatus(_canvasGroup, status); }

float TopBarMenu::GetCoveredWidth() const {
    const float margin = -_currencyContainer->GetAnchoredPosition().x;
    return margin + _currencyContainer->GetComponent<LinearLayout>()->GetPreferredSize().x;
}

void TopBarMenu::SetMenuTitle(Ref<CanvasScreenIdSO> screen, bool active) {
    if (!_menuTitleText) {
        return;
    }
    _menuTitleScreen = screen;
    _menuTitleText->GetObject().SetActive(active);
    _menuTitleText->SetText(GetMenuTitle(screen));
    RebuildLayout();
}

std::string TopBarMenu::GetMenuTitle(const Ref<CanvasScreenIdSO>& screen) const {
    const auto found = _menuTitleOverrides.find(screen.GetId());
    return found != _menuTitleOverrides.end() ? found->second : screen->GetName();
}

void TopBarMenu::SetMenuTitleOverride(Ref<CanvasScreenIdSO> screen, std::string title) {
    _menuTitleOverrides[screen.GetId()] = title;
    if (_menuTitleText && _menuTitleScreen == screen) {
        _menuTitleText->SetText(std::move(title));
        RebuildLayout();
    }
}

// --- Buttons ---

void TopBarMenu::WhenStarted() {
    if (_backButton) {
        _backButton->OnClicked.Clear();
        _backButton->OnClicked.Add(this, [this] { _screenController->GoBack(); });
    }
    for (const Ref<Button>& button : GetObject().GetComponentsInChildren<Button>(true)) {
        const std::string_view target = GetTapTarget(button->GetObject().GetName());
        if (!target.empty()) { // reported first, as the button may lead to another screen
            const Event<> action = std::exchange(button->OnClicked, {});
            button->OnClicked.Add(this, [this, target] { ReportTap(target); });
            button->OnClicked.Add(this, [action] { action.Raise(); });
        }
    }
}

std::string_view TopBarMenu::GetTapTarget(std::string_view buttonName) {
    struct TapTarget {
        std::string_view part; // of the button's name
        std::string_view target;
    };

    static constexpr std::array<TapTarget, 5> targets = {
        {{"cash add", "cash_add"}, {"gem add", "gem_add"}, {"store", "store"}, {"cash", "cash"}, {"gem", "gem"}}};
    const std::string name = ToLower(buttonName);
    const auto found =
        std::ranges::find_if(targets, [&](const TapTarget& each) { return name.find(each.part) != std::string::npos; });
    return found != targets.end() ? found->target : std::string_view();
}

void TopBarMenu::ReportTap(std::string_view target) const {
    if (!GetObject().IsActive()) {
        return;
    }
    const Ref<CanvasScreenIdSO> screen = _screenController ? _screenController->GetActiveScreen() : nullptr;
    const std::string name = screen ? foundation::CommonExtension::ToSnakeCase(screen->GetName()) : std::string();
    const auto player = PlayerData::Instance();
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::PostOnboardingJourneyEventArgs{.eventName = "top_bar_tap",
                                                  .screenName = name.empty() ? "none" : name,
                                                  .gemBalance = player->gems,
                                                  .target = std::string(target),
                                                  .cashBalance = player->cash});
}

} // namespace career
