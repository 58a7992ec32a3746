/*
 * Shows the coins, gems and bitcoins and celebrates their growth. Coins can arrive as flying
 * icons: ReceiveCoins splits the amount among them, and coinsOnTheirWay_ holds back what hasn't
 * landed, so the label climbs with each landing. Gems are read from the record on each change,
 * while bitcoins are asked from the service in tasks and show a dash when it has no data.
 */
#include <numbers>

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "economy/record/statistics_manager.h"
#include "engine/math/random.h"
#include "meta/rewards/zbd_service.h"
#include "ui/screens/universal_screen.h"

// The balances, each with a burst of its own when it grows.

namespace {
constexpr int kCoins = 10;  // seen, however many are paid
// kRinging is 0.95 - 0.12 - 0.28 = 0.55 seconds, the span over which the coins set off. Ten coins
// start 0.055 apart, so the last starts at 0.495 and lands at 0.895, within kCoinsFlight.
constexpr double kHop = 0.12, kFlight = 0.28, kRinging = UniversalScreen::kCoinsFlight - kHop - kFlight;

void Bounce(Node& icon) {
  constexpr float kHeight = 0.25f;
  constexpr double kSeconds = 0.3;
  const auto scale = [icon = Ref<Node>(&icon)](float t) {
    // The sine is 0 at both ends and 1 halfway, so the icon grows from 1 to 1.25 and returns to
    // its size.
    const float size = 1 + kHeight * std::sin(t * std::numbers::pi_v<float>);
    icon->SetScale({size, size});
  };
  Sequence(icon).SetUnscaled().Append({kSeconds, scale, Ease::quadOut}).Play();
}
}  // namespace

void UniversalScreen::Celebrate(Ref<ParticleSystemHandler>& effect, const char* name, Node& parent) {
  Bounce(parent);
  // A burst that is still alive is left to play, so coins landing close together share it; a
  // finished one is destroyed and replaced.
  if (effect && effect->IsAlive()) return;
  if (effect) effect->GetNode().Destroy();
  effect = ParticleSystemManager::Instance()->CreateSystem(name, false, &parent);
  if (effect) effect->Play();
}
void UniversalScreen::ShowCoins() {
  const float balance = std::trunc(StatisticsManager::Instance()->Coins());
  // The record may already hold coins that are still flying: with 500 recorded and 30 on their way
  // the label says 470.
  coinsLabel->SetText(LocalizationManager::FormatNumber(balance - static_cast<float>(coinsOnTheirWay_)));
}
void UniversalScreen::ReceiveCoins(int amount, Vec2 from) {
  const int count = std::min(amount, kCoins);
  coinsOnTheirWay_ += amount;
  // Differences of rounded running totals, so the shares add up to the amount exactly: 25 coins on
  // 10 icons give 2, 3, 2, 3 and so on. An amount of 3 sends three icons of 1, and 0 sends none.
  for (int i = 0; i < count; ++i) SendCoin(from, kRinging * i / kCoins, amount * (i + 1) / count - amount * i / count);
}
// It hops out of the heap, then is drawn to the balance.
void UniversalScreen::SendCoin(Vec2 from, double delay, int amount) {
  constexpr Vec2 kSize{96, 96};
  const auto& icon = *coinsEffectParentTransform;
  Node& coin = currenciesCanvas->GetNode().AddChild("flying coin");
  coin.Add<UiRect>([&](UiRect& rect) { rect.size = kSize; });
  coin.Add<Image>([&](Image& image) {
    image.texture = icon.Get<Image>()->texture;
    image.isRaycastTarget = false;
  });
  // Zero size keeps the coin unseen during its delay; the hop scales it up.
  coin.SetScale({});
  const Vec2 out = from + Vec2{Random::Range(-220.f, 220.f), Random::Range(60.f, 260.f)};
  const auto hop = [node = Ref<Node>(&coin), from, out](float t) {
    node->SetWorldPosition(Lerp(from, out, t));
    node->SetScale({t, t});
  };
  const auto fly = [node = Ref<Node>(&coin), out, target = coinsEffectParentTransform](float t) {
    // The target's position is read at each step, so the coin still arrives if the counter moves.
    node->SetWorldPosition(Lerp(out, target->WorldPosition(), t));
  };
  Sequence(coin)
      .SetUnscaled()
      .AppendInterval(delay)
      .Append({kHop, hop, Ease::quadOut})
      .Append({kFlight, fly, Ease::quadIn})
      .AppendCallback([this, amount, node = Ref<Node>(&coin)] {
        // Subtracted before ShowCoins, which would otherwise leave this share out of the label.
        coinsOnTheirWay_ -= amount;
        ShowCoins();
        Celebrate(coinsEffect_, ParticleSystemKeys::COUNTER_ADD, *coinsEffectParentTransform);
        AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::COIN_COUNTED);
        node->Destroy();
      })
      .Play();
}
void UniversalScreen::StatisticsManager_OnCoinsChanged(bool isAdded) {
  ShowCoins();
  // While coins are flying, each landing celebrates by itself, so there is no extra burst here.
  if (isAdded && coinsOnTheirWay_ == 0)
    Celebrate(coinsEffect_, ParticleSystemKeys::COUNTER_ADD, *coinsEffectParentTransform);
}
void UniversalScreen::StatisticsManager_OnGemsChanged(bool isAdded) {
  _gemsCounter->UpdateCoins(static_cast<int>(StatisticsManager::Instance()->Gems()));
  if (isAdded) Celebrate(gemsEffect_, ParticleSystemKeys::COUNTER_GEMS_ADD, *gemsEffectParentTransform);
}

void UniversalScreen::RegisterParticlesAttractor(ParticleEmitter& gems) { gems.attractor = gemsEffectParentTransform; }

void UniversalScreen::ConnectBitcoins() {
  Listen(zbdService_->Initialized, [this] { Start(RefreshBitcoins()); });
  Listen(zbdService_->Withdrawn, [this] { Start(RefreshBitcoins()); });
  Listen(zbdService_->RewardSent, [this] { Start(CelebrateBitcoins()); });
  Start(RefreshBitcoins());
}
void UniversalScreen::ShowBitcoins(std::optional<int> balance) {
  bitcoinsLabel->SetText(balance ? LocalizationManager::FormatNumber(*balance) : "-");  // never a guess
}
Task<> UniversalScreen::RefreshBitcoins() {
  // Set before the early return, so the button is hidden until the service has started.
  bitcoinsButton->GetNode().SetActive(zbdSettings_->IsZbdEnabled && zbdService_->IsInitialized());
  if (!zbdService_->IsInitialized()) co_return;
  const auto data = co_await zbdService_->GetUserData();
  ShowBitcoins(data ? std::optional(data->Balance) : std::nullopt);
  if (data)
    LogInfo("[Zbd] user data balance  on start: {}", data->Balance);
  else
    LogInfo("[Zbd] user data balance is null");
}
Task<> UniversalScreen::CelebrateBitcoins() {
  const auto data = co_await zbdService_->GetUserData();
  ShowBitcoins(data ? std::optional(data->Balance) : std::nullopt);
  if (!data) co_return;
  LogInfo("[ZbdCounter] user data balance : {}", data->Balance);
  Celebrate(bitcoinsEffect_, ParticleSystemKeys::BICOIND_ADD, *bitcoinsEffectParentTransform);
}
