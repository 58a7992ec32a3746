#pragma once
#include "core/gui/gui_popup.h"
#include "core/singletons/singleton_component.h"
#include "core/util/static_container.h"

// Sends players to the game's pages elsewhere, and rewards them when they come back.
class SocialManager : public SingletonComponent<SocialManager> {
 public:
  REFLECT(SocialManager)
  static inline Event<> OnRewardReceived;

  static std::string SocialUrlLink();  // empty: there is no page to go to
  void GetSocialRewardFromPopupType(GUIPopupType popupType);
  static void SetSkippedSocialOffer(GUIPopupType popupType);
  bool IsRewardForced() const { return cheats_ && cheats_->ForceLikeSubscribe(); }  // testers go nowhere for it

  void OnEnable() override;
  void OnStart() override;

 private:
  void ReceiveReward();
  GUIPopupType currentRewardPopupType_ = GUIPopupType::None;  // whose page the player went to
  Ref<ICheatController> cheats_;
};
