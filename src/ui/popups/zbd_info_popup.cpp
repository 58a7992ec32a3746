/*
 * Tells the player how many coins the last cash-out prompt was about, and opens the presenter's
 * modal on a click. The text is put together in OnEnable, with one wording for a first cash-out
 * and another for later ones.
 */
#include "ui/popups/zbd_info_popup.h"

#include "core/util/localization_manager.h"
#include "engine/scene/services.h"
#include "meta/rewards/zbd_cash_out_prompt_service.h"

template struct Registered<ZbdInfoPopup>;

namespace {
std::string GetTextOrFallback(const std::string& key, const char* fallback) {
  // An entry that exists but is empty counts as missing, so the label isn't left blank.
  const std::string text = LocalizationManager::HasText(key) ? LocalizationManager::GetTextByKey(key) : "";
  return text.empty() ? fallback : text;
}
}  // namespace

void ZbdInfoPopup::Construct(Services& services) {
  zbdPresenter_ = &services.Get<IZbdPresenter>();
  cashOutPromptService_ = &services.Get<IZbdCashOutPromptService>();
}
void ZbdInfoPopup::OnEnable() {
  GUIPopup::OnEnable();
  ApplyCopy();
  Listen(openModalButton->clicked, [this] {
    zbdPresenter_->ShowModal();
    Hide();
  });
}
void ZbdInfoPopup::ApplyCopy() {
  const auto prompt = cashOutPromptService_->LastShownPrompt();
  std::string text = prompt.IsFirstCashOut
                         ? GetTextOrFallback("zbd.cashout.desc.first", "You've earned {0} coins - cash out now!")
                         : GetTextOrFallback("zbd.cashout.desc.repeat", "{0} coins are ready - cash out now!");
  // Only the first placeholder is filled. A translation without one is shown as it is.
  if (const auto place = text.find("{0}"); place != text.npos)
    text.replace(place, 3, std::to_string(prompt.BalanceCoins));
  infoText->SetText(text);
}
