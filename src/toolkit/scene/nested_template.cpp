/*
 * Draws a new unique id for the component, replacing the one it held.
 */
#include "toolkit/scene/nested_template.h"

#include "core/util/unique_id.h"

template struct Registered<NestedTemplate>;

void NestedTemplate::GenerateNewGUID() { templateGuid = GetUniqueID(); }
