#pragma once
#include "engine/ui/label.h"

struct ZivazadRemoteConfig;

// Writes a text of the partner's promotion in one of its two versions.
class ZivazadLocalizationChanger : public Component {
 public:
  REFLECT(ZivazadLocalizationChanger, stringReferenceDefault, stringReferenceVerse)
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  std::string stringReferenceDefault, stringReferenceVerse;  // keys
  const ZivazadRemoteConfig* remoteConfig_ = nullptr;
};
