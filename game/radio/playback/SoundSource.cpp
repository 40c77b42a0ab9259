/*
 * Opens the address of a station or a file, follows lists until one leads to sound, and lends the
 * result to the decoding library as a stream of bytes. What a station sends is wrapped in a Text,
 * which gives the bytes already looked at and then the rest of the connection, so that reading
 * ahead loses nothing. What the library opens by itself takes a similar way through OpenPiece and
 * ClosePiece. A single Patience is shared by all of these: the library asks it whether to go on,
 * and the wrapper counts Ogg bytes with it. Open comes first, then Feed, and the reader must be
 * gone before the source.
 */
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
#include <span>
#include <sstream>

namespace radio {

// --- Patience ---

static double GetWork() {
    // Processor time of the calling thread only, so waiting for a server costs nothing here. Two
    // values can be compared only when the same thread took them.
    timespec work{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &work);
    return static_cast<double>(work.tv_sec) + static_cast<double>(work.tv_nsec) * 1e-9;
}

void Patience::Renew(double seconds) {
    _lastSign = std::chrono::steady_clock::now();
    // With the mark at 2.0 and 0.1 seconds of sound, a thread now at 2.03 gets the mark 2.03:
    // unused time isn't saved up. At 2.3 the mark is 2.1, and 0.2 seconds stay owed. The endless
    // default moves the mark to now.
    _work = std::min(GetWork(), _work + seconds);
    _reads = 0;
    _bytes = 0;
    _comments = 0;
}

bool Patience::IsStopped() const { return _request.progress->isStopped || engine::IsEnding(); }

// The counts add up over calls until Renew, so each block must be handed in just once.
bool Patience::BearsOgg(std::span<const std::uint8_t> bytes) {
    constexpr std::size_t mostBytes = 1'000'000;
    constexpr int mostComments = 2000; // each has a '=', and so has sound in 256 bytes: some 1000 while it is opened
    std::uint8_t last = 0;
    for (const std::uint8_t byte : bytes) {
        // Only the first of a run counts: "a==b=" makes two.
        _comments += byte == '=' && last != '=' ? 1 : 0; // lengths of equal packets aren't
        last = byte;
    }
    _bytes += bytes.size();
    return _bytes < mostBytes && _comments < mostComments;
}

// A result other than 0 makes the library break off. Asking changes the count: the 501st question
// since the last Renew is the first to be refused for that reason.
int Patience::IsOver(void* patience) {
    constexpr int mostReads = 500; // of some kilobytes each; while it waits, ten a second
    constexpr double mostWork = 0.5;
    auto& self = *static_cast<Patience*>(patience);
    const std::chrono::duration<double> waited = std::chrono::steady_clock::now() - self._lastSign;
    return self.IsStopped() || ++self._reads > mostReads || GetWork() - self._work > mostWork ||
           waited.count() > self._request.longestWait;
}

namespace {

// --- A text, and what follows it, read as if they came from one place ---

struct Text {
    // Given out first. It must stay whole afterwards, as its first four bytes tell ReadText on
    // each call whether this is Ogg.
    std::string all;
    Patience& patience;
    // Belongs to this text, and is closed with it by CloseBytes. Null when the text is all there
    // is, as with a list.
    AVIOContext* rest = nullptr; // from where it stands now
    std::int64_t restStart = 0;
    // The place in both parts together, so it grows beyond the length of `all`.
    std::int64_t read = 0;
    // The latest eight bytes as they came, the newest lowest. Kept between reads, so that a header
    // cut in two by a read is still found.
    std::uint64_t last = 0; // bytes
};

// Of AAC, which begins anywhere in a piece for whoever tunes in, and so of all that isn't Ogg: the library then takes
// ID3 tags for damage, and skips them. Sound looks like one every few billion bytes.
void HideTags(std::span<std::uint8_t> bytes, std::uint64_t& last) {
    constexpr std::uint64_t id3 = 'I' << 16 | 'D' << 8 | '3';
    constexpr std::uint64_t newest = 4;
    for (std::uint8_t& byte : bytes) { // version, revision, flags, and a length of seven bits a byte follow
        // At the ninth byte of a header, `last` holds the eight before it: "ID3" in the top 24
        // bits, then version, revision, flags and two bytes of the length. With this byte, three
        // of the four length bytes are known to have a clear top bit.
        const bool isLength = (last & 0x8080) == 0 && byte < 0x80;
        const bool beginsTag = last >> 40 == id3 && (last >> 32 & 0xFF) <= newest && isLength;
        last = last << 8 | byte;
        // No byte of such a length may have its top bit set, so 0xFF makes the header invalid. It
        // is changed after `last` has taken the true value.
        byte = beginsTag ? 0xFF : byte;
    }
}

// One call gives bytes from the text or from the rest, not from both, so a read that reaches the
// border comes back short; the library asks again.
int ReadText(void* opaque, std::uint8_t* buffer, int size) {
    auto& text = *static_cast<Text*>(opaque);
    // Below zero once the rest is being read; the clamp makes that 0.
    const std::int64_t left = std::ssize(text.all) - text.read;
    int count = static_cast<int>(std::clamp<std::int64_t>(left, 0, size));
    if (count > 0) {
        std::memcpy(buffer, text.all.data() + text.read, static_cast<std::size_t>(count));
    } else {
        count = text.rest ? avio_read_partial(text.rest, buffer, size) : 0;
    }
    text.read += std::max(count, 0);
    const std::span bytes(buffer, static_cast<std::size_t>(std::max(count, 0)));
    if (!text.all.starts_with("OggS")) {
        HideTags(bytes, text.last);
    } else if (!text.patience.BearsOgg(bytes)) {
        // The bytes have arrived, but to the library the stream ends here.
        return AVERROR_EOF;
    }
    // The library doesn't accept 0 as an end, so it gets the code for one. Errors of the rest pass
    // through as they are.
    return count != 0 ? count : AVERROR_EOF;
}

std::int64_t SeekInText(void* opaque, std::int64_t place, int whence) {
    auto& text = *static_cast<Text*>(opaque);
    // What to add to a place in the whole to get the place in the rest. With 1000 bytes of tags
    // skipped and 10 bytes held, the rest starts at 1010 and the shift is 1000: place 500 is 1500
    // there, and a size of 5000 is told as 4000.
    const std::int64_t shift = text.restStart - std::ssize(text.all);
    if (whence == AVSEEK_SIZE) {
        const std::int64_t size = avio_size(text.rest);
        return size < 0 ? size : size - shift;
    }
    if (whence != SEEK_SET) {
        return AVERROR(EINVAL);
    }
    // A place within the held text, such as 4, puts the rest back to its start at 1010; ReadText
    // then gives the remaining 6 held bytes and goes on there without a gap.
    const std::int64_t result = avio_seek(text.rest, std::max(place + shift, text.restStart), SEEK_SET);
    text.read = result < 0 ? text.read : place;
    return result < 0 ? result : place;
}

// Takes over `rest`, and counts from where it stands. Whatever goes into `all` must therefore have
// been read from it before.
AVIOContext* OpenText(std::string all, Patience& patience, AVIOContext* rest = nullptr) {
    constexpr int bufferSize = 4096;
    auto* buffer = static_cast<unsigned char*>(av_malloc(bufferSize));
    auto* text = new Text{std::move(all), patience, rest, rest ? avio_tell(rest) : 0};
    const bool canSeek = rest && (rest->seekable & AVIO_SEEKABLE_NORMAL) != 0;
    return avio_alloc_context(buffer, bufferSize, 0, text, &ReadText, nullptr, canSeek ? &SeekInText : nullptr);
}

int CloseBytes(AVIOContext* bytes) {
    // The read function tells a wrapper from a connection of the library. avio_close would take
    // the Text of a wrapper for its own data; on null it does nothing.
    if (!bytes || bytes->read_packet != &ReadText) {
        return avio_close(bytes);
    }
    const auto* text = static_cast<Text*>(bytes->opaque);
    avio_close(text->rest);
    delete text;
    // Taken from the context, as the library may have put another buffer in place of the first.
    // Freeing the context doesn't free it.
    av_freep(&bytes->buffer);
    avio_context_free(&bytes);
    return 0;
}

// --- Tags ---

std::string ReadBytes(AVIOContext& bytes, int size) {
    // Shorter than asked for when the stream ends, and empty on an error.
    std::string text(static_cast<std::size_t>(size), '\0');
    const int count = avio_read(&bytes, reinterpret_cast<unsigned char*>(text.data()), size);
    text.resize(static_cast<std::size_t>(std::max(count, 0)));
    return text;
}

// A stranger may send any amount of them. Returns what of the sound was read on the way.
std::string SkipTags(AVIOContext& bytes) {
    // What is returned has already left `bytes`, so it must be put in front of what follows, as
    // OpenText does.
    constexpr int id3Header = 10;
    constexpr int flacHeader = 4 + 4 + 34; // with the block that describes the sound; comments and pictures follow it
    std::string start = ReadBytes(bytes, id3Header);
    while (start.size() == id3Header && start.starts_with("ID3")) {
        // A length has seven bits a byte, the highest first: 0, 0, 2, 1 is 2 * 128 + 1 = 257 bytes
        // after the header. Several tags may stand in a row, hence the loop.
        const auto getSeven = [&start](std::size_t i) { return static_cast<std::int64_t>(start[i] & 0x7F); };
        avio_skip(&bytes, getSeven(6) << 21 | getSeven(7) << 14 | getSeven(8) << 7 | getSeven(9));
        start = ReadBytes(bytes, id3Header);
    }
    if (!start.starts_with("fLaC")) {
        return start;
    }
    start += ReadBytes(bytes, flacHeader - id3Header);
    if (start.size() < flacHeader) {
        return start;
    }
    constexpr std::uint8_t lastBlock = 0x80;
    // The fifth byte begins the header of the first block, and its top bit says that no other
    // follows. The check for the end is needed because a stream that has run out reads as zeros,
    // which never look like a last block.
    for (bool isOver = (start[4] & lastBlock) != 0; !isOver && !avio_feof(&bytes);) {
        const unsigned int block = avio_rb32(&bytes);
        // The top byte holds that mark and the kind of block, the lower three its length.
        isOver = block >> 24 >= lastBlock;
        avio_skip(&bytes, block & 0xFFFFFF);
    }
    // The describing block is of kind 0, so this byte now says that it is the last one, and the
    // decoder expects sound right after it.
    start[4] = static_cast<char>(lastBlock);
    return start;
}

// --- Lists ---

bool BeginsList(AVIOContext& bytes) {
    constexpr std::string_view marks[] = {"#EXTM3U", "[playlist]"};
    // Must be called before anything else is read, as it goes back to 0. Ten bytes are the length
    // of the longer mark.
    const std::string start = ReadBytes(bytes, 10);
    avio_seek(&bytes, 0, SEEK_SET); // they are still held
    return std::ranges::any_of(marks, [&](std::string_view mark) { return start.starts_with(mark); });
}

// Nothing when it is longer than any that a station needs.
std::optional<std::string> ReadList(AVIOContext& bytes) {
    constexpr int longest = 100'000;
    // One byte more than allowed, to tell a list of just the longest size from one that goes on.
    std::string text = ReadBytes(bytes, longest + 1);
    return text.size() <= longest ? std::optional(std::move(text)) : std::nullopt;
}

// It names pieces of sound that follow each other, and no other lists.
bool IsOfPieces(const std::string& list) {
    // A simple list of stations may have "#EXTINF" too, so the second mark is needed to know one
    // of pieces.
    return list.find("#EXTINF") != std::string::npos && list.find("#EXT-X-TARGETDURATION") != std::string::npos &&
           list.find("#EXT-X-STREAM-INF") == std::string::npos && list.find("#EXT-X-MEDIA:") == std::string::npos;
}

// With whole addresses, as nobody knows any more where it stood. Nothing when that makes it too long.
std::optional<std::string> MakeAddressesWhole(const std::string& list, const std::string& place) {
    constexpr std::size_t longest = 500'000;
    constexpr std::string_view link = "URI=\"";
    std::istringstream lines(list);
    std::string whole;
    // The length is checked between lines, so the text may pass the limit by one line; it is then
    // refused below.
    for (std::string line; std::getline(lines, line) && whole.size() <= longest;) {
        const std::size_t start = line.find(link);
        const std::size_t end = start == std::string::npos ? start : line.find('"', start + link.size());
        if (!engine::IsBlank(line) && !line.starts_with('#')) {
            line = engine::ResolveLink(place, std::string(engine::Trim(line)));
        } else if (end != std::string::npos) {
            // In a line such as #EXT-X-KEY:METHOD=AES-128,URI="k.bin" only k.bin is replaced, and
            // the quotes stay.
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

// The library's own way to open an address, taken from a context made just for that. It is kept,
// so this happens once.
OpenBytes GetUsualOpen() {
    static const OpenBytes open = [] {
        AVFormatContext* any = avformat_alloc_context();
        const OpenBytes usual = any->io_open;
        avformat_free_context(any);
        return usual;
    }();
    return open;
}

// Relies on Feed having set the Patience as the data of the interrupt callback. Sound is wrapped
// without its tags. A list gets through only if it names pieces and stays short enough with whole
// addresses; otherwise the library gets null and an error.
int OpenPiece(AVFormatContext* reader, AVIOContext** bytes, const char* address, int flags, AVDictionary** options) {
    auto& patience = *static_cast<Patience*>(reader->interrupt_callback.opaque);
    const int result = GetUsualOpen()(reader, bytes, address, flags, options);
    if (result < 0) {
        return result;
    }
    if (!BeginsList(**bytes)) {
        *bytes = OpenText(SkipTags(**bytes), patience, *bytes);
        return result;
    }
    // Asked of the open connection, so before it is closed below.
    const std::string place = GetPlace(**bytes, address);
    const std::optional<std::string> list = ReadList(**bytes);
    const auto whole = list && IsOfPieces(*list) ? MakeAddressesWhole(*list, place) : std::nullopt;
    CloseBytes(*bytes);
    *bytes = whole ? OpenText(*whole, patience) : nullptr;
    return whole ? 0 : AVERROR_INVALIDDATA;
}

int ClosePiece(AVFormatContext* /*reader*/, AVIOContext* bytes) { return CloseBytes(bytes); }

} // namespace

std::string FindAddress(const std::string& list, const std::string& place) {
    std::istringstream lines(list);
    for (std::string line; std::getline(lines, line);) {
        std::string link(engine::Trim(line));
        // "File1=live.mp3" gives "live.mp3". A line "file.mp3" also begins with the word, but has
        // no '=', and so stays an address itself.
        const std::size_t value = engine::ToLower(link.substr(0, 4)) == "file" ? link.find('=') : std::string::npos;
        link = value == std::string::npos ? link : std::string(engine::Trim(link.substr(value + 1)));
        // In a .pls list only the File lines count: "Title1=One" is passed over.
        const bool isAnotherLine = value == std::string::npos && list.starts_with("[playlist]");
        const std::size_t scheme = link.find("://");
        const bool isPage = scheme == std::string::npos || engine::ToLower(link.substr(0, 4)) == "http";
        // Comments, section heads and lines of a web page contain one of these characters, and are
        // skipped. An address without a scheme is taken as relative to `place`.
        if (!link.empty() && !isAnotherLine && isPage && link.find_first_of("#[ \t\"'<>") == std::string::npos) {
            return engine::ResolveLink(place, link);
        }
    }
    return "";
}

// --- The source ---

bool SoundSource::TryOpen() {
    // The list that led here is still open until now.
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

// The pointer is emptied first, so closing twice, as before a new attempt and in the destructor,
// does no harm.
void SoundSource::Close() { CloseBytes(std::exchange(_bytes, nullptr)); }

std::string SoundSource::Open() {
    constexpr int mostLists = 4; // one may name the next
    _address = _request.address;
    // Five openings at most: four lists can be followed, and what the last of them names must be
    // sound.
    for (int i = 0; i <= mostLists; ++i) {
        if (!TryOpen()) {
            return "The station can't be reached.";
        }
        // Without the query, so that "Live.M3U8?x=1" is known as a list. Lists with other names
        // are found by how they begin.
        const std::string path = engine::ToLower(_address.substr(0, _address.find_first_of("?#")));
        const bool isList = path.ends_with(".pls") || path.ends_with(".m3u") || path.ends_with(".m3u8");
        // A file of the player isn't wrapped: the library reads it directly, with its tags.
        if (!_request.isStream) {
            return "";
        }
        if (!isList && !BeginsList(*_bytes)) {
            _bytes = OpenText(SkipTags(*_bytes), _patience, _bytes);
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
            // A list that grew too long becomes an empty text, which ends at the first read, so it
            // is the library that fails to open it.
            _bytes = OpenText(whole.value_or(""), _patience);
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

std::string SoundSource::GetNote(const char* name) const {
    // Notes belong to the connection, and a wrapper has none of its own, so the one beneath it is
    // asked. A list of pieces has no connection any more, and gives nothing.
    const bool isWrapped = _bytes && _bytes->read_packet == &ReadText;
    AVIOContext* server = isWrapped ? static_cast<Text*>(_bytes->opaque)->rest : _bytes;
    std::uint8_t* note = nullptr;
    if (!server || av_opt_get(server, name, AV_OPT_SEARCH_CHILDREN, &note) < 0 || !note) {
        return "";
    }
    // The library made this copy for the caller, who has to free it.
    std::string text(reinterpret_cast<const char*>(note));
    av_free(note);
    return text;
}

void SoundSource::Feed(AVFormatContext& reader) const {
    reader.interrupt_callback = {&Patience::IsOver, &_patience};
    // Only lent: when this is set before opening, the library leaves it to its owner to close.
    reader.pb = _bytes;
    reader.io_open = &OpenPiece;
    reader.io_close2 = &ClosePiece;
}

} // namespace radio
