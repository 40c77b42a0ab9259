#include "game/radio/playback/SoundSource.h"

#include "engine/core/OwnThreads.h"
#include "engine/core/Text.h"
#include "game/radio/playback/StreamDecoder.h"

extern "C" {
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
}

#include <algorithm>
#include <cstring>
#include <memory>
#include <optional>
#include <sstream>

namespace radio {

// --- Patience ---

void Patience::Renew() {
    _lastSign = std::chrono::steady_clock::now();
    _reads = 0;
}

bool Patience::IsStopped() const { return _request.progress->isStopped || engine::IsEnding(); }

int Patience::IsOver(void* patience) {
    constexpr int mostReads = 500; // of some kilobytes each; while it waits, ten a second
    auto& self = *static_cast<Patience*>(patience);
    const std::chrono::duration<double> waited = std::chrono::steady_clock::now() - self._lastSign;
    return self.IsStopped() || ++self._reads > mostReads || waited.count() > self._request.longestWait;
}

// --- A text, read as if it came from somewhere ---

namespace {

struct Text {
    std::string all;
    std::size_t read = 0;
};

int ReadText(void* opaque, std::uint8_t* buffer, int size) {
    auto& text = *static_cast<Text*>(opaque);
    const std::size_t count = std::min(static_cast<std::size_t>(size), text.all.size() - text.read);
    std::memcpy(buffer, text.all.data() + text.read, count);
    text.read += count;
    return count > 0 ? static_cast<int>(count) : AVERROR_EOF;
}

AVIOContext* OpenText(std::string all) {
    constexpr int bufferSize = 4096;
    auto* buffer = static_cast<unsigned char*>(av_malloc(bufferSize));
    return avio_alloc_context(buffer, bufferSize, 0, new Text{std::move(all)}, &ReadText, nullptr, nullptr);
}

int CloseBytes(AVIOContext* bytes) {
    if (!bytes || bytes->read_packet != &ReadText) {
        return avio_close(bytes);
    }
    delete static_cast<Text*>(bytes->opaque);
    av_freep(&bytes->buffer);
    avio_context_free(&bytes);
    return 0;
}

// --- Lists ---

bool BeginsList(AVIOContext& bytes) {
    constexpr std::string_view marks[] = {"#EXTM3U", "[playlist]"};
    char start[10] = {};
    const int count = avio_read(&bytes, reinterpret_cast<unsigned char*>(start), sizeof(start));
    avio_seek(&bytes, 0, SEEK_SET); // they are still held
    return std::ranges::any_of(marks, [&](std::string_view mark) {
        return std::string_view(start, static_cast<std::size_t>(std::max(count, 0))).starts_with(mark);
    });
}

// Nothing when it is longer than any that a station needs.
std::optional<std::string> ReadList(AVIOContext& bytes) {
    constexpr int longest = 100'000;
    std::string text(longest + 1, '\0');
    const int count = avio_read(&bytes, reinterpret_cast<unsigned char*>(text.data()), longest + 1);
    text.resize(static_cast<std::size_t>(std::max(count, 0)));
    return count <= longest ? std::optional(std::move(text)) : std::nullopt;
}

// It names pieces of sound that follow each other, and no other lists.
bool IsOfPieces(const std::string& list) {
    return list.find("#EXTINF") != std::string::npos && list.find("#EXT-X-TARGETDURATION") != std::string::npos &&
           list.find("#EXT-X-STREAM-INF") == std::string::npos && list.find("#EXT-X-MEDIA:") == std::string::npos;
}

// With whole addresses, as nobody knows any more where it stood. Nothing when that makes it too long.
std::optional<std::string> MakeAddressesWhole(const std::string& list, const std::string& place) {
    constexpr std::size_t longest = 500'000;
    constexpr std::string_view link = "URI=\"";
    std::istringstream lines(list);
    std::string whole;
    for (std::string line; std::getline(lines, line) && whole.size() <= longest;) {
        const std::size_t start = line.find(link);
        const std::size_t end = start == std::string::npos ? start : line.find('"', start + link.size());
        if (!engine::IsBlank(line) && !line.starts_with('#')) {
            line = engine::ResolveLink(place, std::string(engine::Trim(line)));
        } else if (end != std::string::npos) {
            const std::size_t first = start + link.size();
            line.replace(first, end - first, engine::ResolveLink(place, line.substr(first, end - first)));
        }
        whole += line + '\n';
    }
    return whole.size() <= longest ? std::optional(std::move(whole)) : std::nullopt;
}

// Forwards may have led elsewhere.
std::string GetPlace(AVIOContext& bytes, const std::string& address) {
    std::uint8_t* location = nullptr;
    if (av_opt_get(&bytes, "location", AV_OPT_SEARCH_CHILDREN, &location) < 0 || !location) {
        return address;
    }
    const std::string place(reinterpret_cast<const char*>(location));
    av_free(location);
    return place.empty() ? address : place;
}

// --- What the library opens itself: the pieces, and their list again and again ---

using OpenBytes = decltype(AVFormatContext::io_open);

OpenBytes GetUsualOpen() {
    static const OpenBytes open = [] {
        AVFormatContext* any = avformat_alloc_context();
        const OpenBytes usual = any->io_open;
        avformat_free_context(any);
        return usual;
    }();
    return open;
}

int OpenPiece(AVFormatContext* reader, AVIOContext** bytes, const char* address, int flags, AVDictionary** options) {
    const int result = GetUsualOpen()(reader, bytes, address, flags, options);
    if (result < 0 || !BeginsList(**bytes)) {
        return result;
    }
    const std::string place = GetPlace(**bytes, address);
    const std::optional<std::string> list = ReadList(**bytes);
    const auto whole = list && IsOfPieces(*list) ? MakeAddressesWhole(*list, place) : std::nullopt;
    CloseBytes(*bytes);
    *bytes = whole ? OpenText(*whole) : nullptr;
    return whole ? 0 : AVERROR_INVALIDDATA;
}

int ClosePiece(AVFormatContext* /*reader*/, AVIOContext* bytes) { return CloseBytes(bytes); }

} // namespace

std::string FindAddress(const std::string& list, const std::string& place) {
    std::istringstream lines(list);
    for (std::string line; std::getline(lines, line);) {
        std::string link(engine::Trim(line));
        const std::size_t value = engine::ToLower(link.substr(0, 4)) == "file" ? link.find('=') : std::string::npos;
        link = value == std::string::npos ? link : std::string(engine::Trim(link.substr(value + 1)));
        const bool isAnotherLine = value == std::string::npos && list.starts_with("[playlist]");
        const std::size_t scheme = link.find("://");
        const bool isPage = scheme == std::string::npos || engine::ToLower(link.substr(0, 4)) == "http";
        if (!link.empty() && !isAnotherLine && isPage && link.find_first_of("#[ \t\"'<>") == std::string::npos) {
            return engine::ResolveLink(place, link);
        }
    }
    return "";
}

// --- The source ---

bool SoundSource::TryOpen() {
    Close();
    const AVIOInterruptCB interrupt = {&Patience::IsOver, &_patience};
    AVDictionary* options = nullptr;
    av_dict_set(&options, "protocol_whitelist", _request.isStream ? "http,https,tcp,tls" : "file", 0);
    if (_request.isStream && _request.isEndless) {
        av_dict_set(&options, "seekable", "0", 0); // nobody goes back in what is sent now
    }
    const int result = avio_open2(&_bytes, _address.c_str(), AVIO_FLAG_READ, &interrupt, &options);
    av_dict_free(&options);
    return result >= 0;
}

void SoundSource::Close() { CloseBytes(std::exchange(_bytes, nullptr)); }

std::string SoundSource::Open() {
    constexpr int mostLists = 4; // one may name the next
    _address = _request.address;
    for (int i = 0; i <= mostLists; ++i) {
        if (!TryOpen()) {
            return "The station can't be reached.";
        }
        const std::string path = engine::ToLower(_address.substr(0, _address.find_first_of("?#")));
        const bool isList = path.ends_with(".pls") || path.ends_with(".m3u") || path.ends_with(".m3u8");
        if (!_request.isStream || (!isList && !BeginsList(*_bytes))) {
            return "";
        }
        const std::string place = GetPlace(*_bytes, _address);
        const std::optional<std::string> list = ReadList(*_bytes);
        if (!list) {
            return "The list of the station is too long.";
        }
        if (IsOfPieces(*list)) {
            const std::optional<std::string> whole = MakeAddressesWhole(*list, place);
            Close();
            _bytes = OpenText(whole.value_or(""));
            _address = place;
            return "";
        }
        _address = FindAddress(*list, place);
        if (_address.empty()) {
            return "The list names no station.";
        }
    }
    return "The list leads to lists only.";
}

void SoundSource::Feed(AVFormatContext& reader) const {
    reader.interrupt_callback = {&Patience::IsOver, &_patience};
    reader.pb = _bytes;
    reader.io_open = &OpenPiece;
    reader.io_close2 = &ClosePiece;
}

} // namespace radio
