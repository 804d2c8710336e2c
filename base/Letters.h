#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace base {

// Texts whatever the case of their letters. Only the letters of ASCII change, on every device alike.
std::string ToLower(std::string text);
std::string ToUpper(std::string text);
bool IsSameInAnyCase(std::string_view a, std::string_view b);
bool HasInAnyCase(std::string_view text, std::string_view part);

// The order of UTF-16, in which other systems sort; it puts characters beyond the first plane before U+E000.
bool IsBeforeInUtf16(std::string_view a, std::string_view b);
// In the units of UTF-16, in which other systems count: two for each character beyond the first plane.
std::size_t Utf16Length(std::string_view text);
// The first letters that need no more of these units. None is cut in two.
std::string_view CutToUtf16(std::string_view text, std::size_t longest);

bool BeginsLetter(char byte);                                  // the others go on with one
std::vector<std::string> SplitLetters(std::string_view text);  // each with all of its bytes
char32_t TakeCharacter(std::string_view& text);                // off the front of some text; broken bytes give U+FFFD
bool IsLetterOrDigit(std::string_view letter);                 // one of those, in any script

// Nothing but white space, or nothing at all.
bool IsBlank(std::string_view text);
// Without the white space around it. What is given back lies in the given text.
std::string_view Trim(std::string_view text);

std::string Joined(const std::vector<std::string>& texts);  // "a, b"

}  // namespace base
