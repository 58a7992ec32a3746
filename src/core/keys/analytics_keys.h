#pragma once
#include <array>

// Fixed values that analytics events carry.
struct AnalyticsKeys {
  static constexpr auto Placement = "placement";
  static constexpr auto Level = "level";
  static constexpr auto LevelFinish = "level_finish";
  static constexpr auto Shop = "shop";
  static constexpr auto ShopGameplay = "shop_gameplay";
  static constexpr auto Menu = "menu";
  static constexpr auto MenuGameplay = "menu_gameplay";
  static constexpr auto FirstTimeFree = "first_time_free";
  static constexpr auto Roulette = "roulette";

  // At which of them the campaigns that bring players want to hear of it.
  struct UA {
    static constexpr std::array MATCHES_COUNT_EVENT_NUMBERS{1, 3, 7, 15, 30, 60, 80, 100};
    static constexpr std::array SESSIONS_COUNT_EVENT_NUMBERS{3, 10, 15, 20, 30};
    static constexpr std::array RETENTION_DAYS_EVENT_NUMBERS{1, 2};
    static constexpr std::array RETURN_DAYS_EVENT_NUMBERS{1};
    static constexpr std::array RETURN_COUNT_EVENT_NUMBERS{5};
  };
};

// The places for ads that the mediation knows; none is set up.
struct AppLovinZoneKeys {
  static constexpr auto EMPTY = "";
  static constexpr auto VIDEO_BOOSTER = "";
  static constexpr auto VIDEO_POPUP = "";
  static constexpr auto VIDEO_GIFT_CHEST = "";
};
