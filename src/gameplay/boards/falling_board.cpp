/*
 * Lets a board fall into the world and reports its landing. Fall places the board and starts the
 * clip; the clip's event then triggers the effects, the sound, the level's response and finally
 * Landed, the hook for derived boards. OnStart separately keeps the content's drawables off for a
 * short time.
 */
#include "gameplay/boards/falling_board.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/keys/particle_system_keys.h"
#include "core/scheduling/scheduler.h"
#include "engine/platform/input.h"
#include "engine/time/waits.h"
#include "gameplay/level/levels_manager.h"

void FallingBoard::OnEnable() {
  Listen(boardAnimation->Player().event, [this](const Clip&, const std::string& event) {
    if (event != appearEventName) return;
    for (const auto& stick : stickTransforms)
      ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::BIG_BOARD_STICK, stick->WorldPosition(), 0,
                                                        stick.Get(), TransformMode::World);
    AudioManager::Instance()->PlayAudioWithKey(appearSoundName);
    const float x = GetNode().WorldPosition().x;
    if (const auto level = LevelsManager::Instance()->CurrentLevel())
      level->BoardEndFalling(x - leftBorderOffset, x + rightBorderOffset);
    Landed();
  });
}

float FallingBoard::ScaleForWindow() {
  constexpr float kWidth = 2272;
  // Shrinks but does not enlarge: a quotient of 1136 gives 0.5, and 2272 or more stays at 1.
  return std::min(1.f, Screen::size.x / Screen::Ratio() / kWidth);
}

// The clip name is taken by value, as the coroutine may outlast the caller's string.
Task<> FallingBoard::Fall(Vec2 finishPosition, std::string clip) {
  GetNode().SetWorldPosition(finishPosition + boardShift * ScaleForWindow());
  boardAnimation->Play(clip, false);
  // Hidden just after the clip starts, and shown again once the short delay has passed.
  boardAnimation->isShown = false;
  co_await Delay(0.05);
  boardAnimation->isShown = true;
}

void FallingBoard::OnStart() {
  EnableRenderers(false);
  Scheduler::Instance().CallMethodWithDelay(
      this, [this] { EnableRenderers(); }, RenderersShowingDelay);
}
void FallingBoard::EnableRenderers(bool isEnabled) {
  // Inactive nodes are included, so what is activated later has the right setting too.
  for (auto* drawable : contentTransform->GetAllInChildren<Drawable>(Node::Inactive::Include))
    drawable->SetEnabled(isEnabled);
}
