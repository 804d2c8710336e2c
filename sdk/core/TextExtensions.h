#pragma once
#include <string>
#include <string_view>

namespace sdk {

std::string ToHexString(std::string_view bytes);  // "0AFF"
std::string ToSha1(std::string_view text);        // 40 hexadecimal digits, upper case

// The whole characters that fit into so many bytes. If the text is too long, broken characters and U+FFFD go, too.
std::string TruncateToBytes(std::string_view text, std::size_t maxBytes);

}  // namespace sdk
