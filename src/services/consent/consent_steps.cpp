/*
 * Runs the consent flow in two strands that share one UserConsentContext. Init asks the platform
 * and leaves its verdict in CmpStatus or CmpInitializationError, while DoStep runs the steps; the
 * step with the platform's form waits for one of those two before it decides whether to show
 * anything. After the form, ApplyConsentFromUmp passes the stored choice on to the app services.
 * SettingsCmp opens the form at the player's wish, without the check of the status. The coroutines
 * hold the context by reference, so it must outlive them.
 */
#include "services/consent/consent_steps.h"

#include "core/platform/network_reachability_handler.h"
#include "engine/busy.h"
#include "engine/time/waits.h"
#include "services/consent/consent_decision.h"
#include "services/consent/consent_log.h"
#include "services/consent/consent_platform.h"
#include "services/consent/firebase_consent_manager.h"
#include "services/consent/user_consent_manager.h"

namespace {
std::string CountryOf(const UserConsentContext& context) {
  return context.CountryCode.empty() ? "unknown" : context.CountryCode;
}

// Whether the platform has told what it knows.
Task<bool> Update(UserConsentContext& context) {
  try {
    if (co_await Within(context.Config().timeouts.UmpInit(), IConsentPlatform::current->UpdateConsentInformation()))
      co_return true;
    ConsentLog::Error("Init step timed out waiting for Google UMP response.");
  } catch (const std::exception& e) {
    ConsentLog::Info("Error updating consent information: {}", e.what());
  }
  context.CmpInitializationError = true;
  co_return false;
}

// Until the platform's form is closed. False when it could not be shown.
Task<bool> ShowForm(UserConsentContext& context, std::string name) {
  // Tells the log which half failed. Only the loading is under a timeout; the form itself may stay
  // open for as long as the player needs.
  const char* phase = "loading";
  try {
    if (co_await Within(context.Config().timeouts.CmpForm(), IConsentPlatform::current->LoadForm())) {
      phase = "showing";
      co_await IConsentPlatform::current->ShowForm();
      co_return true;
    }
    ConsentLog::Error("{} load timed out.", name);
  } catch (const std::exception& e) {
    ConsentLog::Error("Error {} {}: {}", phase, name, e.what());
  }
  context.CmpInitializationError = true;
  co_return false;
}

// ---- the game's own window ----
Task<> Gdpr(UserConsentContext& context) {
  const int required = context.Config().termsPrivacyVersion;
  const auto decision =
      ConsentDecision::Gdpr(context.Config(), context.CountryCode, context.GdprState(), context.GdprAcceptedVersion());
  ConsentLog::Info("Gdpr step started: state {}, accepted version {}, required version {}, decision {}",
                   NameOf(context.GdprState()), context.GdprAcceptedVersion(), required, NameOf(decision));
  if (decision == GdprAction::Skip) {
    ConsentLog::Info("GDPR window is not needed, skip the step.");
  } else if (decision == GdprAction::AutoGrant) {
    ConsentLog::Info("GDPR window is off for this country, consent is granted without it.");
    context.SetGdprAutoGranted(required);
  } else {
    context.IsGdprShownThisTime = true;
    ConsentLog::Info("Own GDPR window flow started.");
    co_await UserConsentManager::Instance().ShowGdprWindow(false, "");
    // This step records nothing of the answer itself; it just notes in the log that the window was
    // closed without a yes.
    if (!UserConsentManager::Instance().LastGdprWindowAccepted())
      ConsentLog::Info("GDPR window was closed without acceptance; consent not recorded.");
  }
}

// ---- the platform's form ----
Task<> WaitForStatus(UserConsentContext& context) {
  const bool isOnline = NetworkReachabilityHandler::Instance().isReachable();
  if (!isOnline)
    ConsentLog::Info("CMP step waiting is set to 0, since there is no internet connection. We shouldn't wait.");
  // Offline the limit is the present moment, so the wait ends at its first check even if the
  // status is still Unknown. Online it lasts for the form's timeout at most.
  const double due = Clock::Main().RealNow() + (isOnline ? context.Config().timeouts.CmpForm() : 0);
  co_await Until([&] {
    return context.CmpStatus != CmpConsentStatus::Unknown || context.CmpInitializationError ||
           Clock::Main().RealNow() >= due;
  });
}
Task<> Cmp(UserConsentContext& context) {
  ConsentLog::Info("CMP step started.");
  if (context.IsGpp) co_return ConsentLog::Info("GPP mode: CMP step skipped.");
  co_await WaitForStatus(context);
  // Tested ahead of the status: after a failed update Init leaves the status Unknown, or sets it
  // to Obtained if the form was shown before.
  if (context.CmpInitializationError) {
    if (context.CmpEverShown())
      ConsentLog::Info(
          "CMP step skipped: Ump initialization failed (e.g. no connection), but CMP was already shown before. "
          "Using previously stored consent.");
    else
      ConsentLog::Error("CMP step skipped. Ump initialization error! See logs above.");
    co_return;
  }
  if (context.CmpStatus == CmpConsentStatus::Unknown)
    co_return ConsentLog::Info("CMP step skipped because of timeout. Probably poor internet connection.");
  if (context.CmpStatus != CmpConsentStatus::Required)
    co_return ConsentLog::Info("CMP step skipped because consent status: {}", static_cast<int>(context.CmpStatus));

  ConsentLog::Info("Try load and show consent form.");
  if (co_await ShowForm(context, "consent form")) {
    // Read anew, since it was Required until now. With the local platform it becomes Obtained if
    // the form stored the purposes, and stays Required if not.
    context.CmpStatus = IConsentPlatform::current->ConsentStatus();
    context.IsCmpShownThisTime = true;
    ConsentLog::Info("Consent form loaded and shown. Consent status: is {}", static_cast<int>(context.CmpStatus));
  }
  // Reached after a failed form too: then purposes stored earlier are applied, and with none
  // stored the call does no more than log.
  FirebaseConsentManager::ApplyConsentFromUmp();
  ConsentLog::Info("CMP consent is done.");
  // Closed without an answer it comes again at the next start.
  const bool isAnswered = context.CmpStatus != CmpConsentStatus::Required;
  if (isAnswered && !context.CmpInitializationError) context.SetCmpAnswered();
}

// ---- tracking ----
Task<> Att() {
  ConsentLog::Info("ATT dialog is ignored on Linux");
  co_return;
}
// Asks nobody: the status in the log is a constant, and the step ends after one frame without
// touching the context.
Task<> PrewarmedAtt() {
  ConsentLog::Info("ATT Step: get att status...");
  co_await NextFrame();
  ConsentLog::Info("ATT Step: status received: {}", NameOf(ATTManagerAuthorizationStatus::Authorised));
  ConsentLog::Info("ATT Step: skip step!");
  ConsentLog::Info("ATT Step: prewarm window skipped, since ATT is provided.");
  ConsentLog::Info("Prewarm returned false");
}
}  // namespace

bool ConsentSteps::IsStepReadyToDo(ConsentStep step) { return step == ConsentStep::Gdpr || step == ConsentStep::Cmp; }
Task<> ConsentSteps::DoStep(ConsentStep step, UserConsentContext& context) {
  switch (step) {
    case ConsentStep::Gdpr:
      return Gdpr(context);
    case ConsentStep::Cmp:
      return Cmp(context);
    case ConsentStep::Att:
      return Att();
    case ConsentStep::PrewarmedAtt:
      break;
  }
  return PrewarmedAtt();
}

// The steps read the status while this runs, so only the last word is written to it.
Task<> ConsentSteps::Init(UserConsentContext& context) {
  // Placed ahead of the early returns, so it is done in every mode.
  context.SaveVersionOfUcmAsCurrent();
  const bool isFormNeeded = ConsentDecision::Cmp(context.Config(), context.CountryCode);
  // No form is shown in this mode, so the rule for the country answers by itself: where a form
  // would be needed all four signals are denied, elsewhere they are granted.
  if (context.IsGpp) {
    ConsentLog::Info(
        "GPP mode: skipping CMP initialization, {} Firebase consent signals for region {}, enabling analytics "
        "collection.",
        isFormNeeded ? "denying" : "granting", CountryOf(context));
    context.CmpStatus = CmpConsentStatus::NotRequired;
    co_return FirebaseConsentManager::SetConsent(!isFormNeeded);
  }
  // The blanket yes is for those who never saw the form. Who saw it once keeps his own choice,
  // even where the rule no longer asks for one.
  if (!isFormNeeded && !context.CmpEverShown()) {
    ConsentLog::Info("Module decided, that CMP not required! Region is: {}", CountryOf(context));
    context.CmpStatus = CmpConsentStatus::NotRequired;
    co_return FirebaseConsentManager::SetConsent(true);
  }
  const bool isUpdated = co_await Update(context);
  // Comes before the check of isUpdated, so a choice stored earlier is applied even when the
  // update failed.
  if (context.CmpEverShown()) {
    ConsentLog::Info("CMP was shown once, so we'll skip showing cmp!");
    context.CmpStatus = CmpConsentStatus::Obtained;
    co_return FirebaseConsentManager::ApplyConsentFromUmp();
  }
  if (!isUpdated) co_return;
  const auto status = IConsentPlatform::current->ConsentStatus();
  // Only a country that needs the form and a player who never saw it get this far, so the
  // platform's NotRequired or Obtained is overruled and the form is asked for. Unknown and
  // Required pass as they are; Unknown keeps the form's step waiting until its timeout.
  if (status == CmpConsentStatus::NotRequired || status == CmpConsentStatus::Obtained) {
    ConsentLog::Info("Force init CMP, since region is not EU&UK but require CMP in setup.");
    ConsentLog::Info("Result from provider is {}", NameOf(status));
    context.CmpStatus = CmpConsentStatus::Required;
  } else {
    ConsentLog::Info("CMP consent status received from provider: {}", NameOf(status));
    context.CmpStatus = status;
  }
}

Task<> ConsentSteps::SettingsCmp(UserConsentContext& context) {
  // Static, so shared by all calls: a second one made while the first waits for its form leaves at
  // once.
  static bool isShowing = false;
  if (isShowing) co_return ConsentLog::Info("Another instance of CMP settings is showing, or preparing to show!");
  const Busy busy(isShowing);
  ConsentLog::Info("Show CMP from settings!");
  const bool isShown = co_await ShowForm(context, "privacy options form");
  ConsentLog::Info("Settings cmp is finished");
  if (!isShown) co_return;
  context.SetCmpAnswered();
  FirebaseConsentManager::ApplyConsentFromUmp();
}
