#include "app/testers/testers_tools.h"

#include <SDL.h>
#include <curl/curl.h>
#include <google/protobuf/stubs/common.h>
#include <nlohmann/json.hpp>

#include "app/testers/alert_tests.h"
#include "debug/debug_options.h"
#include "debug/debug_tool.h"
#include "debug/versions_viewer.h"
#include "engine/scene/services.h"

namespace {
std::string LibraryVersions() {
  SDL_version sdl;
  SDL_GetVersion(&sdl);
  return fmt::format("SDL {}.{}.{}\nlibcurl {}\ngRPC {}\nprotobuf {}\nJSON {}.{}.{}", sdl.major, sdl.minor, sdl.patch,
                     curl_version_info(CURLVERSION_NOW)->version, grpc::Version(),
                     google::protobuf::internal::VersionString(GOOGLE_PROTOBUF_VERSION), NLOHMANN_JSON_VERSION_MAJOR,
                     NLOHMANN_JSON_VERSION_MINOR, NLOHMANN_JSON_VERSION_PATCH);
}
}  // namespace

void TestersTools::Install(DebugTool& tool, Services& services) {
  tool.InitCheatProvider();
  tool.AddOptionalCheatsToOptions();
  services.Get<RemoteAlertTests>().AddOptions(tool);
  DebugOptions::Add(tool.Console());
  tool.Console().AddAction(
      "Print library versions", [] { PackagesVersionsDataPrinter::ProcessVersionsText(LibraryVersions(), true); },
      "Versions");
}
