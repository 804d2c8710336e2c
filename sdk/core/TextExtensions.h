#pragma once
#include <string>
#include <string_view>

namespace sdk {

std::string ToHexString(std::string_view bytes);  // "0AFF"
std::string ToSha1(std::string_view text);        // 40 hexadecimal digits, upper case

// Returns the beginning of the text that fits into `maxBytes`, without a cut character. If the text is too long, broken
// characters and U+FFFD are removed, too.
std::string TruncateToBytes(std::string_view text, std::size_t maxBytes);

}  // namespace sdk
