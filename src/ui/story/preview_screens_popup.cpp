/*
 * Leads through pages one press at a time and marks the point of the current one. Enabling the
 * popup shows the page at the current index and records at once that the pages are no longer due.
 */
#include "ui/story/preview_screens_popup.h"

#include "economy/record/statistics_manager.h"
#include "ui/offers/proposal_manager.h"

template struct Registered<PreviewScreensPopup>;

void PreviewScreensPopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(_nextScreenButton->clicked, [this] {
    ++currentScreenIndex_;
    EnableNextScreen();
  });
  EnableNextScreen();
  StatisticsManager::Instance()->IsPreviewScreensAvailable = false;
}
void PreviewScreensPopup::EnableNextScreen() {
  for (std::size_t i = 0; i < _previewScreensList.size(); ++i) {
    const bool isCurrent = i == currentScreenIndex_;
    _previewScreensList[i]->SetActive(isCurrent);
    _navigationPoints[i]->texture = isCurrent ? _selectedScreenPoint : _unSelectedScreenPoint;
  }
  // With three pages the third press makes the index 3: the loop has turned all pages off, and the
  // popup closes.
  if (currentScreenIndex_ >= _previewScreensList.size()) CloseButton_OnClick();
}
void PreviewScreensPopup::CloseButton_OnClick() {
  GUIPopup::CloseButton_OnClick();
  ProposalManager::Instance()->RequestHistoryScreen();
}
