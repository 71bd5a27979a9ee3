#include "app/DesktopNotifications.h"

#include <gio/gio.h>
#include <libnotify/notify.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/frame/FrameLoop.h"
#include "engine/ports/NotificationPort.h"
#include "engine/window/Window.h"
#include "foundation/files/Files.h"
#include "foundation/logging/Log.h"

namespace qorv {

namespace {

constexpr const char* c_application = "Qorv";
constexpr int c_longestStart = 3000;  // milliseconds that the service may take to start

LogSubSystem& SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create("DesktopNotifications", LogLevel::All);
  return channel;
}

struct Release {
  void operator()(NotifyNotification* a_shown) const { g_object_unref(a_shown); }
  void operator()(GError* a_error) const { g_error_free(a_error); }
};

class Service final : public NotificationPort {
 public:
  Service() {
    notify_init(c_application);
    GList* abilities = notify_get_server_caps();
    for (const GList* ability = abilities; ability; ability = ability->next) {
      m_readsMarkup |= std::string(static_cast<const char*>(ability->data)) == "body-markup";
    }
    g_list_free_full(abilities, &g_free);
  }

  void Show(int32_t a_id, const std::string& a_title, const std::string& a_text,
            std::function<void()> a_onClicked) override {
    Remove(a_id);
    Entry entry{nullptr, std::move(a_onClicked)};
    entry.shown.reset(notify_notification_new(a_title.c_str(), InMarkup(a_text).c_str(), nullptr));
    notify_notification_add_action(entry.shown.get(), "default", c_application, &OnClicked, this, nullptr);
    GError* error = nullptr;
    if (!notify_notification_show(entry.shown.get(), &error)) {
      const std::unique_ptr<GError, Release> owned(error);
      return log::Final(SubSys().Warning() + "Cannot show a notification: " + (error ? error->message : ""));
    }
    m_entries[a_id] = std::move(entry);
  }
  void Remove(int32_t a_id) override {
    const auto entry = m_entries.extract(a_id);
    if (entry) notify_notification_close(entry.mapped().shown.get(), nullptr);
  }

  void HandleClicks() {
    if (m_entries.empty()) return;
    while (g_main_context_iteration(nullptr, false)) {
    }
    for (const NotifyNotification* clicked : std::exchange(m_clicked, {})) {
      const auto entry = std::ranges::find_if(
          m_entries, [clicked](const auto& a_entry) { return a_entry.second.shown.get() == clicked; });
      if (entry == m_entries.end()) continue;
      Window::BringToFront();
      std::exchange(entry->second.onClicked, [] {})();  // may remove the entry
    }
  }
  void Close() {
    while (!m_entries.empty()) Remove(m_entries.begin()->first);
    notify_uninit();
  }

 private:
  struct Entry {
    std::unique_ptr<NotifyNotification, Release> shown;
    std::function<void()> onClicked;
  };

  std::string InMarkup(const std::string& a_text) const {
    if (!m_readsMarkup) return a_text;
    const std::unique_ptr<char, decltype(&g_free)> escaped(g_markup_escape_text(a_text.c_str(), -1), &g_free);
    return escaped.get();
  }
  // The library still uses the notification after this call.
  static void OnClicked(NotifyNotification* a_clicked, char* /*a_action*/, void* a_self) {
    static_cast<Service*>(a_self)->m_clicked.push_back(a_clicked);
  }

  bool m_readsMarkup = false;
  std::map<int32_t, Entry> m_entries;
  std::vector<const NotifyNotification*> m_clicked;
};

// Starts the service if necessary. Returns false if there is none.
bool StartService() {
  // Without a session bus, the library would start one, which would go on running after the game.
  const char* folder = std::getenv("XDG_RUNTIME_DIR");
  const bool hasBus = std::getenv("DBUS_SESSION_BUS_ADDRESS") || (folder && Files::Exists(Files::Join(folder, "bus")));
  GDBusConnection* bus = hasBus ? g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr) : nullptr;  // never released
  if (!bus) return false;
  g_dbus_connection_set_exit_on_close(bus, false);
  GVariant* reply =
      g_dbus_connection_call_sync(bus, "org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus",
                                  "StartServiceByName", g_variant_new("(su)", "org.freedesktop.Notifications", 0U),
                                  nullptr, G_DBUS_CALL_FLAGS_NONE, c_longestStart, nullptr, nullptr);
  if (reply) g_variant_unref(reply);
  return reply;
}

}  // namespace

void DesktopNotifications::Open() {
  if (!StartService()) return;
  static Service service;
  static const NotificationPort::Installation installed(service);
  for (const FrameLoop::Phase phase : {FrameLoop::Phase::Inbox, FrameLoop::Phase::Asleep}) {
    FrameLoop::Register(phase, [] { service.HandleClicks(); });
  }
  FrameLoop::Register(FrameLoop::Phase::Closing, [] { service.Close(); });
}

}  // namespace qorv
