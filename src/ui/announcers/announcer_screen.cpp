/*
 * Drives one announcement at a time through its updater, in a coroutine that the screen holds and
 * can drop at any moment. ShowAnnouncer picks the view, sends the current one away and starts
 * Announce, which goes through Initialize, Show, Update, Hide and Clear. A view that is replaced
 * or hidden early leaves through HideView, a separate coroutine, so it may still be going while
 * the next one comes. currentAnnouncer_ tells these paths who is on, and cameraFaded_ whether the
 * game is dark.
 */
#include "ui/announcers/announcer_screen.h"

#include "core/audio/audio_manager.h"
#include "economy/record/statistics_manager.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/tutorial_manager.h"
#include "ui/announcers/combo_announcer.h"
#include "ui/announcers/sky_diver_announcer.h"

template struct Registered<AnnouncerScreen>;

void AnnouncerScreen::OnCreate() {
  // UpdaterOf falls back on this entry for types without an updater of their own; without it, such
  // a type would throw there.
  updaters_[AnnouncerType::None] = std::make_unique<BaseAnnounceUpdater>();
  updaters_[AnnouncerType::Combo] = std::make_unique<ComboAnnounceUpdater>();
  updaters_[AnnouncerType::SkyDiver] = std::make_unique<SkyDiverAnnounceUpdater>();
}
void AnnouncerScreen::OnEnable() {
  Listen(FlyingCharacter::OnFlyingCharacterStateChanged, [this](FlyingCharacter&, FlyingCharacterState state) {
    if (state == FlyingCharacterState::Finish) HideAnnouncer();  // there is nothing to praise any more
  });
}
void AnnouncerScreen::OnDisable() {
  // The routine goes first, so that it can't use an updater after Clear. The fade is lifted while
  // currentAnnouncer_ still names the view whose info decides about it.
  announceUpdateRoutine_.reset();
  for (const auto& [type, updater] : updaters_) updater->Clear();
  if (currentAnnouncer_) LiftCameraFade(*currentAnnouncer_);
  currentAnnouncer_ = {};
}
void AnnouncerScreen::Tick(float) {  // a lesson that holds the time speaks alone
  const auto lessons = TutorialManager::InstanceIfExist();
  // Only the alpha changes; the current announcement isn't ended by this.
  Get<CanvasGroup>()->alpha = lessons && lessons->IsAbilityTutorialFreezeActive() ? 0 : 1;
}

AnnouncerView* AnnouncerScreen::FindView(AnnouncerType type) const {
  const auto found = std::ranges::find_if(announcerViews, [=](const auto& view) { return view->info.type == type; });
  return found == announcerViews.end() ? nullptr : found->Get();
}
IAnnouncerUpdater& AnnouncerScreen::UpdaterOf(const AnnouncerView& view) const {
  const auto found = updaters_.find(view.info.type);
  return *(found == updaters_.end() ? updaters_.at(AnnouncerType::None) : found->second);
}

// A request is dropped, not queued, when its type is already on or the current view is still
// coming in. Great replaces a Combo that is Visible, but not one that is Showing.
void AnnouncerScreen::ShowAnnouncer(AnnouncerType type) {
  if (!IsEnabled()) return;
  if (currentAnnouncer_ &&
      (currentAnnouncer_->info.type == type || currentAnnouncer_->State() == AnnounceState::Showing))
    return;
  AnnouncerView* view = FindView(type);
  // Checked before ReplaceCurrent, so a type without a view leaves the current announcement alone.
  if (!view) return;
  ReplaceCurrent();
  announceUpdateRoutine_ = Announce(view);
}
void AnnouncerScreen::HideAnnouncer() {
  if (currentAnnouncer_) ReplaceCurrent();
}
void AnnouncerScreen::ReplaceCurrent() {
  announceUpdateRoutine_.reset();
  // Emptied before the view hides, since HideView later compares the two to learn whether the view
  // has been announced again.
  if (const auto view = std::exchange(currentAnnouncer_, {})) Start(HideView(view));
}

Task<> AnnouncerScreen::Announce(Ref<AnnouncerView> view) {
  currentAnnouncer_ = view;
  IAnnouncerUpdater& updater = UpdaterOf(*view);
  AudioManager::Instance()->PlayAudioWithKey(view->info.sound);
  FadeCamera(*view);
  // Paid at the start, so an announcement that is cut short has given its coins all the same.
  if (view->info.reward > 0)
    StatisticsManager::Instance()->AddCoins(static_cast<float>(view->info.reward), "anouncer", "gameplay_reward");
  updater.Initialize(*view);
  AnnouncerShown.Raise();
  co_await updater.Show();
  co_await updater.Update();
  // Lifted before the view hides, so the game brightens while the view is going.
  LiftCameraFade(*view);
  co_await updater.Hide();
  updater.Clear();
  currentAnnouncer_ = {};
  // Reached only by an announcement that runs its full course; one that is replaced or hidden
  // early is dropped before this.
  AnnouncerHidden.Raise();
}
Task<> AnnouncerScreen::HideView(Ref<AnnouncerView> view) {
  if (view->State() == AnnounceState::Hidden) co_return;
  IAnnouncerUpdater& updater = UpdaterOf(*view);
  LiftCameraFade(*view);
  co_await updater.Hide();
  // The updater is shared by both runs, and clearing it now would stop the work of the new one,
  // such as the counting of a combo.
  if (currentAnnouncer_ != view) updater.Clear();  // else it is on again already
}

void AnnouncerScreen::FadeCamera(const AnnouncerView& view) {
  constexpr float kSeconds = 0.2f;
  // A view without a fade leaves the flag untouched, because the exchange comes second. The flag
  // lets only the first call through until the fade is lifted.
  if (!view.info.isNeedCameraFade || std::exchange(cameraFaded_, true)) return;
  CameraController::Instance()->ChangeFade(false, true, kSeconds, *this);
}
void AnnouncerScreen::LiftCameraFade(const AnnouncerView& view) {
  constexpr float kSeconds = 0.5f;
  if (!view.info.isNeedCameraFade || !std::exchange(cameraFaded_, false)) return;
  // This also runs when the screen is disabled, when the camera may be gone already.
  if (const auto camera = CameraController::InstanceIfExist()) camera->ChangeFade(false, false, kSeconds, *this);
}
