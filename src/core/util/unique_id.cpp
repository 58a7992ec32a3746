/*
 * Copies a random UUID from GLib and frees GLib's own buffer.
 */
#include "core/util/unique_id.h"

#include <glib.h>

#include <memory>

std::string GetUniqueID() {
  const std::unique_ptr<char, decltype(&g_free)> id(g_uuid_string_random(), &g_free);
  return id.get();
}
