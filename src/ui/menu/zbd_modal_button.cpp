/*
 * Ties a button's visibility to a settings switch and a service's readiness, and lets its tap open
 * a modal.
 */
#include "ui/menu/zbd_modal_button.h"

#include "engine/scene/services.h"
#include "meta/rewards/zbd_service.h"

template struct Registered<ZbdModalButton>;

void ZbdModalButton::Construct(Services& services) {
  presenter_ = &services.Get<IZbdPresenter>();
  settings_ = &services.Get<ZbdSettings>();
  service_ = &services.Get<IZbdService>();
}
void ZbdModalButton::OnStart() {
  Listen(button->clicked, [this] { presenter_->ShowModal(); });
  Listen(service_->Initialized, &ZbdModalButton::RefreshVisibility);
  // The service may have become ready before this listener existed, so the state is also read once
  // here.
  RefreshVisibility();
}
void ZbdModalButton::RefreshVisibility() {
  button->GetNode().SetActive(settings_->IsZbdEnabled && service_->IsInitialized());
}
