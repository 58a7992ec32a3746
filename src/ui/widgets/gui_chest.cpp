/*
 * Runs the chest's entrance as a chain in which events of one clip set off the next step. The
 * chest appears with a sparkle, Appear_End schedules the jump, and Jump_End brings dust and a
 * vibration. Open_Start plays an effect of its own, and Open_End is passed on through OnOpenEnd.
 */
#include "ui/widgets/gui_chest.h"

#include "core/effects/particle_system_manager.h"
#include "core/keys/particle_system_keys.h"
#include "core/scheduling/scheduler.h"

template struct Registered<GUIChest>;

void GUIChest::OnEnable() {
  // Listens before the first clip starts, because without Appear_End the chest would never jump.
  Listen(chestAnimation->Player().event,
         [this](const Clip&, const std::string& event) { ChestAnimation_OnEvent(event); });
  chestAnimation->GetNode().SetPosition(chestAnimationPosition);
  Scheduler::Instance().CallMethodWithDelay(
      this,
      [this] {
        chestAnimation->Play(ANIMATION_APPEAR, false);
        ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::CHEST_RESULT_SCREEN_SPARKLE,
                                                          effectIdleTransform.Get());
      },
      0);
}

void GUIChest::ChestAnimation_OnEvent(const std::string& event) {
  if (event == "Appear_End")
    Scheduler::Instance().CallMethodWithDelay(
        this,
        [this] {
          chestAnimation->Play(ANIMATION_JUMP, false);
          // Queued behind the jump, so that the chest goes over into a loop.
          chestAnimation->Queue("idle", true);
        },
        jumpAnimationDelay);
  if (event == "Jump_End") LandFromJump();
  if (event == "Open_Start")
    ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::CHEST_INGAME_OPEN, effectOpenTransform.Get());
  if (event == "Open_End") OnOpenEnd.Raise();
}
void GUIChest::LandFromJump() {
  // Created at the first landing and kept for later ones. Creation may yield nothing, hence the
  // second check.
  if (!jumpEffect_)
    jumpEffect_ = ParticleSystemManager::Instance()->CreateSystem(ParticleSystemKeys::CHEST_RESULT_SCREEN_DUST, false,
                                                                  effectIdleTransform.Get());
  if (jumpEffect_) jumpEffect_->Play();
  VibrationManager::Instance()->PlayVibration(jumpEndVibrationType);
}
