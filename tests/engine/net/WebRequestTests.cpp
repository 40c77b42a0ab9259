#include "engine/net/WebDownload.h"

#include "engine/core/Workers.h"
#include "tests/engine/net/LocalServer.h"

#include <gtest/gtest.h>

namespace engine {

TEST(WebRequest, TakesWhatFitsAndLeavesTheRest) {
    const LocalServer server([](httplib::Server& pages) {
        pages.Get("/small", Answer(200, "hello", "text/x-note"));
        pages.Get("/moved", [](const httplib::Request&, httplib::Response& r) { r.set_redirect("/small"); });
        pages.Get("/gone", Answer(404, "no"));
        pages.Get("/large", Answer(200, std::string(5000, 'x')));
        pages.Get("/endless", Drip());
        pages.Get("/circle", [](const httplib::Request&, httplib::Response& r) { r.set_redirect("/circle"); });
    });
    const EndlessHeaders endlessHeaders;
    struct Case {
        std::string address;
        int status;
        std::string body;
        std::string problem; // a part of it
    };
    const Case cases[] = {
        {server.GetAddress("/small?a=b#c"), 200, "hello", ""},
        {server.GetAddress("/moved"), 200, "hello", ""},
        {server.GetAddress("/gone"), 404, "", "answered 404"},
        {server.GetAddress("/large"), 0, "", "more than 1000 bytes"},
        {server.GetAddress("/endless"), 0, "", "took too long"},
        {server.GetAddress("/circle"), 0, "", "in a circle"},
        {endlessHeaders.GetAddress(), 0, "", "more than 1000 bytes"},
        {"http://127.0.0.1:1/", 0, "", "can't be reached"},
        {"file:///etc/passwd", 0, "", "no address"},
        {"http://127.0.0.1:99999999999/", 0, "", "no address"},
        {"", 0, "", "no address"},
    };
    for (const Case& c : cases) {
        const double patience = c.problem == "took too long" ? 0.2 : 20.0;
        const WebAnswer answer = WebRequest{.address = c.address, .longestTime = patience, .largestBody = 1000}.Fetch();
        EXPECT_EQ(answer.status, c.status) << c.address;
        EXPECT_EQ(answer.body, c.body) << c.address;
        EXPECT_EQ(answer.IsGood(), c.problem.empty()) << c.address << ": " << answer.problem;
        EXPECT_NE(answer.problem.find(c.problem), std::string::npos) << c.address << ": " << answer.problem;
    }
    const WebAnswer head = WebRequest{.address = server.GetAddress("/small"), .wantsBody = false}.Fetch();
    EXPECT_TRUE(head.IsGood() && head.body.empty());
    EXPECT_EQ(head.contentType, "text/x-note");
}

TEST(WebRequest, FindsWhereALinkLeads) {
    const std::string page = "http://a.example/list/first?x=/y";
    for (const auto& [link, place] : {std::pair("next", "http://a.example/list/next"),
                                      {"/top", "http://a.example/top"},
                                      {"./../../up", "http://a.example/up"},
                                      {"//b.example/c", "http://b.example/c"},
                                      {"https://d.example/", "https://d.example/"}}) {
        EXPECT_EQ(ResolveLink(page, link), place);
    }
    EXPECT_EQ(ResolveLink("http://a.example", "b"), "http://a.example/b");
}

TEST(WebDownload, IsWatchedWhileItComesAndEndsWithItsOwner) {
    std::atomic<bool> mayGoOn = false;
    std::atomic<bool> wasAsked = false;
    std::atomic<bool> wasLeft = false;
    const LocalServer server([&](httplib::Server& pages) {
        pages.Get("/file", [&](const httplib::Request&, httplib::Response& response) {
            response.set_content_provider(4, "text/plain",
                                          [&](std::size_t offset, std::size_t, httplib::DataSink& sink) {
                                              while (offset == 1 && !mayGoOn) {
                                                  std::this_thread::yield();
                                              }
                                              return sink.write(&"abcd"[offset], 1);
                                          });
        });
        pages.Get("/endless", [&](const httplib::Request&, httplib::Response& response) {
            response.set_content_provider(100, "text/plain", [&](std::size_t, std::size_t, httplib::DataSink& sink) {
                wasAsked = true;
                wasLeft = !sink.is_writable();
                return !wasLeft;
            });
        });
    });
    const WebDownload file({.address = server.GetAddress("/file")});
    while (file.GetReceived() == 0) {
        ASSERT_FALSE(file.IsDone());
    }
    EXPECT_EQ(file.GetShare(), 0.25f);
    mayGoOn = true;
    EXPECT_EQ(file.GetAnswer().body, "abcd");
    {
        const WebDownload left({.address = server.GetAddress("/endless"), .longestTime = 600.0});
        while (!wasAsked) {
            std::this_thread::yield();
        }
    }
    while (!wasLeft) { // else for ten minutes
        std::this_thread::yield();
    }
}

TEST(WebDownload, KeepsNoOtherWorkWaiting) {
    const int workers = GetWorkerCount();
    SetWorkerCount(1); // as on a small machine
    const LocalServer server([](httplib::Server& pages) { pages.Get("/hanging", Drip()); });
    const auto isDone = std::make_shared<std::promise<void>>();
    {
        const WebDownload hanging({.address = server.GetAddress("/hanging"), .longestTime = 600.0});
        RunInBackground([isDone] { isDone->set_value(); });
        EXPECT_EQ(isDone->get_future().wait_for(std::chrono::seconds(20)), std::future_status::ready);
    }
    SetWorkerCount(workers);
}

} // namespace engine
