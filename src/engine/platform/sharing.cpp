/*
 * Asks the desktop's portal over D-Bus to open a letter and waits for the player's decision.
 * Sharing::Email hands the work to the desktop's thread and suspends until the answer is set.
 * There a PortalRequest subscribes to the answers first, then makes the call, then runs its own
 * main context until the answer for its path has come, time is up or the work is cancelled.
 */
#include "engine/platform/sharing.h"

#include <map>

#include "engine/log.h"
#include "engine/platform/desktop_thread.h"
#include "engine/time/waits.h"

namespace {
constexpr const char *kPortal = "org.freedesktop.portal.Desktop", *kPath = "/org/freedesktop/portal/desktop";

// One request to the desktop's portal. Its answer comes as a signal, perhaps before the call returns.
class PortalRequest {
 public:
  explicit PortalRequest(GCancellable* cancellable) : cancellable_(cancellable) {
    // GDBus delivers a signal to the context that is the thread's default at the time of
    // subscribing, so this must come before Email. The destructor has to run on the same thread to
    // pop it.
    g_main_context_push_thread_default(context_);
  }
  ~PortalRequest() {
    if (bus_) g_dbus_connection_signal_unsubscribe(bus_.get(), subscription_);
    g_main_context_pop_thread_default(context_);
    g_main_context_unref(context_);
  }
  PortalRequest(const PortalRequest&) = delete;
  PortalRequest& operator=(const PortalRequest&) = delete;

  bool Email(const std::string& subject, const std::string& body) {
    bus_ = DesktopThread::SessionBus(cancellable_);
    if (!bus_) return false;
    // No object path is given, since the request's path is known only once the call returns.
    // Answers are collected by path, and WaitFor picks out its own.
    subscription_ = g_dbus_connection_signal_subscribe(
        bus_.get(), kPortal, "org.freedesktop.portal.Request", "Response", nullptr, nullptr, G_DBUS_SIGNAL_FLAGS_NONE,
        [](GDBusConnection*, const char*, const char* path, const char*, const char*, GVariant* answer, void* self) {
          g_variant_get_child(answer, 0, "u", &static_cast<PortalRequest*>(self)->responses_[path]);
        },
        this, nullptr);
    GVariantBuilder options;
    g_variant_builder_init(&options, G_VARIANT_TYPE_VARDICT);
    g_variant_builder_add(&options, "{sv}", "subject", g_variant_new_string(subject.c_str()));
    g_variant_builder_add(&options, "{sv}", "body", g_variant_new_string(body.c_str()));
    GError* error = nullptr;
    GVariant* handle =
        g_dbus_connection_call_sync(bus_.get(), kPortal, kPath, "org.freedesktop.portal.Email", "ComposeEmail",
                                    g_variant_new("(sa{sv})", "", &options), G_VARIANT_TYPE("(o)"),
                                    G_DBUS_CALL_FLAGS_NONE, -1, cancellable_, &error);
    if (!handle) {
      LogInfo("the desktop writes no letters: {}", error->message);
      g_error_free(error);
      return false;
    }
    const char* path = nullptr;
    // The path points into handle, which therefore is released only after WaitFor has copied it.
    g_variant_get(handle, "(&o)", &path);
    const bool isSent = WaitFor(path);
    g_variant_unref(handle);
    return isSent;
  }

 private:
  bool WaitFor(const std::string& path) {
    const auto late = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    // The iteration below blocks until some source is ready. A tick each 100 ms wakes it, so that
    // cancelling and the two minutes are noticed even when no signal comes.
    GSource* ticks = g_timeout_source_new(100);
    g_source_set_callback(
        ticks, [](void*) -> gboolean { return G_SOURCE_CONTINUE; }, nullptr, nullptr);
    g_source_attach(ticks, context_);
    while (!responses_.contains(path) && !g_cancellable_is_cancelled(cancellable_) &&
           std::chrono::steady_clock::now() < late)
      g_main_context_iteration(context_, true);
    g_source_destroy(ticks);
    g_source_unref(ticks);
    const auto response = responses_.find(path);
    // The portal answers 0 for success and other numbers when the player cancelled or it ended
    // otherwise. No answer in time counts as false too.
    return response != responses_.end() && response->second == 0;
  }

  GCancellable* cancellable_;
  GMainContext* context_ = g_main_context_new();
  DesktopThread::Bus bus_;
  guint subscription_ = 0;
  std::map<std::string, guint32> responses_;
};
}  // namespace

Task<bool> Sharing::Email(std::string subject, std::string body) {
  const Completion<bool> answer;
  // The job holds copies of the texts and doesn't depend on the coroutine's own.
  DesktopThread::Main().Run(
      [=](GCancellable* cancellable) { answer.Set(PortalRequest(cancellable).Email(subject, body)); });
  co_return co_await answer;
}
