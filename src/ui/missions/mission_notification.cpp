/*
 * Announces a reached mission by sliding a panel in, playing an effect, waiting and sliding it out
 * again. The whole course is one sequence, built anew for each mission from two calls of Append. A
 * mission reached during an announcement replaces it, because Announce begins with ResetState.
 */
#include "ui/missions/mission_notification.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "economy/ads/custom_advertising_manager.h"
#include "engine/scene/services.h"
#include "engine/ui/ui_rect.h"
#include "meta/missions/missions_manager.h"

template struct Registered<MissionNotification>;

void MissionNotification::Construct(Services& services) {
  // May be null, which counts as no advertising banner.
  customAdvertisingManager_ = services.Find<CustomAdvertisingManager>();
}
void MissionNotification::OnEnable() { Listen(MissionsManager::OnMissionReached, &MissionNotification::Announce); }
void MissionNotification::ResetState() {
  // Killed first, or a running sequence would go on writing the position and alpha set below.
  animation_.Kill();
  Get<UiRect>()->position = fromPositionAnimation;
  Get<CanvasGroup>()->alpha = 0;
}

void MissionNotification::Announce(const MissionBase& mission) {
  ResetState();
  iconImage->texture = mission.Icon();
  textDescription->SetText(mission.MissionDescription());
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::MISSION_COMPLETE);
  // Looked up once per announcement. With a target of (0, 10) and a banner showing, the panel
  // stops at (0, 100); a banner that appears later does not move it.
  const bool isBannerShowing = customAdvertisingManager_ && customAdvertisingManager_->IsBannerShowing();
  animation_ = Sequence(*this);
  Append(toPositionAnimation + Vec2{0, isBannerShowing ? kBannerHeight : 0}, showPositionCurve, 1, showColorCurve);
  animation_.AppendCallback([this] {
    ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::MISSION_REACHED_IN_GAME, effectAnchor.Get());
  });
  animation_.AppendInterval(delayBeforeHiding);
  Append(fromPositionAnimation, hidePositionCurve, 0, hideColorCurve);
  animation_.Play();
}
void MissionNotification::Append(Vec2 position, const Curve& positionCurve, float alpha, const Curve& colorCurve) {
  auto& rect = *Get<UiRect>();
  auto& group = *Get<CanvasGroup>();
  // Join makes the fade run alongside the move just appended, so the move has to come first. The
  // lambdas refer to the components themselves, not to locals of this call, and stay valid while
  // those live.
  animation_
      .Append(Tween::To<Vec2>([&] { return rect.position; }, [&](Vec2 value) { rect.position = value; }, position,
                              durationPosition, positionCurve))
      .Join(Tween::To<float>([&] { return group.alpha; }, [&](float value) { group.alpha = value; }, alpha,
                             durationColor, colorCurve));
}
