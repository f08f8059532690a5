/*
 * Defines the tags as compile-time constants, which any file can include without a definition
 * elsewhere.
 */
#pragma once
// Tags in texts: colours ("^C" and RRGGBBAA), and placeholders in localised texts.

#include <string_view>

namespace Constants {

namespace TextColorTags {
// The last two digits are the opacity: FF is opaque, and AA is 170 of 255, or two thirds.
inline constexpr std::string_view GRAY = "^C666666FF";
inline constexpr std::string_view GREEN = "^C64B804FF";
inline constexpr std::string_view BLUE = "^C0EB0EAFF";
inline constexpr std::string_view YELLOW = "^CFFFF00FF";
inline constexpr std::string_view LIGHT_GRAY = "^CBBBBBBFF";
inline constexpr std::string_view LIGHT_GREEN = "^C439A04AA";
// The colour of GRAY, not of LIGHT_GRAY, at two thirds opacity.
inline constexpr std::string_view LIGHT_GRAY_SECOND_VERSION = "^C666666AA";
// BLUE at two thirds opacity.
inline constexpr std::string_view LIGHT_BLUE_SECOND_VERSION = "^C0EB0EAAA";
inline constexpr std::string_view PERKS_DESK_GRAY = "^C5778A6FF";
inline constexpr std::string_view WHITE = "^CFFFFFFFF";
}  // namespace TextColorTags

namespace LocalizationTags {
// These have to match the tags in the localised texts exactly, including both percent signs.
inline constexpr std::string_view LINE = "%tag_line%";  // a line break
inline constexpr std::string_view COMMA = "%tag_comma%";
inline constexpr std::string_view USER = "%tag_user%";
inline constexpr std::string_view TARGET = "%tag_target%";
inline constexpr std::string_view TYPE = "%tag_type%";
inline constexpr std::string_view KEY = "%tag_key%";
inline constexpr std::string_view NUMBER = "%tag_number%";
inline constexpr std::string_view START_COLOR = "%tag_start_color%";
inline constexpr std::string_view END_COLOR = "%tag_end_color%";
}  // namespace LocalizationTags

}  // namespace Constants
