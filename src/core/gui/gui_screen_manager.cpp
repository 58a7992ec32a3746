/*
 * Moves full screens on and off a stack. ShowScreen announces the screen and passes through Cover
 * to Swap, which finds or builds it, puts it last in activeScreens_ and shows it. HideScreen takes
 * the opposite path: it orders the hiding and the cover, then ends in CloseScreen, which reports
 * to the caller. Callbacks may run long after the call, so they hold Refs and test them before
 * use. Screens built at preload live in a list of their own, which Find searches but showing and
 * hiding don't.
 */
#include "core/gui/gui_screen_manager.h"

#include "core/game_events.h"
#include "core/gui/control_templates.h"
#include "engine/time/waits.h"

template struct Registered<GUIScreenManager>;

void GUIScreenManager::OnEnable() { Listen(GameEvents::OnGamePreLoad, &GUIScreenManager::GameManager_OnGamePreLoad); }

GUIScreen* GUIScreenManager::FindIn(const ScreenList& list, GUIScreenType screenType) {
  for (const auto& screen : list)
    if (screen && screen->screenType == screenType) return screen.Get();
  return nullptr;
}
// The stack is searched first, so an open screen wins over a permanent one of the same type. Null
// if neither list has it.
GUIScreen* GUIScreenManager::Find(GUIScreenType screenType) const {
  GUIScreen* screen = FindIn(activeScreens_, screenType);
  return screen ? screen : FindIn(alwaysExistScreens_, screenType);
}
const Template* GUIScreenManager::ScreenTemplateByType(GUIScreenType screenType) const {
  return FindControlTemplate(screenTemplates, &GUIScreen::screenType, screenType);
}
std::string GUIScreenManager::Problem() const {
  return ControlTemplatesProblem(screenTemplates, &GUIScreen::screenType);
}
GUIScreenType GUIScreenManager::LastActiveScreenType() const {
  return activeScreens_.empty() || !activeScreens_.back() ? GUIScreenType::None : activeScreens_.back()->screenType;
}

void GUIScreenManager::Cover(bool isNeeded, std::function<void()> then) {
  // Without a cover `then` runs before this returns, so callers can't count on a delay.
  if (!isNeeded || !switchPlaneTemplate) return then();
  if (!switchPlane_) switchPlane_ = GetWorld().Instantiate(*switchPlaneTemplate, GetNode()).Get<SwitchPlane>();
  switchPlane_->ShowSwitchPlane(std::move(then));
}

void GUIScreenManager::ShowScreen(GUIScreenType screenType, const std::string& showReason,
                                  const ControlCallback& onFinished, bool isNeedSwitchPlane) {
  if (screenType != GUIScreenType::LeaderBoard) {
    // The type is tested first, so other screens leave the flag alone; the exchange then lets the
    // step be reported for the first Game screen only.
    if (screenType == GUIScreenType::Game && !std::exchange(gameScreenShown_, true))
      GameEvents::OnTechniacalStepAction.Raise("03_game_screen");
    onScreenShow.Raise(screenType, showReason);
  }
  Cover(isNeedSwitchPlane, [self = Ref<GUIScreenManager>(this), screenType, showReason, onFinished] {
    if (self) self->Swap(screenType, showReason, onFinished);
  });
}

void GUIScreenManager::Swap(GUIScreenType screenType, const std::string& showReason,
                            const ControlCallback& onFinished) {
  Ref<GUIScreen> screen = FindIn(activeScreens_, screenType);
  if (!screen) {
    const Template* made = ScreenTemplateByType(screenType);
    if (!made) return CustomDebug::LogError("There is no screen template of type {}", NameOf(screenType));
    screen = GetWorld().Instantiate(*made, *screensParent).Get<GUIScreen>();
  }
  screen->GetNode().SetActive(true);
  // These screens start a new history: the others are destroyed without Hide or any callback. The
  // screen itself leaves the list too and is put back below.
  if (std::ranges::find(clearingHistoryScreens, screenType) != clearingHistoryScreens.end()) {
    for (const auto& other : activeScreens_)
      if (other && other != screen) other->GetNode().Destroy();
    activeScreens_.clear();
  }
  // Erasing first keeps a screen from standing in the stack twice. With Menu and Game open,
  // showing Menu leaves Game, Menu.
  std::erase(activeScreens_, screen);
  activeScreens_.push_back(screen);
  screen->GetNode().SetSiblingIndex(activeScreens_.size());
  screen->Show({.showReason = showReason, .onFinished = onFinished});
}

// A kept screen is switched off before the callback, so a callback that shows it again isn't
// undone. A doomed one is destroyed after it, so the callback still gets a live screen; the node
// is tested again because the callback may have destroyed it.
void GUIScreenManager::CloseScreen(Ref<GUIScreen> screen, bool isDestroyed, const ControlCallback& onFinished) {
  if (!screen) return;
  const Ref<Node> node = &screen->GetNode();
  if (!isDestroyed) node->SetActive(false);
  if (onFinished) onFinished(screen.Get());
  if (isDestroyed && node) node->Destroy();
}

void GUIScreenManager::HideScreen(GUIScreenType screenType, const ControlCallback& onFinished, const Change& change) {
  const Ref<GUIScreen> screen = FindIn(activeScreens_, screenType);
  if (!screen)
    return Cover(change.isNeedSwitchPlane, [onFinished] {
      // Null tells that nothing was hidden, but the caller's next step still runs.
      if (onFinished) onFinished(nullptr);
    });
  // It leaves the stack before its hiding ends, so showing the same type meanwhile builds a new
  // screen.
  if (change.isNeedDestroyScreen) std::erase(activeScreens_, screen);
  const Ref<GUIScreenManager> self = this;
  const auto close = [=] {
    if (self) self->CloseScreen(screen, change.isNeedDestroyScreen, onFinished);
  };
  if (change.isNeedSwitchPlane && !change.isHideBeforeSwitchPlane) {
    Cover(true, [=] {
      if (screen) screen->Hide({.onFinished = [close](GUIControl*) { close(); }, .immediately = true});  // unseen
    });
    return;
  }
  screen->Hide({.onFinished = [self, close, change](GUIControl*) {
    if (self) self->Cover(change.isNeedSwitchPlane, close);
  }});
}

void GUIScreenManager::HideCurrentScreen(const ControlCallback& onFinished, const Change& change) {
  if (activeScreens_.empty()) {
    if (onFinished) onFinished(nullptr);
    return;
  }
  // The boosters menu lies over the screen that is meant.
  const bool isCovered = LastActiveScreenType() == GUIScreenType::BoostersMenu && activeScreens_.size() > 1;
  // With Game and BoostersMenu open the index is 2 - 2 = 0, Game. With the menu alone it is 1 - 1
  // = 0, the menu itself.
  const auto& current = activeScreens_[activeScreens_.size() - (isCovered ? 2 : 1)];
  HideScreen(current ? current->screenType : GUIScreenType::None, onFinished, change);
}

void GUIScreenManager::HideCurrentAndShow(GUIScreenType screenType, const std::string& showReason,
                                          const ControlCallback& onFinished, const Change& change) {
  // Tested before hiding, since the new screen is shown only afterwards: a missing template would
  // leave the player with the old screen gone and nothing in its place.
  if (!HasScreen(screenType))
    return LogWarning("the screen {} isn't there yet: the current one stays", NameOf(screenType));
  HideCurrentScreen(
      [self = Ref<GUIScreenManager>(this), screenType, showReason, onFinished](GUIControl*) {
        if (self) self->ShowScreen(screenType, showReason, onFinished);
      },
      change);
}

void GUIScreenManager::GameManager_OnGamePreLoad() {
  for (const auto screenType : alwaysExistScreensTypes) {
    const Template* made = ScreenTemplateByType(screenType);
    if (!made) continue;
    auto& screen = *GetWorld().Instantiate(*made, *alwaysExistParent).Get<GUIScreen>();
    alwaysExistScreens_.emplace_back(&screen);
    screen.ShowImmediately("TODO");  // the text of their reason, not a task left
  }
}
