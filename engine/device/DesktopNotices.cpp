#include "engine/device/DesktopNotices.h"

#include "engine/core/Text.h"
#include "engine/device/Program.h"

#include <dbus/dbus.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <memory>
#include <mutex>
#include <set>
#include <thread>

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;

constexpr int answerTime = 1000; // milliseconds
constexpr const char* sender = "Bus Game";
constexpr const char* timerName = "busgame-notice-";

// Where the player's session listens. The library would otherwise start a bus of its own, which no desktop hears.
std::string FindBus() {
    if (const char* address = std::getenv("DBUS_SESSION_BUS_ADDRESS")) {
        return address;
    }
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    const std::string socket = folder ? std::string(folder) + "/bus" : "";
    std::error_code error;
    return std::filesystem::exists(socket, error) ? "unix:path=" + socket : "";
}

// Some desktops read markup in a notice's text.
std::string EscapeMarkup(const std::string& text) {
    std::string escaped;
    for (const char c : text) {
        escaped += c == '&' ? "&amp;" : c == '<' ? "&lt;" : c == '>' ? "&gt;" : std::string(1, c);
    }
    return escaped;
}

struct CloseConnection {
    void operator()(DBusConnection* connection) const {
        dbus_connection_close(connection);
        dbus_connection_unref(connection);
    }
};

struct GiveMessageBack {
    void operator()(DBusMessage* message) const { dbus_message_unref(message); }
};
using Message = std::unique_ptr<DBusMessage, GiveMessageBack>;

Message MakeMessage(const DesktopNotice& notice) {
    Message message(dbus_message_new_method_call("org.freedesktop.Notifications", "/org/freedesktop/Notifications",
                                                 "org.freedesktop.Notifications", "Notify"));
    const std::string text = EscapeMarkup(notice.text);
    const char* texts[] = {sender, "", notice.title.c_str(), text.c_str()};
    const dbus_uint32_t replaces = 0;
    const dbus_int32_t timeout = -1; // the desktop's own
    DBusMessageIter all;
    DBusMessageIter part;
    dbus_message_iter_init_append(message.get(), &all);
    dbus_message_iter_append_basic(&all, DBUS_TYPE_STRING, &texts[0]);
    dbus_message_iter_append_basic(&all, DBUS_TYPE_UINT32, &replaces);
    for (int i = 1; i < 4; ++i) {
        dbus_message_iter_append_basic(&all, DBUS_TYPE_STRING, &texts[i]);
    }
    dbus_message_iter_open_container(&all, DBUS_TYPE_ARRAY, "s", &part); // no buttons
    dbus_message_iter_close_container(&all, &part);
    dbus_message_iter_open_container(&all, DBUS_TYPE_ARRAY, "{sv}", &part); // no hints
    dbus_message_iter_close_container(&all, &part);
    dbus_message_iter_append_basic(&all, DBUS_TYPE_INT32, &timeout);
    return message;
}

void Show(const DesktopNotice& notice) {
    const std::string bus = FindBus();
    if (bus.empty() || !dbus_validate_utf8(notice.title.c_str(), nullptr) ||
        !dbus_validate_utf8(notice.text.c_str(), nullptr)) {
        return;
    }
    const std::unique_ptr<DBusConnection, CloseConnection> connection(
        dbus_connection_open_private(bus.c_str(), nullptr));
    if (!connection) {
        return;
    }
    dbus_connection_set_exit_on_disconnect(connection.get(), false);
    if (!dbus_bus_register(connection.get(), nullptr)) {
        return;
    }
    const Message answer(
        dbus_connection_send_with_reply_and_block(connection.get(), MakeMessage(notice).get(), answerTime, nullptr));
}

// The same by tools that come with the session's timers.
void ShowByTimer(const DesktopNotices::Scheduled& waiting) {
    const auto now = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
    const std::string timer =
        "systemd-run --user --collect --no-block --unit=" + (timerName + std::to_string(waiting.id)) +
        " --on-calendar=@" + std::to_string(now + static_cast<std::time_t>(waiting.seconds));
    const std::string call = " busctl --user -- call org.freedesktop.Notifications /org/freedesktop/Notifications "
                             "org.freedesktop.Notifications Notify susssasa{sv}i";
    std::vector<std::string> words = Split(timer + call, ' ');
    const auto asWritten = [](const std::string& text) { return ReplaceAll(text, "$", "$$"); }; // not a variable
    words.insert(words.end(), {sender, "0", "", asWritten(waiting.notice.title),
                               asWritten(EscapeMarkup(waiting.notice.text)), "0", "0", "-1"});
    StartProgram(std::move(words));
}

// A thread, as the game itself stands still while its window is hidden.
class NoticeQueue {
public:
    struct Entry {
        int id = 0;
        DesktopNotice notice;
        Clock::time_point time;
    };

    ~NoticeQueue() {
        {
            const std::scoped_lock lock(mutex);
            _isEnding = true;
        }
        changed.notify_all();
        if (_thread.joinable()) {
            _thread.join();
        }
    }

    void Put(int id, DesktopNotice notice, double seconds) {
        const auto wait = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
        entries.push_back({id, std::move(notice), Clock::now() + wait});
        std::ranges::stable_sort(entries, {}, &Entry::time);
        if (!_thread.joinable()) {
            _thread = std::thread([this] { Run(); });
        }
        changed.notify_all();
    }

    bool Remove(int id) {
        return std::erase_if(entries, [id](const Entry& entry) { return entry.id == id; }) > 0;
    }

    std::mutex mutex; // of all that follows
    std::condition_variable changed;
    std::vector<Entry> entries; // the next one first
    std::set<int> shown;
    int lastId = 0;

private:
    void Run() {
        std::unique_lock lock(mutex);
        while (!_isEnding) {
            if (entries.empty()) {
                changed.wait(lock);
            } else if (const Clock::time_point next = entries.front().time; next > Clock::now()) {
                changed.wait_until(lock, next);
            } else {
                const Entry due = std::move(entries.front());
                entries.erase(entries.begin());
                shown.insert(due.id);
                lock.unlock();
                Show(due.notice);
                lock.lock();
            }
        }
    }

    bool _isEnding = false;
    std::thread _thread;
};

NoticeQueue& GetSchedule() {
    static NoticeQueue schedule;
    return schedule;
}

} // namespace

int DesktopNotices::Schedule(DesktopNotice notice, double seconds) {
    auto& schedule = GetSchedule();
    const std::scoped_lock lock(schedule.mutex);
    schedule.Put(++schedule.lastId, std::move(notice), seconds);
    return schedule.lastId;
}

bool DesktopNotices::Change(int id, DesktopNotice notice, double seconds) {
    auto& schedule = GetSchedule();
    const std::scoped_lock lock(schedule.mutex);
    if (!schedule.Remove(id)) {
        return false;
    }
    schedule.Put(id, std::move(notice), seconds);
    return true;
}

void DesktopNotices::Cancel(int id) {
    auto& schedule = GetSchedule();
    const std::scoped_lock lock(schedule.mutex);
    schedule.Remove(id);
}

void DesktopNotices::CancelAll() {
    auto& schedule = GetSchedule();
    const std::scoped_lock lock(schedule.mutex);
    schedule.entries.clear();
    schedule.shown.clear();
}

void DesktopNotices::OutliveGame() { std::ranges::for_each(GetWaiting(), ShowByTimer); }

void DesktopNotices::TakeBack() { StartProgram({"systemctl", "--user", "stop", std::string(timerName) + "*.timer"}); }

std::vector<DesktopNotices::Scheduled> DesktopNotices::GetWaiting() {
    auto& schedule = GetSchedule();
    const std::scoped_lock lock(schedule.mutex);
    std::vector<Scheduled> waiting;
    for (const auto& entry : schedule.entries) {
        waiting.push_back({entry.id, entry.notice, std::chrono::duration<double>(entry.time - Clock::now()).count()});
    }
    return waiting;
}

bool DesktopNotices::WasShown(int id) {
    auto& schedule = GetSchedule();
    const std::scoped_lock lock(schedule.mutex);
    return schedule.shown.contains(id);
}

} // namespace engine
