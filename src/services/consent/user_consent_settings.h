#pragma once
#include "engine/render/texture.h"
#include "engine/scene/template.h"
#include "services/consent/consent_steps.h"

// How the game asks for consent. Links are web addresses or the game's own pages.
struct UserConsentSettings {
  std::string termsLink, privacyLink, companyName;
  Asset<Texture> companyLogo, topLogo;
  Asset<Template> popupTemplate, privacySettingsTemplate;
  std::vector<ConsentStep> steps;
  std::string configUrl, countryUrl;  // ".../ucmconfig" and ".../mycountry"; empty: nobody is asked
  REFLECT(UserConsentSettings, termsLink, privacyLink, companyName, (companyLogo, .optional = true),
          (topLogo, .optional = true), popupTemplate, (privacySettingsTemplate, .optional = true), steps, configUrl,
          countryUrl)
};
