#include "engine/audio/AudioChannels.h"

#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Log.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

#include <algorithm>
#include <array>
#include <atomic>

namespace engine {

namespace {

struct Channel {
    ALuint source = 0;
    ALuint filter = 0;
    ALuint buffer = 0;
    std::uint32_t user = 0; // the ticket of the voice that has it, 0 when it is free
    bool isWanted = false;
    int framesToFade = 0; // until it is stopped
};

constexpr float loudest = 16.0f; // OpenAL would hold every sound at 1

std::array<Channel, AudioChannels::count> channels;
std::uint32_t ticketCount = 0;
std::atomic<ALCdevice*> device = nullptr;
ALCcontext* context = nullptr;

// A ticket tells the channel's number, and is of no use any more once another voice has got the channel.
Channel* FindChannelOf(const Voice& voice) {
    Channel& channel = channels[voice.ticket % channels.size()];
    return voice.ticket != 0 && channel.user == voice.ticket ? &channel : nullptr;
}

bool IsSilent(const Channel& channel) {
    ALint state = AL_STOPPED;
    alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
    return state != AL_PLAYING;
}

// There is a free one, because never more sounds are wanted than there are channels. One that is still finishing its
// last sound is taken only when all are.
Channel& TakeChannel(Voice& voice) {
    const auto isFree = [](const Channel& channel) { return channel.user == 0; };
    auto taken = std::ranges::find_if(channels, [&](const Channel& c) { return isFree(c) && IsSilent(c); });
    if (taken == channels.end()) {
        taken = std::ranges::find_if(channels, isFree);
    }
    const auto number = static_cast<std::uint32_t>(taken - channels.begin());
    voice.ticket = ++ticketCount * AudioChannels::count + number;
    taken->user = voice.ticket;
    return *taken;
}

void Follow(const Channel& channel, const ChannelSettings& settings) {
    alSourcef(channel.source, AL_GAIN, settings.volume);
    alSourcef(channel.source, AL_PITCH, settings.pitch);
    alSourcei(channel.source, AL_LOOPING, settings.loops);
    // OpenAL looks along -z.
    const Vector3 direction = settings.direction;
    alSource3f(channel.source, AL_POSITION, direction.x, direction.y, -direction.z);
    // A ball around the listener is heard from everywhere, and from the distance of 1 it fills this share of the view.
    const float angle = settings.spread * 2.0f * pi;
    alSourcef(channel.source, AL_SOURCE_RADIUS, angle > pi ? pi / (2.0f * pi - angle + 0.01f) : std::sin(angle / 2));

    alFilterf(channel.filter, AL_LOWPASS_GAINHF, settings.highs);
    alSourcei(channel.source, AL_DIRECT_FILTER, static_cast<ALint>(channel.filter)); // copies the filter's values
}

// A wave that breaks off clicks. OpenAL leads over to another volume while it mixes, which it has done after these
// frames of the game, whoever asks it for samples.
void FadeOut(Channel& channel) {
    alSourcef(channel.source, AL_GAIN, 0.0f);
    channel.user = 0;
    channel.framesToFade = 3;
}

void Start(Channel& channel, const Voice& voice, ALuint buffer, const ChannelSettings& settings) {
    alSourceStop(channel.source);
    channel.framesToFade = 0;
    alSourcei(channel.source, AL_BUFFER, static_cast<ALint>(buffer));
    channel.buffer = buffer;
    alSourcei(channel.source, AL_DIRECT_CHANNELS_SOFT, voice.clip->GetChannels() == 2);
    Follow(channel, settings);
    alSourcef(channel.source, AL_SEC_OFFSET, static_cast<float>(voice.time));
    constexpr double beginning = 0.05;              // seconds
    if (settings.loops || voice.time > beginning) { // in the middle of a wave: it fades in from the next frame on
        alSourcef(channel.source, AL_GAIN, 0.0f);
    }
    alSourcePlay(channel.source);
}

} // namespace

bool AudioChannels::Open() {
    static bool hasFailed = false;
    if (device || hasFailed) {
        return device;
    }
    const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT,
                             ALC_STEREO_SOFT,
                             ALC_FORMAT_TYPE_SOFT,
                             ALC_FLOAT_SOFT,
                             ALC_FREQUENCY,
                             AudioOutput::rate,
                             ALC_MONO_SOURCES,
                             count,
                             ALC_HRTF_SOFT,
                             ALC_FALSE,
                             0};
    ALCdevice* opened = alcLoopbackOpenDeviceSOFT(nullptr);
    context = opened ? alcCreateContext(opened, format) : nullptr;
    if (!context) {
        hasFailed = true;
        Log::Error("OpenAL can't mix here: the game stays silent.");
        return false;
    }
    alcMakeContextCurrent(context);
    alDistanceModel(AL_NONE); // distances are in the volumes already
    alDopplerFactor(0.0f);
    for (Channel& channel : channels) {
        channel = {};
        alGenSources(1, &channel.source);
        alGenFilters(1, &channel.filter);
        alFilteri(channel.filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
        alSourcei(channel.source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(channel.source, AL_MAX_GAIN, loudest);
    }
    device = opened;
    return true;
}

void AudioChannels::Close() {
    ALCdevice* closed = device.exchange(nullptr);
    if (!closed) {
        return;
    }
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(closed);
}

void AudioChannels::Play(std::span<const AudibleSound> sounds) {
    if (!device) {
        return;
    }
    alcSuspendContext(context); // all changes are heard at once
    for (Channel& channel : channels) {
        channel.isWanted = false;
    }
    for (const AudibleSound& sound : sounds) {
        if (Channel* channel = FindChannelOf(*sound.voice)) {
            channel->isWanted = true;
        }
    }
    for (Channel& channel : channels) {
        if (channel.user != 0 && !channel.isWanted) {
            FadeOut(channel);
        } else if (channel.framesToFade > 0 && --channel.framesToFade == 0) {
            alSourceStop(channel.source);
        }
    }
    for (const AudibleSound& sound : sounds) {
        if (const Channel* channel = FindChannelOf(*sound.voice)) {
            Follow(*channel, sound.settings);
        } else {
            Start(TakeChannel(*sound.voice), *sound.voice, GetBuffer(*sound.voice->clip), sound.settings);
        }
    }
    alcProcessContext(context);
}

void AudioChannels::StopAll() {
    for (Channel& channel : channels) {
        if (device) {
            alSourceStop(channel.source);
        }
        channel.user = 0;
        channel.framesToFade = 0;
    }
}

unsigned AudioChannels::GetBuffer(const AudioClip& clip) {
    if (clip._buffer == 0) {
        const AudioClip::Recording& recording = clip.GetRecording();
        alGenBuffers(1, &clip._buffer);
        alBufferData(clip._buffer, recording.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                     recording.samples.data(), static_cast<ALsizei>(recording.GetSize()), recording.rate);
        AudioClip::_bytesInUse += recording.GetSize();
    }
    return clip._buffer;
}

void AudioChannels::LetFinish(const Voice& voice) {
    if (Channel* channel = FindChannelOf(voice)) {
        channel->user = 0;
    }
}

void AudioChannels::Forget(const AudioClip& clip) {
    if (!device || clip._buffer == 0) {
        return;
    }
    for (Channel& channel : channels) {
        if (channel.buffer == clip._buffer) {
            alSourceStop(channel.source);
            alSourcei(channel.source, AL_BUFFER, 0);
            channel.buffer = 0;
            channel.user = 0;
        }
    }
    alDeleteBuffers(1, &clip._buffer);
    AudioClip::_bytesInUse -= clip._recording.GetSize();
    clip._buffer = 0;
}

void AudioChannels::Render(std::span<float> samples) {
    if (ALCdevice* mixer = device) {
        alcRenderSamplesSOFT(mixer, samples.data(), static_cast<ALCsizei>(samples.size() / 2));
    } else {
        std::ranges::fill(samples, 0.0f);
    }
}

} // namespace engine
