/*
 * Runs the merchant's animations from a loop that ticks once a second and from calls by his owner.
 * The loop and a tap both play a random idle clip, and an exchange outranks them: while exchange_
 * plays, the counters stand still and no idle clip starts. One-off clips are followed by the
 * looping rest animation.
 */
#include "ui/exchange/exchange_character.h"

#include "engine/math/random.h"
#include "engine/scene/node.h"

template struct Registered<ExchangeCharacter>;

namespace {
constexpr double kSecondsUntilHandedOver = 3, kSecondsOfAnExchange = 4;
}

void ExchangeCharacter::OnEnable() {
  Listen(button->clicked, &ExchangeCharacter::CharacterButtonClick);
  Start(EnableRandomAnimationTask());
}
Task<> ExchangeCharacter::EnableRandomAnimationTask() {
  for (;;) {
    if (!exchange_.IsPlaying()) {
      // Starting at 0, the first tick plays at once; then 7 is counted down to 0, so the next clip
      // comes seven ticks later.
      if (cooldownTimer_ < 1) {
        EnableRandomIdleAnimation();
        cooldownTimer_ = BaseCooldownTimer;
      }
      --cooldownTimer_;
      --clickCooldownTimer_;
    }
    co_await Delay(1);
  }
}
void ExchangeCharacter::CharacterButtonClick() {
  // A tap sets 5 and each tick takes one off, so the next tap is answered after five ticks.
  if (clickCooldownTimer_ >= 1) return;
  cooldownTimer_ = BaseCooldownTimer;
  clickCooldownTimer_ = ClickCooldownTimer;
  EnableRandomIdleAnimation();
}
void ExchangeCharacter::EnableRandomIdleAnimation() {
  if (exchange_.IsPlaying() || idleAnimations.empty()) return;
  PlayOnce(Random::Pick(idleAnimations));
}
void ExchangeCharacter::PlayOnce(const std::string& animation) {
  characterSpine->Play(animation, false);
  characterSpine->Queue(restAnimation, true);
}
void ExchangeCharacter::Greet() {
  cooldownTimer_ = BaseCooldownTimer;
  PlayOnce(greetingAnimation);
}

void ExchangeCharacter::EnableExchangeAnimation(const std::string& targetAnimation) {
  // Drops the callbacks still due from an earlier exchange, or its particles and bubble would cut
  // into this one.
  exchange_.Kill();
  for (const auto& particles : particleSystems) particles->StopEmitting();
  const auto found = std::ranges::find(exchangeAnimations, targetAnimation);
  if (found == exchangeAnimations.end() || !characterSpine->Play(targetAnimation, false)) return;
  characterSpine->Queue(restAnimation, true);
  const auto index = static_cast<std::size_t>(found - exchangeAnimations.begin());
  // The second skeleton joins in for the third exchange alone, under the same animation name.
  dropGemsSpine->GetNode().SetActive(index == 2);
  if (index == 2) dropGemsSpine->Play(targetAnimation, false);
  bubble->SetBeginState();  // he dives below his counter
  exchange_ = Sequence(*this);
  // Particles start at 3 seconds and the bubble returns at 3 + 1 = 4; an exchange without
  // particles of its own skips that part.
  exchange_.AppendInterval(kSecondsUntilHandedOver)
      .AppendCallback([this, index] {
        if (index < particleSystems.size()) particleSystems[index]->Play();
      })
      .AppendInterval(kSecondsOfAnExchange - kSecondsUntilHandedOver)
      .AppendCallback([this] { bubble->SetEndState(); })
      .Play();
}
