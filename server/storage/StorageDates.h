#pragma once
#include <string>

namespace server {

// A date that another client has written in the language of its device, in the form that records read. With a clock of
// 24 hours the day comes first, with AM or PM the month, unless that would be no date; a year may stand before them.
// Any other text stays as it is, without blanks around it.
std::string ReadableDate(const std::string& text);

}  // namespace server
