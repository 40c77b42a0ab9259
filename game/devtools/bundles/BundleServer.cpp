/*
 * Serves the files of one folder over HTTP, on a thread that lives as long as the component.
 * Running's constructor binds a port, publishes the address and returns once the server listens;
 * its destructor stops the server and waits for the thread. The handlers read the folder anew at
 * each request, so no restart is needed after a change.
 */
#include "game/devtools/bundles/BundleServer.h"

#include "engine/core/Files.h"
#include "engine/net/HttpLibrary.h"
#include "game/devtools/bundles/AssetList.h"
#include "game/devtools/bundles/BundleRecords.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <stdexcept>
#include <thread>

using engine::Files;

namespace devtools {

COMPONENT_CODE(BundleServer)

static std::filesystem::path GetFolder() { return Files::GetContentFolder() / "Bundles" / "Served"; }

struct BundleServer::Running {
    Running() {
        server.new_task_queue = [] { return new httplib::ThreadPool(2); }; // of its owner, as the library wants it
        // The pattern takes only letters and digits as a name, so neither a slash nor a dot from
        // the request gets into the path.
        server.Get("/assetbundles/([A-Za-z0-9]+).assetBundles",
                   [](const httplib::Request& request, httplib::Response& response) {
                       const auto text = Files::Read(GetFolder() / (request.matches[1].str() + ".bundle"));
                       text ? SendSlowly(BundleRecords::Pack(*text), response) : void(response.status = 404);
                   });
        server.Get(listPath, [](const httplib::Request&, httplib::Response& response) {
            response.set_content(Serialize(ListFiles()), "application/xml");
        });
        const int port = server.bind_to_any_port("127.0.0.1");
        if (port <= 0) {
            throw std::runtime_error("This machine has no port left for a server of bundles.");
        }
        // Set before the thread starts, because ListFiles reads it there to build the links.
        address = "http://127.0.0.1:" + std::to_string(port);
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) { // it can't be stopped before
            std::this_thread::yield();
        }
    }
    ~Running() {
        // stop() makes listen_after_bind return; without it join() would wait for ever, and a
        // std::thread destroyed without join() ends the program.
        server.stop();
        thread.join();
    }
    Running(const Running&) = delete;
    Running& operator=(const Running&) = delete;

    // A bundle is so small that nobody would see it come.
    static void SendSlowly(std::string file, httplib::Response& response) {
        static constexpr std::size_t pieces = 40;
        static constexpr std::chrono::milliseconds pause(40);
        const std::size_t size = file.size();
        // The library calls this after the handler has returned, so the lambda must own the file.
        const auto send = [file = std::move(file)](std::size_t offset, std::size_t length, httplib::DataSink& sink) {
            std::this_thread::sleep_for(pause);
            // For 400,000 bytes a piece is 10,001 bytes, which makes 40 pieces and at least 1.6
            // seconds. The + 1 keeps a piece from being empty when the file has fewer than 40
            // bytes.
            return sink.write(file.data() + offset, std::min(length, file.size() / pieces + 1));
        };
        response.set_content_provider(size, "application/octet-stream", send);
    }

    static std::vector<AssetType> ListFiles() {
        std::vector<AssetType> list;
        // With an error code, a missing folder gives an empty list instead of an exception.
        std::error_code missing;
        for (const auto& file : std::filesystem::directory_iterator(GetFolder(), missing)) {
            const std::string name = file.path().stem().string();
            list.push_back({.link = address + "/assetbundles/" + name + ".assetBundles", .version = 1, .label = name});
        }
        // A directory is read in no particular order, and clients ask by place in the list, so the
        // order has to be stable.
        std::ranges::sort(list, {}, &AssetType::label);
        return list;
    }

    httplib::Server server;
    std::thread thread;
};

void BundleServer::WhenCreated() { _running = std::make_shared<Running>(); }

void BundleServer::WhenDestroyed() {
    // Stops the thread first: no handler can be reading the address while it is cleared.
    _running.reset();
    address.clear();
}

} // namespace devtools
