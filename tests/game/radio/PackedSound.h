#pragma once
// A quiet tone as stations send it, packed by the library that unpacks it. Each second of it may have a sample format
// of its own.

#include "engine/maths/Maths.h"

#include <cmath>
#include <limits>
#include <string>
#include <vector>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

inline constexpr int packedRate = 48000;
inline constexpr float packedVolume = 0.1f;

// The encoder for one sample format, which takes its samples from a tone.
struct TonePacker {
    TonePacker(AVCodecID codec, AVSampleFormat format) {
        const AVCodec* encoder = avcodec_find_encoder(codec);
        context = avcodec_alloc_context3(encoder);
        context->sample_rate = packedRate;
        context->sample_fmt = format;
        context->strict_std_compliance = FF_COMPLIANCE_EXPERIMENTAL;
        av_channel_layout_default(&context->ch_layout, 2);
        avcodec_open2(context, encoder, nullptr);
    }
    ~TonePacker() { avcodec_free_context(&context); }
    TonePacker(const TonePacker&) = delete;
    TonePacker& operator=(const TonePacker&) = delete;

    AVFrame* MakeFrame(std::int64_t first) const {
        AVFrame* frame = av_frame_alloc();
        frame->nb_samples = context->frame_size > 0 ? context->frame_size : 960;
        frame->format = context->sample_fmt;
        frame->sample_rate = packedRate;
        frame->pts = first;
        av_channel_layout_copy(&frame->ch_layout, &context->ch_layout);
        av_frame_get_buffer(frame, 0);
        for (int i = 0; i < 2 * frame->nb_samples; ++i) {
            const double angle = 2.0 * engine::pi * 440.0 * static_cast<double>(first + i / 2) / packedRate;
            const double value = packedVolume * std::sin(angle);
            if (context->sample_fmt == AV_SAMPLE_FMT_S16) {
                reinterpret_cast<std::int16_t*>(frame->data[0])[i] = static_cast<std::int16_t>(value * 32767.0);
            } else {
                reinterpret_cast<std::int32_t*>(frame->data[0])[i] = static_cast<std::int32_t>(value * 2147483647.0);
            }
        }
        return frame;
    }

    AVCodecContext* context = nullptr;
};

inline std::string PackTone(const char* container, AVCodecID codec, const std::vector<AVSampleFormat>& seconds) {
    av_max_alloc(std::numeric_limits<int>::max()); // a radio that was on before allows little
    AVFormatContext* file = nullptr;
    avformat_alloc_output_context2(&file, nullptr, container, nullptr);
    avio_open_dyn_buf(&file->pb);
    AVStream* stream = avformat_new_stream(file, nullptr);
    AVPacket* packet = av_packet_alloc();
    std::int64_t first = 0;
    for (std::size_t second = 0; second < seconds.size(); ++second) {
        const TonePacker packer(codec, seconds[second]);
        if (second == 0) {
            avcodec_parameters_from_context(stream->codecpar, packer.context);
            stream->time_base = {1, packedRate};
            [[maybe_unused]] const int result = avformat_write_header(file, nullptr);
        }
        while (first < static_cast<std::int64_t>(second + 1) * packedRate) {
            AVFrame* frame = packer.MakeFrame(first);
            first += frame->nb_samples;
            avcodec_send_frame(packer.context, frame);
            av_frame_free(&frame);
            while (avcodec_receive_packet(packer.context, packet) >= 0) {
                av_packet_rescale_ts(packet, {1, packedRate}, stream->time_base);
                av_write_frame(file, packet);
                av_packet_unref(packet);
            }
        }
    }
    av_write_trailer(file);
    std::uint8_t* bytes = nullptr;
    const int size = avio_close_dyn_buf(file->pb, &bytes);
    std::string all(reinterpret_cast<const char*>(bytes), static_cast<std::size_t>(size));
    av_free(bytes);
    av_packet_free(&packet);
    avformat_free_context(file);
    return all;
}
