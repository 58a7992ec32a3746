#include "engine/platform/notifications.h"

#include "engine/log.h"
#include "engine/platform/desktop_thread.h"
#include "engine/platform/files.h"
#include "engine/time/waits.h"

namespace {
std::map<int, Notification> planned;
std::map<int, guint32> shown;  // the desktop's own numbers; used on its thread only

GVariant* Call(const char* method, GVariant* arguments, const char* answer, GCancellable* cancellable) {
  constexpr const char* kName = "org.freedesktop.Notifications";
  const auto bus = DesktopThread::SessionBus(cancellable);
  g_variant_ref_sink(arguments);
  GError* error = nullptr;
  GVariant* result =
      bus ? g_dbus_connection_call_sync(bus.get(), kName, "/org/freedesktop/Notifications", kName, method, arguments,
                                        G_VARIANT_TYPE(answer), G_DBUS_CALL_FLAGS_NONE, -1, cancellable, &error)
          : nullptr;
  g_variant_unref(arguments);
  if (!result) LogInfo("the desktop shows no notifications: {}", error ? error->message : "it has no session bus");
  g_clear_error(&error);
  return result;
}

void Show(int id, const Notification& notification, GCancellable* cancellable) {
  constexpr int kDefaultDuration = -1;
  char* text = g_markup_escape_text(notification.text.c_str(), -1);  // it may hold markup, ours has none
  const std::string icon = notification.icon.empty() ? "" : (Files::AssetFolder() / notification.icon).string();
  GVariant* answer = Call("Notify",
                          g_variant_new("(susssasa{sv}i)", "Penguin", 0u, icon.c_str(), notification.title.c_str(),
                                        text, nullptr, nullptr, kDefaultDuration),
                          "(u)", cancellable);
  g_free(text);
  if (!answer) return;
  g_variant_get(answer, "(u)", &shown[id]);
  g_variant_unref(answer);
}
void Close(int id, GCancellable* cancellable) {
  const auto found = shown.find(id);
  if (found == shown.end()) return;
  GVariant* answer = Call("CloseNotification", g_variant_new("(u)", found->second), "()", cancellable);
  if (answer) g_variant_unref(answer);
  shown.erase(found);
}

Task<> ShowWhenDue(int id, std::chrono::local_seconds date) {
  co_await Until([=] { return !planned.contains(id) || Clock::Main().LocalNow() >= date; });
  const auto found = planned.find(id);
  if (found == planned.end()) co_return;
  DesktopThread::Main().Run([id, notification = std::move(found->second)](GCancellable* cancellable) {
    Show(id, notification, cancellable);
  });
  planned.erase(found);
}
}  // namespace

int Notifications::Schedule(Notification notification, std::chrono::local_seconds date) {
  static int last = 0;
  planned.emplace(++last, std::move(notification));
  Detach(ShowWhenDue(last, date));
  return last;
}
void Notifications::Cancel(int id) {
  if (planned.erase(id) > 0) return;
  DesktopThread::Main().Run([id](GCancellable* cancellable) { Close(id, cancellable); });
}
void Notifications::CancelAll() {
  planned.clear();
  DesktopThread::Main().Run([](GCancellable* cancellable) {
    while (!shown.empty()) Close(shown.begin()->first, cancellable);
  });
}
