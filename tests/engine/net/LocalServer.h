#pragma once
// A real server on this machine, for as long as it exists. What it answers is added before it starts:
//
//   LocalServer server([](httplib::Server& pages) { pages.Get("/gone", Answer(404)); });
//   Fetch(server.GetAddress("/gone"));

#include "engine/net/HttpLibrary.h"

#include <functional>
#include <string>
#include <thread>

struct LocalServer {
    explicit LocalServer(const std::function<void(httplib::Server&)>& addPages) {
        addPages(server);
        port = server.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) {
            std::this_thread::yield();
        }
    }
    ~LocalServer() {
        server.stop();
        thread.join();
    }
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;

    std::string GetAddress(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }

    httplib::Server server;
    int port = 0;
    std::thread thread;
};

inline httplib::Server::Handler Answer(int status, std::string body = {}, std::string type = "text/plain") {
    return [=](const httplib::Request&, httplib::Response& response) {
        response.status = status;
        response.set_content(body, type.c_str());
    };
}

// Sends a byte now and then, for ever.
inline httplib::Server::Handler Drip() {
    return [](const httplib::Request&, httplib::Response& response) {
        response.set_chunked_content_provider("text/plain", [](std::size_t, httplib::DataSink& sink) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            return sink.write("x", 1);
        });
    };
}
