#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/Record.h"

namespace base {
namespace detail {
std::vector<std::string> UnknownNames(const Record& record, std::string_view text);
}

// The names in a JSON text that no field has, such as "rings[3].rotatoin". Use this to find misspelled
// names: FromJson ignores them without a message.
template <class T>
std::vector<std::string> UnknownNames(std::string_view text) {
  return detail::UnknownNames(T::Fields(), text);
}

}  // namespace base
