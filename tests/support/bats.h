#pragma once
#include "economy/ads/custom_advertising_manager.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "economy/bats/bit_provider.h"
#include "economy/bats/purchasable_bit_service.h"
#include "services/remote_config/remote_config_service.h"

// The collection of bats with all it needs, for fixtures.
struct WithBats {
  RemoteConfigService remote_;
  CustomAdvertisingManager ads_{{}};
  InGameAbTestData adSettings_;
  BitProvider provider_;
  PurchasableBitService bats_{provider_, remote_, ads_, adSettings_};
};
