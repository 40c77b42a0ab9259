#pragma once
// SoundSource: what a station sends, or a file, for the library that decodes it. Lists of addresses are followed here,
// and only a short one that names pieces of sound gets that far. Whatever a server does, little of it is kept, and
// nobody waits for it for long. Tags and pictures before the sound of a stranger are left out.

#include <chrono>
#include <cstdint>
#include <limits>
#include <span>
#include <string>

struct AVFormatContext;
struct AVIOContext;

namespace radio {

struct StreamRequest;

// With a station that says nothing for too long, or makes more work than its sound is worth. It is over at once when
// nobody wants to hear it any more. Belongs to the thread that decodes.
class Patience {
public:
    explicit Patience(const StreamRequest& request) : _request(request) { Renew(); }

    // There was a sound of so many seconds, which may have made as much work; without them all is forgiven.
    void Renew(double seconds = std::numeric_limits<double>::infinity());
    bool IsStopped() const;
    // Of an Ogg stream: false once it has sent more since the last sound than any station needs. The library compares
    // each of its comments with all others.
    bool BearsOgg(std::span<const std::uint8_t> bytes);
    static int IsOver(void* patience); // as the library asks it, before each piece that it reads

private:
    const StreamRequest& _request;
    std::chrono::steady_clock::time_point _lastSign;
    double _work = 0.0;     // of this thread, in seconds, that the sound so far was worth
    int _reads = 0;         // since then, as what follows
    std::size_t _bytes = 0; // of Ogg
    int _comments = 0;
};

class SoundSource {
public:
    SoundSource(const StreamRequest& request, Patience& patience) : _request(request), _patience(patience) {}
    ~SoundSource() { Close(); }
    SoundSource(const SoundSource&) = delete;
    SoundSource& operator=(const SoundSource&) = delete;

    // The sentence that says what went wrong; nothing when it is open.
    std::string Open();
    // Hands it over for reading, and sees to what the library opens itself. It must go before this source does.
    void Feed(AVFormatContext& reader) const;
    const std::string& GetAddress() const { return _address; } // where lists and forwards have led
    // What the server has said of the station, and says of its songs, by name: "icy_metadata_headers". Often nothing.
    std::string GetNote(const char* name) const;

private:
    bool TryOpen();
    void Close();

    const StreamRequest& _request;
    Patience& _patience;
    std::string _address;
    AVIOContext* _bytes = nullptr;
};

// Of a .pls or .m3u list that stands at `place`, the first address of a page; none in others.
std::string FindAddress(const std::string& list, const std::string& place);

} // namespace radio
