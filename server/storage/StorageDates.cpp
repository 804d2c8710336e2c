#include "server/storage/StorageDates.h"

#include <cstdio>
#include <string_view>

#include "base/Letters.h"
#include "base/Text.h"

namespace server {

static bool IsOneOf(char c, std::string_view all) { return all.find(c) != all.npos; }

std::string ReadableDate(const std::string& given) {
  const std::string text(base::Trim(given));
  int first = 0, firstEnd = 0, second = 0, lastStart = 0, last = 0, read = 0;
  char separator = 0, same = 0;
  const char* rest = text.c_str();
  if (std::sscanf(rest, "%4d%n%c%2d%c %n%4d%n", &first, &firstEnd, &separator, &second, &same, &lastStart, &last,
                  &read) != 5) {
    return text;
  }
  const bool isYearFirst = firstEnd == 4;  // includes 0001, the year of a date that was never set
  const int year = isYearFirst ? first : last;
  const bool hasYear = isYearFirst || read - lastStart == 4;
  if (separator != same || !hasYear || !IsOneOf(separator, "/.-")) return text;
  rest += read;
  if (*rest == 'T') return text;  // the format that records read

  int hour = 0, minute = 0, seconds = 0;
  if (std::sscanf(rest, " %2d:%2d%n:%2d%n", &hour, &minute, &read, &seconds, &read) >= 2) rest += read;
  char half = 0, m = 0;
  const bool hasHalf = std::sscanf(rest, " %c%c%n", &half, &m, &read) == 2 && IsOneOf(half, "AaPp") && IsOneOf(m, "Mm");
  if (hasHalf) {
    rest += read;
    hour = hour % 12 + (IsOneOf(half, "Pp") ? 12 : 0);
  }
  const bool isMonthFirst = isYearFirst || (hasHalf ? first <= 12 : second > 12);
  const int month = isYearFirst || !isMonthFirst ? second : first;
  const int day = isYearFirst ? last : isMonthFirst ? second : first;
  // The rest may be an offset such as "+02:00". Any other rest makes the text invalid as a date.
  return base::Format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}{}", year, month, day, hour, minute, seconds,
                      base::Trim(rest));
}

}  // namespace server
