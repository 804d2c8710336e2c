#pragma once
#include <string_view>

namespace base {

// Nothing but white space, or nothing at all.
inline bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\n\v\f\r") == text.npos; }

}  // namespace base
