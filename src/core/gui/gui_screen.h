#pragma once
#include "core/gui/gui_control.h"

ENUM(GUIScreenType, None = 0, Loading = 1, Game = 2, Menu = 3, ChestMenu = 4, DailyGift = 5, Roulette = 6,
     Universal = 7, Upgrade = 8, LeaderBoard = 9, ChestResult = 10, Loader = 11, WhackAMole = 12, BoostersMenu = 13,
     ExchangeTutorialScreen = 14, Exchanger = 15, Revive = 16)

// A full screen of the interface. Input rests while it comes and goes.
class GUIScreen : public GUIControl {
 public:
  GUIScreenType screenType = GUIScreenType::None;
  bool isAffectMusicAndSoundsVolume = true;  // the game's sounds step back behind it
  REFLECT(GUIScreen, screenType, isAffectMusicAndSoundsVolume)

  static inline Event<GUIScreen&> OnShowStart, OnShow, OnHideStart, OnHide;

  using GUIControl::Hide;
  using GUIControl::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void OnDisable() override;  // whatever ended it, input is free again
};
