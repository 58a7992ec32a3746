#include <numbers>

#include "core/effects/particle_system_manager.h"
#include "economy/record/statistics_manager.h"
#include "meta/rewards/zbd_service.h"
#include "ui/screens/universal_screen.h"

// The balances, each with a burst of its own when it grows.

namespace {
void Bounce(Node& icon) {
  constexpr float kHeight = 0.25f;
  constexpr double kSeconds = 0.3;
  const auto scale = [icon = Ref<Node>(&icon)](float t) {
    const float size = 1 + kHeight * std::sin(t * std::numbers::pi_v<float>);
    icon->SetScale({size, size});
  };
  Sequence(icon).SetUnscaled().Append({kSeconds, scale, Ease::quadOut}).Play();
}
}  // namespace

void UniversalScreen::Celebrate(Ref<ParticleSystemHandler>& effect, const char* name, Node& parent) {
  Bounce(parent);
  if (effect && effect->IsAlive()) return;
  if (effect) effect->GetNode().Destroy();
  effect = ParticleSystemManager::Instance()->CreateSystem(name, false, {}, 0, &parent, TransformMode::Local);
  if (effect) effect->Play();
}
void UniversalScreen::StatisticsManager_OnCoinsChanged(bool isAdded) {
  coinsLabel->SetText(StatisticsManager::Instance()->CoinsString());
  if (isAdded) Celebrate(coinsEffect_, "FxCounterAdd", *coinsEffectParentTransform);
}
void UniversalScreen::StatisticsManager_OnGemsChanged(bool isAdded) {
  _gemsCounter->UpdateCoins(static_cast<int>(StatisticsManager::Instance()->Gems()));
  if (isAdded) Celebrate(gemsEffect_, "FxCounterGemsAdd", *gemsEffectParentTransform);
}

void UniversalScreen::RegisterParticlesAttractor(ParticleEmitter& gems) { gems.attractor = gemsEffectParentTransform; }

void UniversalScreen::ConnectBitcoins() {
  Listen(zbdService_->Initialized, [this] { Start(RefreshBitcoins()); });
  Listen(zbdService_->RewardSent, [this] { Start(CelebrateBitcoins()); });
  Start(RefreshBitcoins());
}
Task<> UniversalScreen::RefreshBitcoins() {
  bitcoinsButton->GetNode().SetActive(zbdSettings_->IsZbdEnabled && zbdService_->IsInitialized());
  const auto data = co_await zbdService_->GetUserData();
  bitcoinsLabel->SetText(std::to_string(data ? data->Balance : 0));
  if (!zbdService_->IsInitialized()) co_return;
  if (data)
    LogInfo("[Zbd] user data balance  on start: {}", data->Balance);
  else
    LogInfo("[Zbd] user data balance is null");
}
Task<> UniversalScreen::CelebrateBitcoins() {
  const auto data = co_await zbdService_->GetUserData();
  bitcoinsLabel->SetText(std::to_string(data ? data->Balance : 0));
  if (!data) co_return;
  LogInfo("[ZbdCounter] user data balance : {}", data->Balance);
  Celebrate(bitcoinsEffect_, "FxBicoindAdd", *bitcoinsEffectParentTransform);
}
