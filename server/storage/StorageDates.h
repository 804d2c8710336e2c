#pragma once
#include <string>

namespace server {

// Converts a date written in the format of another device's language to the format that records read. With a 24-hour
// clock the day comes first, with AM or PM the month, unless the result would be invalid; the year may also come first.
// Any other text is returned unchanged, but trimmed.
std::string ReadableDate(const std::string& text);

}  // namespace server
