#pragma once

// A screen that the top bar's back button speaks to.
class IGUIScreenBackButton {
 public:
  virtual ~IGUIScreenBackButton() = default;
  virtual void ApplyBackAction() = 0;
};
