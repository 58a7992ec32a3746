/*
 * Gives the code compile-time names for the keys of its texts, so a mistyped name fails to build.
 * The strings themselves are checked by no compiler: a key changed here has to be changed in the
 * texts too. The members are implicitly inline, so the header can be included anywhere without
 * double definitions.
 */
#pragma once

// The texts of texts/en.json that the code asks for by key.
struct LocalizationKeys {
  // `auto` makes each constant a const char*, so == between two of them compares addresses, not
  // letters. The constant's name needn't follow the key, as here; the string alone identifies the
  // text.
  static constexpr auto DistanceLabel = "ui.board.distance.label";
  static constexpr auto BUTTON_MUSIC = "ui.button.music";
  // On and off have keys apart from the music, sounds and vibration labels, so one pair can serve
  // all three.
  static constexpr auto BUTTON_POSTFIX_OFF = "ui.button.postfix.off";
  static constexpr auto BUTTON_POSTFIX_ON = "ui.button.postfix.on";
  static constexpr auto BUTTON_SOUNDS = "ui.button.sounds";
  static constexpr auto BUTTON_VIBRATION = "ui.button.vibration";
  static constexpr auto DAILYGIFT_NEXT_DESCRIPTION = "ui.dailygift.next.description";
  static constexpr auto DAILYGIFT_SPIN = "ui.dailygift.spin";
  static constexpr auto EXCHANGE_GEMS = "ui.exchange.gems";
  // Left and right are two separate texts, and a language needs both.
  static constexpr auto POPUP_BIT_LABEL_CENTRAL_TOP_LEFT = "ui.popup.bit.label.central.top.left";
  static constexpr auto POPUP_BIT_LABEL_CENTRAL_TOP_RIGHT = "ui.popup.bit.label.central.top.right";
  static constexpr auto POPUP_BITCHOOSING_BUTTON_CHOOSE_TEXT = "ui.popup.bitchoosing.button.choose.text";
  static constexpr auto POPUP_BITCHOOSING_BUTTON_SELECTED_TEXT = "ui.popup.bitchoosing.button.selected.text";
  static constexpr auto POPUP_CMP_PRIVACY = "ui.popup.cmp.privacy";
  static constexpr auto POPUP_INVITE_BOTTOM_LABEL_PREFIX = "ui.popup.invite.bottom.label.prefix";
  static constexpr auto POPUP_INVITE_LABEL_BOTTOM = "ui.popup.invite.label.bottom";
  static constexpr auto POPUP_REMOVEACCOUNT_REMOVING = "ui.popup.removeaccount.removing";
  static constexpr auto POPUP_REWARD_DISTANCE = "ui.popup.reward.distance";
  static constexpr auto PROPOSAL_FREECHEST_BUTTON_LABEL_TOP = "ui.proposal.freechest.button.label.top";
  static constexpr auto RANKING_NAMELESS = "ui.ranking.nameless";
  // A postfix or prefix in a name describes the text. Each constant is still a whole key, not a
  // piece to join to another.
  static constexpr auto ROULETTE_LABELWIN_POSTFIX_COINS = "ui.roulette.labelwin.postfix.coins";
  static constexpr auto ROULETTE_LABELWIN_POSTFIX_GEMS = "ui.roulette.labelwin.postfix.gems";
  static constexpr auto ROULETTE_REWARD_EMOJI = "ui.roulette.reward.emoji";
  static constexpr auto ROULETTE_REWARD_PENGUIN = "ui.roulette.reward.penguin";
  static constexpr auto ROULETTE_SLOT_PREFIX = "ui.roulette.slot.prefix";
  static constexpr auto ROULETTE_LABEL_PREFIX = "ui.roullete.label.prefix";
  static constexpr auto SETTINGS_LABEL_GAMECENTER_LOGIN = "ui.settings.label.gamecenter.login";
  static constexpr auto SETTINGS_LABEL_GOOGLEPLAY_LOGIN = "ui.settings.label.googleplay.login";
  static constexpr auto SETTINGS_VERSION = "ui.settings.version";
  static constexpr auto SHARE_TEXT = "ui.share.text";
  static constexpr auto SHARE_TITLE = "ui.share.title";
  static constexpr auto UPGRADE_LEVEL = "ui.upgrade.level";
  static constexpr auto Free = "ui.upgrades.button.social.free.label";
  static constexpr auto VIDEO_COUNTDOWN = "ui.video.countdown";
};
