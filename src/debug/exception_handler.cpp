/*
 * Holds the last logged exception and shows it in a panel. Keep stores the message under mutex_ on
 * whatever thread logs it, and Tick brings it to the label, so the interface is not touched from
 * there.
 */
#include "debug/exception_handler.h"

#include "engine/scene/node.h"

template struct Registered<ExceptionHandler>;

void ExceptionHandler::OnEnable() {
  // Listens only while enabled; exceptions logged in between are not caught.
  listener_ = std::make_unique<LogListener>([this](LogLevel level, std::string_view line) { Keep(level, line); });
  Listen(clearButton->clicked, [this] {
    const std::lock_guard lock(mutex_);
    errorMessage_.clear();
  });
}
void ExceptionHandler::OnDisable() {
  listener_.reset();
  // Tick no longer runs to hide it. The message is kept and shows again on enabling.
  panel->SetActive(false);
}
void ExceptionHandler::Keep(LogLevel level, std::string_view message) {
  if (level != LogLevel::Exception) return;
  const std::lock_guard lock(mutex_);
  errorMessage_ = message;
}
void ExceptionHandler::Tick(float) {
  const std::lock_guard lock(mutex_);
  panel->SetActive(!errorMessage_.empty());
  if (errorMessage_ == shown_) return;
  shown_ = errorMessage_;
  std::string plain = shown_;
  std::ranges::replace(plain, '<', '(');  // marks are shown, not obeyed
  text->SetText(plain);
}
