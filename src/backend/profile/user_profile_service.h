#pragma once
#include "engine/time/task.h"

// The player's account on the backend.
class UserProfileService {
 public:
  bool HasAccount() const { return false; }
  Task<bool> DeleteAccount() { co_return false; }  // whether it is gone
};
