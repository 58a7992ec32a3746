/*
 * Passes the player's consent to the SDK before starting it, and later changes as well, for as
 * long as the subscription in consent_ lives.
 */
#include "services/ads/posters/gadsme_service.h"

#include "engine/render/camera.h"
#include "services/ads/posters/gadsme_sdk.h"
#include "services/consent/user_consent_manager.h"

void GadsmeService::Initialize() {
  auto& consent = UserConsentManager::Instance();
  sdk_.SetHasUserConsent(consent.GdprConsent());
  consent_ = consent.GdprConsentChanged.Subscribe([this](bool hasConsent) { sdk_.SetHasUserConsent(hasConsent); });
  sdk_.Start();
}
void GadsmeService::SetTargetCamera(const Camera& camera) { sdk_.SetTargetCamera(&camera); }
