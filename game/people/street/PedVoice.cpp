#include "game/people/street/PedVoice.h"

#include "engine/core/Time.h"
#include "engine/render/Camera.h"

#include <algorithm>

namespace people {

using engine::Ref;
using engine::Time;
using engine::Vector3;

COMPONENT_CODE(PedVoice)
COMPONENT_CODE(PedDialogueFeed)

// --- One voice ---

void PedVoice::Bind(int pedId, Ref<PedProfile> profile, PedGender gender) {
    _pedId = pedId;
    _profile = profile;
    _gender = gender;
}

bool PedVoice::Say(PedLineCategory category) {
    PedLine line;
    const double now = Time::GetNow();
    if (_speaking || !_profile || !_profile->TryGetLine(_gender, category, line) ||
        !PedVoiceBudget::TryClaim(_pedId, now)) {
        return false;
    }
    _speaking = true;
    float seconds = _silentLineDuration;
    if (line.clip) {
        if (!_source) { // few lines have a sound
            _source = &GetObject().GetOrAddComponent<engine::AudioSource>();
        }
        _source->spatialBlend = 1.0f;
        _source->PlayOneShot(line.clip);
        seconds = line.clip->GetLength();
    }
    OnLineSpoken.Raise({_pedId, line, category, GetObject().GetPosition(), now + seconds});
    _ending = StartRoutine(EndLine(seconds));
    return true;
}

engine::Routine PedVoice::EndLine(float seconds) {
    co_await engine::Seconds(seconds);
    _speaking = false;
    PedVoiceBudget::Release();
}

void PedVoice::WhenDisabled() {
    StopRoutine(_ending);
    if (std::exchange(_speaking, false)) {
        PedVoiceBudget::Release();
    }
    PedVoiceBudget::Forget(_pedId);
}

// --- All voices ---

bool PedVoiceBudget::TryClaim(int pedId, double now) {
    const auto last = _lastStart.find(pedId);
    if (_speaking >= MaxConcurrent || (last != _lastStart.end() && now - last->second < PerPedCooldown)) {
        return false;
    }
    _lastStart[pedId] = now;
    ++_speaking;
    return true;
}

void PedVoiceBudget::Release() { _speaking = std::max(_speaking - 1, 0); }

void PedVoiceBudget::ResetStatics() {
    _speaking = 0;
    _lastStart.clear();
}

// --- What can be read ---

void PedDialogueFeed::WhenEnabled() { PedVoice::OnLineSpoken.Add(this, &PedDialogueFeed::Hear); }

void PedDialogueFeed::WhenDisabled() {
    PedVoice::OnLineSpoken.Remove(this, &PedDialogueFeed::Hear);
    Clear();
}

void PedDialogueFeed::EachFrame() {
    if (_isShowing && _current.IsExpired(Time::GetNow())) {
        Clear();
    }
}

void PedDialogueFeed::Clear() {
    if (std::exchange(_isShowing, false)) {
        OnClearLine.Raise();
    }
}

void PedDialogueFeed::Hear(const PedSpokenLine& line) {
    const Ref<engine::Camera> camera = engine::Camera::GetMain();
    const Vector3 ear = _listener ? _listener->GetPosition()
                        : camera  ? camera->GetObject().GetPosition()
                                  : GetObject().GetPosition();
    if (Distance(line.Position, ear) > _hearingRadius || (_isShowing && !Beats(line, ear))) {
        return;
    }
    _isShowing = true;
    _current = line;
    OnDisplayLine.Raise(line);
}

// A greeting counts more than small talk, and so on; among equals the nearer one.
bool PedDialogueFeed::Beats(const PedSpokenLine& line, Vector3 ear) const {
    if (_current.IsExpired(Time::GetNow()) || line.PedId == _current.PedId) {
        return true;
    }
    return line.Category != _current.Category ? line.Category < _current.Category
                                              : Distance(line.Position, ear) < Distance(_current.Position, ear);
}

} // namespace people
