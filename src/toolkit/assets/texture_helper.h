#pragma once
#include "engine/platform/files.h"
#include "engine/render/texture.h"
#include "engine/time/task.h"

namespace TextureHelper {
// A picture from anywhere on the disk, read while the game goes on. Null, with a line in the log, when it can't be.
Task<std::shared_ptr<Texture>> Load(Files::Path path);
}  // namespace TextureHelper
