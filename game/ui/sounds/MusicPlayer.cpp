/*
 * Waits until sound is heard at all, makes the piece in the background and plays it from a child
 * object's source. The volume is kept in the player, so it can be set or faded before that source
 * exists.
 */
#include "game/ui/sounds/MusicPlayer.h"

#include "engine/audio/AudioOutput.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Background.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(MusicPlayer)

MusicPlayer& MusicPlayer::Add(SceneObject& object, MusicPiece piece, bool loops) {
    MusicPlayer& player = object.AddComponent<MusicPlayer>();
    player.piece = piece;
    player.loops = loops;
    return player;
}

void MusicPlayer::WhenStarted() { StartRoutine(Play()); }

Routine MusicPlayer::Play() {
    co_await Until([] { return AudioOutput::IsHeard(); }); // nobody waits for music in tests
    // The lambda takes a copy of `piece`, so the other thread does not read the component.
    _clip = co_await InBackground([wanted = piece] { return MakeMusic(wanted); });
    _source = &GetObject().AddChild("Music").AddComponent<AudioSource>();
    _source->clip = _clip.get();
    _source->group = "Master/Music";
    _source->loops = loops;
    _source->volume = volume;
    _source->priority = 0;
    _source->Play();
}

void MusicPlayer::SetVolume(float newVolume) {
    volume = newVolume;
    if (_source) {
        _source->volume = volume;
    }
}

void MusicPlayer::FadeTo(float newVolume, float seconds) {
    // Two fades at once would both set the volume each frame.
    StopRoutine(_fade);
    _fade = StartRoutine(Fade(newVolume, seconds));
}

Routine MusicPlayer::Fade(float newVolume, float seconds) {
    const float begin = volume;
    // With 0 seconds the loop is skipped, so nothing is divided by zero.
    for (float passed = 0.0f; passed < seconds; passed += Time::GetUnscaledDelta()) {
        SetVolume(Lerp(begin, newVolume, passed / seconds));
        co_await NextFrame();
    }
    SetVolume(newVolume);
}

} // namespace ui
