/*
 * Loads ads from a server, draws them on the editor canvas, and tells both the server and the
 * game's listeners what became of them. Each kind of ad has a Unit with its current offer: loading
 * fills it, a full-screen show takes it out, and a banner keeps it for redrawing. Work runs in
 * coroutines that wait for the server or the canvas. The Unit's show counter tells a waiting
 * coroutine that its show has been replaced or withdrawn.
 */
#include "services/ads/http_ads_sdk.h"

#include "engine/log.h"
#include "engine/reflect/json.h"
#include "engine/time/waits.h"
#include "engine/ui/markup.h"
#include "services/ads/advertising_editor_canvas.h"
#include "services/ads/max_settings.h"

namespace {
// As written, and no longer than there is room for.
std::string ShownText(const std::string& text) {
  // Counted in letters, not bytes: a text of 161 becomes its first 159 and an ellipsis, 160 in
  // all. Cutting comes before PlainText, so that nothing it adds can be cut in half.
  constexpr std::size_t kMostLetters = 160;
  std::u32string letters = LettersOf(text);
  if (letters.size() > kMostLetters) letters.replace(kMostLetters - 1, letters.npos, U"…");
  return PlainText(Utf8(letters));
}
}  // namespace

HttpAdsSdk::HttpAdsSdk(std::string name)
    : name_(std::move(name)), server_(KxMaxSettings::Instance().serverAddress, [this] {
        // Reads the fields when called, so a later change of consent is seen. server_ is the last
        // member and thus destroyed before the fields this uses.
        return nlohmann::json{
            {"sdk", name_}, {"user", userId_}, {"has_user_consent", hasUserConsent_}, {"do_not_sell", doNotSell_}};
      }) {}
nlohmann::json HttpAdsSdk::About(AdModule module) const {
  const Unit& unit = units_.at(module);
  return {{"format", NameOf(module)},
          {"ad_unit", unit.id},
          {"creative_id", unit.ad.creativeId},
          {"placement", unit.ad.placement}};
}
void HttpAdsSdk::Tell(AdModule module, const std::string& event) {
  auto body = About(module);
  body["event"] = event;
  server_.Tell(std::move(body));
}

// False when the server refuses or doesn't answer with a JSON object. Setting hasStarted_ releases
// the loads that wait in LoadAd; a missing country code doesn't prevent the start.
Task<bool> HttpAdsSdk::Initialize(Start start) {
  userId_ = start.userId;
  const WebResponse response = co_await server_.Post("start", {{"sdk_key", start.sdkKey},
                                                               {"api_key", start.apiKey},
                                                               {"app_id", start.appId},
                                                               {"extra", start.extraParameters}});
  const auto answer = TryParseJson(response.body);
  if (start.verbose)
    LogInfo("[{} ads] start: {}", name_, response.IsOk() ? Printable(response.body) : response.Problem());
  if (!response.IsOk() || !answer.is_object()) co_return false;
  if (const auto country = answer.find("country_code"); country != answer.end() && country->is_string())
    countryCode_ = *country;
  co_return hasStarted_ = true;
}

// ---- loading ----
void HttpAdsSdk::Load(AdModule module, const std::string& adUnitId) {
  units_[module].id = adUnitId;
  server_.Run(LoadAd(module));
}
// Uses find, since it may be asked about a kind of ad that has no Unit yet.
bool HttpAdsSdk::IsReady(AdModule module) const {
  const auto unit = units_.find(module);
  return unit != units_.end() && unit->second.offer.has_value();
}
Task<> HttpAdsSdk::LoadAd(AdModule module) {
  co_await Until([this] { return hasStarted_; });
  // The reference holds across the waits below because a std::map doesn't move its entries when
  // others are added.
  Unit& unit = units_[module];
  nlohmann::json body{{"format", NameOf(module)}, {"ad_unit", unit.id}};
  if (module == AdModule::Banner) body["extra"] = bannerParameters_;
  const WebResponse response = co_await server_.Post("load", std::move(body));
  JsonSource source{.file = "the ad server's offer", .strict = false};
  auto offer = response.IsOk() ? FromJson<Offer>(response.body, source) : Offer();
  // A refusal, a malformed offer and one without a creative all count as failure. The Unit is left
  // as it was, so an earlier offer can still be shown.
  if (!response.IsOk() || !source.problems.empty() || offer.creative_id.empty()) {
    const auto problem = !response.IsOk()          ? response.Problem()
                         : source.problems.empty() ? "no ad"
                                                   : source.problems.front();
    co_return Of(module).loadFailed.Raise({unit.id, "no ad was loaded", problem});
  }
  unit.ad = {unit.id, offer.network_name, offer.creative_id, "", offer.revenue};
  offer.text = ShownText(offer.text);
  // Stored before loaded is raised, so listeners find IsReady true. Clearing isTold lets
  // DrawBanner report the new ad once.
  unit.offer = std::move(offer);
  unit.isTold = false;
  Of(module).loaded.Raise(unit.ad);
}

// ---- full-screen ads ----
void HttpAdsSdk::Show(AdModule module, const std::string& placement) {
  if (IsReady(module)) server_.Run(PlayAd(module, placement));
}
// Stops a show that still awaits the server's permission; PlayAd doesn't look at the counter again
// once the ad is on the canvas.
void HttpAdsSdk::Withdraw(AdModule module) { ++units_[module].show; }

Task<> HttpAdsSdk::PlayAd(AdModule module, std::string placement) {
  Unit& unit = units_[module];
  const int show = ++unit.show;
  // Taken out before the server is asked, so IsReady turns false at once. The offer is spent even
  // if the show is then refused or withdrawn.
  const Offer offer = *std::exchange(unit.offer, std::nullopt);
  unit.ad.placement = placement;
  const SdkAd ad = unit.ad;
  const WebResponse response = co_await server_.Post("show", About(module));
  // If show was 4 and Withdraw made the counter 5 during the wait, the coroutine ends here without
  // raising any event.
  if (unit.show != show) co_return;
  if (!response.IsOk())
    co_return Of(module).displayFailed.Raise({unit.id, "the ad can't be shown", response.Problem()});

  std::optional<AdActionResultType> result;
  // Subscribed before the ad is put on the canvas, so that even an immediate closing or tap is
  // caught. The handlers use this coroutine's locals, which live until the ad is hidden.
  const auto hidden = AdvertisingEditorCanvas::OnEditorAdHide.Subscribe([&](AdModule m, AdActionResultType r) {
    if (m == module) result = r;
  });
  const auto clicked = AdvertisingEditorCanvas::OnEditorAdClick.Subscribe([&](AdModule m) {
    if (m != module) return;
    Tell(module, "clicked");
    Of(module).clicked.Raise(ad);
  });
  AdvertisingEditorCanvas::Instance().Show({.module = module,
                                            .placement = placement,
                                            .text = offer.text,
                                            .link = offer.link,
                                            .duration = offer.seconds,
                                            .closeButtonDelay = offer.close_after});
  Tell(module, "displayed");
  Of(module).displayed.Raise(ad);
  // Tests that a revenue was given, not its size: an offer with 0 is still reported.
  if (ad.revenue) Of(module).revenuePaid.Raise(ad);

  co_await Until([&] { return result.has_value(); });
  // The reward comes before hidden, so a listener already knows of it when the ad closes. A
  // rewarded video that ends with another result raises hidden alone.
  if (module == AdModule::RewardedVideo && result == AdActionResultType::Success) {
    Tell(module, "rewarded");
    Of(module).rewardReceived.Raise(ad);
  }
  Tell(module, "hidden");
  Of(module).hidden.Raise(ad);
}

// ---- banners ----
void HttpAdsSdk::SetBannerExtraParameter(const std::string& key, const std::string& value) {
  bannerParameters_[key] = value;
}
void HttpAdsSdk::CreateBanner(const std::string& adUnitId, int position) {
  bannerPosition_ = position;
  units_[AdModule::Banner].id = adUnitId;
  server_.Run(LoadFirstBanner());
}
// Tries until there is an offer, pausing by the number of failures so far. An offer fetched by
// RefreshBanner in the meantime ends the loop as well.
Task<> HttpAdsSdk::LoadFirstBanner() {
  co_await LoadAd(AdModule::Banner);
  for (int failures = 1; !IsReady(AdModule::Banner); ++failures) {
    co_await Delay(RetryPause(failures));
    co_await LoadAd(AdModule::Banner);
  }
}
void HttpAdsSdk::ShowBanner() {
  // Ends the refresh loop of an earlier ShowBanner, so that two calls don't leave two loops
  // running.
  ++units_[AdModule::Banner].show;
  DrawBanner();
  server_.Run(RefreshBanner());
}
void HttpAdsSdk::HideBanner() {
  ++units_[AdModule::Banner].show;
  AdvertisingEditorCanvas::Instance().HideAdView(AdModule::Banner, AdActionResultType::Success);
}
Task<> HttpAdsSdk::RefreshBanner() {
  constexpr double kShortest = 5;
  const Unit& unit = units_[AdModule::Banner];
  const int show = unit.show;
  const auto clicked = AdvertisingEditorCanvas::OnEditorAdClick.Subscribe([&](AdModule module) {
    if (module != AdModule::Banner) return;
    Tell(module, "clicked");
    Of(module).clicked.Raise(unit.ad);
  });
  const auto wanted = bannerParameters_.find("ad_refresh_seconds");
  // Without the parameter, or with one that isn't a number, the pause is 5 seconds; "2" is raised
  // to 5 and "30" stays 30. It is read once per show, so a later change waits for the next
  // ShowBanner.
  const double pause =
      std::max(kShortest, wanted == bannerParameters_.end() ? 0 : RemoteNumber(wanted->second).value_or(kShortest));
  while (true) {
    // due is computed once per turn, after the previous load, so the pause doesn't include loading
    // time. A changed counter ends the wait early.
    co_await Until([&, due = Clock::Main().UnscaledNow() + pause] {
      return unit.show != show || (hasStarted_ && Clock::Main().UnscaledNow() >= due);
    });
    if (unit.show == show) co_await LoadAd(AdModule::Banner);
    // Checked again because the banner may have been hidden during the load; drawing now would
    // bring it back. The fresh offer stays for the next ShowBanner.
    if (unit.show != show) co_return;
    DrawBanner();
  }
}
void HttpAdsSdk::DrawBanner() {
  constexpr int kLeaderboard = 728;
  Unit& unit = units_[AdModule::Banner];
  if (!unit.offer) return;
  const Vec2 size{static_cast<float>(bannerWidth_), bannerWidth_ < kLeaderboard ? 50.f : 90.f};
  // Positions number a 3x3 grid by rows from the top left. For 7, 7 % 3 = 1 gives x = 0.5 and 7 /
  // 3 = 2 gives y = 0, the middle of the bottom edge; the shift then lifts a banner 90 high by 45.
  const Vec2 anchor{static_cast<float>(bannerPosition_ % 3) / 2, 1 - static_cast<float>(bannerPosition_ / 3) / 2};
  AdvertisingEditorCanvas::Instance().Show(
      {.text = unit.offer->text,
       .link = unit.offer->link,
       .layout = {.anchor = anchor, .shift = Vec2{0.5f - anchor.x, 0.5f - anchor.y} * size, .size = size}});
  // Redrawing the same offer, after a hide or a failed refresh, doesn't report its display or
  // revenue again.
  if (std::exchange(unit.isTold, true)) return;
  Tell(AdModule::Banner, "displayed");
  if (unit.ad.revenue) Of(AdModule::Banner).revenuePaid.Raise(unit.ad);
}
