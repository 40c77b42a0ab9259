#pragma once
// A quiet tone as stations send it, packed by the library that unpacks it. Each second of it may have a sample format
// of its own.

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <string>
#include <vector>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/bswap.h>
#include <libavutil/crc.h>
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

// Silence as an Ogg stream of its own, after some comments that all have one name.
struct OggSilence {
    OggSilence(char serial, std::uint32_t comments, int pieces) : _serial(serial) {
        AddPacket(std::string("OpusHead\1\2\0\0\x80\xBB\0\0\0\0\0", 19), 0);
        std::string tags = std::string("OpusTags\0\0\0\0", 12) + std::string(reinterpret_cast<char*>(&comments), 4);
        for (std::uint32_t i = 0; i < comments; ++i) {
            tags += std::string("\3\0\0\0a=b", 7);
        }
        AddPacket(tags, 0);
        for (int i = 1; i <= pieces; ++i) {
            AddPacket("\xF8\xFF\xFE", 960 * i);
        }
    }

    std::string all;

private:
    // In pages of at most 255 parts of 255 bytes; the last part is shorter.
    void AddPacket(const std::string& packet, std::int64_t samples) {
        const std::size_t parts = packet.size() / 255 + 1;
        for (std::size_t part = 0; part < parts; part += 255) {
            const std::size_t count = std::min<std::size_t>(parts - part, 255);
            const bool isLast = part + count == parts;
            std::string lengths(count, '\xFF');
            lengths.back() = isLast ? static_cast<char>(packet.size() % 255) : '\xFF';
            const char flags = static_cast<char>((part > 0 ? 1 : 0) | (_page == 0 ? 2 : 0));
            std::string page = std::string("OggS\0", 5) + flags;
            const std::int64_t end = isLast ? samples : -1;
            page.append(reinterpret_cast<const char*>(&end), 8);
            page += std::string{_serial, 0, 0, 0};
            page.append(reinterpret_cast<const char*>(&_page), 4);
            page += std::string(4, '\0') + static_cast<char>(count) + lengths + packet.substr(part * 255, count * 255);
            const std::uint32_t sum = av_bswap32(av_crc(
                av_crc_get_table(AV_CRC_32_IEEE), 0, reinterpret_cast<const std::uint8_t*>(page.data()), page.size()));
            page.replace(22, 4, reinterpret_cast<const char*>(&sum), 4);
            all += page;
            ++_page;
        }
    }

    char _serial;
    std::uint32_t _page = 0;
};
