#include "toolkit/scene/nested_template.h"

#include <glib.h>

template struct Registered<NestedTemplate>;

void NestedTemplate::GenerateNewGUID() {
  const std::unique_ptr<char, decltype(&g_free)> guid(g_uuid_string_random(), g_free);
  templateGuid = guid.get();
}
