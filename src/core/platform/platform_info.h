#pragma once
#include "engine/reflect/enum.h"

ENUM(AndroidTarget, None = 0, GooglePlay = 1, Amazon = 2, Samsung = 3, Huawei = 4)

// Facts fixed when the build is made.
struct PlatformInfo {
  static constexpr ::AndroidTarget AndroidTarget = ::AndroidTarget::GooglePlay;  // the store it is made for
};
