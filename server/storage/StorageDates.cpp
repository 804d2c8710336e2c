#include "server/storage/StorageDates.h"

#include <cstdio>
#include <stdexcept>

#include "base/Text.h"
#include "base/Time.h"

namespace server {
using base::Date;

// "2024-03-05T10:00:00+02:00"
static std::string WithoutOffset(const std::string& text) {
  const std::size_t sign = text.find_first_of("+-", std::string("2024-03-05T10").size());
  int hours = 0, minutes = 0;
  if (sign == text.npos || std::sscanf(text.c_str() + sign + 1, "%2d:%2d", &hours, &minutes) != 2) return text;
  const int seconds = (hours * 60 + minutes) * 60;
  return Date::Parse(text.substr(0, sign) + "Z").AddSeconds(text[sign] == '+' ? -seconds : seconds).ToIso();
}

// "5/3/2024 10:00:00", "05.03.2024", "3/5/2024 10:00 PM"
static std::string FromNumbers(const std::string& text) {
  int first = 0, second = 0, year = 0, hour = 0, minute = 0, seconds = 0;
  char separator = 0, same = 0, half = 0;
  const char* rest = text.c_str();
  int read = 0;
  if (std::sscanf(rest, " %2d%c%2d%c%4d%n", &first, &separator, &second, &same, &year, &read) != 5) return text;
  if (separator != same || std::string("/.-").find(separator) == std::string::npos) return text;
  rest += read;
  if (std::sscanf(rest, " %2d:%2d%n:%2d%n", &hour, &minute, &read, &seconds, &read) >= 2) rest += read;
  const bool hasHalf = std::sscanf(rest, " %c%*[Mm]%n", &half, &read) == 1;
  if (hasHalf) hour = hour % 12 + (half == 'P' || half == 'p' ? 12 : 0);
  const bool isMonthFirst = hasHalf ? first <= 12 : second > 12;
  return base::Format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", year, isMonthFirst ? first : second,
                      isMonthFirst ? second : first, hour, minute, seconds);
}

std::string ReadableDate(const std::string& text) {
  const std::size_t hyphen = text.find('-');
  try {
    return hyphen != text.npos && hyphen >= 4 ? WithoutOffset(text) : FromNumbers(text);
  } catch (const std::invalid_argument&) {
    return text;
  }
}

}  // namespace server
