/*
 * Names the entries of the key-value store in which the player's progress, counters and flags are
 * kept. Classes pass these constants to CustomPrefs or to a Stored field, so a value is found
 * again only while its string stays the same. A constant can be renamed freely in code; a changed
 * string makes the old value unreachable, and the player starts over with the default.
 */
#pragma once

// The keys under which the player's state is stored. They are part of the stored data: irregular ones
// stay as they are. A key that only one class uses stands with that class.
namespace GamePrefs {
inline constexpr auto COINS_COUNT = "coins_count", GEMS_COUNT = "gems_count", TOTAL_SPEND_COINS = "total_spend_coins",
                      TOTAL_SPEND_GEMS = "total_spend_gems";
// MATCHES_COUNT and SESSIONS_COUNT are also the names under which StatisticsManager reports these
// values as user properties, so changing the strings would alter the analytics too.
inline constexpr auto MATCHES_COUNT = "matches_count", MATCHES_FINISHED = "matches_finished",
                      SESSIONS_COUNT = "sessions_count";
inline constexpr auto MAX_DISTANCE = "max_distance", MAX_DISTANCE_POSITION = "max_distance_position",
                      DISTANCE = "distance", PREVIOUS_DISTANCE = "previous_distance";
inline constexpr auto IdealKickCount = "ideal_kicks_count", NormaKickCount = "normal_kicks_count",
                      MissKickCount = "miss_kicks_count";
// Some strings differ from their constants, such as RATE_US_SHOWN_COUNT with
// "last_rate_shown_count". It is the string that counts when looking for a stored value.
inline constexpr auto LAST_FLYING_CHARACTER_DEATH_TYPE = "last_flying_character_death_type",
                      IS_GAME_CHEST_GOT = "is_game_chest_got", IS_VIBRATION_AVAILABLE = "is_vibration_available",
                      IS_HISTORY_AVAILABLE = "is_history_available",
                      IS_RESULT_HISTORY_AVAILABLE = "is_result_history_available",
                      IS_PREVIEW_SCREENS_AVAILABLE = "is_preview_screens_available",
                      UPGRADES_SKIPPED_MATCHES_COUNT = "upgrades_skipped_matches_count",
                      RATE_US_SHOWN_COUNT = "last_rate_shown_count",
                      LEADERBOARD_WORLD_POSITION = "leaderboard_world_position",
                      LAST_MATCH_WITH_INTERSTITIAL = "last_match_with_interstitial",
                      LastMatchWithRewarded = "last_match_with_rewarded",
                      FullScreenAdsShownInSessionCount = "full_screen_ads_shown_in_session_count",
                      LAST_INVITE_POPUP_SHOW_TIME = "last_invite_popup_show_time",
                      LaunchPopupDailyShowCount = "launch_popup_daily_show_count";
inline constexpr auto Is2kCoinsEventSent = "is_2k_coins_event_sent", Is3kCoinsEventSent = "is_3k_coins_event_sent",
                      Is4kCoinsEventSent = "is_4k_coins_event_sent";
// The background types don't all share these names: in StatisticsManager, TundraLocation uses the
// forest key and ColonyLocation the village key.
inline constexpr auto IS_ICE_LOCATION_UNLOCKED = "is_ice_location_unlocked",
                      IS_FOREST_LOCATION_UNLOCKED = "is_forest_location_unlocked",
                      IS_MARIO_LOCATION_UNLOCKED = "is_mario_location_unlocked",
                      IS_VILLAGE_LOCATION_UNLOCKED = "is_village_location_unlocked";
inline constexpr auto APPSFLYER_ID_DID_SEND = "appsflyer_id_did_send";
// Minutes and seconds are two separate totals, both stored as floats and written together by
// PlayTime::Store. For FIRST_LAUNCH_TIME and IS_NEED_SEND_RETENTION_EVENTS the mere presence of
// the key matters: PlayTime::Begin fills them in only when they are absent.
inline constexpr auto MINUTES_IN_GAME = "minutes_in_game", PLAYTIME_SECONDS = "seconds_in_game",
                      FIRST_LAUNCH_TIME = "first_launch_time", LAST_ACTIVE_DAY = "last_active_day",
                      IS_NEED_SEND_RETENTION_EVENTS = "is_need_send_retention_events",
                      CURRENT_DAY_RETURN_COUNT = "current_day_return_count",
                      DAY_FOR_CURRENT_DAY_RETURN_COUNT = "day_for_current_day_return_count";
inline constexpr auto BoostersLevelDistance = "BoostersLevelDistance",
                      BoostersCollectedCoinsCount = "BoostersCollectedCoinsCount",
                      BoostersCrashCount = "BoostersCrashCount", BoostersBounceCount = "BoostersBounceCount";
inline constexpr auto FREE_UPGRADE_PREFIX = "free_upgrade_", ALL_UPGRADES_COMPLETED = "all_upgrades_completed";
}  // namespace GamePrefs
