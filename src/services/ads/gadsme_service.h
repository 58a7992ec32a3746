#pragma once

// Ads on billboards inside the world.
class IGadsmeService {
 public:
  virtual ~IGadsmeService() = default;
  virtual void Initialize() = 0;
};

class GadsmeService : public IGadsmeService {
 public:
  void Initialize() override {}
};
