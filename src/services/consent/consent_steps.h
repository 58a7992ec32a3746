#pragma once
#include "engine/time/task.h"
#include "services/consent/user_consent_context.h"

// The steps that settings may arrange. The last two ask for tracking, which desktops don't know: they are skipped.
ENUM(ConsentStep, Gdpr, Cmp, Att, PrewarmedAtt)
ENUM(ATTManagerAuthorizationStatus, NotDetermined = 0, Authorised = 1, Denied = 2, Restricted = 3)

namespace ConsentSteps {
bool IsStepReadyToDo(ConsentStep step);
Task<> DoStep(ConsentStep step, UserConsentContext& context);

Task<> Init(UserConsentContext& context);         // asks the platform, beside the steps
Task<> SettingsCmp(UserConsentContext& context);  // its form, opened by the player
}  // namespace ConsentSteps
