/*
 * Copies and pastes text through the desktop's clipboard once SDL's video is initialised; until
 * then a string inside the process stands in, so both calls also work headless.
 */
#include "engine/platform/clipboard.h"

#include <SDL.h>

#include "engine/log.h"

namespace {
std::string own;
bool HasDesktop() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }
}  // namespace

void Clipboard::SetText(const std::string& text) {
  own = text;
  if (HasDesktop() && SDL_SetClipboardText(text.c_str()) != 0) LogWarning("can't copy: {}", SDL_GetError());
}
std::string Clipboard::Text() {
  if (!HasDesktop()) return own;
  const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
  return text ? text.get() : "";
}
