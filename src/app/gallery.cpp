/*
 * Walks through the screens, popups, test ads and consent windows and shows each one long enough
 * for a picture or a look. ShowGallery waits for the game to report that it has loaded, runs the
 * four parts in turn and quits the application however they end. Each part opens something, waits
 * for it with a time limit, passes it to Look and, apart from the screens, closes it again.
 * PrepareRecord writes the record of an experienced player.
 */
#include "app/gallery.h"

#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/prefs/custom_prefs.h"
#include "economy/record/game_prefs.h"
#include "engine/platform/application.h"
#include "engine/platform/files.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"
#include "gameplay/game_manager.h"
#include "services/ads/advertising_editor_canvas.h"
#include "services/consent/consent_platform.h"
#include "services/consent/user_consent_manager.h"
#include "services/consent/windows/consent_window.h"

namespace {
constexpr double kLongestWait = 5;  // seconds, for what never comes to rest
constexpr double kLongestStart = 60;
constexpr double kTimeToLook = 2;

// Running out of time ends the wait just as a met condition does, without an error. A caller that
// has to know the difference checks again, as ShowGallery does with isLoaded. Unscaled time keeps
// the limit working while the game is paused.
Task<> WaitFor(std::function<bool()> condition, double longest = kLongestWait) {
  const double due = Clock::Main().UnscaledNow() + longest;
  co_await Until([&] { return condition() || Clock::Main().UnscaledNow() >= due; });
}
Task<> WaitUntilShown(Ref<GUIControl> control) {
  // A control that is gone counts as done, so the wait does not last its full 5 seconds for
  // something that can no longer appear.
  co_await WaitFor([=] { return !control || control->IsShown(); });
  co_await UnscaledDelay(0.5);
}
// With a folder, the picture is requested at once and nothing is waited for, so the caller must
// let the view settle first. Without one, the view stays for 2 seconds.
Task<> Look(Application& application, std::string folder, std::string name) {
  LogInfo("Gallery: {}", name);
  if (folder.empty())
    co_await UnscaledDelay(kTimeToLook);
  else
    application.SaveScreenshot((Files::Path(folder) / (name + ".png")).string());
}

Task<> ShowScreens(Application& application, std::string folder) {
  const auto manager = GUIScreenManager::Instance();
  for (const auto& screen : manager->Templates()) {
    const auto type = screen->Root().Get<GUIScreen>()->screenType;
    // Each screen replaces the one before it, so none is hidden by hand. A type that is already
    // present is not opened again.
    if (!manager->ScreenByType(type)) manager->HideCurrentAndShow(type, "gallery");  // the top bar is always there
    co_await WaitFor([=] { return manager->ScreenByType(type) != nullptr; });
    co_await WaitUntilShown(manager->ScreenByType(type));
    co_await Look(application, folder, "screen-" + NameOf(type));
  }
}
Task<> ShowPopups(Application& application, std::string folder) {
  const auto manager = GUIPopupManager::Instance();
  for (const auto& popup : manager->Templates()) {
    const auto type = popup->Root().Get<GUIPopup>()->popupType;
    // The popup is then fetched as the last open one, so nothing else may open between the two
    // calls.
    manager->ShowPopup(type, "gallery", {.isOverlayedPopup = true});
    const Ref<GUIPopup> open = manager->GetLastOpenPopup();
    // A popup that did not open is passed over, and the tour goes on with the next template.
    if (!open) continue;
    co_await WaitUntilShown(open);
    co_await Look(application, folder, "popup-" + NameOf(type));
    if (open) open->Hide();
    // The reference turns empty once the hidden popup is gone. Waiting for that keeps it out of
    // the next picture, though for 5 seconds at most.
    co_await WaitFor([=] { return !open; });
  }
}
Task<> ShowAds(Application& application, std::string folder) {
  auto& canvas = AdvertisingEditorCanvas::Instance();
  // The duration of 5 seconds outlasts the wait of 2 and the look of up to 2 that follow, so the
  // ad is taken down by the call below and not by its own end.
  canvas.Show({.module = AdModule::RewardedVideo, .placement = "gallery", .duration = 5});
  co_await UnscaledDelay(2);
  co_await Look(application, folder, "ad-video");
  canvas.HideAdView(AdModule::RewardedVideo, AdActionResultType::Skip);
  const auto layout = BannerLayout::Of(AdvertisingEditorSettings::Instance().customBannerSettings, {});
  canvas.Show({.text = "BANNER: gallery", .link = "", .layout = layout});
  co_await UnscaledDelay(0.5);
  co_await Look(application, folder, "ad-banner");
  canvas.HideAdView(AdModule::Banner, AdActionResultType::Success);
}
Task<> ShowConsentWindow(Application& application, std::string folder, std::string name, Task<> shown) {
  co_await UnscaledDelay(0.5);
  co_await Look(application, folder, "consent-" + name);
  // Nobody answers the window during a gallery run, so it is closed from here before its task is
  // awaited. If no window is found, only the await remains.
  if (auto* window = World::Current().Root().GetInChildren<ConsentWindow>()) window->Close();
  co_await shown;
}
Task<> ShowConsent(Application& application, std::string folder) {
  auto& consent = UserConsentManager::Instance();
  co_await ShowConsentWindow(application, folder, "welcome", consent.ShowGdprWindow(false, ""));
  // The consent information is brought up to date before the ad choices are opened from it.
  co_await IConsentPlatform::current->UpdateConsentInformation();
  co_await ShowConsentWindow(application, folder, "ad-choices", consent.ShowCmpFromSettings());
  co_await ShowConsentWindow(application, folder, "privacy", consent.ShowPrivacySettings());
}
}  // namespace

void PrepareRecord() {
  // Writes over whatever these keys held. Matches counted and finished are both set to 30, so none
  // is left over as unfinished.
  for (const char* key : {"is_hit_tutorial_finished", "is_duvivu_bison_ability_tutorial_finished",
                          "is_amazing_hit_tutorial_finished", "is_upgrade_tutorial_finished"})
    CustomPrefs::SetBool(key, true);
  CustomPrefs::SetBool(GamePrefs::IS_HISTORY_AVAILABLE, false);
  CustomPrefs::SetInt(GamePrefs::MATCHES_COUNT, 30);
  CustomPrefs::SetInt(GamePrefs::MATCHES_FINISHED, 30);
  CustomPrefs::SetFloat(GamePrefs::MAX_DISTANCE, 2310);
  CustomPrefs::SetFloat(GamePrefs::COINS_COUNT, 12480);
  CustomPrefs::SetFloat(GamePrefs::GEMS_COUNT, 86);
}

Task<> ShowGallery(Application& application, std::string folder) {
  if (!folder.empty()) std::filesystem::create_directories(folder);
  bool isLoaded = false;
  // The handler writes to isLoaded by reference; both live in this coroutine's frame, and the
  // subscription, declared later, is destroyed first.
  const auto heard = GameManager::OnGamePostLoad.Subscribe([&] { isLoaded = true; });
  co_await WaitFor([&] { return isLoaded; }, kLongestStart);
  if (!isLoaded) {
    LogError("Gallery: the game didn't start");
    co_return application.Quit();
  }
  co_await UnscaledDelay(1);
  // One try spans all four parts: an exception in the popups also skips the ads and the consent
  // windows, but the program still quits below.
  try {
    co_await ShowScreens(application, folder);
    co_await ShowPopups(application, folder);
    co_await ShowAds(application, folder);
    co_await ShowConsent(application, folder);
  } catch (const std::exception& e) {
    LogError("Gallery: {}", e.what());
  }
  application.Quit();
}
