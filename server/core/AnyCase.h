#pragma once
#include <string>
#include <string_view>

namespace server {

// Texts whatever the case of their letters, of which only those of ASCII count.
std::string ToLower(std::string text);
bool IsSameInAnyCase(std::string_view a, std::string_view b);
bool HasInAnyCase(std::string_view text, std::string_view part);

}  // namespace server
