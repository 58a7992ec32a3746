/*
 * Shows the player's bitcoin balance and lets them withdraw it, using the SDK object handed to
 * Open. The two requests run as tasks with a time limit, and the withdraw button is enabled only
 * by a balance answer that allows it. Closing is left to the SDK.
 */
#include "meta/rewards/zbd_account_window.h"

#include "core/util/localization_manager.h"
#include "engine/platform/input.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"
#include "meta/rewards/zbd_sdk.h"

template struct Registered<ZbdAccountWindow>;

namespace {
// Applies to each request by itself, so a withdrawal and the balance shown after it can take up to
// 40 together.
constexpr double kLongestWait = 20;
}  // namespace

Ref<ZbdAccountWindow> ZbdAccountWindow::Open(IZbdSdk& sdk) {
  auto* window =
      World::Current().Instantiate(*Asset<Template>("templates/ui/bitcoin-account.json")).Get<ZbdAccountWindow>();
  // Must be set before ShowBalance starts, which uses it. Only the pointer is kept, so the SDK
  // object has to outlive the window.
  window->sdk_ = &sdk;
  window->Start(window->ShowBalance());
  return window;
}

void ZbdAccountWindow::OnEnable() {
  Listen(withdrawButton->clicked, [this] { Start(Withdraw()); });
  // The handlers read sdk_ when they run, so OnEnable itself doesn't need it to be set.
  Listen(closeButton->clicked, [this] { sdk_->CloseModal(); });
  Listen(Input::key, [this](const KeyEvent& event) {
    if (event.key == Key::Escape && event.down) sdk_->CloseModal();
  });
}

Task<> ZbdAccountWindow::ShowBalance() {
  withdrawButton->SetInteractable(false);
  balanceLabel->SetText("...");
  const auto answer = co_await Within(kLongestWait, sdk_->GetBalance());
  if (!answer || !answer->success) {
    Tell(answer.value_or(ZbdBalanceAnswer{}), "");
    balanceLabel->SetText("");
    co_return;
  }
  balanceLabel->SetText(LocalizationManager::FormatNumber(answer->balance));
  infoLabel->SetText(answer->canWithdraw
                         ? LocalizationManager::GetTextByKey("ui.bitcoin.ready")
                         : LocalizationManager::GetTextWithNumber("ui.bitcoin.limit", answer->withdrawalLimit));
  withdrawButton->SetInteractable(answer->canWithdraw);
}
Task<> ZbdAccountWindow::Withdraw() {
  withdrawButton->SetInteractable(false);  // once
  const auto answer = co_await Within(kLongestWait, sdk_->Withdraw());
  if (answer && answer->success) co_await ShowBalance();
  // Comes after ShowBalance, which writes to the same label and would replace the message about
  // the withdrawal.
  Tell(answer.value_or(ZbdAnswer{}), "ui.bitcoin.withdrawn");
}
void ZbdAccountWindow::Tell(const ZbdAnswer& answer, const char* key) {
  infoLabel->SetText(LocalizationManager::GetTextByKey(answer.success ? key : "ui.bitcoin.unavailable"));
}
