#pragma once
#include "services/consent/toggle_event.h"

// Carries the player's answer to every service that collects data. One that must still deliver what it holds goes
// silent two seconds after a no, or when the player turns away from the game.
struct SdkConsent {
  static constexpr int BufferedTurnOffDelayMs = 2000;
  using Applier = std::function<bool(bool hasConsent)>;        // whether the value reached the service
  using SendToggle = std::function<bool(const ToggleEvent&)>;  // whether it was sent

  // Applies an answer that is known already. One of the same name is replaced.
  static void Register(const std::string& sdk, Applier apply, SendToggle sendToggle, bool buffered);
  static bool IsRegistered(const std::string& sdk);
  static std::vector<std::string> ToggleSdks();  // those that send the event themselves

  static void Apply(bool hasConsent);
  static void Revoke();
  static void SendToggleEvent(bool hasConsent, const AddParameters& addParameters);
  static std::optional<bool> Known();  // nothing while the player hasn't answered
  static void Reset();
};
