/*
 * Builds and arranges the cells of the menu's bottom panel: the offer first, then the upgrades in
 * their menu order. The cells are made once and refreshed on later calls. ActivateCell keeps one
 * cell open and folds those behind it, whether a tap, a free upgrade or a vanished offer asked for
 * it. The order in movingMenuControls_ decides which cell lies behind which.
 */
#include "economy/upgrades/upgrade_manager.h"
#include "gameplay/tutorial_manager.h"
#include "ui/menu/gui_upgrade_control.h"
#include "ui/menu/menu_screen.h"

GUIMovingMenuControl& MenuScreen::CreateCell(const Asset<Template>& cell, float size, float foldedSize,
                                             bool isVisible) {
  auto& control = *GetWorld().Instantiate(*cell, bottomPanelParent->GetNode()).Get<GUIMovingMenuControl>();
  control.Initialize(size, foldedSize, isVisible);
  movingMenuControls_.emplace_back(&control);
  return control;
}
void MenuScreen::CreateMovingControls() {
  isUpgradesPurchaseAvailable_ = wasUpgradeBought_ = false;
  const auto& upgrades = UpgradeManager::Instance()->MenuUpgradesOrder();
  // Counts the upgrades from the current one to the end, as each cell spans those behind it. With
  // three upgrades the offer's width gets three increments, and the upgrades get two, one and
  // none.
  auto cellsLeft = static_cast<float>(upgrades.size());
  CreateCell(bottomPanelProposalCellTemplate, _proposalPanelSize + _panelSizeIncrement * cellsLeft, 0, false)
      .ShowImmediately("no_track");
  for (const auto type : upgrades) {
    // The cast throws if the template holds another kind of control. The last upgrade is the one
    // that starts open.
    auto& control = dynamic_cast<GUIUpgradeControl&>(
        CreateCell(bottomPanelUpgradeCellTemplate, _upgradePanelSize + _panelSizeIncrement * (cellsLeft - 1),
                   _foldedPanelSize * cellsLeft, cellsLeft == 1));
    // Has to precede the showing, which can fill in the cell and find out whether it is affordable
    // only with an upgrade set.
    control.SetCurrentUpgradeInfo(type);
    control.ShowImmediately("initialize_move");
    isUpgradesPurchaseAvailable_ |= control.IsPurchaseAvailable();
    upgradeControls_.emplace_back(&control);
    --cellsLeft;
  }
  // Connected after the loop, so changes during creation don't rearrange a half-built panel;
  // InitializeMovingControls lays it out right afterwards.
  for (const auto& cell : movingMenuControls_) Listen(cell->EnabledChanged, [this] { Cell_EnabledChanged(); });
}

void MenuScreen::InitializeMovingControls() {
  if (movingMenuControls_.empty()) CreateMovingControls();
  LayOutCells();
  const auto tutorial = TutorialManager::Instance();
  if (tutorial->IsUpgradesAvailable()) {
    bottomPanelAppearAnimation->SetEndState();
    for (const auto& cell : movingMenuControls_) cell->Refresh();
    // Comes after the refreshes and may replace the open cell with one that has a free level.
    ShowMarkedUpgrade();
  } else if (tutorial->IsUpgradeTutorialActive() && isUpgradesPurchaseAvailable_) {
    EnableUpgradeTutorial(true);
    faderAnimation->GetNode().SetActive(true);
    faderAnimation->SetEndState();
  }
}

// The enabled cells stand in the middle of the panel.
void MenuScreen::LayOutCells() {
  // A cell's width includes those behind it, so the first enabled one gives the width of the whole
  // group. At 700 in a panel of 1000, each cell is placed at -150; with none enabled the width
  // counts as 0.
  const auto first = std::ranges::find_if(movingMenuControls_, [](const auto& cell) { return cell->IsCellEnabled(); });
  const float width = first == movingMenuControls_.end() ? 0 : (*first)->RectTransform().size.x;
  for (const auto& cell : movingMenuControls_)
    cell->RectTransform().position = {(width - bottomPanelParent->size.x) / 2, 0};
}

// Cells up to and including the activated one unfold and the later ones fold. Of four cells,
// activating the second folds the third and fourth.
void MenuScreen::ActivateCell(const GUIMovingMenuControl& activated) {
  bool isPassed = false;
  for (const auto& cell : movingMenuControls_) {
    if (isPassed)
      cell->Fold();
    else
      cell->Unfold();
    isPassed |= cell == &activated;
    cell->MarkVisible(cell == &activated, false);
    // After MarkVisible, because the alert of an upgrade cell depends on its visibility.
    cell->Refresh();
  }
}
void MenuScreen::Cell_EnabledChanged() {
  LayOutCells();
  const auto isEnabled = [](const auto& cell) { return cell->IsCellEnabled(); };
  // The open cell stays as long as it is enabled; if it was the one that went, the last enabled
  // cell opens instead.
  if (std::ranges::any_of(movingMenuControls_, [&](const auto& c) { return isEnabled(c) && c->IsVisible(); })) return;
  const auto last = std::ranges::find_if(movingMenuControls_ | std::views::reverse, isEnabled);
  ActivateCell(last == movingMenuControls_.rend() ? *movingMenuControls_.front() : **last);
}
void MenuScreen::ShowMarkedUpgrade() {
  // With several free upgrades, the first in menu order wins.
  const auto marked = std::ranges::find_if(upgradeControls_, [](const auto& c) { return c->IsFreeUpgradeAvailable(); });
  if (marked != upgradeControls_.end()) ActivateCell(**marked);
}

void MenuScreen::EnableUpgradeTutorial(bool isEnabled) {
  if (isEnabled) bottomPanelAppearAnimation->SetEndState();
  for (const auto& upgrade : upgradeControls_) upgrade->EnableTutorialMode(isEnabled, UpgradeType::BeatForce);
}
