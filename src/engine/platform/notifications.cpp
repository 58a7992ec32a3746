/*
 * Shows, plans and withdraws desktop notifications over D-Bus. The public functions only queue
 * work on the DesktopThread and return at once; that work alone touches `planned` and `shown`,
 * which therefore need no lock. An id goes from `planned` to `shown` when its time comes and the
 * desktop accepts it, and leaves either one when it is cancelled.
 */
#include "engine/platform/notifications.h"

#include "engine/log.h"
#include "engine/platform/desktop_thread.h"
#include "engine/platform/files.h"
#include "engine/time/clock.h"

namespace {
// Used on the desktop's thread only.
std::set<int> planned;
std::map<int, guint32> shown;  // the desktop's own numbers

GVariant* Call(const char* method, GVariant* arguments, const char* answer, GCancellable* cancellable) {
  constexpr const char* kName = "org.freedesktop.Notifications";
  const auto bus = DesktopThread::SessionBus(cancellable);
  // Takes over the floating reference, so that the arguments can be released below in the same way
  // whether or not a call was made.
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
  // The 0 asks for a new notification instead of replacing one; the two null pointers stand for
  // empty lists of actions and hints.
  GVariant* answer = Call("Notify",
                          g_variant_new("(susssasa{sv}i)", "Penguin", 0u, icon.c_str(), notification.title.c_str(),
                                        text, nullptr, nullptr, kDefaultDuration),
                          "(u)", cancellable);
  g_free(text);
  if (!answer) return;
  // Keeps the desktop's number, which Close needs later.
  g_variant_get(answer, "(u)", &shown[id]);
  g_variant_unref(answer);
}
void Close(int id, GCancellable* cancellable) {
  const auto found = shown.find(id);
  if (found == shown.end()) return;
  GVariant* answer = Call("CloseNotification", g_variant_new("(u)", found->second), "()", cancellable);
  if (answer) g_variant_unref(answer);
  // Erased even when the call failed, or the loop in CancelAll would never end.
  shown.erase(found);
}

}  // namespace

int Notifications::Schedule(Notification notification, std::chrono::local_seconds date) {
  static int last = 0;
  const int id = ++last;
  auto& desktop = DesktopThread::Main();
  // Run's work sorts before any dated work, so the id is planned before the next task looks for
  // it, even when the date has passed.
  desktop.Run([id](GCancellable*) { planned.insert(id); });
  // The wait is measured on the game's clock and then added to the system's: a date ten minutes
  // ahead of LocalNow comes due ten minutes from now.
  desktop.RunAt(std::chrono::system_clock::now() + (date - Clock::Main().LocalNow()),
                [id, notification = std::move(notification)](GCancellable* cancellable) {
                  // A cancelled id is no longer planned; its task stays in the queue and does
                  // nothing.
                  if (planned.erase(id) > 0) Show(id, notification, cancellable);
                });
  return id;
}
void Notifications::Cancel(int id) {
  DesktopThread::Main().Run([id](GCancellable* cancellable) {
    // Not planned means shown, failed or unknown; Close ignores the last two.
    if (planned.erase(id) == 0) Close(id, cancellable);
  });
}
void Notifications::CancelAll() {
  DesktopThread::Main().Run([](GCancellable* cancellable) {
    planned.clear();
    while (!shown.empty()) Close(shown.begin()->first, cancellable);
  });
}
