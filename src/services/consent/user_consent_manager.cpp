/*
 * Runs the flow of consent at the start, shows the windows where the player answers, and passes a
 * change on to the SDKs and the game. StartFlow loads rules and country into context_, walks
 * through the steps of the settings and reports its end even after an error. Answers are written
 * through context_; its event leads to OnConsentChanged, which informs the SDKs and then raises
 * the public event. The windows are held as references that turn empty when a window is gone, and
 * the coroutines that show them wait for that.
 */
#include "services/consent/user_consent_manager.h"

#include "core/platform/network_reachability_handler.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"
#include "services/consent/consent_decision.h"
#include "services/consent/consent_log.h"
#include "services/consent/consent_platform.h"
#include "services/consent/end_user_consent.h"
#include "services/consent/firebase_consent_manager.h"
#include "services/consent/sdk_consent.h"
#include "services/consent/ucm_config_loader.h"
#include "services/consent/user_consent_settings.h"
#include "services/consent/windows/gdpr_window_controller.h"
#include "services/consent/windows/privacy_settings_window_controller.h"

template struct RegisteredSettings<UserConsentSettings>;

namespace {
UserConsentSettings* LoadSettings() {
  try {
    return Asset<UserConsentSettings>("settings/UserConsentSettings.json").Get();
  } catch (const std::exception& e) {
    throw std::runtime_error(std::string(ConsentLog::kTag) +
                             " Can't find User Consent Settings under Resources folder! " + e.what());
  }
}
bool IsOnline() { return NetworkReachabilityHandler::Instance().isReachable(); }

void ApplyEngineServicesConsent(bool hasUserConsent) {
  const auto status = hasUserConsent ? ConsentStatus::Granted : ConsentStatus::Denied;
  EndUserConsent::adsIntent = EndUserConsent::analyticsIntent = status;
  ConsentLog::Info("The consent for ads and analytics of the engine: {}", NameOf(status));
}
}  // namespace

UserConsentManager& UserConsentManager::Instance() {
  // Built at the first call. If the constructor throws, over missing settings or a wrong order of
  // steps, the exception reaches the caller and the next call tries to build it again.
  static UserConsentManager manager;
  return manager;
}
UserConsentManager::UserConsentManager()
    : settings_(LoadSettings()),
      localization_(*Asset<UserConsentLocalization>("settings/UserConsentLocalization.json")) {
  localization_.UseDeviceLanguage();
  CheckSteps(Settings().steps);
  // Whoever changes the answer in context_, a window, a step or the game, the effects run through
  // this one subscription.
  contextChanged_ = context_.GdprConsentChanged.Subscribe([this](bool hasConsent) { OnConsentChanged(hasConsent); });
  ConsentLog::Info("{} version initialized!", ManagerVersion);
  ConsentLog::Info("{} google admob UMP version initialized!", UmpVersion);
}

void UserConsentManager::CheckSteps(const std::vector<ConsentStep>& steps) {
  const auto require = [](bool holds, const char* problem) {
    if (!holds) throw std::runtime_error(fmt::format("{} {}", ConsentLog::kTag, problem));
  };
  const auto isAtt = [](ConsentStep s) { return s == ConsentStep::Att || s == ConsentStep::PrewarmedAtt; };
  const auto cmp = std::ranges::find(steps, ConsentStep::Cmp);
  // Comes first because steps.front() below needs a list that isn't empty.
  require(std::ranges::find(steps, ConsentStep::Gdpr) != steps.end(), "GDPR step is required!");
  require(steps.front() == ConsentStep::Gdpr, "GDPR step should be first!");
  require(cmp != steps.end(), "CMP step is required!");
  require(std::ranges::any_of(steps, isAtt), "ATT step is required for IOS 14.5+!");
  // Searches from the first Cmp onward: Gdpr, Cmp, Att passes and Gdpr, Att, Cmp fails, but Gdpr,
  // Att, Cmp, PrewarmedAtt passes, since one tracking step after the form is enough.
  require(std::any_of(cmp, steps.end(), isAtt), "ATT step should be after CMP step!");
}

// ---- the flow ----
void UserConsentManager::StartFlow(std::function<void()> onFlowFinished, bool isGpp) {
  context_.IsGpp = isGpp;
  ConsentLog::Info("StartFlow called with isGpp: {}", ConsentLog::Shown(isGpp));
  Detach(RunFlow(std::move(onFlowFinished)));
}

Task<> UserConsentManager::RunFlow(std::function<void()> onFlowFinished) {
  try {
    co_await RunSteps();
    ConsentLog::Info("UCM flow finished!");
  } catch (const std::exception& e) {
    // The error ends the steps but not the flow: consent is still applied and the callback still
    // comes, or a game that waits for it would hang.
    ConsentLog::Error("UCM flow exception: {}", e.what());
  }
  ApplyEngineServicesConsent(GdprConsent());
  // Without an answer the engine's services are denied above, but the SDKs are left alone: None is
  // no refusal.
  if (IsGdprAnswered()) SdkConsent::Apply(GdprConsent());
  // Set ahead of the event, so that subscribers who ask already see the flow as finished.
  isFlowFinished_ = true;
  FlowFinished.RaiseToEach(
      [](const std::exception& e) { ConsentLog::Error("FlowFinished subscriber failed: {}", e.what()); });
  if (onFlowFinished) onFlowFinished();
}
Task<> UserConsentManager::RunSteps() {
  FirebaseConsentManager::RegisterSdkConsent();
  co_await LoadConfigAndRegion();
  auto init = ConsentSteps::Init(context_);
  // A copy, as the loop is suspended inside the steps and the list in the settings could change
  // meanwhile.
  for (const auto step : std::vector(Settings().steps)) {
    if (!ConsentSteps::IsStepReadyToDo(step)) {
      ConsentLog::Info("{}Step is skipped!", NameOf(step));
      continue;
    }
    co_await ConsentSteps::DoStep(step, context_);
    if (UcmStepFinishedCallback) UcmStepFinishedCallback(NameOf(step) + "Step");
  }
  // Awaited only after the steps, so the flow doesn't end while the preparation is still under
  // way; a step that throws skips this wait.
  co_await init;
}

Task<> UserConsentManager::LoadConfigAndRegion() {
  try {
    // Taken from the stored rules, because the request for the country is made before the new
    // rules have arrived.
    const float countryTimeout = UcmConfigLoader::LoadCachedOrDefault().timeouts.GeoIp();
    auto config = UcmConfigLoader::Load(Settings().configUrl);
    auto country = RegionCode::Get(Settings().countryUrl, countryTimeout);
    context_.SetConfig(co_await config);
    context_.CountryCode = co_await country;
  } catch (const std::exception& e) {
    ConsentLog::Error("Failed to load UCM config or region, using the cached config: {}", e.what());
    // CountryCode isn't touched here, so it keeps what it held before, "" in a first flow.
    context_.SetConfig(UcmConfigLoader::LoadCachedOrDefault());
  }
  const auto& config = context_.Config();
  ConsentLog::Info("Region is: {}", context_.CountryCode.empty() ? "unknown" : context_.CountryCode);
  ConsentLog::Info(
      "UCM config: Terms & Privacy version {}, GDPR {}, no GDPR window after revoke {}, revoke {}, CMP {}, ATT {}",
      config.termsPrivacyVersion, config.gdpr.ToString(), config.gdprNoWindowAfterRevoke.ToString(),
      config.gdprRevoke.ToString(), config.cmp.ToString(), config.att.ToString());
}

// ---- the answer ----
bool UserConsentManager::CanRevokeGdprConsent() {
  return ConsentDecision::CanRevokeGdpr(context_.Config(), context_.CountryCode);
}
void UserConsentManager::GrantGdprConsent() {
  if (GdprConsent()) return ConsentLog::Info("GDPR consent is already granted.");
  context_.SetGdprGranted(context_.Config().termsPrivacyVersion);
  ConsentLog::Info("GDPR consent granted.");
}
void UserConsentManager::RevokeGdprConsent() {
  if (!CanRevokeGdprConsent())
    return ConsentLog::Warning(
        "GDPR consent can't be revoked in this country ({}): it isn't in gdprRevoke of the remote config.",
        context_.CountryCode.empty() ? "unknown" : context_.CountryCode);
  if (IsGdprConsentRevoked()) return ConsentLog::Info("GDPR consent is already revoked.");
  context_.SetGdprRevoked();
  ConsentLog::Info("GDPR consent revoked.");
}
void UserConsentManager::RemoveConsent() {
  context_.SetGdprRevoked();
  context_.ResetCmpAnswered();
  IConsentPlatform::current->Reset();
  // Needed here as well: if there was no consent before, SetGdprRevoked raises no event and
  // OnConsentChanged doesn't run.
  ApplyEngineServicesConsent(false);
}

// Runs when consent begins or ends, not at each write. The branches go in opposite order: for a
// yes the services are switched on before the event is sent, for a no the event goes out first.
// The game is told last, when the SDKs have the new state.
void UserConsentManager::OnConsentChanged(bool hasConsent) {
  if (activePrivacySettings_) activePrivacySettings_->RefreshConsent();
  if (hasConsent) {
    ApplyEngineServicesConsent(true);
    SdkConsent::Apply(true);
    // A first yes, from None to Granted, sends nothing; only a yes that takes back an earlier no
    // does.
    if (context_.GdprStateBeforeChange == GdprConsentState::Revoked)
      SdkConsent::SendToggleEvent(true, GameParameters());
  } else {
    SdkConsent::SendToggleEvent(false, GameParameters());  // while they still deliver
    ApplyEngineServicesConsent(false);
    SdkConsent::Revoke();
  }
  GdprConsentChanged.RaiseToEach(
      [](const std::exception& e) { ConsentLog::Error("GdprConsentChanged subscriber failed: {}", e.what()); },
      hasConsent);
}

// ---- what the game adds to the event of a change ----
std::vector<std::string> UserConsentManager::DataCollectionToggleSdks() const { return SdkConsent::ToggleSdks(); }
AddParameters UserConsentManager::GameParameters() const {
  // With no callback registered the function returned is empty. Otherwise the list is read when
  // the function is called, not when it is made.
  if (toggleParameters_.empty()) return {};
  return [this](AnalyticsParameters& parameters) { CollectDataCollectionToggleParameters(parameters); };
}
int UserConsentManager::AddDataCollectionToggleParameters(AddParameters addParameters) {
  if (!addParameters) throw std::invalid_argument("addParameters");
  // Ids only go up, so removing an entry doesn't hand its id to a later one.
  toggleParameters_.emplace_back(++lastToggleParameters_, std::move(addParameters));
  return lastToggleParameters_;
}
void UserConsentManager::RemoveDataCollectionToggleParameters(int id) {
  std::erase_if(toggleParameters_, [id](const auto& entry) { return entry.first == id; });
}
void UserConsentManager::CollectDataCollectionToggleParameters(AnalyticsParameters& parameters) const {
  // Walks through a copy, so a callback may add or remove entries while it runs; such a change
  // counts from the next collection.
  for (const auto& [id, add] : std::vector(toggleParameters_)) {
    try {
      // Each callback works on a copy that is taken over only when it returns: if the first adds
      // "level" and the second adds "coins" and throws, "level" stays and "coins" is gone.
      auto changed = parameters;
      add(changed);
      parameters = std::move(changed);
    } catch (const std::exception& e) {
      ConsentLog::Error(
          "[SDK consent] A callback of AddDataCollectionToggleParameters failed, its parameters of {} are skipped: {}",
          ToggleEvent::Name, e.what());
    }
  }
}

// ---- the window of the start ----
Task<> UserConsentManager::ShowGdprWindow(bool fromSettings, std::string languageCode) {
  if (!languageCode.empty()) localization_.SetLanguage(languageCode);
  // Reset first, so that a window which goes away without a yes doesn't leave the last window's
  // answer standing.
  lastGdprWindowAccepted_ = false;
  const auto& language = localization_.GetLocalization();
  const Ref<GDPRWindowController> window =
      World::Current().Instantiate(*Settings().popupTemplate).Get<GDPRWindowController>();
  activeGdprWindow_ = window;
  activeGdprWindowFromSettings_ = fromSettings;
  // The window and its origin are noted above before onClose is handed out, since onClose clears
  // both. canClose holds only for a window opened from the settings while the answer is a no.
  window->Initialize({.onClose = [this](bool accepted) { OnGdprWindowClosed(accepted); },
                      .headerText = language.Header(),
                      .mainText = language.Description(Settings().companyName),
                      .termsButton = localization_.GetGDPRTermsButtonTextLocalized(),
                      .privacyButton = localization_.GetGDPRPrivacyButtonTextLocalized(),
                      .accept = language.Accept(),
                      .linkTerms = Settings().termsLink,
                      .linkPrivacy = Settings().privacyLink,
                      .script = ScriptOf(language),
                      .companyName = Settings().companyName,
                      .companyLogo = Settings().companyLogo,
                      .topLogo = Settings().topLogo,
                      .canClose = fromSettings && IsGdprConsentRevoked()});
  if (!fromSettings) ConsentLog::Info("GDPR window is shown! Wait for confirmation");
  // The lambda copies the reference, which turns empty once the window is destroyed, so the caller
  // resumes when it is really gone, not when a button is pressed.
  co_await Until([=] { return !window; });
}
void UserConsentManager::OnGdprWindowClosed(bool accepted) {
  lastGdprWindowAccepted_ = accepted;
  const bool wasFromSettings = std::exchange(activeGdprWindowFromSettings_, false);
  // Cleared before the answer is stored, because the write reaches subscribers, and
  // ShowPrivacySettings refuses to open while this is set.
  activeGdprWindow_ = nullptr;
  if (accepted) {
    context_.SetGdprGranted(context_.Config().termsPrivacyVersion);
    ConsentLog::Info("GDPR consent received!");
  } else if (!wasFromSettings) {
    ConsentLog::Info("GDPR window closed without acceptance (destroyed); consent not recorded.");
  }
}
bool UserConsentManager::CloseGdprWindow() {
  // The window is checked before its origin, which means nothing without one. A window of the
  // start can't be closed from here, as it waits for the player's answer.
  const char* obstacle = !activeGdprWindow_               ? "GDPR window controller not initialized!"
                         : !activeGdprWindowFromSettings_ ? "Active GDPR window was not opened from settings!"
                                                          : nullptr;
  if (obstacle) {
    ConsentLog::Info("{}", obstacle);
    return false;
  }
  activeGdprWindow_->Close();
  return true;
}

// ---- the privacy settings ----
Task<> UserConsentManager::ShowPrivacySettings(std::string languageCode) {
  if (activePrivacySettings_) co_return ConsentLog::Info("Privacy settings window is already shown.");
  if (!languageCode.empty()) localization_.SetLanguage(languageCode);
  if (activeGdprWindow_)
    co_return ConsentLog::Info(
        "Privacy settings: the GDPR window is shown, the privacy settings window is not opened over it.");
  const auto& own = Settings().privacySettingsTemplate;
  const Asset<Template> source = own ? own : Asset<Template>("templates/consent/privacy-settings.json");
  // Looked up in the template before it is instantiated, so a wrong one leaves nothing behind in
  // the world.
  if (!source->Root().Get<PrivacySettingsWindowController>())
    co_return ConsentLog::Error(
        "The privacy settings window's template has no PrivacySettingsWindowController: check the field "
        "privacySettingsTemplate of UserConsentSettings.");

  const auto& language = localization_.GetLocalization();
  const Ref<PrivacySettingsWindowController> window =
      World::Current().Instantiate(*source).Get<PrivacySettingsWindowController>();
  activePrivacySettings_ = window;
  // What is available is worked out once, at the opening, while consent goes through functions, so
  // the window can read the current answer at any time.
  window->Initialize({.texts = {.title = language.PrivacySettings(),
                                .terms = localization_.GetTermsLinkText(),
                                .privacy = localization_.GetPrivacyLinkText(),
                                .consentSettings = language.ConsentSettings(),
                                .dataCollection = language.DataCollection(),
                                .back = language.Back()},
                      .script = ScriptOf(language),
                      .companyLogo = Settings().companyLogo,
                      .topLogo = Settings().topLogo,
                      .isCmpAvailable = NeedShowCmpButton(),
                      .isDataCollectionAvailable = ConsentDecision::ShowDataCollectionSwitch(
                          CanRevokeGdprConsent(), IsGdprConsentRevoked(), IsOnline()),
                      .getConsent = [this] { return GdprConsent(); },
                      .setConsent = [this](bool isOn) { isOn ? GrantGdprConsent() : RevokeGdprConsent(); },
                      .termsLink = Settings().termsLink,
                      .privacyLink = Settings().privacyLink,
                      .openUrl = {},
                      .openCmp = [this] { return ShowCmpFromSettings(); },
                      .onClose = [this] { activePrivacySettings_ = nullptr; }});
  ConsentLog::Info("Privacy settings window is shown.");
  co_await Until([=] { return !window; });
}
bool UserConsentManager::ClosePrivacySettings() {
  if (!activePrivacySettings_) return false;
  activePrivacySettings_->Close();
  return true;
}
std::string UserConsentManager::GetPrivacySettingsButtonText() const {
  return localization_.GetLocalization().PrivacySettingsPlain();
}

// ---- the platform's form ----
bool UserConsentManager::NeedShowCmpButton() const {
  // Wants an answer to the form from the last 30 days, while CmpIsReadyButNotShown wants the
  // opposite. An older answer thus takes the button away and lets TryShowCmpIfNeverShown show the
  // form again.
  return IConsentPlatform::current->ArePrivacyOptionsRequired() && !context_.CmpInitializationError && IsOnline() &&
         context_.CmpEverShown();
}
bool UserConsentManager::CmpIsReadyButNotShown() const {
  return context_.CmpStatus != CmpConsentStatus::Unknown && !context_.CmpInitializationError &&
         !context_.CmpEverShown();
}
Task<> UserConsentManager::ShowCmpFromSettings() { co_await ConsentSteps::SettingsCmp(context_); }
Task<> UserConsentManager::TryShowCmpIfNeverShown() {
  const bool isNeeded = CmpIsReadyButNotShown();
  ConsentLog::Info("Showing CMP if it wasn't ever shown before called. Seems like it was{}",
                   isNeeded ? "n't shown and ready!" : " shown or not ready, or not necessary!");
  if (isNeeded) co_await ConsentSteps::SettingsCmp(context_);
}

// ---- tracking ----
Task<> UserConsentManager::ShowAtt() { co_await ConsentSteps::DoStep(ConsentStep::PrewarmedAtt, context_); }
void UserConsentManager::CheckATTStatus(
    const std::function<void(ATTManagerAuthorizationStatus)>& statusCallback) const {
  // Answers before returning, with the same status each time; an empty callback is skipped.
  if (statusCallback) statusCallback(ATTManagerAuthorizationStatus::Authorised);
}
