#pragma once
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"

class ZivazadAnalyticsSender;
class ZivazadDistanceProvider;
class ZivazadHandler;

// Opens the partner's promotion. There only while it has a code to give or to win, and a way out to the internet
// exists.
class ZivazadButton : public Component {
 public:
  REFLECT(ZivazadButton, _button, _notification, _canvasGroup)
  void Construct(Services& services) override;
  void OnCreate() override;
  void Tick(float dt) override;

 private:
  bool HasCodes() const;  // one that waits, or one to win
  void SetupVisibility(bool isVisible);
  void UpdateNotificationVisibility();
  void ShowZivazadPopup();

  Ref<Button> _button;
  Ref<Node> _notification;
  Ref<CanvasGroup> _canvasGroup;
  ZivazadHandler* zivazadHandler_ = nullptr;
  const ZivazadDistanceProvider* zivazadDistanceProvider_ = nullptr;
  const ZivazadAnalyticsSender* zivazadAnalyticsSender_ = nullptr;
  bool isVisible_ = false;
};
