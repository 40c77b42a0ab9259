#pragma once
// Device: facts about the machine that the game runs on. Each can be overridden from the command line (--device FILE)
// or by a test, so that every path can be tried on one machine.

#include "engine/core/Event.h"
#include "engine/core/Fields.h"

#include <filesystem>
#include <string>

namespace engine {

struct DeviceFacts {
    bool isHandheld = true; // never so for the machine that it runs on: phones are tried out with other facts
    std::string model;
    std::string name; // given by its owner
    std::string system;
    std::string processor;
    int processorCount = 1;
    int memoryMegabytes = 0;
    std::string graphicsName;
    std::string graphicsApi;
    int graphicsMemoryMegabytes = 0; // with the share of the machine's own that a card may take
    int shaderLevel = 45;
    bool hasComputeShaders = true;
    bool hasInstancing = true;
    float dotsPerInch = 160.0f;
    int refreshRate = 60;
    bool isDebugBuild = false;

    RECORD(DeviceFacts, isHandheld, model, name, system, processor, processorCount, memoryMegabytes, graphicsName,
           graphicsApi, graphicsMemoryMegabytes, shaderLevel, hasComputeShaders, hasInstancing, dotsPerInch,
           refreshRate, isDebugBuild)
};

class Device {
public:
    // What is known of the graphics card comes with the window.
    static const DeviceFacts& Get();
    static void Override(DeviceFacts facts);
    // Overrides those facts that a JSON file has. Throws std::invalid_argument with one sentence when it makes no
    // sense.
    static void OverrideFromFile(const std::filesystem::path& path);

    // Without one the processor draws. None is known before a window opens.
    static bool HasGraphicsCard();

    // Stays the same for this player on this machine: kept outside the save folder.
    static std::string GetUniqueId();

    static bool IsOnline();
    static void SetOnline(bool online); // for tests

    // Opens an address outside the game; false when there is nothing to open it with. Never goes through a shell.
    static bool OpenLink(const std::string& address);
    // The same for a file that the game has written, as a picture to share.
    static bool OpenFile(const std::filesystem::path& file);

    static std::string GetClipboardText();
    static void SetClipboardText(const std::string& text);

    // The system runs out of memory: what can be made again should go.
    static inline Event<> OnLowMemory;

private:
    friend class Window;

    static void ReadGraphics();
};

} // namespace engine
