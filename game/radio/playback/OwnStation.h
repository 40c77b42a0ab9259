#pragma once
// The game's own station, Marigold FM: its songs, one after the other, for ever.

#include "game/radio/playback/StreamDecoder.h"

namespace radio {

void PlayOwnStation(engine::AudioFeed& feed, const std::atomic<bool>& isStopped,
                    const StreamDecoder::TellTitle& tellTitle);

} // namespace radio
