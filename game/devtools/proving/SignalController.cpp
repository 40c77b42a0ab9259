#include "game/devtools/proving/SignalController.h"

#include "game/foundation/helpers/Numbers.h"

#include <algorithm>

using namespace engine;

namespace devtools {

COMPONENT_CODE(SignalItem)
COMPONENT_CODE(SignalController)

void SignalItem::Show(SignalState newState) {
    state = newState;
    if (!lamps) {
        return;
    }
    for (const auto& [list, lit] : {std::pair{&lamps->green, SignalState::Green},
                                    {&lamps->red, SignalState::Red},
                                    {&lamps->yellow, SignalState::Yellow}}) {
        for (const Ref<SceneObject>& lamp : *list) {
            lamp->SetActive(state == lit);
        }
    }
}

void SignalItem::StartSignalTimer(int seconds) {
    StopRoutine(_countdown);
    _countdown = StartRoutine(CountDown(seconds));
}

Routine SignalItem::CountDown(int seconds) {
    for (_secondsLeft = std::max(seconds, 0);; --_secondsLeft) {
        for (const Ref<traffic::CountdownDigits>& digits : lamps ? lamps->timer : decltype(lamps->timer)()) {
            digits->SetText(std::to_string(_secondsLeft));
        }
        if (_secondsLeft == 0) {
            co_return;
        }
        co_await Seconds(1);
    }
}

void SignalController::SetAllSignals(SignalState state) {
    for (const Ref<SignalItem>& item : items) {
        item->Show(state);
    }
}

bool SignalController::TryGetIndexOf(const SignalItem& head, int& index) const {
    const auto found =
        std::ranges::find_if(items, [&](const Ref<SignalItem>& item) { return item.GetId() == head.GetId(); });
    index = found == items.end() ? -1 : static_cast<int>(found - items.begin());
    return index >= 0;
}

void SignalController::WhenStarted() {
    std::erase_if(items, [](const Ref<SignalItem>& item) { return !item; });
    if (items.empty()) {
        return;
    }
    if (signalType == SignalType::Normal) {
        StartRoutine(Rotate());
    } else if (signalType == SignalType::Free) {
        StartRoutine(KeepFree());
    }
}

Routine SignalController::Rotate() {
    constexpr int turn = GREEN_AND_RED_WAIT_TIME_IN_SECONDS + YELLOW_WAIT_TIME_IN_SECONDS;
    const int count = static_cast<int>(items.size());
    for (int green = 0;; green = (green + 1) % count) {
        for (int head = 0; head < count; ++head) {
            SetState(head, head == green ? SignalState::Green : SignalState::Red);
            items[static_cast<std::size_t>(head)]->StartSignalTimer(
                head == green ? GREEN_AND_RED_WAIT_TIME_IN_SECONDS
                              : turn * foundation::GetDifferenceInRotatingArray(head, green, count));
        }
        co_await Seconds(GREEN_AND_RED_WAIT_TIME_IN_SECONDS);
        SetState(green, SignalState::Yellow);
        items[static_cast<std::size_t>(green)]->StartSignalTimer(YELLOW_WAIT_TIME_IN_SECONDS);
        co_await Seconds(YELLOW_WAIT_TIME_IN_SECONDS);
        co_await NextFrame();
    }
}

Routine SignalController::KeepFree() {
    for (;; co_await NextFrame()) {
        SetAllSignals(SignalState::Green);
    }
}

} // namespace devtools
