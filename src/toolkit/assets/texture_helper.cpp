/*
 * Splits the loading of a picture in two: the bytes are read by Workers, and the coroutine decodes
 * them once that reading is done. Failures of both steps meet in one log line and a null result.
 */
#include "toolkit/assets/texture_helper.h"

#include "core/logging/custom_debug.h"
#include "engine/time/waits.h"
#include "engine/time/workers.h"

namespace {
struct Reading {
  std::string content, error;
};
Reading Read(const Files::Path& path) {
  try {
    return {.content = Files::Read(path)};
  } catch (const std::exception& e) {
    return {.error = e.what()};
  }
}
}  // namespace

Task<std::shared_ptr<Texture>> TextureHelper::Load(Files::Path path) {
  const Completion<Reading> read;
  Workers::Run([read, path] { read.Set(Read(path)); });
  Reading reading = co_await read;
  if (reading.error.empty()) {
    try {
      co_return std::make_shared<Texture>(Pixels::LoadPng(reading.content));
    } catch (const std::exception& e) {
      // Kept here so that a bad PNG is logged by the same line as a failed read.
      reading.error = e.what();
    }
  }
  CustomDebug::LogError("File <{}> load error :: {}", path.string(), reading.error);
  co_return nullptr;
}
