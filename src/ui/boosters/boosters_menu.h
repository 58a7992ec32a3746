/*
 * Declares a set of booster panels that comes and goes by one tween, and a compact variant whose
 * panels share a single hint.
 */
#pragma once
#include "core/gui/tweener.h"
#include "core/scheduling/scheduler.h"
#include "ui/boosters/booster_panel.h"

// A panel for each booster, in the inventory's order.
class BoostersMenu : public Component {
 public:
  REFLECT(BoostersMenu, _appearanceDoTweenAnimation, _boosterPanels)
  void OnCreate() override;
  void Show() { _appearanceDoTweenAnimation->Play(true); }
  virtual void Hide() { _appearanceDoTweenAnimation->Play(false); }
  const std::vector<Ref<BoosterPanel>>& Panels() const { return _boosterPanels; }

 private:
  Ref<Tweener> _appearanceDoTweenAnimation;
  // Entry i gets the inventory's type i, so there must be at least as many panels as types.
  std::vector<Ref<BoosterPanel>> _boosterPanels;
};

// Tells in a bubble what a locked booster waits for.
class CompactBoostersMenu : public BoostersMenu {
 public:
  REFLECT(CompactBoostersMenu, _hint, _hintDoTweenAnimation, _nameLabel, _requirementLabel)
  void OnCreate() override;
  void Hide() override;

 private:
  void ShowHint(const BoosterPanel& panel);
  void ShowHintFor(const BoosterPanel& panel);
  void HideHint();

  Ref<Node> _hint;
  Ref<Tweener> _hintDoTweenAnimation;
  Ref<Label> _nameLabel, _requirementLabel;
  // Stays true while an open hint moves to another panel.
  bool isHintVisible_ = false;
  // The pending close of the hint, replaced whenever one is shown.
  std::shared_ptr<SchedulerTask> hiding_;
};
