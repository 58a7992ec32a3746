#pragma once
#include <memory>

#include "engine/time/task.h"
#include "services/consent/user_consent_context.h"

// The outside platform that asks players what ads may know of them, where the law wants that. What fails throws.
class IConsentPlatform {
 public:
  virtual ~IConsentPlatform() = default;
  virtual Task<> UpdateConsentInformation() = 0;
  virtual CmpConsentStatus ConsentStatus() const = 0;
  virtual bool ArePrivacyOptionsRequired() const = 0;  // the player must be able to open the form again
  virtual Task<> LoadForm() = 0;
  virtual Task<> ShowForm() = 0;  // until it is closed
  virtual void Reset() = 0;

  static std::unique_ptr<IConsentPlatform> current;
};

// The one of this computer: a form of our own. What is chosen stays where such platforms leave it.
class LocalConsentPlatform : public IConsentPlatform {
 public:
  Task<> UpdateConsentInformation() override;
  CmpConsentStatus ConsentStatus() const override;
  bool ArePrivacyOptionsRequired() const override { return isUpdated_; }
  Task<> LoadForm() override;
  Task<> ShowForm() override;
  void Reset() override;

 private:
  bool isUpdated_ = false;
};
