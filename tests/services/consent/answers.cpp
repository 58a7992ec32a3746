/*
 * Tests how the player's consent answers are stored, read back and announced. The context takes
 * its answers from the preferences, so the tests write records there, also those of earlier
 * versions, and look at what it makes of them. Where age matters, the clock is replaced.
 */
#include "engine/platform/preferences.h"
#include "engine/time/clock.h"
#include "services/consent/privacy_events.h"
#include "services/consent/user_consent_context.h"

namespace {
using enum GdprConsentState;

TEST(ConsentAnswers, OfEarlierVersionsStillCount) {
  auto& records = Preferences::Main();
  UserConsentContext context("7.1.0");
  EXPECT_EQ(context.GdprState(), None);
  EXPECT_FALSE(records.Has(UserConsentContext::PrefsGdprStateKey));

  // A stored terms version without any consent record reads as a no.
  records.SetString(UserConsentContext::PrefsTermsPrivacyVersion, "3.0");
  EXPECT_EQ(context.GdprState(), Revoked);
  records.Clear();
  records.SetInt(UserConsentContext::PrefsConsentKey, 1);
  EXPECT_EQ(context.GdprState(), Granted);
  EXPECT_EQ(context.GdprAcceptedVersion(), 1);
  // 9 is no known state, so the older record, still 1, decides.
  records.SetInt(UserConsentContext::PrefsGdprStateKey, 9);
  EXPECT_EQ(context.GdprState(), Granted);
}

TEST(ConsentAnswers, TellOnlyOfChangesAndKeepTheAcceptedVersion) {
  UserConsentContext context("7.1.0");
  std::vector<bool> heard;
  const auto listening = context.GdprConsentChanged.Subscribe([&](bool hasConsent) {
    // The new answer has to be in place before the listeners are called.
    EXPECT_EQ(context.GdprConsent(), hasConsent);
    heard.push_back(hasConsent);
  });
  context.SetGdprRevoked();  // it was no consent before either
  context.SetGdprGranted(3);
  EXPECT_EQ(context.GdprStateBeforeChange, Revoked);
  // From one consent to another there is nothing to announce, but the accepted version moves from
  // 3 to 4 and survives the revocation below.
  context.SetGdprAutoGranted(4);
  context.SetGdprRevoked();
  EXPECT_EQ(context.GdprStateBeforeChange, AutoGranted);
  EXPECT_EQ(heard, (std::vector{true, false}));
  EXPECT_EQ(context.GdprAcceptedVersion(), 4);
  context.SetGdprConsent(true);
  EXPECT_EQ(context.GdprAcceptedVersion(), 4);
}

TEST(ConsentAnswers, OnAdsHoldForThirtyDays) {
  using namespace std::chrono_literals;
  const Clock::Calendar answered = std::chrono::sys_days{2026y / 2 / 27} + 13h + 5min;
  UserConsentContext context("7.1.0");
  EXPECT_FALSE(context.CmpEverShown());
  Clock::Main().utcNow = [&] { return answered; };
  context.SetCmpAnswered();
  EXPECT_EQ(Preferences::Main().GetString(UserConsentContext::PrefsCmpKey), "02/27/2026 13:05:00");
  Clock::Main().utcNow = [&] { return answered + 30 * 24h - 1h; };
  EXPECT_TRUE(context.CmpEverShown());
  // The limit itself is outside: at 13:05 on 29 March the answer has run out, while an hour
  // earlier it still held.
  Clock::Main().utcNow = [&] { return answered + 30 * 24h; };
  EXPECT_FALSE(context.CmpEverShown());

  Preferences::Main().SetString(UserConsentContext::PrefsCmpKey, "yesterday");
  EXPECT_FALSE(context.CmpEverShown());
  // The check above has removed the unreadable date.
  EXPECT_FALSE(Preferences::Main().Has(UserConsentContext::PrefsCmpKey));
}

TEST(PrivacyPopupContentTexts, AreFoundByTheirPopup) {
  struct Texts : PrivacyPopupContentTexts {
    const PopupContentTexts& FirstSystemPopupContentTexts() const override { return first; }
    const PopupContentTexts& SecondSystemPopupContentTexts() const override { return second; }
    PopupContentTexts first{.Header = "1"}, second{.Header = "2"};
  } const texts;
  EXPECT_EQ(texts.OfType(SystemPopupType::None), nullptr);
  EXPECT_EQ(texts.OfType(SystemPopupType::First)->Header, "1");
  EXPECT_EQ(texts.OfType(SystemPopupType::Second)->Header, "2");
  EXPECT_THROW(texts.OfType(static_cast<SystemPopupType>(3)), std::out_of_range);

  PopupContentTexts changed;
  changed.UpdateAll("header", "message", "yes", "no");
  // Both calls change the object itself and return it, which is why the next check finds later in
  // place of no.
  EXPECT_EQ(changed.WithMessage("sure?").WithSecondButtonText("later").Message, "sure?");
  EXPECT_EQ(changed.Header + changed.FirstButtonText + changed.SecondButtonText, "headeryeslater");
}
}  // namespace
