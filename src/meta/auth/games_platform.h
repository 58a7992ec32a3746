#pragma once
#include <string>

#include "engine/reflect/enum.h"
#include "engine/time/task.h"

ENUM(SignInStatus, Success, InternalError, Canceled)

// The platform's games services: they know the player by name.
class IGamesPlatform {
 public:
  virtual ~IGamesPlatform() = default;
  virtual bool IsAuthenticated() const = 0;
  virtual std::string DisplayName() const = 0;
  virtual std::string PlayerId() const = 0;
  virtual bool CanAsk() const = 0;                        // has a window for that, and a reason
  virtual bool IsRefused() const = 0;                     // the player has said no in this run
  virtual Task<SignInStatus> Authenticate() = 0;          // silently
  virtual Task<SignInStatus> ManuallyAuthenticate() = 0;  // asks the player
};

// They are played on this computer: the player chooses a name once, for the world ranking. Nobody asks where there is
// none.
class LocalGamesPlatform : public IGamesPlatform {
 public:
  static constexpr auto NameKey = "player_name";
  bool IsAuthenticated() const override { return !name_.empty(); }
  std::string DisplayName() const override { return name_; }
  std::string PlayerId() const override;
  bool CanAsk() const override;
  bool IsRefused() const override { return isRefused_; }
  Task<SignInStatus> Authenticate() override;
  Task<SignInStatus> ManuallyAuthenticate() override;

 private:
  std::string name_;
  bool isRefused_ = false;
};
