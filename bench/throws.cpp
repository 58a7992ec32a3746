/*
 * Runs the game's own managers in a stepped world and reports how throws end. main moves the data
 * folder to a temporary one, and Run reads the switches and picks a mode: one meeting with an
 * obstacle, a career with purchases, or batches at three upgrade levels. Player owns the world;
 * its collision subscription counts into now_, which Play clears at the swing and returns as a
 * copy. Run sets the random seed and the clock before it builds Player, since the game starts
 * stepping in that constructor.
 */
#include <iostream>
#include <map>
#include <nlohmann/json.hpp>

#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "core/gui/gui_screen_manager.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/math/random.h"
#include "engine/platform/files.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"
#include "engine/time/workers.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/tutorial_manager.h"
#include "tests/support/play.h"
#include "ui/offers/proposal_manager.h"
#include "ui/screens/game_screen.h"

// Plays throws by the hundred, without a window, from the real code and the real data, and tells how they
// went. scripts/throws runs it.

namespace {
using nlohmann::ordered_json;

// The outcome of one throw. Coins and gems count as pickups and any other collision, the ground
// too, as a bounce; obstacles tallies by type and leaves out only the ground, so coins and gems
// are in it as well.
struct Throw {
  double seconds = 0;
  float distance = 0;
  int bounces = 0, pickups = 0;
  bool isEndless = false, isMissed = false, isIdeal = false;
  std::string death;
  std::map<std::string, int> obstacles;
};

// Keeps one game alive for many throws. Play and Meet both expect the menu with a start available.
// Play leads back there through BackToMenu, but Meet ends in mid-flight, so nothing can be played
// after it.
class Player {
 public:
  Player() {
    FinishLessons();
    MainInstaller::InstallBindings(services_);
    ServicesInstaller::InstallBindings(services_);
    world_.LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
    StepUntil([] { return IsShown(GUIScreenType::Menu) && GetLevel() && GetLevel()->IsGameStartAvailable(); });
    // A revive would prolong a flight beyond its first end. The cast to a reference throws
    // std::bad_cast if another implementation is bound.
    dynamic_cast<ReviveService&>(services_.Get<IReviveService>()).IsEnabled = false;
    // The handler captures this, so the Player must stay at its address while the subscription
    // lives.
    collisions_ = FlyingCharacter::OnCollide.Subscribe([this](CollidableType type, CollisionReactionType) {
      const bool isPickup = type == CollidableType::Coin || type == CollidableType::Gem;
      ++(isPickup ? now_.pickups : now_.bounces);
      if (type != CollidableType::Ground) ++now_.obstacles[NameOf(type)];
    });
  }

  // `skill`: 0 hits at any height that the bat reaches, 1 always near the best one.
  Throw Play(double skill, bool isDashing) {
    GameManager::Instance()->StartGame(false);
    StepUntil([] { return GetLevel()->CurrentLevelState() == LevelState::WaitingKick; });
    const float lowest = Random::Range(60.0f, 240.0f), highest = Random::Range(300.0f, 600.0f);
    // Skill pulls a random height towards 330: a draw of 500 gives 500 at skill 0, 415 at 0.5 and
    // 330 at 1. The two ranges don't overlap, so lowest stays below highest.
    const float height = std::lerp(Random::Range(lowest, highest), 330.0f, static_cast<float>(skill));
    Level& level = *GetLevel();
    // The swing needs time before it connects, so the test looks at the height predicted for that
    // moment. The second condition asks that the penguin be lower then than now, which rules out a
    // click while it would still end up higher.
    const auto willBeBelow = [&] {
      const auto* penguin = level.CurrentFlyingCharacter();
      const float y =
          penguin->CalculateYPositionInMomentOfFallingDown(BeatingCharacter::DELAY_BEFORE_BEAT_ANIMATION_EVENT);
      return y < height && penguin->GetNode().WorldPosition().y > y;
    };
    StepUntil(willBeBelow);
    // Cleared right before the swing, so collisions from the wait or an earlier throw don't count.
    now_ = {};
    GameScreen::OnMainButtonClicked.Raise();
    StepUntil([&] { return level.CurrentLevelState() != LevelState::WaitingKick; });
    now_.isIdeal = level.KickType == BitKickType::AMAZING;
    const double start = Clock::Main().Now();
    int steps = 0;
    // At most 7199 steps are played. A level that is still Flying after them is marked endless
    // below.
    while (level.CurrentLevelState() == LevelState::Flying && ++steps < 60 * 120) {
      const bool isAskedToDash = TutorialManager::Instance()->IsAbilityTutorialFreezeActive();  // time stands still
      // The button goes down at steps 75, 150 and so on, and up 25 steps later. A frozen lesson
      // waits for the press, so it comes even when isDashing is false; otherwise the flight would
      // not go on.
      if ((isDashing || isAskedToDash) && steps % 75 == 0) GameScreen::OnMainButtonClicked.Raise();
      if (steps % 75 == 25) GameScreen::OnMainButtonReleased.Raise();
      Step();
    }
    now_.seconds = Clock::Main().Now() - start;
    now_.distance = level.Distance();
    now_.isEndless = level.CurrentLevelState() == LevelState::Flying;
    now_.isMissed = now_.distance <= 0;
    const auto& penguin = *level.CurrentFlyingCharacter();
    now_.death = NameOf(penguin.DeathType());
    // An endless flight has no death, so its state and height take that place and show up among
    // the deaths in the summary.
    if (now_.isEndless)
      now_.death = fmt::format("endless {} at {:.0f}", NameOf(penguin.CurrentFlyingCharacterState()),
                               penguin.GetNode().WorldPosition().y);
    // Copied before BackToMenu, because the steps made there can still raise collisions that
    // change now_.
    const Throw played = now_;
    BackToMenu();
    return played;
  }

  // The penguin comes down on top of one obstacle. Tells its speed before and after, and how high it flies then.
  void Meet(const std::string& name) {
    GameManager::Instance()->StartGame(false);
    StepUntil([] { return GetLevel()->CurrentLevelState() == LevelState::WaitingKick; });
    auto& penguin = *GetLevel()->CurrentFlyingCharacter();
    const auto& obstacle = *Asset<Template>("templates/road/" + name + ".json")->Root().Get<ObstacleGeneral>();
    Meeting meeting(world_, penguin, name, {200, obstacle.PositiveColliderYPosition() + 500}, {-600, -1000});
    bool isHit = false;
    const auto hit = FlyingCharacter::OnCollide.Subscribe([&](CollidableType, CollisionReactionType) { isHit = true; });
    Vec2 before = penguin.FlyingVelocity();
    // The speed is read ahead of each step, so when the hit comes, before holds the value from
    // just before the step that caused it. After 600 steps without a hit the run fails.
    for (int i = 0; i < 600 && !isHit; ++i) {
      before = penguin.FlyingVelocity();
      meeting.Step();
    }
    if (!isHit) throw std::runtime_error("the penguin doesn't meet it");
    // An obstacle may hold the penguin in another state for a while, so up to 60 steps pass before
    // the speed after the hit is read.
    for (int i = 0; i < 60 && penguin.CurrentFlyingCharacterState() != FlyingCharacterState::Flying; ++i)
      meeting.Step();
    const Vec2 after = penguin.FlyingVelocity();
    float height = 0;
    // Follows the climb until the vertical speed is no longer positive. The height is read before
    // each step, so a penguin that doesn't rise still gives its present height, though never less
    // than 0.
    do {
      height = std::max(height, penguin.GetNode().WorldPosition().y);
      meeting.Step();
    } while (penguin.FlyingVelocity().y > 0);
    std::cout << fmt::format("speed before  {:.0f}, {:.0f}\nspeed after   {:.0f}, {:.0f}\nheight        {:.0f}\n",
                             before.x, before.y, after.x, after.y, height);
    if (penguin.CurrentFlyingCharacterState() != FlyingCharacterState::Flying)
      std::cout << "then          " << NameOf(penguin.CurrentFlyingCharacterState()) << "\n";
  }

 private:
  // The constructor polls this while the game is still loading, so a missing manager gives an
  // empty Ref instead of being created or dereferenced. IsShown does the same for screens.
  static Ref<Level> GetLevel() {
    const auto levels = LevelsManager::InstanceIfExist();
    return levels ? levels->CurrentLevel() : Ref<Level>();
  }
  static bool IsShown(GUIScreenType type) {
    const auto screens = GUIScreenManager::InstanceIfExist();
    const auto* screen = screens ? screens->ScreenByType(type) : nullptr;
    return screen && screen->IsShown();
  }
  // Waiting for the workers first keeps thread timing from deciding in which step their results
  // appear.
  void Step() {
    Workers::WaitAll();
    world_.Step();
  }
  template <class F>
  void StepUntil(F condition) {
    // Gives up after 3601 steps without success. The exception reaches main, which prints it and
    // exits with 1.
    for (int steps = 0; !condition(); ++steps) {
      if (steps > 60 * 60) throw std::runtime_error("the game stands still");
      Step();
    }
  }
  // Lets the end of the throw play out for 30 steps, then clears the chest flag so that it doesn't
  // carry over into the next throw, and waits until a new start is possible.
  void BackToMenu() {
    for (int i = 0; i < 30; ++i) Step();
    StatisticsManager::Instance()->IsGameChestGot = false;
    GameManager::Instance()->RestartGame();
    GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Menu, "throws");
    StepUntil([] { return IsShown(GUIScreenType::Menu) && GetLevel()->IsGameStartAvailable(); });
  }

  // The order matters: world_ is built from services_ and must be destroyed before it.
  Services services_;
  World world_{services_};
  Subscription collisions_;
  Throw now_;
};

template <class T, class M>
double Share(const std::vector<T>& throws, double share, M member) {
  std::vector<double> values;
  for (const T& one : throws) values.push_back(static_cast<double>(one.*member));
  std::ranges::sort(values);
  return values.empty() ? 0 : values[static_cast<std::size_t>(share * static_cast<double>(values.size() - 1))];
}

// Missed throws enter only the counts of throws, missed and endless; the medians, deaths and
// obstacles are taken from hits alone.
ordered_json Summary(const std::vector<Throw>& all) {
  std::vector<Throw> hits, good, poor;
  std::map<std::string, int> deaths, obstacles;
  int endless = 0;
  for (const Throw& one : all) {
    endless += one.isEndless;
    if (one.isMissed) continue;
    hits.push_back(one);
    (one.isIdeal ? good : poor).push_back(one);
    ++deaths[one.death];
    for (const auto& [kind, count] : one.obstacles) obstacles[kind] += count;
  }
  return {{"throws", all.size()},
          {"missed", all.size() - hits.size()},
          {"flight_seconds_median", Share(hits, 0.5, &Throw::seconds)},
          {"distance_median", Share(hits, 0.5, &Throw::distance)},
          {"distance_p10", Share(hits, 0.1, &Throw::distance)},
          {"distance_p90", Share(hits, 0.9, &Throw::distance)},
          {"distance_after_ideal_hit", Share(good, 0.5, &Throw::distance)},
          {"distance_after_other_hit", Share(poor, 0.5, &Throw::distance)},
          {"bounces_median", Share(hits, 0.5, &Throw::bounces)},
          {"pickups_median", Share(hits, 0.5, &Throw::pickups)},
          {"endless", endless},
          {"deaths", deaths},
          {"obstacles", obstacles}};
}

// Levels only go up, so Run must call this with rising shares. The target is rounded down: a
// maximum of 5 at share 0.5 gives level 2. The price passed is 0 and no coins are taken.
void Upgrade(double share) {
  const auto upgrades = UpgradeManager::Instance();
  for (const UpgradeType type : upgrades->MenuUpgradesOrder()) {
    auto* upgrade = upgrades->GetUpgradeInfo(type);
    while (upgrade->Level() < static_cast<int>(share * upgrade->MaxLevel())) upgrade->UpgradeLevel("throws", 0);
  }
}

void Tell(const std::string& name, const ordered_json& summary) {
  std::cout << name << "\n";
  for (const auto& [key, value] : summary.items()) std::cout << fmt::format("  {:<26} {}\n", key, value.dump());
}

// Buys the cheapest upgrade after each match, as often as the coins allow.
ordered_json Career(Player& player, int matches) {
  ordered_json career = ordered_json::array();
  const auto upgrades = UpgradeManager::Instance();
  const auto statistics = StatisticsManager::Instance();
  for (int match = 0; match < matches; ++match) {
    const Throw played = player.Play(0.5, true);
    const float reward = std::trunc(played.distance * ProposalManager::Instance()->FlyingMoneyMultiplier());
    if (reward > 0) statistics->AddCoins(reward, "throws", "reward");
    std::vector<std::string> bought;
    // Ends when every upgrade is at its maximum or the cheapest costs more than the coins left. At
    // equal prices the earlier one in menu order wins, as the comparison is strict.
    while (true) {
      UpgradeInfo* cheapest = nullptr;
      for (const UpgradeType type : upgrades->MenuUpgradesOrder()) {
        auto* upgrade = upgrades->GetUpgradeInfo(type);
        if (upgrade->Level() < upgrade->MaxLevel() && (!cheapest || upgrade->CurrentPrice() < cheapest->CurrentPrice()))
          cheapest = upgrade;
      }
      if (!cheapest || cheapest->CurrentPrice() > statistics->Coins()) break;
      // Read once before the level rises, since CurrentPrice may change with it and both calls
      // below need the amount that was paid.
      const float price = cheapest->CurrentPrice();
      statistics->DecreaseCoins(price, "throws", "upgrade");
      cheapest->UpgradeLevel("throws", price);
      bought.push_back(NameOf(cheapest->Type()));
    }
    career.push_back({{"distance", std::trunc(played.distance)}, {"coins", statistics->Coins()}, {"bought", bought}});
  }
  return career;
}

int Run(const std::vector<std::string>& words) {
  bool isJson = false;
  int count = 100, career = 0;
  std::string met;
  for (std::size_t i = 0; i < words.size(); ++i) {
    // Moves i onto the value, so the loop doesn't take it for a switch. A missing value or one
    // that isn't a number gives 0, and a career of 0 falls through to the batches.
    const auto number = [&] { return i + 1 < words.size() ? std::atoi(words[++i].c_str()) : 0; };
    if (words[i] == "--json")
      isJson = true;
    else if (words[i] == "--career")
      career = number();
    else if (words[i] == "--meet" && i + 1 < words.size())
      met = words[++i];
    else if (words[i] == "--count")
      count = number();
    else
      throw std::invalid_argument("unknown: " + words[i] +
                                  "\nscripts/throws [--count N | --career N | --meet OBSTACLE] [--json]");
  }
  Random::Seed(1);
  // Code that asks for real time gets the game clock instead, so results follow the steps and not
  // the speed of the machine.
  Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
  Player player;
  if (!met.empty()) {
    player.Meet(met);
    return 0;
  }
  if (career > 0) {
    const ordered_json matches = Career(player, career);
    if (isJson) std::cout << matches.dump(2) << "\n";
    for (std::size_t i = 0; i < matches.size() && !isJson; ++i)
      std::cout << fmt::format("{:>4} {:>8} {:>8}  {}\n", i + 1, matches[i]["distance"].dump(),
                               matches[i]["coins"].dump(), matches[i]["bought"].dump());
    return 0;
  }
  ordered_json all;
  // The three stages share one player, so upgrades and other progress carry over from one to the
  // next. Only the upgraded stages dash of their own accord.
  for (const auto& [name, share, skill] :
       {std::tuple{"new", 0.0, 0.3}, std::tuple{"middle", 0.5, 0.5}, std::tuple{"full", 1.0, 0.6}}) {
    Upgrade(share);
    std::vector<Throw> throws;
    for (int i = 0; i < count; ++i) throws.push_back(player.Play(skill, share > 0));
    all[name] = Summary(throws);
    if (!isJson) Tell(name, all[name]);
  }
  if (isJson) std::cout << all.dump(2) << "\n";
  return 0;
}
}  // namespace

int main(int count, char** arguments) {
  const auto data = Files::MakeTemporaryFolder();
  Files::SetDataFolder(data);
  // Stays 1 if Run throws.
  int result = 1;
  try {
    result = Run({arguments + 1, arguments + count});
  } catch (const std::exception& e) {
    std::cerr << e.what() << "\n";
  }
  // With an error code the cleanup can't throw, so a folder that won't go away doesn't change the
  // result. The Player was destroyed when Run returned.
  std::error_code ignored;
  std::filesystem::remove_all(data, ignored);
  return result;
}
