#pragma once
#include "engine/time/task.h"

// Whether the penguin may be brought back after a bad end.
class IReviveService {
 public:
  virtual ~IReviveService() = default;
  virtual Task<> Initialize() = 0;
};

class ReviveService : public IReviveService {
 public:
  Task<> Initialize() override { co_return; }
};
