#pragma once
// MusicPlayer: plays a piece as soon as it is made, which takes a second on another thread, and forgets it when it
// goes.
//
//   MusicPlayer& music = MusicPlayer::Add(object, MusicPiece::Menu);
//   music.FadeTo(0.15f, 0.25f); // while something else is to be heard

#include "engine/audio/AudioSource.h"
#include "game/ui/sounds/Music.h"

namespace ui {

class MusicPlayer : public engine::Component {
    COMPONENT(MusicPlayer, Component)

public:
    MusicPiece piece = MusicPiece::Menu;
    bool loops = true;
    float volume = 0.5f;
    FIELDS(piece, loops, volume)

    static MusicPlayer& Add(engine::SceneObject& object, MusicPiece piece, bool loops = true);

    // From the volume that it has now.
    void FadeTo(float newVolume, float seconds);

private:
    void WhenStarted();
    engine::Routine Play();
    engine::Routine Fade(float newVolume, float seconds);
    void SetVolume(float newVolume);

    engine::Ref<engine::AudioSource> _source;
    std::unique_ptr<engine::AudioClip> _clip;
    engine::RoutineRef _fade;
};

} // namespace ui
