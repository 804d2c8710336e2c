#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace base {

// All texts are UTF-8. A letter or character is one code point here, such as "a", "5" or an emoji.

// Upper and lower case. Only ASCII letters change, so that the result is the same on every device.
std::string ToLower(std::string text);
std::string ToUpper(std::string text);
bool IsSameInAnyCase(std::string_view a, std::string_view b);
bool HasInAnyCase(std::string_view text, std::string_view part);

// Compares in the order of UTF-16, as other systems sort: characters beyond U+FFFF come before U+E000.
bool IsBeforeInUtf16(std::string_view a, std::string_view b);
// The length in UTF-16 units, as other systems count: two for each character beyond U+FFFF, otherwise one.
std::size_t Utf16Length(std::string_view text);
// The longest beginning of `text` with at most `longest` UTF-16 units. Contains only whole letters.
std::string_view CutToUtf16(std::string_view text, std::size_t longest);

bool BeginsLetter(char byte);                                  // false for the following bytes of a UTF-8 letter
std::vector<std::string> SplitLetters(std::string_view text);  // each with all its bytes
// Removes and returns the first letter, or U+FFFD for invalid bytes. `text` must not be empty.
char32_t TakeCharacter(std::string_view& text);
bool IsLetterOrDigit(std::string_view letter);  // of any script

// True if `text` is empty or only white space. This includes all spaces of Unicode, such as the no-break space.
bool IsBlank(std::string_view text);
// `text` without leading and trailing white space. The result points into `text`.
std::string_view Trim(std::string_view text);

std::string Joined(const std::vector<std::string>& texts);  // "a, b"

}  // namespace base
