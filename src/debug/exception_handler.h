#pragma once
#include <mutex>

#include "engine/log.h"
#include "engine/ui/button.h"

// Shows the last exception that nobody handled, until it is cleared.
class ExceptionHandler : public Component {
 public:
  REFLECT(ExceptionHandler, panel, text, clearButton)
  void SetShown(bool isShown) { SetEnabled(isShown); }
  void OnEnable() override;
  void OnDisable() override;
  void Tick(float dt) override;

 private:
  void Keep(LogLevel level, std::string_view message);  // from any thread

  Ref<Node> panel;
  Ref<Label> text;
  Ref<Button> clearButton;
  std::unique_ptr<LogListener> listener_;
  std::mutex mutex_;
  std::string errorMessage_, shown_;
};
