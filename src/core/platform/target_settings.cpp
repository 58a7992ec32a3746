#include "core/platform/target_settings.h"

template struct RegisteredSettings<TargetSettings>;

const TargetSettings::PlatformSettings& TargetSettings::Settings(AndroidTarget store) const {
  switch (store) {
    case AndroidTarget::GooglePlay:
      return androidSettings;
    case AndroidTarget::Amazon:
      return amazonSettings;
    case AndroidTarget::Huawei:
      return huaweiSettings;
    default:
      throw std::logic_error("there are no settings for the store " + NameOf(store));
  }
}
