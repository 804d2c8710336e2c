#pragma once
#include <string>

namespace server {

// Converts a date written in the format of another device's language to the format that records read. If the time has
// AM or PM, the first number counts as the month, otherwise as the day. If there is no such month, the order is the
// other way round. The year may also come first; then the month follows. Any other text is returned unchanged, but
// trimmed.
std::string ReadableDate(const std::string& text);

}  // namespace server
