/*
 * Keeps a list of SDK integrations and tells each one the player's answer. Apply tells all at
 * once; Revoke tells the unbuffered ones at once and parks the buffered ones in pendingTurnOff,
 * which is worked off by a timer or by the loss of focus, whichever comes first. The callbacks are
 * called from copies of the list, so one of them may register another SDK without breaking the
 * loop. A standard exception from one SDK is logged and doesn't keep the others from being told.
 */
#include "services/consent/sdk_consent.h"

#include "engine/platform/app_events.h"
#include "engine/time/waits.h"
#include "services/consent/consent_log.h"
#include "services/consent/user_consent_context.h"

namespace {
struct Integration {
  std::string sdk;
  SdkConsent::Applier apply;
  SdkConsent::SendToggle sendToggle;
  bool buffered;
};
std::vector<Integration> integrations;
std::optional<bool> applied;

std::vector<Integration> pendingTurnOff;
Subscription focusLost;
// Example: a no schedules the turn-off with version 5; a yes within the two seconds makes it 6,
// and the timer that wakes with 5 turns nothing off.
int version = 0;  // grows whenever a pending turn-off is called off

void Invoke(const Integration& integration, bool hasConsent) {
  const std::string shown = ConsentLog::Shown(hasConsent);
  try {
    const bool isApplied = integration.apply(hasConsent);
    ConsentLog::Info("[SDK consent] {}: consent {} {}.", integration.sdk, shown,
                     isApplied ? "applied" : "not applied yet");
  } catch (const std::exception& e) {
    ConsentLog::Error("[SDK consent] {}: failed to apply consent {}: {}", integration.sdk, shown, e.what());
  }
}

void CancelTurnOff() {
  pendingTurnOff.clear();
  focusLost = {};
  ++version;
}
void TurnOff() {
  focusLost = {};
  // The list is emptied first. If the loss of focus came before the timer, the version is still
  // the same, but the timer's own call finds nothing to do.
  for (const auto& integration : std::exchange(pendingTurnOff, {})) Invoke(integration, false);
}
Task<> TurnOffLater(int scheduled) {
  co_await UnscaledDelay(SdkConsent::BufferedTurnOffDelayMs / 1000.0);
  if (version == scheduled) co_return TurnOff();
  ConsentLog::Info("[SDK consent] The consent changed meanwhile, the delayed turn-off is skipped.");
}
void OnFocusChanged(bool hasFocus) {
  if (hasFocus || pendingTurnOff.empty()) return;
  ConsentLog::Info("[SDK consent] The app lost focus: the buffered SDKs are turned off now.");
  TurnOff();
}

ToggleEvent MakeEvent(bool hasConsent, const AddParameters& addParameters) {
  try {
    return ToggleEvent::Create(hasConsent, addParameters);
  } catch (const std::exception& e) {
    ConsentLog::Error("[SDK consent] The game's parameters of the event are skipped: {}", e.what());
    return ToggleEvent(hasConsent);
  }
}
}  // namespace

void SdkConsent::Register(const std::string& sdk, Applier apply, SendToggle sendToggle, bool buffered) {
  if (!apply) throw std::invalid_argument("apply");
  std::erase_if(integrations, [&](const Integration& i) { return i.sdk == sdk; });
  integrations.push_back({sdk, std::move(apply), std::move(sendToggle), buffered});
  ConsentLog::Info("[SDK consent] {} integration registered.", sdk);
  // Invoked on a copy, since the callback may change the list and leave a reference into it
  // dangling.
  if (const auto known = Known()) Invoke(Integration(integrations.back()), *known);
}
bool SdkConsent::IsRegistered(const std::string& sdk) {
  return std::ranges::find(integrations, sdk, &Integration::sdk) != integrations.end();
}
std::vector<std::string> SdkConsent::ToggleSdks() {
  std::vector<std::string> names;
  for (const auto& integration : integrations)
    if (integration.sendToggle) names.push_back(integration.sdk);
  return names;
}

void SdkConsent::Apply(bool hasConsent) {
  // A pending turn-off is dropped first; otherwise it would silence the buffered SDKs after a new
  // yes.
  CancelTurnOff();
  applied = hasConsent;
  for (const auto& integration : std::vector(integrations)) Invoke(integration, hasConsent);
}

void SdkConsent::Revoke() {
  CancelTurnOff();
  // Set at once, though the buffered SDKs are told later: one that registers meanwhile gets the no
  // straight away.
  applied = false;
  std::vector<Integration> pending;
  for (const auto& integration : std::vector(integrations)) {
    if (!integration.buffered) {
      Invoke(integration, false);
      continue;
    }
    pending.push_back(integration);
    ConsentLog::Info("[SDK consent] {}: consent False is applied in {} ms, once its events are sent.", integration.sdk,
                     BufferedTurnOffDelayMs);
  }
  if (pending.empty()) return;
  pendingTurnOff = std::move(pending);
  focusLost = AppEvents::focusChanged.Subscribe(&OnFocusChanged);
  Detach(TurnOffLater(version));
}

void SdkConsent::SendToggleEvent(bool hasConsent, const AddParameters& addParameters) {
  const std::string label = fmt::format("{} value={}", ToggleEvent::Name, hasConsent);
  std::optional<ToggleEvent> event;  // made when somebody wants it
  for (const auto& [sdk, apply, sendToggle, buffered] : std::vector(integrations)) {
    if (!sendToggle) continue;
    if (!event) event = MakeEvent(hasConsent, addParameters);
    try {
      if (sendToggle(*event))
        ConsentLog::Info("[SDK consent] {}: {} sent ({} parameters).", sdk, label, event->Parameters().size());
      else
        ConsentLog::Info("[SDK consent] {}: {} not sent.", sdk, label);
    } catch (const std::exception& e) {
      ConsentLog::Error("[SDK consent] {}: failed to send {}: {}", sdk, label, e.what());
    }
  }
}

std::optional<bool> SdkConsent::Known() {
  // This run's answer goes first. Without it the stored state counts, and None there means no
  // answer yet rather than a no.
  if (applied) return applied;
  const auto state = UserConsentContext::LoadGdprState();
  return state == GdprConsentState::None ? std::nullopt : std::optional(IsConsent(state));
}
void SdkConsent::Reset() {
  integrations.clear();
  applied.reset();
  CancelTurnOff();
}
