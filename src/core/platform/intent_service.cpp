#include "core/platform/intent_service.h"

#include "engine/platform/app_events.h"

template struct Registered<IntentService>;

void IntentService::OnEnable() {
  Listen(AppEvents::focusChanged, [](bool hasFocus) {
    OnFocusChanged.Raise(hasFocus);
    OnApplicationEnteredBackground.Raise(!hasFocus);
  });
  Listen(AppEvents::pauseChanged, [](bool pauseStatus) {
    OnPauseChanged.Raise(pauseStatus);
    OnApplicationEnteredBackground.Raise(pauseStatus);
  });
}
