#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/Record.h"

namespace base {
namespace detail {
std::vector<std::string> UnknownNames(const Record& record, std::string_view text);
}

// What a text says that no field takes, such as "rings[3].rotatoin". Reading ignores such names, and an author would
// not notice his slip.
template <class T>
std::vector<std::string> UnknownNames(std::string_view text) {
  return detail::UnknownNames(T::Fields(), text);
}

}  // namespace base
