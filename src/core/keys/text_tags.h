/*
 * Supplies the colour marks and placeholders used in texts, as plain string constants without
 * logic.
 */
#pragma once

// Marks within texts.
struct Constants {
  struct TextColorTags {  // red, green, blue, alpha
    static constexpr auto GRAY = "^C666666FF";
    // After ^C come two hexadecimal digits for each channel: 64, B8, 04, FF are red 100, green
    // 184, blue 4 and full opacity.
    static constexpr auto GREEN = "^C64B804FF";
    static constexpr auto BLUE = "^C0EB0EAFF";
    static constexpr auto YELLOW = "^CFFFF00FF";
    static constexpr auto LIGHT_GRAY = "^CBBBBBBFF";
    static constexpr auto LIGHT_GREEN = "^C439A04AA";
    // The same colour as GRAY, with alpha AA: 170 of 255, about two thirds opaque.
    static constexpr auto LIGHT_GRAY_SECOND_VERSION = "^C666666AA";
    static constexpr auto LIGHT_BLUE_SECOND_VERSION = "^C0EB0EAAA";
    static constexpr auto PERKS_DESK_GRAY = "^C5778A6FF";
    static constexpr auto WHITE = "^CFFFFFFFF";
  };
  struct LocalizationTags {  // what a value takes the place of
    static constexpr auto LINE = "%tag_line%";
    static constexpr auto COMMA = "%tag_comma%";
    static constexpr auto USER = "%tag_user%";
    static constexpr auto TARGET = "%tag_target%";
    static constexpr auto TYPE = "%tag_type%";
    static constexpr auto KEY = "%tag_key%";
    static constexpr auto NUMBER = "%tag_number%";
    static constexpr auto START_COLOR = "%tag_start_color%";
    static constexpr auto END_COLOR = "%tag_end_color%";
  };
};
