/*
 * Starts a private D-Bus daemon, points the session bus address at it and serves the notification
 * and mail interfaces there from a thread with its own GLib loop. Calls arrive in Answer on that
 * thread, which appends them to a text; the test's thread reads it through Calls, under the same
 * mutex. An object has to exist before a client first looks for the session bus.
 */
#pragma once
#include <gio/gio.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <mutex>
#include <thread>

// Stands in for the desktop, on a bus of its own: shows notifications, and writes letters, of which those
// on "cancel" are not sent.
class FakeDesktop {
 public:
  FakeDesktop() {
    StartBus();
    setenv("DBUS_SESSION_BUS_ADDRESS", address_.c_str(), 1);
    // Serve needs address_, so the bus comes first. The wait that follows holds the constructor
    // until both names are owned; by then the loop runs, which the destructor relies on, and
    // clients find both services.
    thread_ = std::jthread([this] { Serve(); });
    while (namesOwned_ < 2) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  ~FakeDesktop() {
    // The serving thread ends before its bus is killed. The daemon was spawned without automatic
    // reaping, so waitpid must collect it.
    g_main_loop_quit(loop_);
    thread_.join();
    kill(bus_, SIGTERM);
    waitpid(bus_, nullptr, 0);
  }
  FakeDesktop(const FakeDesktop&) = delete;
  FakeDesktop& operator=(const FakeDesktop&) = delete;
  static bool CanRun() { return std::filesystem::exists("/usr/bin/dbus-daemon"); }

  // "+41 title/text;" for one shown, "-41;" for one taken back, "mail subject/text;" for a letter.
  std::string Calls() {
    const std::lock_guard lock(mutex_);
    return calls_;
  }

 private:
  void StartBus() {
    std::array<std::string, 4> words{"dbus-daemon", "--session", "--nofork", "--print-address"};
    // One slot more than there are words: the last stays null and ends the argument list.
    std::array<char*, 5> arguments{};
    std::ranges::transform(words, arguments.begin(), [](std::string& word) { return word.data(); });
    int output = 0;
    ASSERT_TRUE(g_spawn_async_with_pipes(nullptr, arguments.data(), nullptr,
                                         GSpawnFlags(G_SPAWN_SEARCH_PATH | G_SPAWN_DO_NOT_REAP_CHILD), nullptr, nullptr,
                                         &bus_, nullptr, &output, nullptr, nullptr));
    // The daemon prints its address as one line. Reading byte by byte stops at the line's end,
    // since the daemon keeps the pipe open and reading on would block.
    for (char c = 0; read(output, &c, 1) == 1 && c != '\n';) address_ += c;
    close(output);
  }
  void Serve() {
    GMainContext* context = g_main_context_new();
    // GDBus delivers method calls and name callbacks to the context that is the thread's default
    // when they are registered, so this must come before Offer. Otherwise they would wait for a
    // loop that isn't this one.
    g_main_context_push_thread_default(context);
    loop_ = g_main_loop_new(context, false);
    // A connection of its own, not the process's shared one. The message bus flag makes it
    // register with the daemon, without which it could not own names.
    connection_ =
        g_dbus_connection_new_for_address_sync(address_.c_str(),
                                               GDBusConnectionFlags(G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT |
                                                                    G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION),
                                               nullptr, nullptr, nullptr);
    Offer("org.freedesktop.Notifications", "/org/freedesktop/Notifications",
          "<node><interface name='org.freedesktop.Notifications'><method name='Notify'>"
          "<arg type='s' direction='in'/><arg type='u' direction='in'/><arg type='s' direction='in'/>"
          "<arg type='s' direction='in'/><arg type='s' direction='in'/><arg type='as' direction='in'/>"
          "<arg type='a{sv}' direction='in'/><arg type='i' direction='in'/><arg type='u' direction='out'/></method>"
          "<method name='CloseNotification'><arg type='u' direction='in'/></method></interface></node>");
    Offer("org.freedesktop.portal.Desktop", "/org/freedesktop/portal/desktop",
          "<node><interface name='org.freedesktop.portal.Email'><method name='ComposeEmail'>"
          "<arg type='s' direction='in'/><arg type='a{sv}' direction='in'/><arg type='o' direction='out'/>"
          "</method></interface></node>");
    g_main_loop_run(loop_);
    g_object_unref(connection_);
  }
  // The object is registered before the name is requested, so whoever sees the name can already
  // call it. Just the first interface of the XML is offered.
  void Offer(const char* name, const char* path, const char* xml) {
    static const GDBusInterfaceVTable table{
        .method_call = [](GDBusConnection*, const char*, const char*, const char*, const char* method,
                          GVariant* arguments, GDBusMethodInvocation* call,
                          void* self) { static_cast<FakeDesktop*>(self)->Answer(method, arguments, call); }};
    GDBusNodeInfo* node = g_dbus_node_info_new_for_xml(xml, nullptr);
    g_dbus_connection_register_object(connection_, path, node->interfaces[0], &table, this, nullptr, nullptr);
    g_bus_own_name_on_connection(
        connection_, name, G_BUS_NAME_OWNER_FLAGS_NONE,
        [](GDBusConnection*, const char*, void* self) { ++static_cast<FakeDesktop*>(self)->namesOwned_; }, nullptr,
        this, nullptr);
  }

  // The last branch can only be ComposeEmail, as GDBus itself turns down methods that the XML
  // doesn't declare.
  void Answer(std::string_view method, GVariant* arguments, GDBusMethodInvocation* call) {
    const std::lock_guard lock(mutex_);
    if (method == "Notify") {
      const char *title = nullptr, *text = nullptr;
      // Arguments 3 and 4 of Notify, counted from 0, are title and text. "&s" borrows the strings
      // from the arguments, so they are not freed here.
      g_variant_get_child(arguments, 3, "&s", &title);
      g_variant_get_child(arguments, 4, "&s", &text);
      // The counter starts at 40, so the first notification is noted as "+41" and returned as 41;
      // closing it then adds "-41;".
      calls_ += fmt::format("+{} {}/{};", ++last_, title, text);
      g_dbus_method_invocation_return_value(call, g_variant_new("(u)", last_));
    } else if (method == "CloseNotification") {
      guint32 id = 0;
      g_variant_get(arguments, "(u)", &id);
      calls_ += fmt::format("-{};", id);
      g_dbus_method_invocation_return_value(call, nullptr);
    } else {
      SendLetter(arguments, call);
    }
  }
  // The Response signal leaves before the method's return value, so a client that starts listening
  // only once it has the returned path misses it.
  void SendLetter(GVariant* arguments, GDBusMethodInvocation* call) {
    GVariant* options = g_variant_get_child_value(arguments, 1);
    // A lookup leaves its variable alone when the key is absent, so a letter without a subject is
    // noted with an empty one.
    const char *subject = "", *body = "";
    g_variant_lookup(options, "subject", "&s", &subject);
    g_variant_lookup(options, "body", "&s", &body);
    calls_ += fmt::format("mail {}/{};", subject, body);
    // Letters and notifications share the counter: after notification 41 the next letter's request
    // ends in 42.
    const auto path = fmt::format("/org/freedesktop/portal/desktop/request/{}", ++last_);
    // A letter on "cancel" is noted in calls_ like the others; just its response differs, 1
    // instead of 0.
    const guint32 response = std::string_view(subject) == "cancel" ? 1 : 0;
    // Without a destination the signal goes to all who subscribed. The null stands for an empty
    // dictionary of results.
    g_dbus_connection_emit_signal(connection_, nullptr, path.c_str(), "org.freedesktop.portal.Request", "Response",
                                  g_variant_new("(ua{sv})", response, nullptr), nullptr);
    g_dbus_method_invocation_return_value(call, g_variant_new("(o)", path.c_str()));
    // subject and body point into options, so it is released after their last use.
    g_variant_unref(options);
  }

  GPid bus_ = 0;
  std::string address_;
  GMainLoop* loop_ = nullptr;
  GDBusConnection* connection_ = nullptr;
  // Raised on the serving thread while the constructor polls it, hence atomic.
  std::atomic<int> namesOwned_ = 0;
  std::mutex mutex_;
  std::string calls_;
  guint32 last_ = 40;
  std::jthread thread_;
};
