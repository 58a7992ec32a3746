/*
 * Reports the player's best distance and builds the list of rows around his place.
 * TryCreateLeaderboardView keeps the canvas hidden, runs the requests in TryCreateLeaderboard and
 * reveals the list only on success. Each request needs the one before: the login gives the name,
 * the score report gives the user id, and the id gives the place that decides which page to load.
 * The outcome is left in GameManager as a short state text.
 */
#include "gameplay/boards/leaderboard_container.h"

#include "core/keys/localization_keys.h"
#include "core/util/localization_manager.h"
#include "core/util/strings.h"
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "engine/ui/markup.h"
#include "gameplay/boards/board_distance.h"
#include "gameplay/game_manager.h"
#include "meta/auth/authentication_service.h"
#include "meta/leaderboard/leaderboard_api_client.h"
#include "meta/leagues/league_manager.h"

template struct Registered<LeaderboardPlayerCell>;
template struct Registered<LeaderboardContainer>;

namespace {
constexpr auto kSuccess = "success";
constexpr auto DefaultCountryCodeName = "xx";
}  // namespace

void LeaderboardPlayerCell::SetRank(int rank) { rankText->SetText(LocalizationManager::FormatNumber(rank)); }
void LeaderboardPlayerCell::SetName(const std::string& name) { nameText->SetText(PlainText(name)); }
void LeaderboardPlayerCell::SetCountryIcon(const Asset<Texture>& flag) {
  if (flag) countryIcon->texture = flag;
}
void LeaderboardPlayerCell::SetScore(int score) { scoreText->SetText(BoardDistanceText(static_cast<float>(score))); }

void LeaderboardContainer::Construct(Services& services) {
  authenticationService_ = &services.Get<IForcedAuthenticationService>();
  client_ = &services.Get<LeaderboardApiClient>();
}

Task<bool> LeaderboardContainer::TryCreateLeaderboardView() {
  // Set ahead of the requests, so an attempt that does not finish leaves an error behind.
  GameManager::Instance()->LoadLeaderboardState = "error";
  _canvasGroup->alpha = 0;
  const std::string state = co_await TryCreateLeaderboard(StatisticsManager::Instance()->MaxDistance);
  GameManager::Instance()->LoadLeaderboardState = state;
  const bool isLoaded = state == kSuccess;
  if (isLoaded) _canvasGroup->alpha = 1;
  // Raised after failure as well, so listeners are not left waiting for a list.
  OnScrollFinish.Raise();
  co_return isLoaded;
}

Task<const char*> LeaderboardContainer::TryCreateLeaderboard(float score) {
  co_await authenticationService_->Login({}, "leaderboard", "leaderboard_screen");
  const auto user = co_await client_->ReportWinsLeaderboardScoreRequest(authenticationService_->GetUserName(), score);
  if (!user) co_return "no_connection";
  const auto place = co_await client_->PositionInWorldLeaderboardRequest(user->userId);
  if (!place) co_return "error_no_position";
  StatisticsManager::Instance()->LeaderboardWorldPosition = place->position;

  const int before = LeagueManager::Instance()->BeforePlayers(), after = LeagueManager::Instance()->AfterPlayers();
  // Cut off at 0 near the top while the count stays the same: place 3 with 5 before and 6 after
  // starts at 0 and still asks for 11 rows.
  const int first = std::max(0, place->position - before);
  const auto page = co_await client_->GetLeaderboardRequest(before + after, first);
  if (!page || page->empty()) co_return "error_no_info_list";
  // If the player is not on the page, this equals the page size; the count after him would then be
  // -1, which the max below turns into 0.
  const auto own = std::ranges::find(*page, user->userId, &LeaderboardInfo::userId) - page->begin();
  GUIPlayerPosition = place->position;
  GUIBeforePlayerPositions = before;
  GUIAfterPlayerPositions = after;
  GUIReturnedBeforePlayerPositions = static_cast<int>(own);
  GUIReturnedAfterPlayerPositions = std::max(0, static_cast<int>(std::ssize(*page) - own) - 1);
  co_await CreateGlobalLeaderboard(user->userId, first, *page);
  co_return kSuccess;
}

// Id and rows are taken by value, so they stay valid while the coroutine waits.
Task<> LeaderboardContainer::CreateGlobalLeaderboard(std::string userId, int fromPosition,
                                                     std::vector<LeaderboardInfo> infoList) {
  Ref<UiRect> own;
  float height = 0;
  for (const LeaderboardInfo& info : infoList) {
    const bool isOwn = info.userId == userId;
    auto* cell = GetWorld()
                     .Instantiate(isOwn ? *userCellTemplate : *playerCellTemplate, container->GetNode())
                     .Get<LeaderboardPlayerCell>();
    // Raised before use, so the first row's rank is one above the offset asked for.
    cell->SetRank(++fromPosition);
    cell->SetName(info.nickname.empty() ? LocalizationManager::GetTextByKey(LocalizationKeys::RANKING_NAMELESS)
                                        : info.nickname);
    cell->SetScore(static_cast<int>(info.value.Score));
    cell->SetCountryIcon(Flag(info.value.CountryCode));
    auto* rect = cell->Get<UiRect>();
    rect->anchor = Anchor::FromText("t");
    // Rows hang from the top by their middle: with a distance of 92 they stand at -46, -138 and so
    // on, and three rows make a height of 276.
    rect->position = {0, -height - rowDistance / 2};
    height += rowDistance;
    if (isOwn) own = rect;
  }
  container->size.y = height;
  co_await NextFrame();  // they find their places
  if (own) leaderboardScrollView->ScrollToElement(*own);
  // front() needs a row, and the caller has already turned away an empty page.
  LeagueManager::Instance()->SetBestUserDistance(infoList.front().value.Score);
  // The canvas is still hidden during this wait, as the caller shows it only after the return.
  co_await Delay(RenderersShowingDelay);
}

Asset<Texture> LeaderboardContainer::Flag(const std::string& countryCode) const {
  const auto flag = flagsSpriteContainer.GetSprite(Lowered(countryCode));
  // An unknown country gets the default flag. If that is missing too, SetCountryIcon leaves the
  // cell's texture as it was.
  return flag ? flag : flagsSpriteContainer.GetSprite(DefaultCountryCodeName);
}
