/*
 * Opens web addresses and pages from the asset folder by handing them to xdg-open. Open and
 * OpenPage each check their argument first; what fails is logged and answered with false.
 */
#include "engine/platform/links.h"

#include <glib.h>

#include "engine/log.h"
#include "engine/platform/files.h"

namespace {
bool IsWebAddress(const std::string& url) {
  const auto startsWith = [&](const char* scheme) {
    return g_ascii_strncasecmp(url.c_str(), scheme, strlen(scheme)) == 0;
  };
  // The scheme may be in capitals too. Spaces and control characters are refused anywhere in the
  // address.
  return (startsWith("http://") || startsWith("https://")) &&
         std::ranges::none_of(url, [](unsigned char c) { return c <= ' ' || c == 0x7f; });
}

bool Show(const std::string& url) {
  std::string program = "xdg-open", address = url;
  const std::array<char*, 3> words{program.data(), address.data(), nullptr};
  GError* error = nullptr;
  // No shell is involved, so the address arrives as one argument whatever it contains. The call
  // doesn't wait: true means that xdg-open was started, not that a page appeared.
  g_spawn_async(nullptr, const_cast<char**>(words.data()), nullptr,
                GSpawnFlags(G_SPAWN_SEARCH_PATH | G_SPAWN_STDOUT_TO_DEV_NULL | G_SPAWN_STDERR_TO_DEV_NULL), nullptr,
                nullptr, nullptr, &error);
  if (!error) return true;
  LogWarning("can't open \"{}\": {}", url, error->message);
  g_error_free(error);
  return false;
}
}  // namespace

bool Links::Open(const std::string& url) {
  if (IsWebAddress(url)) return Show(url);
  LogWarning("this is no web address: {:?}", url);
  return false;
}
bool Links::OpenPage(const std::string& asset) {
  const auto file = Files::AssetFolder() / asset;
  if (std::filesystem::is_regular_file(file)) return Show(file.string());
  LogWarning("the game has no page {:?}", asset);
  return false;
}
