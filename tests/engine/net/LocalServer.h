#pragma once
// A real server on this machine, for as long as it exists. What it answers is added before it starts:
//
//   LocalServer server([](httplib::Server& pages) { pages.Get("/gone", Answer(404)); });
//   Fetch(server.GetAddress("/gone"));

#include "engine/net/HttpLibrary.h"

#include <arpa/inet.h>
#include <atomic>
#include <functional>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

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

// Begins an answer and never comes to an end with its headers, whoever asks for what.
struct EndlessHeaders {
    EndlessHeaders() {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof(place);
        bind(door, reinterpret_cast<sockaddr*>(&place), size);
        listen(door, 5);
        getsockname(door, reinterpret_cast<sockaddr*>(&place), &size);
        port = ntohs(place.sin_port);
        thread = std::thread([this] {
            while ((guest = accept(door, nullptr, nullptr)) >= 0) {
                std::string text = "HTTP/1.1 200 OK\r\n";
                for (int i = 0; send(guest, text.data(), text.size(), MSG_NOSIGNAL) > 0; ++i) {
                    text = "Set-Cookie: a" + std::to_string(i) + "=" + std::string(1000, 'x') + "\r\n";
                }
                close(guest.exchange(-1));
            }
        });
    }
    ~EndlessHeaders() {
        shutdown(door, SHUT_RDWR);
        shutdown(guest, SHUT_RDWR); // one who left too early may keep the thread waiting for minutes
        thread.join();
        close(door);
    }
    EndlessHeaders(const EndlessHeaders&) = delete;
    EndlessHeaders& operator=(const EndlessHeaders&) = delete;

    std::string GetAddress() const { return "http://127.0.0.1:" + std::to_string(port) + "/"; }

    int door = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::atomic<int> guest = -1;
    int port = 0;
    std::thread thread;
};
