#include "engine/render/Stills.h"

#include "engine/core/Console.h"
#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/core/Guarded.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"

#include <cstdio>
#include <stdexcept>
#include <utility>
#include <vector>

namespace engine {

namespace {

constexpr int smoothing = 2;

struct AskedPicture {
    std::string file;
    int width;
    int height;
    int supersampling;
};

std::vector<AskedPicture> asked;

std::string AskForPicture(const std::vector<std::string>& arguments) {
    const Vector2 screen = Window::GetSize();
    int width = static_cast<int>(screen.x);
    int height = static_cast<int>(screen.y);
    int supersampling = smoothing;
    const bool isGood = !arguments.empty() && arguments.size() <= 3 &&
                        (arguments.size() < 2 || std::sscanf(arguments[1].c_str(), "%dx%d", &width, &height) == 2) &&
                        (arguments.size() < 3 || std::sscanf(arguments[2].c_str(), "%d", &supersampling) == 1) &&
                        width >= 16 && height >= 16 && width <= 8192 && height <= 8192 && supersampling >= 1 &&
                        supersampling <= 4;
    if (!isGood) {
        throw std::invalid_argument("needs a file, and may have a size like 1280x720 and a smoothing of 1 to 4");
    }
    asked.push_back({arguments[0], width, height, supersampling});
    return "";
}

std::string PrintCounters(const std::vector<std::string>&) {
    const RenderCounters& counters = Renderer::GetCounters();
    char text[512];
    std::snprintf(text, sizeof text,
                  "draws %d, for shadows %d, instances %d, triangles %d, changes of material %d, textures %zu MB, "
                  "meshes %zu MB, prepared in %.2f ms",
                  counters.draws, counters.shadowDraws, counters.instances, counters.triangles,
                  counters.materialChanges, counters.textureMemory >> 20, counters.meshMemory >> 20,
                  counters.prepareMilliseconds);
    return text;
}

} // namespace

void Stills::AddConsoleCommands() {
    Console::Add("picture", "FILE.png [WIDTHxHEIGHT] [SMOOTH]: saves what the player sees", AskForPicture);
    Console::Add("render.counters", "what the last picture took", PrintCounters);
}

void Stills::TakeAsked() {
    for (const AskedPicture& picture : std::exchange(asked, {})) {
        Guarded("a picture", [&] {
            if (Renderer::TakePicture(picture.width, picture.height, picture.supersampling).SavePng(picture.file)) {
                Log::Info("Saved as " + picture.file);
            } else {
                Log::Error("picture: \"" + picture.file + "\" can't be written");
            }
        });
    }
}

void Stills::SaveWhenAsked() {
    if (!Input::WasKeyPressed(Key::F12)) {
        return;
    }
    const Vector2 size = Window::GetSize();
    const std::string time = ReplaceAll(WallClock::GetNow().ToIsoText().substr(0, 19), ":", "-");
    const std::filesystem::path file = Files::GetDataFolder() / "pictures" / (time + ".png");
    if (Renderer::TakePicture(static_cast<int>(size.x), static_cast<int>(size.y), smoothing).SavePng(file)) {
        Log::Info("Saved as " + file.string());
    }
}

} // namespace engine
