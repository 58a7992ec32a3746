/*
 * Gives each booster type a panel and, in the compact menu, moves one shared hint to the locked
 * panel that was tapped. A hint already open shrinks first and reappears at the new panel; it
 * closes after 5 s or with the menu.
 */
#include "ui/boosters/boosters_menu.h"

template struct Registered<BoostersMenu>;
template struct Registered<CompactBoostersMenu>;

void BoostersMenu::OnCreate() {
  const auto types = BoostersInventory::Instance()->GetBoosterTypes();
  // Panels are matched by index; with fewer panels than types at() throws.
  for (std::size_t i = 0; i < types.size(); ++i) _boosterPanels.at(i)->Initialize(types[i]);
}

void CompactBoostersMenu::OnCreate() {
  BoostersMenu::OnCreate();
  _hint->SetActive(false);
  for (const auto& panel : Panels())
    Listen(panel->ActionButton().clicked, [this, panel] {
      if (panel->ShownState() == BoosterState::Locked) ShowHint(*panel);
    });
}
void CompactBoostersMenu::Hide() {
  HideHint();
  BoostersMenu::Hide();
}

void CompactBoostersMenu::ShowHint(const BoosterPanel& panel) {
  if (!isHintVisible_) return ShowHintFor(panel);
  _hintDoTweenAnimation->scaleDuration = 0.5f;
  // Held as a Ref and tested, as the panel may be gone when the shrinking ends.
  _hintDoTweenAnimation->SetBeginState(0, [this, next = Ref<const BoosterPanel>(&panel)](Tweener&) {
    if (next) ShowHintFor(*next);
  });
}
void CompactBoostersMenu::ShowHintFor(const BoosterPanel& panel) {
  constexpr float kTimeToRead = 5;
  const auto inventory = BoostersInventory::Instance();
  _hint->SetParent(panel.ActionButton().GetNode(), Keep::Local);
  _hint->SetActive(true);
  _nameLabel->SetText(inventory->GetBoosterLocalizedName(panel.Type()));
  _requirementLabel->SetText(inventory->GetBoosterLocalizedRequirement(panel.Type()));
  _hintDoTweenAnimation->scaleDuration = 1;
  _hintDoTweenAnimation->SetBeginStateImmediately();
  _hintDoTweenAnimation->SetEndState();
  isHintVisible_ = true;
  // Otherwise the previous timer would close the new hint: shown 4 s after the first, it would
  // last just 1 s.
  if (hiding_) Scheduler::Instance().UnscheduleTask(hiding_);
  hiding_ = Scheduler::Instance().CallMethodWithDelay(
      this, [this] { HideHint(); }, kTimeToRead, true);
}
void CompactBoostersMenu::HideHint() {
  // Does nothing for a hint already closed, so the timer may still fire after Hide().
  if (std::exchange(isHintVisible_, false)) _hintDoTweenAnimation->SetBeginState();
}
