/*
 * Looks up texts by key in a table that is read from an asset, in the column that fits the
 * device's language. Each lookup goes through Current(), which reads the table again only when the
 * device reports another language than at the last read. The public lookups work on a copy of the
 * found text and replace marks in that copy, so the table keeps the raw text. A missing key leads
 * to a fallback text, not to an exception.
 */
#include "game/parts/texts/LocalizationManager.h"

#include <stdexcept>

#include "base/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/ui/TextBlock.h"

namespace game {

namespace {
// Compares only the part before the first underscore: with the languages "en" and "de", the device
// language "de_AT" gives 1. An unknown language gives 0, the first language column.
int LanguageOf(const std::string& device, const std::vector<std::string>& languages) {
  // Must come before the search, which would shorten "zh_TW" to "zh" and so could pick a column
  // for "zh".
  for (const char* traditional : {"zh_TW", "zh_HK", "zh_MO", "zh_Hant"}) {
    if (device.starts_with(traditional)) return 0;
  }
  const auto found = std::ranges::find(languages, device.substr(0, device.find('_')));
  return found == languages.end() ? 0 : static_cast<int>(found - languages.begin());
}

// Splits a line of the table into cells. A cell that contains a comma is in quotes, and quotes in it are doubled. In
// other cells, quotes are ordinary characters. A line break is written as \n.
std::vector<std::string> SplitLine(const std::string& line) {
  // Starts with one cell, so the result is never empty. Languages and Read use the first cell
  // without a check.
  std::vector<std::string> cells(1);
  bool quoted = false;
  for (std::size_t i = 0; i < line.size(); ++i) {
    const char letter = line[i];
    // Adds one quote and skips its double. The line "a ""b"", c",d becomes the two cells a "b", c
    // and d.
    if (letter == '"' && quoted && i + 1 < line.size() && line[i + 1] == '"') {
      cells.back() += line[i++];
    } else if (letter == '"' && (quoted || cells.back().empty())) {
      // A quote opens a quoted part only while the cell is still empty, so 5" keeps its quote.
      quoted = !quoted;
    } else if (letter == ',' && !quoted) {
      cells.emplace_back();
    } else if (line.compare(i, 2, "\\n") == 0) {
      cells.back() += '\n';
      ++i;
    } else if (letter != '\r') {
      // Drops carriage returns, which would otherwise stick to the last cell of lines with Windows
      // line ends.
      cells.back() += letter;
    }
  }
  return cells;
}

// After a failure, the empty content gives language 0 and an empty table. Current() remembers the
// device language all the same, so it does not try again until that language changes.
std::string ReadTexts() {
  try {
    return engine::Files::ReadAsset("texts/Localization.csv");
  } catch (...) {
    base::LogException("The texts of the game cannot be read");
    return "";
  }
}

struct Texts {
  std::string device = "none";  // language of the device when the texts were read
  int language = 0;
  LocalizationManager::Table table;
};

// The result refers to the one static table, and so do the pointers from TryFind and Find. A later
// call replaces the table if the language has changed, so copy a text before the next lookup.
const Texts& Current() {
  static Texts texts;
  if (const std::string device = engine::Device::Language(); device != texts.device) {
    const std::string table = ReadTexts();
    const int language = LanguageOf(device, LocalizationManager::Languages(table));
    // Traditional Chinese has language 0 here and thus does not count, nor does "zh" if the table
    // has no column for it.
    engine::TextBlock::PreferChinese(language > 0 && device.starts_with("zh"));
    texts = {device, language, LocalizationManager::Read(table, language)};
  }
  return texts;
}

const std::string* TryFind(const std::string& key) {
  const LocalizationManager::Table& texts = Current().table;
  const auto found = texts.find(key);
  return found == texts.end() ? nullptr : &found->second;
}

const std::string* Find(const std::string& key) {
  const std::string* text = TryFind(key);
  if (!text) base::LogError("There is no text for '{}'.", key);
  return text;
}

// Continues behind the inserted text, so a value that contains `part` itself does not cause an
// endless loop. `part` must not be empty.
void Replace(std::string& text, const std::string& part, const std::string& by) {
  for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + by.size())) {
    text.replace(at, part.size(), by);
  }
}
}  // namespace

// Drops the heading of the key column: "key,en,de" gives "en" and "de". Thus a language's index is
// one less than its column.
std::vector<std::string> LocalizationManager::Languages(const std::string& table) {
  std::vector<std::string> cells = SplitLine(table.substr(0, table.find('\n')));
  cells.erase(cells.begin());
  return cells;
}

LocalizationManager::Table LocalizationManager::Read(const std::string& table, int language) {
  Table texts;
  const auto column = static_cast<std::size_t>(language) + 1;
  std::size_t start = 0;
  while (start < table.size()) {
    // Without a final line break, the last line ends at the end of the table.
    const std::size_t end = std::min(table.find('\n', start), table.size());
    const std::vector<std::string> cells = SplitLine(table.substr(start, end - start));
    start = end + 1;
    // try_emplace keeps the first text of a duplicate key. An empty line has only one cell, so it
    // ends the reading too; an empty text after a comma is accepted.
    if (cells.size() > column && texts.try_emplace(cells[0], cells[column]).second) continue;
    base::LogError(
        "The key '{}' exists twice or has no text in this language; this line and all lines after it are ignored.",
        cells[0]);
    break;
  }
  return texts;
}

int LocalizationManager::GetCurrentLanguage() { return Current().language; }

std::string LocalizationManager::GetString(const std::string& key) {
  const std::string* found = Find(key);
  if (!found) return "String not found!";
  std::string text = *found;
  Replace(text, "<<", "<color=#ffffffff>");
  Replace(text, ">>", "</color>");
  return text;
}

// Logs no error for a missing key, and returns the text as the table has it, with "<<" and ">>"
// unchanged.
std::string LocalizationManager::GetStringOr(const std::string& key, const std::string& otherwise) {
  const std::string* found = TryFind(key);
  return found ? *found : otherwise;
}

std::string LocalizationManager::GetString(const std::string& key, const std::string& xxx) {
  const std::string* found = Find(key);
  return found ? Fill(*found, xxx) : "String not found!";
}
std::string LocalizationManager::Fill(std::string text, const std::string& xxx) {
  for (const char* mark : {"XXX", "{0}"}) Replace(text, mark, xxx);
  return text;
}

std::string LocalizationManager::GetString(const std::string& key, const std::string& xxx, const std::string& yyy) {
  std::string text = GetString(key, xxx);
  for (const char* mark : {"YYY", "{1}"}) Replace(text, mark, yyy);
  return text;
}

// Works on the bytes of UTF-8. `before` is the previous byte, which tells for a two-byte letter
// which block the current byte belongs to. Each changed letter keeps its length, except for ß,
// which is replaced beforehand.
std::string LocalizationManager::Capitals(std::string text) {
  Replace(text, "ß", "SS");
  char before = 0;
  for (std::size_t i = 0; i < text.size(); before = text[i++]) {
    // Jumps to the end of a tag, so that its name stays as it is. A "<" without a ">" is ordinary
    // text.
    if (text[i] == '<') i = std::min(text.find('>', i), text.size()) == text.size() ? i : text.find('>', i);
    char& letter = text[i];
    const auto byte = static_cast<unsigned char>(letter);
    const auto lead = static_cast<unsigned char>(before);
    if (letter >= 'a' && letter <= 'z') letter = static_cast<char>(byte - 0x20);
    // Turns à (C3 A0) into À (C3 80). B7 is the sign ÷, and the capital of ÿ (BF) has another
    // first byte.
    if (lead == 0xC3 && byte >= 0xA0 && byte != 0xB7 && byte != 0xBF) letter = static_cast<char>(byte - 0x20);
    if (lead == 0xD0 && byte >= 0xB0) letter = static_cast<char>(byte - 0x20);
    if (lead == 0xC5 && byte == 0x93) letter = static_cast<char>(0x92);  // œ
    if (lead == 0xD1 && byte == 0x91) {                                  // ё
      text[i - 1] = static_cast<char>(0xD0);
      letter = static_cast<char>(0x81);
    }
    if (lead == 0xD1 && byte <= 0x8F) {  // the second half of the small Cyrillic letters
      // Here the first byte changes too: р (D1 80) becomes Р (D0 A0).
      text[i - 1] = static_cast<char>(0xD0);
      letter = static_cast<char>(byte + 0x20);
    }
  }
  return text;
}

}  // namespace game
