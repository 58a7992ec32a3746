#pragma once
#include <string>

// A message outside the game's own window. Returns when the player has closed it.
enum class MessageKind { Warning, Error };
void ShowMessageBox(MessageKind kind, const std::string& title, const std::string& text);
