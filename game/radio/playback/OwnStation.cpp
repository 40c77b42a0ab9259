/*
 * Plays a fixed round of songs into a feed until it is told to stop or the feed takes no more. For
 * each song a clip is made, its title is told, its samples are copied out, and they are brought to
 * the loudspeaker's format one short block at a time. The count of seconds written runs on from
 * song to song, so titles are placed on one clock for the whole run.
 */
#include "game/radio/playback/OwnStation.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioFeed.h"
#include "engine/audio/AudioOutput.h"
#include "game/ui/sounds/Music.h"

#include <array>
#include <memory>
#include <vector>

using engine::AudioClip;
using engine::AudioOutput;

namespace radio {

namespace {

struct Song {
    ui::MusicPiece piece;
    const char* title;
};

constexpr std::array<Song, 3> songs = {{{ui::MusicPiece::RadioSong, "The Marigold Band - Night Bus to Madurai"},
                                        {ui::MusicPiece::Menu, "The Marigold Band - Evening at the Depot"},
                                        {ui::MusicPiece::RideEnd, "The Marigold Band - Everybody Home"}}};

// The stop flag is looked at between blocks, so this is also how much sound may still be made
// after a stop.
constexpr std::size_t atOnce = AudioOutput::rate / 10; // frames

// From the song's own rate and channels to those of the loudspeaker.
void Convert(const std::vector<float>& song, std::size_t channels, double step, double firstFrame,
             std::vector<float>& samples) {
    // The song has at least one frame here: with none, the caller's loop makes no turn, so the
    // subtraction can't wrap.
    const std::size_t last = song.size() / channels - 1;
    for (std::size_t i = 0; i < samples.size() / 2; ++i) {
        // With a step of 0.5 and a first frame of 10, output frame 3 stands at 11.5: halfway
        // between frames 11 and 12, so the mean of both is taken.
        const double place = firstFrame + static_cast<double>(i) * step;
        const std::size_t frame = std::min(static_cast<std::size_t>(place), last);
        const std::size_t next = std::min(frame + 1, last);
        const auto share = static_cast<float>(place - static_cast<double>(frame));
        for (std::size_t side = 0; side < 2; ++side) {
            // A song with one channel goes to both sides; of more than two, the first two are
            // used.
            const std::size_t channel = std::min(side, channels - 1);
            const float now = song[frame * channels + channel];
            // Past the end, `frame` and `next` are both the last one, so its value is held until
            // the block is full.
            samples[2 * i + side] = now + (song[next * channels + channel] - now) * std::min(share, 1.0f);
        }
    }
}

// A piece takes a second to make, which is a minute of a game that plays by itself: there, silence comes in its place.
std::unique_ptr<AudioClip> MakeSong(ui::MusicPiece piece) {
    constexpr std::size_t unheard = std::size_t{60} * AudioOutput::rate;
    return AudioOutput::IsHeard() ? ui::MakeMusic(piece)
                                  : std::make_unique<AudioClip>("Unheard", std::vector<float>(unheard));
}

} // namespace

void PlayOwnStation(engine::AudioFeed& feed, const std::atomic<bool>& isStopped,
                    const StreamDecoder::TellTitle& tellTitle) {
    std::vector<float> samples(atOnce * 2);
    double written = 0.0; // seconds
    for (std::size_t i = 0; !isStopped; i = (i + 1) % songs.size()) {
        std::unique_ptr<AudioClip> clip = MakeSong(songs[i].piece);
        tellTitle(written, songs[i].title);
        const auto channels = static_cast<std::size_t>(clip->GetChannels());
        // Frames of the song for each frame of output: 22050 against 44100 would give 0.5.
        const double step = static_cast<double>(clip->GetRate()) / AudioOutput::rate;
        const std::vector<float> song = clip->ReadSamples();
        clip.reset(); // one copy is enough
        const auto frames = static_cast<double>(song.size() / channels);
        // Counted in fractions, so that a step that isn't whole doesn't drift from block to block.
        for (double frame = 0.0; frame < frames; frame += static_cast<double>(atOnce) * step) {
            Convert(song, channels, step, frame, samples);
            if (isStopped || !feed.Write(samples)) {
                return;
            }
            // The last block of a song counts in full, as it is filled up and written in full.
            written += static_cast<double>(atOnce) / AudioOutput::rate;
        }
    }
}

} // namespace radio
