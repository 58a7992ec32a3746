#pragma once
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"

class ZivazadAnalyticsSender;
class ZivazadHandler;

// Opens the partner's promotion. There only while that works, and a way out to the internet exists.
class ZivazadButton : public Component {
 public:
  REFLECT(ZivazadButton, _button, _notification, _canvasGroup)
  void Construct(Services& services) override;
  void OnCreate() override;
  void Tick(float dt) override;

 private:
  void SetupVisibility(bool isVisible);
  void UpdateNotificationVisibility();
  void ShowZivazadPopup();

  Ref<Button> _button;
  Ref<Node> _notification;
  Ref<CanvasGroup> _canvasGroup;
  ZivazadHandler* zivazadHandler_ = nullptr;
  const ZivazadAnalyticsSender* zivazadAnalyticsSender_ = nullptr;
  bool isVisible_ = false;
};
