#pragma once
#include "core/gui/gui_screen.h"
#include "core/gui/switch_plane.h"
#include "core/singletons/singleton_component.h"
#include "engine/scene/template.h"

// The stack of open screens; the last is on top. Every change of screen goes through it, each with the
// reason that analytics reports. A screen without a template is refused before anything changes.
class GUIScreenManager : public SingletonComponent<GUIScreenManager> {
 public:
  using ControlCallback = GUIControl::ControlCallback;
  struct Change {
    bool isNeedSwitchPlane = false;        // covers the change
    bool isNeedDestroyScreen = true;       // else the hidden screen waits in the stack
    bool isHideBeforeSwitchPlane = false;  // its hiding is seen before the cover comes
  };
  REFLECT(GUIScreenManager, screenTemplates, clearingHistoryScreens, alwaysExistScreensTypes,
          (switchPlaneTemplate, .optional = true), screensParent, alwaysExistParent)

  static inline Event<GUIScreenType, const std::string&>
      onScreenShow;  // at the start of every show but the leaderboard's

  void ShowScreen(GUIScreenType screenType, const std::string& showReason, const ControlCallback& onFinished = {},
                  bool isNeedSwitchPlane = false);
  void HideScreen(GUIScreenType screenType, const ControlCallback& onFinished, const Change& change);
  void HideCurrentScreen(const ControlCallback& onFinished, const Change& change);
  void HideCurrentAndShow(GUIScreenType screenType, const std::string& showReason, const ControlCallback& onFinished,
                          const Change& change);
  void HideCurrentAndShow(GUIScreenType screenType, const std::string& showReason,
                          const ControlCallback& onFinished = {}) {
    HideCurrentAndShow(screenType, showReason, onFinished, Change{});
  }

  bool HasScreen(GUIScreenType screenType) const { return ScreenTemplateByType(screenType) != nullptr; }
  GUIScreenType LastActiveScreenType() const;
  template <class T = GUIScreen>
  T* ScreenByType(GUIScreenType screenType) const {
    return dynamic_cast<T*>(Find(screenType));
  }
  const std::vector<Asset<Template>>& Templates() const { return screenTemplates; }

  std::string Problem() const;
  void OnEnable() override;

 private:
  using ScreenList = std::vector<Ref<GUIScreen>>;
  GUIScreen* Find(GUIScreenType screenType) const;
  static GUIScreen* FindIn(const ScreenList& list, GUIScreenType screenType);
  const Template* ScreenTemplateByType(GUIScreenType screenType) const;
  void Cover(bool isNeeded, std::function<void()> then);
  void Swap(GUIScreenType screenType, const std::string& showReason, const ControlCallback& onFinished);
  void CloseScreen(Ref<GUIScreen> screen, bool isDestroyed, const ControlCallback& onFinished);
  void GameManager_OnGamePreLoad();

  std::vector<Asset<Template>> screenTemplates;
  std::vector<GUIScreenType> clearingHistoryScreens, alwaysExistScreensTypes;
  Asset<Template> switchPlaneTemplate;
  Ref<Node> screensParent, alwaysExistParent;
  ScreenList activeScreens_, alwaysExistScreens_;
  Ref<SwitchPlane> switchPlane_;
  bool gameScreenShown_ = false;
};
