/*
 * Puts the boosters button on the side of the menu that the remote JSON names, and moves it in and
 * out with that side's tweener. Enabling binds the remote values, then either sets the button up
 * or switches it off while boosters are unavailable. Show and Hide run the same setup first, so a
 * button that was off comes to life at the first call after boosters become available.
 */
#include "ui/screens/boosters_menu_button.h"

#include "core/gui/gui_screen_manager.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/boosters/boosters_menu_config.h"
#include "engine/scene/services.h"
#include "gameplay/level/level.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<BoostersMenuButton>;

void BoostersMenuButton::Construct(Services& services) { remoteConfigService_ = &services.Get<RemoteConfigService>(); }
void BoostersMenuButton::OnEnable() {
  // Bound before Initialize below, which reads BoostersMenuConfigJSON to choose the side.
  remoteConfigService_->Bind(*this);
  Listen(_showBoostersMenuSideButton->onClick(), [this] {
    _showBoostersMenuButtonNotificationAlert->SetActive(false);
    if (const auto screens = GUIScreenManager::Instance(); screens->HasScreen(GUIScreenType::BoostersMenu))
      screens->ShowScreen(GUIScreenType::BoostersMenu, "boosters_menu_button");
  });
  Listen(Level::OnLevelStateChanged, [this](LevelState state, Vec2) {
    const auto boosters = BoostersInventory::Instance();
    // A click clears the alert, and the next return to the main menu lights it again if a booster
    // is still free.
    if (state == LevelState::MainMenu && boosters->IsBoostersAvailable() && boosters->IsAnyBoosterFree())
      _showBoostersMenuButtonNotificationAlert->SetActive(true);
  });
  if (BoostersInventory::Instance()->IsBoostersAvailable())
    Initialize();
  else
    _showBoostersMenuSideButton->GetNode().SetActive(false);
}
void BoostersMenuButton::OnDisable() { remoteConfigService_->Unbind(this); }

void BoostersMenuButton::Initialize() {
  // A set animation_ also marks the setup as done: the side is chosen once, and later calls pass
  // straight through.
  if (animation_) return;
  const bool isLeft = BoostersMenuConfig::Read(BoostersMenuConfigJSON).side == BoostersMenuSide::Left;
  if (isLeft) _showBoostersMenuSideButton->PlaceInto(*_leftSideButtonContainer, true);
  animation_ = isLeft ? leftSideButtonContainerAnimation : rightSideButtonContainerAnimation;
  _showBoostersMenuSideButton->GetNode().SetActive(true);
}
void BoostersMenuButton::Show() {
  if (!BoostersInventory::Instance()->IsBoostersAvailable()) return;
  Initialize();
  animation_->SetEndState();
  _showBoostersMenuSideButton->SetInteractable(true);
}
void BoostersMenuButton::Hide() {
  if (!BoostersInventory::Instance()->IsBoostersAvailable()) return;
  Initialize();
  animation_->SetBeginState();
  _showBoostersMenuSideButton->SetInteractable(false);
}
