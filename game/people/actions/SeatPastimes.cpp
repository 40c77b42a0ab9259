#include "game/people/actions/SeatPastimes.h"

#include "engine/core/Time.h"
#include "game/people/figures/Figures.h"

#include <algorithm>

namespace people {

using engine::Time;

void SeatPastimes::Begin(GPUAnimator& animator, SittingRow& row, const SeatPoint& seat) {
    _animator = &animator;
    _row = &row;
    _seat = &seat;
    _random.Seed(static_cast<std::uint64_t>(animator.GetObject().GetInstanceId()));
    _satDownAt = Time::GetNow();
    Do(SeatPastime::Sit, _random.Range(2.0f, 15.0f));
}

void SeatPastimes::Update() {
    if (!_animator) {
        return;
    }
    const bool isTalkedTo = _row->talkUntil > Time::GetNow();
    if (isTalkedTo && _current != SeatPastime::Talk && _current != SeatPastime::Sleep) {
        Do(SeatPastime::Talk, static_cast<float>(_row->talkUntil - Time::GetNow()));
    } else if (Time::GetNow() >= _until) {
        const SeatPastime next = Draw();
        const bool isSleep = next == SeatPastime::Sleep;
        Do(next, isSleep ? _random.Range(40.0f, 150.0f) : _random.Range(9.0f, 28.0f));
    }
}

SeatPastime SeatPastimes::Draw() {
    constexpr double tiredAfter = 60.0; // seconds
    const float drawn = _random.Value();
    if (drawn < 0.22f && Time::GetNow() - _satDownAt > tiredAfter) {
        return SeatPastime::Sleep;
    }
    if (drawn < 0.50f && _row->FindNeighbour(*_seat)) {
        return SeatPastime::Talk;
    }
    return drawn < 0.78f ? SeatPastime::LookOut : SeatPastime::Sit;
}

void SeatPastimes::Do(SeatPastime pastime, float seconds) {
    _current = pastime;
    _until = Time::GetNow() + seconds;
    const bool isRightRow = _row->GetObject().GetLocalPosition().x > 0.0f;
    switch (pastime) {
    case SeatPastime::Sit:
        Show(animations::sit);
        break;
    case SeatPastime::LookOut:
        Show(isRightRow ? animations::lookOutRight : animations::lookOutLeft);
        break;
    case SeatPastime::Talk: {
        const SeatPoint* neighbour = _row->FindNeighbour(*_seat);
        if (!neighbour) {
            Show(animations::sit);
            break;
        }
        _row->talkUntil = std::max(_row->talkUntil, _until);
        const bool isToRight = neighbour->point->GetLocalPosition().x > _seat->point->GetLocalPosition().x;
        Show(isToRight ? animations::sitTalkRight : animations::sitTalkLeft);
        break;
    }
    case SeatPastime::Sleep:
        Show(animations::sleep);
        break;
    }
}

void SeatPastimes::Show(int animation) {
    if (animation == _shown) {
        return;
    }
    if (_shown != 0) {
        _animator->SetBool(_shown, false);
    }
    _animator->SetBool(animation, true);
    _shown = animation;
}

void SeatPastimes::WakeUp() {
    if (_animator && _current == SeatPastime::Sleep) {
        Do(SeatPastime::Sit, _random.Range(4.0f, 12.0f));
    }
}

void SeatPastimes::End() {
    if (_animator && _shown != 0) {
        _animator->SetBool(_shown, false);
    }
    _shown = 0;
    _animator = nullptr;
    _row = nullptr;
    _seat = nullptr;
}

} // namespace people
