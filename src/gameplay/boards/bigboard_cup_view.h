#pragma once
#include "core/gui/tweens.h"

// The emblem of a league on the map: pale until the league is reached.
class BigboardCupView : public Component {
 public:
  REFLECT(BigboardCupView, leagueKey, fadingOutDuration, timeBeforeCupShow, fxTransform,
          (leagueCupSpriteTweenColor, .optional = true))

  const std::string& LeagueKey() const { return leagueKey; }
  void SetProgress(float progress) const;
  // Lights up when the league's way is entered for the first time.
  Task<> TryOpen(float fromFillProgress, float toFillProgress);

 private:
  std::string leagueKey;
  float fadingOutDuration = 0.4f, timeBeforeCupShow = 0.2f;
  Ref<Node> fxTransform;
  Ref<TweenColor> leagueCupSpriteTweenColor;
};
