#pragma once
#include <string>

namespace server {

// A date as other clients have written it, some in the language of their device, in the form that records read. With a
// clock of 24 hours the day comes first, with AM or PM the month, unless that would be no date. What is no date stays
// as it is.
std::string ReadableDate(const std::string& text);

}  // namespace server
