/*
 * Keeps one bed of ambience playing under a ride by crossfading between two audio sources. Choose
 * picks a bed by hour and area, Draw makes its clip in the background and puts it on the idle
 * source, and CrossFade swaps the roles of the two. EachFrame then moves the volumes, starts the
 * loop over before it ends, and chooses again at intervals. A change of bed waits until no fade
 * runs, since a fade needs both sources.
 */
#include "game/vehicle/sounds/AmbientBedPlayer.h"

#include "engine/assets/Resources.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Background.h"
#include "game/sky/WeatherBridge.h"
#include "game/vehicle/sounds/Ambience.h"

#include <cmath>

using namespace engine;

namespace vehicle {

DATA_ASSET_CODE(AmbientBedSet)
COMPONENT_CODE(AmbientBedPlayer)

std::string AmbientBedSet::GetBed(float hour, bool isInCity) const {
    if (slots.empty()) {
        return "";
    }
    // The slots must be sorted by startHour, as the last one that has begun wins. With slots at 5,
    // 9 and 20, hour 10 gives the one at 9, and hour 3 gives the one at 20.
    const Slot* chosen = &slots.back(); // before the first one begins, the last one's night goes on
    for (const Slot& slot : slots) {
        chosen = slot.startHour <= hour ? &slot : chosen;
    }
    return isInCity ? chosen->city : chosen->highway;
}

void AmbientBedPlayer::Install(bool startInCity) {
    if (_instance) {
        _instance->_city = startInCity;
        return;
    }
    const Ref<AmbientBedSet> set = Resources::Load<AmbientBedSet>(SetPath);
    if (!set) {
        Log::Warning("[AmbientBedPlayer] There is no ambience set at " + std::string(SetPath) +
                     ": no ambience bed plays.");
        return;
    }
    SceneObject& object = SceneObject::Create("Ambient Bed");
    _instance = &object.AddComponent<AmbientBedPlayer>();
    _instance->_set = set;
    _instance->_city = startInCity;
    for (Ref<AudioSource>& source : _instance->_sources) {
        source = &object.AddComponent<AudioSource>();
        source->group = set->output;
        source->priority = 40;
        source->volume = 0.0f;
        source->loops = true; // one that fades out may come to its end
    }
    // Forced, so that the first bed is drawn without comparing it with the one before.
    _instance->Choose(true);
}

void AmbientBedPlayer::WhenEnabled() { BusEvents::OnAreaChanged.Add(this, &AmbientBedPlayer::HandleAreaChanged); }

void AmbientBedPlayer::WhenDisabled() { BusEvents::OnAreaChanged.Remove(this, &AmbientBedPlayer::HandleAreaChanged); }

// Stands and rest stops sound like what is around them.
void AmbientBedPlayer::HandleAreaChanged(ZELAreaType area) {
    if (area == ZELAreaType::None || area == ZELAreaType::BusStand || area == ZELAreaType::RestStop) {
        return;
    }
    _city = area != ZELAreaType::Highway;
    Choose(false);
}

void AmbientBedPlayer::Choose(bool isForced) {
    // A change that comes during a fade or a drawing isn't queued: EachFrame asks again after
    // RecheckSeconds, and by then _city and the hour may call for yet another bed.
    if (!isForced && (_fade < 1.0f || _drawing)) {
        return;
    }
    float hour = 0.0f;
    if (!sky::WeatherBridge::TryGetTimeOfDayHours(hour)) {
        hour = 12.0f;
    }
    const std::string bed = _set->GetBed(std::fmod(hour, 24.0f), _city);
    if (IsBed(bed) && (isForced || bed != _bed)) {
        _bed = bed;
        _drawing = StartRoutine(Draw(bed));
    }
}

Routine AmbientBedPlayer::Draw(std::string bed) {
    co_await Until([] { return AudioOutput::IsHeard(); });
    std::shared_ptr<AudioClip> clip = co_await InBackground([bed] { return MakeBed(bed); });
    // Only after a fade is the other source silent and free to take a new clip.
    co_await Until([this] { return _fade >= 1.0f; }); // its loop may just be beginning anew
    const std::size_t next = 1 - _active;
    // The source has a bare pointer to its clip, so it is stopped and given the new one before
    // _clips lets go of the old one.
    _sources[next]->Stop();
    _sources[next]->clip = clip.get();
    _clips[next] = std::move(clip);
    CrossFade(_set->changeFadeSeconds);
}

void AmbientBedPlayer::CrossFade(float seconds) {
    _active = 1 - _active;
    _sources[_active]->volume = 0.0f;
    _sources[_active]->Play();
    _fadeSeconds = seconds;
    _fade = 0.0f;
}

bool AmbientBedPlayer::IsLoopEnding() const {
    const AudioSource& source = *_sources[_active];
    // Without a clip no bed has been drawn yet, and there is nothing to repeat. A clip of 60 s
    // with a fade of 1.5 s starts over at 58.5 s.
    return source.clip && (!source.IsPlaying() || source.GetTime() >= source.clip->GetLength() - _set->loopFadeSeconds);
}

void AmbientBedPlayer::EachFrame() {
    if (_fade < 1.0f) {
        // The lower bound keeps a fade of 0 seconds from dividing by zero; the upper one makes
        // _fade end at exactly 1, which the comparison below relies on.
        _fade = std::min(_fade + Time::GetUnscaledDelta() / std::max(_fadeSeconds, 0.01f), 1.0f);
        // Sine and cosine keep the summed power even: halfway both sources stand at about 0.71 of
        // the volume, where a straight fade would dip.
        _sources[_active]->volume = _set->volume * std::sin(_fade * pi / 2.0f);
        _sources[1 - _active]->volume = _set->volume * std::cos(_fade * pi / 2.0f);
        if (_fade == 1.0f) {
            _sources[1 - _active]->Stop();
        }
    } else if (IsLoopEnding()) {
        // Both sources share one clip here, the new one starting at its beginning while the old
        // one plays out its end.
        _sources[1 - _active]->clip = _sources[_active]->clip;
        _clips[1 - _active] = _clips[_active];
        CrossFade(_set->loopFadeSeconds);
    }
    _recheck -= Time::GetDelta();
    if (_recheck <= 0.0f) {
        _recheck = RecheckSeconds;
        Choose(false);
    }
}

} // namespace vehicle
