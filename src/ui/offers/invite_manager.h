/*
 * Holds the stored number of sent invitations and its limit, and announces rewards through a
 * static event that listeners can reach without an instance.
 */
#pragma once
#include "core/prefs/stored.h"
#include "core/singletons/singleton_component.h"
#include "engine/time/task.h"

// Lets the player invite friends, for a reward.
class InviteManager : public SingletonComponent<InviteManager> {
 public:
  REFLECT(InviteManager, invitesNeeded)
  static inline Event<> OnRewardReceived;

  bool IsInviteAvailable() const;
  int InvitesNeeded() const { return invitesNeeded; }
  Stored<int> InvitesCount{"invites_count"};
  void InviteForReward(std::function<void(bool isSent)> callback);

 private:
  Task<> Share(std::function<void(bool)> callback);
  int invitesNeeded = 5;
  // Set from the start of a share until its e-mail call returns.
  bool isSharing_ = false;
};
