#include "services/ads/advertising_editor_canvas.h"

#include "core/keys/localization_keys.h"
#include "core/scheduling/scheduler.h"
#include "core/singletons/singleton_component.h"
#include "core/util/localization_manager.h"
#include "engine/platform/links.h"
#include "engine/scene/template.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"

template struct Registered<AdvertisingEditorCanvas>;
template struct RegisteredSettings<AdvertisingEditorSettings>;

void SimpleTimer::ResetTimer(float duration, std::function<void()> onComplete) {
  RemainingTime = duration;
  OnComplete = std::move(onComplete);
  // Lets a duration of zero finish at once, inside this call, without waiting for a tick.
  CustomUpdate(0);
}
void SimpleTimer::CustomUpdate(float delta) {
  RemainingTime = std::max(0.f, RemainingTime - delta);
  if (RemainingTime > 0) return;
  // The callback is taken out before it runs, so it fires once and may itself call ResetTimer
  // without its new callback being wiped.
  if (const auto call = std::exchange(OnComplete, nullptr)) call();
}

AdvertisingEditorCanvas& AdvertisingEditorCanvas::Instance() {
  if (!instance_)
    instance_ = World::Current()
                    .Instantiate(*Asset<Template>("templates/ui/advertising-canvas.json"), AutoSingletonsRoot())
                    .Get<AdvertisingEditorCanvas>();
  return *instance_;
}
bool AdvertisingEditorCanvas::IsScreenCovered() { return instance_ && instance_->fullScreenView->GetNode().IsActive(); }
void AdvertisingEditorCanvas::OnEnable() {
  Listen(Input::pointer, [this](const PointerEvent& event) {
    if (event.phase == PointerPhase::Up) OnTap(Get<Canvas>()->ToWorld(event.position));
  });
  Listen(Input::key, [this](const KeyEvent& event) {
    if (event.down) OnKey(event.key);
  });
}
void AdvertisingEditorCanvas::InNextFrame(std::function<void()> call) {
  if (call) Scheduler::Instance().CallMethodWithDelay(this, std::move(call), 0, true);
}

void AdvertisingEditorCanvas::Show(const FullScreenAd& ad, std::function<void()> shown) {
  ad_ = ad;
  currentModule_ = ad.module;
  // Has to come before the timer starts: with a closeButtonDelay of 0 ResetTimer calls back at
  // once, and hiding the button after that would leave it hidden.
  closeButton->GetNode().SetActive(false);
  closeButtonTimer_.ResetTimer(ad.closeButtonDelay, [this] { closeButton->GetNode().SetActive(true); });
  adTimer_.ResetTimer(ad.duration);
  titleLabel->SetText(ad.text.empty() ? LocalizationManager::GetTextByKey("ui.video.title") : ad.text);
  detailsLabel->SetText(BuildInfo::IsDebugBuild ? NameOf(ad.module) + " " + ad.placement : "");
  ShowRemainingTime();
  fullScreenView->GetNode().SetActive(true);
  InNextFrame(std::move(shown));
}
void AdvertisingEditorCanvas::Show(const Banner& ad, std::function<void()> shown) {
  banner_ = ad;
  currentModule_ = AdModule::Banner;
  const float ratio = Screen::Ratio();
  bannerView->anchor = {ad.layout.anchor, ad.layout.anchor};
  bannerView->position = ad.layout.shift / ratio;
  bannerView->size = ad.layout.size / ratio;
  bannerLabel->SetText(ad.text);
  bannerView->GetNode().SetActive(true);
  InNextFrame(std::move(shown));
}
void AdvertisingEditorCanvas::HideAdView(AdModule module, AdActionResultType result) {
  if (module == AdModule::None) return CustomDebug::LogError("Try to hide advertising with unknown type!");
  (module == AdModule::Banner ? bannerView : fullScreenView)->GetNode().SetActive(false);
  // Cleared only for the ad on record, so hiding the banner under a full-screen ad leaves that
  // ad's hot keys working.
  if (currentModule_ == module) currentModule_ = AdModule::None;
  InNextFrame([=] { OnEditorAdHide.Raise(module, result); });
}

void AdvertisingEditorCanvas::Tick(float dt) {
  if (!fullScreenView->GetNode().IsActive()) return;
  const float delta = ad_.isUnscaled ? Clock::Main().UnscaledStep() : dt;
  adTimer_.CustomUpdate(delta);
  closeButtonTimer_.CustomUpdate(delta);
  ShowRemainingTime();
}
void AdvertisingEditorCanvas::ShowRemainingTime() {
  const bool isRewarded = ad_.module == AdModule::RewardedVideo;
  const float remaining = adTimer_.RemainingTime;
  // With a duration of 15 and 4.2 seconds left the bar stands at 0.72, and the label rounds up to
  // 5. A duration of 0 shows a full bar and avoids the division by zero.
  progress->fillAmount = ad_.duration > 0 ? Clamp01(1 - remaining / ad_.duration) : 1;
  if (remaining > 0)
    countdownLabel->SetText(LocalizationManager::GetTextWithNumber(
        isRewarded ? LocalizationKeys::VIDEO_COUNTDOWN : "ui.video.rest", static_cast<int>(std::ceil(remaining))));
  else
    countdownLabel->SetText(LocalizationManager::GetTextByKey(isRewarded ? "ui.video.ready" : "ui.video.over"));
}

void AdvertisingEditorCanvas::OnTap(Vec2 point) {
  const bool isFullScreen = fullScreenView->GetNode().IsActive();
  const auto& link = isFullScreen ? ad_.link : banner_.link;
  // An ad with a link closes by tap only on its button, even after the countdown, because a tap
  // elsewhere opens the link.
  const bool isOver = adTimer_.RemainingTime <= 0 && link.empty();  // then a tap anywhere closes
  if (isFullScreen && closeButton->GetNode().IsActive() && (isOver || closeButton->Contains(point))) return Close();
  if (link.empty() || !(isFullScreen || (bannerView->GetNode().IsActive() && bannerView->Contains(point)))) return;
  if (Links::Open(link)) OnEditorAdClick.Raise(isFullScreen ? ad_.module : AdModule::Banner);
}
void AdvertisingEditorCanvas::Close() {
  // A 15-second ad closed at second 8 still has 7 left and gives Skip; from second 15 on it gives
  // Success.
  HideAdView(ad_.module, adTimer_.RemainingTime > 0 ? AdActionResultType::Skip : AdActionResultType::Success);
}
void AdvertisingEditorCanvas::OnKey(Key key) {
  if (currentModule_ == AdModule::None) return;
  const auto& keys = currentModule_ == AdModule::Banner ? banner_.hotKeys : ad_.hotKeys;
  const auto found = std::ranges::find(keys, key, &AdCloseStatusHotKey::hotkey);
  // Neither the close button nor the countdown is asked here: the key ends the ad at any moment,
  // with the result set for that key.
  if (found != keys.end()) HideAdView(currentModule_, found->closeResultType);
}
