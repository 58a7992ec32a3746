/*
 * Runs one revive offer as a coroutine: the bear walks to the penguin, the player is asked, and a
 * yes ends in a blow that revives. The code tests isOver after each wait, so a throw that went on
 * meanwhile ends the offer as Interrupted.
 */
#include "gameplay/level/revive_sequence.h"

#include "engine/time/waits.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/camera/camera_controller.h"

Task<ReviveEnd> OfferRevive(Ref<BeatingCharacter> bear, Ref<FlyingCharacter> penguin,
                            std::function<Task<ReviveParameters>()> ask, std::function<bool()> isOver) {
  co_await Until([&] { return isOver() || !CameraController::Instance()->IsFinishZoomingAvailable(); });
  if (isOver()) co_return ReviveEnd::Interrupted;
  const Vec2 position = penguin->GetNode().WorldPosition();
  co_await bear->MoveFromRightToPosition(position);
  if (isOver()) co_return ReviveEnd::Interrupted;
  bear->EnableTextObject();
  const ReviveParameters answer = co_await ask();
  // Comes before the isOver test, so that the text also goes away when the offer is interrupted
  // during the question.
  if (bear) bear->DisableTextObject();
  if (isOver()) co_return ReviveEnd::Interrupted;
  if (!answer.Result) co_return ReviveEnd::Declined;
  co_await bear->BeatFromFloor(position);
  if (isOver()) co_return ReviveEnd::Interrupted;
  co_return penguin->Revive(answer.Direction() * answer.Power) ? ReviveEnd::Revived : ReviveEnd::Declined;
}
