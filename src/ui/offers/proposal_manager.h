#pragma once
#include "core/prefs/stored.h"
#include "core/singletons/singleton_component.h"
#include "economy/upgrades/upgrade_info.h"

ENUM(MenuScreenProposalType, None = 0, DailyGift = 1, FreeChest = 2)

// Decides what the game offers between matches.
class ProposalManager : public SingletonComponent<ProposalManager> {
 public:
  REFLECT(ProposalManager)
  static inline Event<bool> OnFreeChestStateChange;     // whether it may be taken
  static inline Event<int> OnFreeChestTimerTimeChange;  // seconds until then

  MenuScreenProposalType MenuProposalType() const { return MenuScreenProposalType::None; }
  bool IsMenuScreenProposalsAvailable() const { return false; }
  bool IsFreeChestAvailable() const { return false; }
  Stored<MenuScreenProposalType> LastMenuProposalType{"last_menu_proposal_type"};

  // A level for a video, or for a friend invited.
  Stored<UpgradeType> CurrentVideoUpgradeType{"current_video_upgrade_type"},
      CurrentSocialUpgradeType{"current_social_upgrade_type"};
  bool IsVideoUpgradeAvailable() const { return CurrentVideoUpgradeType != UpgradeType::None; }
  void ClaimVideoUpgrade() { CurrentVideoUpgradeType = UpgradeType::None; }
};
