/*
 * Credits the coins of a combo at once and lets their label rise and fade in before the node goes
 * back to its pool. Initialize() must run before Show(), which only plays the sequence built
 * there.
 */
#include "ui/announcers/combo_reward_control.h"

#include "core/pools/object_pool.h"
#include "economy/record/statistics_manager.h"

template struct Registered<ComboRewardControl>;

void ComboRewardControl::Initialize(int coinsCount, Vec2 beginPosition) {
  const Vec2 start = beginPosition + startMoveOffset;
  const auto move = [this, start](float t) {
    rectTransform->position = start + moveOffset * t;
    rectTransform->Place();
  };
  // Puts the reused node at its start before the sequence runs, so it isn't seen where it last
  // ended.
  move(0);
  canvasGroup->alpha = 0;
  animationSequence_ = Sequence(*this);
  animationSequence_.SetUnscaled()
      .Append({moveDuration, move, moveCurve})
      .Join({colorChangeDuration, [this](float t) { canvasGroup->alpha = t; }, colorChangeCurve})
      .OnComplete([this] { OnShowComplete(); });
  coinsText->SetText(fmt::format("+{}", coinsCount));
  const auto record = StatisticsManager::Instance();
  record->AddCoins(static_cast<float>(coinsCount), "", "");
  record->ComboRewardOnLevel += coinsCount;
}
void ComboRewardControl::Show() { animationSequence_.Play(); }
void ComboRewardControl::OnShowComplete() { ObjectPoolHelper::ReturnToPool(GetNode()); }
