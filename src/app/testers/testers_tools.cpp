/*
 * Fills the debug console with what testers get: cheats, test alerts, debug options, test
 * notifications and a print of library versions. The alert tester and the notification manager
 * come from Services, and the actions keep referring to them afterwards, so both must outlive the
 * console's actions.
 */
#include "app/testers/testers_tools.h"

#include <SDL.h>
#include <curl/curl.h>
#include <google/protobuf/stubs/common.h>
#include <nlohmann/json.hpp>

#include "app/testers/alert_tests.h"
#include "core/platform/local_notification_manager.h"
#include "debug/debug_options.h"
#include "debug/debug_tool.h"
#include "debug/versions_viewer.h"
#include "engine/scene/services.h"

namespace {
// SDL, libcurl and gRPC are asked at run time and name the library in use. The protobuf and JSON
// numbers are macros, fixed by the headers this was compiled with.
std::string LibraryVersions() {
  SDL_version sdl;
  SDL_GetVersion(&sdl);
  return fmt::format("SDL {}.{}.{}\nlibcurl {}\ngRPC {}\nprotobuf {}\nJSON {}.{}.{}", sdl.major, sdl.minor, sdl.patch,
                     curl_version_info(CURLVERSION_NOW)->version, grpc::Version(),
                     google::protobuf::internal::VersionString(GOOGLE_PROTOBUF_VERSION), NLOHMANN_JSON_VERSION_MAJOR,
                     NLOHMANN_JSON_VERSION_MINOR, NLOHMANN_JSON_VERSION_PATCH);
}

// As the game's own reminders: they come once the window has been left, and by day only.
void AddReminders(DebugConsole& console, LocalNotificationManager& reminders) {
  // The days are handed on as notificationShowCount, so 7 makes the week and 1 a single showing.
  const auto add = [&](const char* name, const char* id, TimeSpan wait, int days) {
    console.AddAction(
        name,
        [&reminders, id, wait, days] {
          // The time is read when the action is invoked, so "In a minute" counts from that moment
          // and not from the filling of the console.
          reminders.RegisterLocalNotification({.notificationId = id,
                                               .notificationText = "Test notification text",
                                               .fireDate = DateTime::Now() + wait,
                                               .notificationShowCount = days});
        },
        "Notifications");
  };
  add("In a minute", "testId0", std::chrono::minutes(1), 1);
  add("In an hour", "testId1", std::chrono::hours(1), 1);
  add("In a minute, for a week", "testId2", std::chrono::minutes(1), 7);
  console.AddAction(
      "Clear all", [&reminders] { reminders.ClearAllNotifications(); }, "Notifications");
}
}  // namespace

void TestersTools::Install(DebugTool& tool, Services& services) {
  // The provider is set up first, since the next call adds the cheats that it supplies.
  tool.InitCheatProvider();
  tool.AddOptionalCheatsToOptions();
  services.Get<RemoteAlertTests>().AddOptions(tool);
  DebugOptions::Add(tool.Console());
  AddReminders(tool.Console(), services.Get<LocalNotificationManager>());
  tool.Console().AddAction(
      "Print library versions", [] { PackagesVersionsDataPrinter::ProcessVersionsText(LibraryVersions(), true); },
      "Versions");
}
