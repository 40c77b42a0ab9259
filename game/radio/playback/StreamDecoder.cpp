/*
 * Turns a request into stereo samples at the output's rate, or into a sentence that says why it
 * can't. The game's own station goes to its own player; for other addresses a Stream lives as long
 * as the call, and its Open must succeed before it is played or asked for its name. While it
 * plays, packets are read, decoded and converted in the calling thread, and written to the feed.
 * The seconds written so far are the clock for titles, and each block that the feed takes renews
 * the patience with the station.
 */
#include "game/radio/playback/StreamDecoder.h"

#include "engine/audio/AudioFeed.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/Text.h"
#include "game/radio/RadioLinkNaming.h"
#include "game/radio/model/Station.h"
#include "game/radio/playback/OwnStation.h"
#include "game/radio/playback/SoundSource.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
}

#include <memory>
#include <sstream>
#include <vector>

using engine::AudioFeed;
using engine::AudioOutput;

namespace radio {

namespace {

// The library's free functions want the address of a pointer, which they set to null. Here that is
// the deleter's own copy.
template <class T, void (*free)(T**)>
struct Free {
    void operator()(T* thing) const { free(&thing); }
};
using Frame = std::unique_ptr<AVFrame, Free<AVFrame, av_frame_free>>;
using Packet = std::unique_ptr<AVPacket, Free<AVPacket, av_packet_free>>;
using Codec = std::unique_ptr<AVCodecContext, Free<AVCodecContext, avcodec_free_context>>;
using Resampler = std::unique_ptr<SwrContext, Free<SwrContext, swr_free>>;
using Format = std::unique_ptr<AVFormatContext, Free<AVFormatContext, avformat_close_input>>;

// Opened once, then played or asked for its name. The request is kept as a reference, and must
// outlive it.
class Stream {
public:
    explicit Stream(const StreamRequest& request) : _request(request), _patience(request), _source(request, _patience) {
        // The library has one limit for all threads, and songs with long tables or large covers play beside stations.
        constexpr std::size_t largestBlock = 8'000'000; // bytes, whatever a stranger's sound says that it needs
        // This and the log level hold for the whole process, and are set again with each Stream.
        av_max_alloc(largestBlock);
        av_log_set_level(AV_LOG_QUIET);
    }

    // The sentence that says what went wrong; nothing when it is open.
    std::string Open() {
        if (const std::string problem = _source.Open(); !problem.empty()) {
            return problem;
        }
        AVFormatContext* context = avformat_alloc_context();
        // Must come before the opening, so that the library reads from the source and doesn't open
        // the address itself.
        _source.Feed(*context);
        // Of those that allot room before there is anything to fill it, no stranger may choose one.
        const std::string formats = "mp3,aac,ogg,hls,mpegts,flac,wav,aiff";
        AVDictionary* options = nullptr;
        av_dict_set(&options, "format_whitelist",
                    (formats + (_request.isStream ? "" : ",mov,mp4,m4a,matroska,webm")).c_str(), 0);
        // "crypto" is for pieces that are sent encrypted.
        av_dict_set(&options, "protocol_whitelist", _request.isStream ? "http,https,tcp,tls,crypto" : "file", 0);
        // In bytes, and the next in microseconds: at most about 200 kB or two seconds are looked
        // at to find out what the sound is.
        av_dict_set(&options, "probesize", "200000", 0);
        av_dict_set(&options, "analyzeduration", "2000000", 0);
        av_dict_set(&options, "max_streams", "20", 0);
        av_dict_set(&options, "http_persistent", "0", 0); // each piece is opened anew, where it can be looked at
        av_dict_set(&options, "http_multiple", "0", 0);
        av_dict_set(&options, "extension_picky", "0", 0); // pieces may be called as their station likes
        const int result = avformat_open_input(&context, _source.GetAddress().c_str(), nullptr, &options);
        av_dict_free(&options);
        if (result < 0) { // it has freed it
            return "The station sends nothing that can be heard.";
        }
        // Owned from here on. Before, a failure would have freed it twice.
        _format.reset(context);
        if (avformat_find_stream_info(context, nullptr) < 0) {
            return "The station sends nothing that can be heard.";
        }
        return OpenCodec();
    }

    // Servers send it once, before the sound: "icy-name: One FM\nicy-url: ...\n".
    std::string GetStationName() const {
        std::istringstream lines(_source.GetNote("icy_metadata_headers"));
        std::string name;
        std::string page;
        for (std::string line; std::getline(lines, line);) {
            // For "icy-name: One FM" the key has 8 characters, and the value is taken from 9, with
            // its blank. A line without a colon is all key, and the minimum then gives an empty
            // value instead of a place beyond the line.
            const std::string key = engine::ToLower(line.substr(0, line.find(':')));
            const std::string value = line.substr(std::min(key.size() + 1, line.size()));
            name = key == "icy-name" ? StreamDecoder::CleanTitle(value) : name;
            page = key == "icy-url" ? StreamDecoder::CleanTitle(value) : page;
        }
        return RadioLinkNaming::NameFromIcy(name, page);
    }

    std::string Play(AudioFeed& feed, const StreamDecoder::TellTitle& tellTitle) {
        const Packet packet(av_packet_alloc());
        // Opening has used up some of the allowance; playing begins with all of it.
        _patience.Renew();
        // Ends with the stream, on an error, or when the patience is over.
        while (av_read_frame(_format.get(), packet.get()) >= 0) {
            // Before the packet is decoded, so that a new title gets the time at which this sound
            // begins.
            TellTitle(tellTitle);
            const bool isSound = packet->stream_index == _stream;
            const bool goesOn = !isSound || Decode(*packet, feed);
            // The packet is used again for the next read, so its data must be let go in either
            // case.
            av_packet_unref(packet.get());
            if (!goesOn) {
                return {};
            }
        }
        // An end is a problem only for a station that should go on for ever. A file that is over,
        // or a listener who has stopped, gives an empty sentence.
        return _request.isStream && _request.isEndless && !_patience.IsStopped() ? "The station has fallen silent."
                                                                                 : "";
    }

private:
    std::string OpenCodec() {
        const AVCodec* codec = nullptr;
        // The library chooses the stream and finds a decoder for it; pictures and other streams
        // are later passed over by this number.
        _stream = av_find_best_stream(_format.get(), AVMEDIA_TYPE_AUDIO, -1, -1, &codec, 0);
        if (_stream < 0 || !codec) {
            return "There is no sound in it.";
        }
        _codec.reset(avcodec_alloc_context3(codec));
        avcodec_parameters_to_context(_codec.get(), _format->streams[_stream]->codecpar);
        if (avcodec_open2(_codec.get(), codec, nullptr) < 0 || !IsSound(_codec->sample_rate, _codec->ch_layout)) {
            return "Its sound can't be decoded.";
        }
        if (_request.fromSecond > 0.0) {
            // Without a stream of its own, the time is in millionths of a second: 12.5 becomes
            // 12,500,000.
            av_seek_frame(_format.get(), -1, static_cast<std::int64_t>(_request.fromSecond * AV_TIME_BASE), 0);
        }
        return {};
    }

    // At less or more than anybody records, a piece of it would fill the memory.
    static bool IsSound(int rate, const AVChannelLayout& layout) {
        return rate >= 4000 && rate <= 400'000 && layout.nb_channels <= 8;
    }

    // Stations send it between pieces of sound, files have it at their beginning.
    std::string ReadTitle() const {
        const std::string text = _source.GetNote("icy_metadata_packet"); // "StreamTitle='One - Two';StreamUrl='...';"
        if (!text.empty()) {
            constexpr std::string_view start = "StreamTitle='";
            const std::size_t title = text.find(start);
            // Looks for the quote with its semicolon, so that an apostrophe within a title doesn't
            // end it. In "StreamTitle='One - Two';" the start has 13 characters and the end is at
            // 22, which leaves 9.
            const std::size_t end = text.find("';", title);
            return title == std::string::npos || end == std::string::npos
                       ? ""
                       : text.substr(title + start.size(), end - title - start.size());
        }
        const AVDictionaryEntry* title = av_dict_get(_format->metadata, "title", nullptr, 0);
        return title ? title->value : "";
    }

    void TellTitle(const StreamDecoder::TellTitle& tellTitle) {
        std::string title = ReadTitle();
        // Asked at each packet, but told only on a change. The raw text is compared, so it is
        // cleaned only when it is new. As the first value is empty, a stream without titles tells
        // nothing.
        if (title != _title) {
            _title = std::move(title);
            tellTitle(_writtenSeconds, StreamDecoder::CleanTitle(_title));
        }
    }

    // False when nobody takes it any more.
    bool Decode(const AVPacket& packet, AudioFeed& feed) {
        // Nothing renews the patience here, so a station that sends only damaged pieces is given
        // up in the end.
        if (avcodec_send_packet(_codec.get(), &packet) < 0) {
            return true; // a damaged piece: the next one may be whole
        }
        const Frame frame(av_frame_alloc());
        // One packet may hold several frames, or none yet.
        while (avcodec_receive_frame(_codec.get(), frame.get()) >= 0) {
            if (!Convert(*frame)) {
                // The rest of this packet is dropped, but playing goes on.
                return true;
            }
            if (!feed.Write(_samples)) {
                return false;
            }
            // Two samples make a frame: at a rate of 48000, 960 of them last 0.01 seconds.
            const double seconds = static_cast<double>(_samples.size() / 2) / AudioOutput::rate;
            _patience.Renew(seconds); // it may have waited for room
            _writtenSeconds += seconds;
        }
        return true;
    }

    bool Convert(AVFrame& frame) {
        // Checked again for each frame, as the sound may change after the opening.
        if (!IsSound(frame.sample_rate, frame.ch_layout)) {
            return false;
        }
        // Kept from frame to frame, as it holds back some samples between them. It is made anew
        // only when the rate, the format or the number of channels changes.
        if (!_resampler || frame.sample_rate != _rate || frame.format != _sampleFormat ||
            frame.ch_layout.nb_channels != _channels) {
            AVChannelLayout stereo;
            av_channel_layout_default(&stereo, 2);
            SwrContext* resampler = nullptr;
            swr_alloc_set_opts2(&resampler, &stereo, AV_SAMPLE_FMT_FLT, AudioOutput::rate, &frame.ch_layout,
                                static_cast<AVSampleFormat>(frame.format), frame.sample_rate, 0, nullptr);
            _resampler.reset(resampler);
            _rate = frame.sample_rate;
            _sampleFormat = frame.format;
            _channels = frame.ch_layout.nb_channels;
            if (!resampler || swr_init(resampler) < 0) {
                // Without it the next frame tries again, even though the fields above already
                // match.
                _resampler.reset();
                return false;
            }
        }
        // An upper bound that includes what the resampler still holds. If it says 1100 and 1024
        // come out, the samples shrink from 2200 to 2048; an error leaves none.
        const int most = swr_get_out_samples(_resampler.get(), frame.nb_samples);
        _samples.resize(static_cast<std::size_t>(std::max(most, 0)) * 2);
        auto* output = reinterpret_cast<std::uint8_t*>(_samples.data());
        const int count = swr_convert(_resampler.get(), &output, most,
                                      const_cast<const std::uint8_t**>(frame.extended_data), frame.nb_samples);
        _samples.resize(static_cast<std::size_t>(std::max(count, 0)) * 2);
        return true;
    }

    const StreamRequest& _request;
    // The source keeps a reference to it, so it is made earlier and destroyed later. The same
    // order closes the format before the source that it reads from.
    Patience _patience;
    SoundSource _source; // before what reads from it
    Format _format;
    Codec _codec;
    Resampler _resampler;
    int _stream = -1;
    int _rate = 0;
    int _sampleFormat = AV_SAMPLE_FMT_NONE;
    int _channels = 0;
    // Filled by Convert and written by Decode; its memory is used again for each frame.
    std::vector<float> _samples;
    // What the feed has taken, not what has been heard.
    double _writtenSeconds = 0.0;
    // As it was sent, before cleaning.
    std::string _title;
};

} // namespace

std::string StreamDecoder::Play(const StreamRequest& request, AudioFeed& feed, const TellTitle& tellTitle) {
    if (request.address == ownStationUrl) {
        PlayOwnStation(feed, request.progress->isStopped, tellTitle);
        return {};
    }
    Stream stream(request);
    const std::string problem = stream.Open();
    return problem.empty() ? stream.Play(feed, tellTitle) : problem;
}

// Goes as far as opening the decoder, so a station that passes has sound of a known kind, but
// nothing is written anywhere. The game's own station passes at once, without a name.
StationCheck StreamDecoder::Check(const StreamRequest& request) {
    if (request.address == ownStationUrl) {
        return {};
    }
    Stream stream(request);
    std::string problem = stream.Open();
    return problem.empty() ? StationCheck{.name = stream.GetStationName()} : StationCheck{std::move(problem)};
}

std::string StreamDecoder::CleanTitle(const std::string& title) {
    constexpr std::size_t longest = 120; // characters
    std::string text = title;
    if (!engine::IsUtf8(title)) { // as older servers write
        // Each byte becomes the character of the same number, as in Latin-1: 0xE9 is "é". Read as
        // signed, such bytes would turn into huge numbers.
        text = engine::FromUtf32(std::u32string(reinterpret_cast<const unsigned char*>(title.data()),
                                                reinterpret_cast<const unsigned char*>(title.data()) + title.size()));
    }
    // Where char is signed, the bytes of characters beyond ASCII are negative; without the first
    // test they would be erased as control characters.
    std::erase_if(text, [](char c) { return (c >= 0 && c < ' ') || c == 0x7F; });
    // Cut last, so that erased characters don't count towards the length.
    return std::string(engine::FirstCharacters(text, longest));
}

} // namespace radio
