/*
 * Places the flag, writes the distance on it and makes it visible, playing the appearing clip with
 * the idle one queued behind it.
 */
#include "gameplay/boards/bigboard_flag_view.h"

#include "engine/scene/node.h"
#include "gameplay/boards/board_distance.h"

template struct Registered<BigboardFlagView>;

void BigboardFlagView::Show(Vec2 position, float distance) {
  Get<UiRect>()->position = position;
  Get<UiRect>()->Place();
  _distanceText->SetText(BoardDistanceText(distance));
  canvasGroup->alpha = 1;
  redFlagAnimation->Play(appearFlagAnimationName, false);
  redFlagAnimation->Queue(idleFlagAnimation, true);
}
