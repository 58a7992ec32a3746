#include "engine/platform/message_box.h"

#include <SDL_messagebox.h>

#include <csignal>

void ShowMessageBox(MessageKind kind, const std::string& title, const std::string& text) {
  // Nobody looks at a caught signal meanwhile, so each of them ends the program as usual.
  constexpr std::array kSignals = {SIGTERM, SIGINT, SIGHUP};
  std::array<struct sigaction, kSignals.size()> before{};
  struct sigaction usual {};
  usual.sa_handler = SIG_DFL;
  for (std::size_t i = 0; i < kSignals.size(); ++i) sigaction(kSignals[i], &usual, &before[i]);
  SDL_ShowSimpleMessageBox(kind == MessageKind::Error ? SDL_MESSAGEBOX_ERROR : SDL_MESSAGEBOX_WARNING, title.c_str(),
                           text.c_str(), nullptr);
  for (std::size_t i = 0; i < kSignals.size(); ++i) sigaction(kSignals[i], &before[i], nullptr);
}
