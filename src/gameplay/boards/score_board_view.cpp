#include "gameplay/boards/score_board_view.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/scheduling/scheduler.h"
#include "engine/time/waits.h"
#include "gameplay/boards/board_distance.h"
#include "gameplay/level/levels_manager.h"

template struct Registered<ScoreBoardView>;
template struct Registered<BestScoreBoardView>;

void ScoreBoardView::OnEnable() {
  Listen(boardAnimation->Player().event, [this](const Clip&, const std::string& event) {
    if (event != appearEventName) return;
    for (const auto& stick : stickTransforms)
      ParticleSystemManager::Instance()->PlaySystemOnce("FxBigBoardStick", stick->WorldPosition(), 0, stick.Get(),
                                                        TransformMode::World);
    AudioManager::Instance()->PlayAudioWithKey(appearSoundName);
    const float x = GetNode().WorldPosition().x;
    if (const auto level = LevelsManager::Instance()->CurrentLevel()) level->BoardEndFalling(x, x);
  });
}

void ScoreBoardView::Initialize(Vec2 finishPosition, float distance) {
  GetNode().SetWorldPosition(finishPosition + boardShift);
  if (distanceLabel) distanceLabel->SetText(BoardDistanceText(distance));
  Start(Appear());
}
Task<> ScoreBoardView::Appear() {
  boardAnimation->Play("appear", false);
  boardAnimation->isShown = false;
  co_await Delay(0.05);
  boardAnimation->isShown = true;
  Appeared();
}

void ScoreBoardView::OnStart() {
  EnableRenderers(false);
  Scheduler::Instance().CallMethodWithDelay(
      this, [this] { EnableRenderers(); }, RenderersShowingDelay);
}
void ScoreBoardView::EnableRenderers(bool isEnabled) {
  for (auto* drawable : contentTransform->GetAllInChildren<Drawable>(Node::Inactive::Include))
    drawable->SetEnabled(isEnabled);
}

void BestScoreBoardView::Appeared() {
  if (!shineEffectParentTransform) return;
  const auto shine = ParticleSystemManager::Instance()->CreateSystem(
      "FxResultScreenBoardRed", true, {}, 0, shineEffectParentTransform.Get(), TransformMode::Local);
  if (shine) shine->Play();
}
