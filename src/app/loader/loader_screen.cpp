/*
 * Shows the loading progress or the failure view, passes on the press of retry and fades out when
 * hidden. Progress arrives from LoadingsManager and is only stored; Tick moves the bar towards it.
 */
#include "app/loader/loader_screen.h"

#include "app/loader/loadings_manager.h"
#include "engine/scene/node.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"

template struct Registered<LoaderScreen>;

void LoaderScreen::Construct(Services& services) {
  Listen(services.Get<LoadingsManager>().OnChangeProgress, [this](float progress) { progress_ = progress; });
}
void LoaderScreen::OnCreate() {
  Listen(retryButton->clicked, [this] { retried.Raise(); });
}

void LoaderScreen::Show() {
  content->GetNode().SetActive(true);
  content->alpha = 1;
  content->blocksRaycasts = true;
  progressBlock->SetActive(true);
  failureBlock->SetActive(false);
}
void LoaderScreen::ShowFailure() {
  // Show restores the opaque, input-blocking panel first; then the two blocks change places.
  Show();
  progressBlock->SetActive(false);
  failureBlock->SetActive(true);
}

// Covers a quarter of the remaining way per tick: from 0 towards 1 it goes 0.25, then 0.4375.
void LoaderScreen::Tick(float) { progressBar->fillAmount = Lerp(progressBar->fillAmount, progress_, 0.25f); }

void LoaderScreen::Hide() {
  // Input is let through at once, before the fade has ended.
  content->blocksRaycasts = false;
  if (fadeDuration > 0)
    Start(FadeOut());
  else
    Hidden();
}
Task<> LoaderScreen::FadeOut() {
  const double start = Clock::Main().UnscaledNow();
  while (content->alpha > 0) {
    co_await NextFrame();
    const auto t = static_cast<float>((Clock::Main().UnscaledNow() - start) / fadeDuration);
    // From t = 1 on alpha is exactly 0, so the loop ends whatever value the curve finishes on.
    content->alpha = t < 1 ? 1 - fadeCurve(t) : 0;
  }
  Hidden();
}
void LoaderScreen::Hidden() {
  content->GetNode().SetActive(false);
  OnLoaderHide.Raise();
}
