#include "engine/core/Text.h"
#include "engine/device/DesktopNotices.h"

#include <dbus/dbus.h>
#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>

namespace engine {

namespace {

// A desktop of its own: a bus, and on it somebody who takes notices.
class Desktop {
public:
    Desktop() {
        _daemon = popen("exec dbus-daemon --session --nofork --print-address=1 --print-pid=1", "r");
        char line[512] = {};
        if (_daemon && std::fgets(line, sizeof line, _daemon)) {
            address = std::string(line).substr(0, std::string(line).find('\n'));
        }
        if (_daemon && std::fgets(line, sizeof line, _daemon)) {
            _pid = std::atoi(line);
        }
        _connection = dbus_connection_open_private(address.c_str(), nullptr);
        if (_connection && dbus_bus_register(_connection, nullptr)) {
            dbus_connection_set_exit_on_disconnect(_connection, false);
            dbus_bus_request_name(_connection, "org.freedesktop.Notifications", 0, nullptr);
        }
        setenv("DBUS_SESSION_BUS_ADDRESS", address.c_str(), 1);
    }

    ~Desktop() {
        unsetenv("DBUS_SESSION_BUS_ADDRESS");
        if (_connection) {
            dbus_connection_close(_connection);
            dbus_connection_unref(_connection);
        }
        if (_pid > 0) {
            kill(_pid, SIGTERM);
        }
        if (_daemon) {
            pclose(_daemon);
        }
    }

    // Waits for the next one.
    DesktopNotice Take() {
        while (dbus_connection_read_write(_connection, -1)) {
            while (DBusMessage* message = dbus_connection_pop_message(_connection)) {
                const bool isNotice = dbus_message_is_method_call(message, "org.freedesktop.Notifications", "Notify");
                const char* texts[4] = {"", "", "", ""};
                dbus_uint32_t replaces = 0;
                const bool isWhole = dbus_message_get_args(
                    message, nullptr, DBUS_TYPE_STRING, &texts[0], DBUS_TYPE_UINT32, &replaces, DBUS_TYPE_STRING,
                    &texts[1], DBUS_TYPE_STRING, &texts[2], DBUS_TYPE_STRING, &texts[3], DBUS_TYPE_INVALID);
                const DesktopNotice notice{texts[2], texts[3]};
                if (isNotice) {
                    Answer(message);
                }
                dbus_message_unref(message);
                if (isNotice && isWhole) {
                    return notice;
                }
            }
        }
        return {};
    }

    std::string address;

private:
    void Answer(DBusMessage* notice) {
        const dbus_uint32_t number = 1;
        DBusMessage* answer = dbus_message_new_method_return(notice);
        dbus_message_append_args(answer, DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID);
        dbus_connection_send(_connection, answer, nullptr);
        dbus_connection_flush(_connection);
        dbus_message_unref(answer);
    }

    std::FILE* _daemon = nullptr;
    int _pid = 0;
    DBusConnection* _connection = nullptr;
};

} // namespace

TEST(DesktopNotices, ComeInTheirTimeAndWithoutMarkup) {
    Desktop desktop;
    ASSERT_FALSE(desktop.address.empty());
    const int later = DesktopNotices::Schedule({"Later", "much"}, 7200.0);
    const int never = DesktopNotices::Schedule({"Never", ""}, 3600.0);
    DesktopNotices::Cancel(never);
    const int now = DesktopNotices::Schedule({"Kavya & Sons", "<b>Tom & Jerry</b> are back"}, 0.0);
    EXPECT_EQ(desktop.Take(), (DesktopNotice{"Kavya & Sons", "&lt;b&gt;Tom &amp; Jerry&lt;/b&gt; are back"}));
    EXPECT_TRUE(DesktopNotices::WasShown(now));

    EXPECT_FALSE(DesktopNotices::Change(now, {"Again", ""}, 0.0));
    EXPECT_TRUE(DesktopNotices::Change(later, {"Sooner", ""}, 0.0));
    EXPECT_EQ(desktop.Take().title, "Sooner");
    EXPECT_TRUE(DesktopNotices::GetWaiting().empty());
    DesktopNotices::CancelAll();
}

// The session's timers are played by a script that does at once what they are to do later.
TEST(DesktopNotices, OutliveTheGameByTheTimersOfTheSession) {
    if (std::system("command -v busctl > /dev/null") != 0) {
        GTEST_SKIP() << "this machine has no such timers";
    }
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("timers-" + NewGuid());
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "systemd-run") << "#!/bin/sh\n"
                                             "while [ \"${1#--}\" != \"$1\" ]; do echo \"$1\" >> "
                                          << folder / "options" << "; shift; done\nexec \"$@\"\n";
    std::filesystem::permissions(folder / "systemd-run", std::filesystem::perms::owner_all);
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);

    Desktop desktop;
    DesktopNotices::Schedule({"Kavya & Sons", "Tom & Jerry are back"}, 7200.0);
    const std::time_t due = std::time(nullptr) + 7200;
    DesktopNotices::OutliveGame();
    EXPECT_EQ(desktop.Take(), (DesktopNotice{"Kavya & Sons", "Tom &amp; Jerry are back"}));
    std::time_t chosen = 0;
    const std::string calendar = "--on-calendar=@";
    std::ifstream options(folder / "options");
    for (std::string option; options >> option;) {
        chosen = option.starts_with(calendar) ? std::stoll(option.substr(calendar.size())) : chosen;
    }
    EXPECT_NEAR(static_cast<double>(chosen), static_cast<double>(due), 5.0);

    DesktopNotices::CancelAll();
    setenv("PATH", path.c_str(), 1);
    std::filesystem::remove_all(folder);
}

} // namespace engine
