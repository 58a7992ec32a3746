#pragma once
#include "engine/animation/curve.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"

// The splash of the start-up, with a bar for its progress. When the start fails, it says so and offers
// another try.
class LoaderScreen : public Component {
 public:
  REFLECT(LoaderScreen, content, progressBar, progressBlock, failureBlock, retryButton, fadeDuration, fadeCurve)
  Event<> OnLoaderHide;  // it has faded out
  Event<> retried;

  void Show();
  void Hide();
  void ShowFailure();

  void Construct(Services& services) override;
  void OnCreate() override;
  void Tick(float dt) override;

 private:
  Task<> FadeOut();
  void Hidden();

  Ref<CanvasGroup> content;
  Ref<Image> progressBar;
  Ref<Node> progressBlock, failureBlock;  // one of them is seen
  Ref<Button> retryButton;
  float fadeDuration = 0.3f;
  Curve fadeCurve = Curve::Linear();
  float progress_ = 0;
};
