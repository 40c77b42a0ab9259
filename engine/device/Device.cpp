#include "engine/device/Device.h"

#include "engine/core/Crypto.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Program.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <fstream>
#include <ifaddrs.h>
#include <net/if.h>
#include <optional>
#include <sys/sysinfo.h>
#include <sys/utsname.h>
#include <thread>
#include <unistd.h>

namespace engine {

namespace {

constexpr const char* unknownGraphics = "none"; // until a window opens
constexpr int unknownGraphicsMemory = 3072;     // megabytes, of a card that is neither weak nor strong

bool isFactsRead = false;
bool isOverridden = false;
DeviceFacts facts;
std::optional<bool> chosenOnline;
std::string clipboardWithoutWindow;

std::string ReadFirstLine(const char* path) {
    std::string line;
    std::getline(std::ifstream(path), line);
    return std::string(Trim(line));
}

// The value of a line like "model name : ..." or PRETTY_NAME="..."
std::string FindValue(const char* path, std::string_view name, char separator) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        const std::size_t end = line.find(separator);
        if (end != std::string::npos && Trim(std::string_view(line).substr(0, end)) == name) {
            return ReplaceAll(std::string(Trim(std::string_view(line).substr(end + 1))), "\"", "");
        }
    }
    return {};
}

DeviceFacts ReadFacts() {
    DeviceFacts read;
    read.isHandheld = false;
    utsname kernel{};
    uname(&kernel);
    struct sysinfo memory{};
    sysinfo(&memory);
    read.model = ReadFirstLine("/sys/class/dmi/id/product_name");
    read.name = ReadFirstLine("/proc/sys/kernel/hostname");
    read.system = FindValue("/etc/os-release", "PRETTY_NAME", '=') + " (" + kernel.sysname + " " + kernel.release + ")";
    read.processor = FindValue("/proc/cpuinfo", "model name", ':');
    read.processorCount = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
    read.memoryMegabytes = static_cast<int>(memory.totalram * memory.mem_unit >> 20);
    read.graphicsName = unknownGraphics;
    read.graphicsMemoryMegabytes = unknownGraphicsMemory;
    return read;
}

bool IsSoftwareRenderer(std::string_view name) {
    const std::string lower = ToLower(name);
    return lower.find("llvmpipe") != std::string::npos || lower.find("softpipe") != std::string::npos ||
           lower.find("swrast") != std::string::npos || lower.find("software") != std::string::npos;
}

int ReadGraphicsMemory() {
    int kilobytes = 0;
    if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info")) {
        glGetIntegerv(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX, &kilobytes);
    } else if (epoxy_has_gl_extension("GL_ATI_meminfo")) {
        int free[4] = {};
        glGetIntegerv(GL_TEXTURE_FREE_MEMORY_ATI, free);
        kilobytes = free[0];
    }
    // Most others share the machine's own memory, as the processor does where it draws.
    return std::max(kilobytes / 1024, std::min(facts.memoryMegabytes / 4, 2048));
}

// The same for this user as long as the system isn't installed anew.
std::string MakeIdFromMachine() {
    const std::string machine = ReadFirstLine("/etc/machine-id");
    if (machine.empty()) {
        return NewGuid();
    }
    const std::string source = machine + "/busgame/" + std::to_string(getuid());
    return ToHex(Crypto::Sha256(source).substr(0, 16));
}

// Either of those above. With a damaged one this would seem to be another device.
bool IsId(std::string_view text) {
    return text.size() >= 32 && text.find_first_not_of("0123456789abcdef-") == std::string_view::npos;
}

} // namespace

const DeviceFacts& Device::Get() {
    if (!isFactsRead) {
        isFactsRead = true;
        facts = ReadFacts();
    }
    return facts;
}

void Device::Override(DeviceFacts newFacts) {
    isFactsRead = true;
    isOverridden = true;
    facts = std::move(newFacts);
}

void Device::OverrideFromFile(const std::filesystem::path& path) {
    const std::optional<std::string> text = Files::Read(path);
    if (!text) {
        throw std::invalid_argument("The device file " + path.string() + " can't be read.");
    }
    DeviceFacts changed = Get();
    Json json;
    std::string error;
    if (!Json::TryParse(*text, json, error) || !FromJson(json, changed, error)) {
        throw std::invalid_argument(path.string() + ": " + error);
    }
    Override(std::move(changed));
}

void Device::ReadGraphics() {
    Get();
    if (isOverridden) {
        return;
    }
    facts.graphicsName = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    facts.graphicsApi = epoxy_is_desktop_gl() ? "OpenGL " : "";
    facts.graphicsApi += reinterpret_cast<const char*>(glGetString(GL_VERSION));
    facts.graphicsMemoryMegabytes = ReadGraphicsMemory();
    SDL_DisplayMode mode{};
    if (SDL_GetCurrentDisplayMode(0, &mode) == 0 && mode.refresh_rate > 0) {
        facts.refreshRate = mode.refresh_rate;
    }
    float dotsPerInch = 0.0f;
    if (SDL_GetDisplayDPI(0, &dotsPerInch, nullptr, nullptr) == 0 && dotsPerInch > 0.0f) {
        facts.dotsPerInch = dotsPerInch;
    }
}

bool Device::HasGraphicsCard() {
    return Get().graphicsName != unknownGraphics && !IsSoftwareRenderer(Get().graphicsName);
}

std::string Device::GetUniqueId() {
    static const std::string id = [] {
        const std::filesystem::path file = Files::GetConfigFolder() / "device-id";
        if (const std::optional<std::string> known = Files::Read(file); known && IsId(Trim(*known))) {
            return std::string(Trim(*known));
        }
        const std::string made = MakeIdFromMachine();
        std::string error;
        if (!Files::WriteSafely(file, made + "\n", error)) {
            Log::Error("The id of this device can't be kept, and may be another one next time: " + error);
        }
        return made;
    }();
    return id;
}

bool Device::IsOnline() {
    if (chosenOnline) {
        return *chosenOnline;
    }
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) {
        return false;
    }
    bool isOnline = false;
    for (const ifaddrs* address = all; address; address = address->ifa_next) {
        const bool isUp = (address->ifa_flags & IFF_RUNNING) && !(address->ifa_flags & IFF_LOOPBACK);
        const int family = address->ifa_addr ? address->ifa_addr->sa_family : AF_UNSPEC;
        isOnline |= isUp && (family == AF_INET || family == AF_INET6);
    }
    freeifaddrs(all);
    return isOnline;
}

void Device::SetOnline(bool online) { chosenOnline = online; }

bool Device::OpenLink(const std::string& address) {
    const std::string lower = ToLower(address);
    if (!lower.starts_with("https://") && !lower.starts_with("http://") && !lower.starts_with("mailto:")) {
        Log::Warning("Not opened, as it is no address of a page or a person: " + address);
        return false;
    }
    return StartProgram({"xdg-open", address});
}

bool Device::OpenFile(const std::filesystem::path& file) {
    return StartProgram({"xdg-open", std::filesystem::absolute(file).string()});
}

std::string Device::GetClipboardText() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) {
        return clipboardWithoutWindow;
    }
    char* text = SDL_GetClipboardText();
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Device::SetClipboardText(const std::string& text) {
    clipboardWithoutWindow = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) {
        SDL_SetClipboardText(text.c_str());
    }
}

} // namespace engine
