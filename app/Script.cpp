#include "app/Script.h"

#include <sstream>
#include <stdexcept>

#include "engine/platform/Files.h"

namespace app {

Line::Line(int lineNumber, std::string line) : number(lineNumber), text(std::move(line)) {
  bool inWord = false;
  char quote = 0;  // the opening quote, or 0
  for (const char c : text) {
    if (c == '#' && !quote) break;
    if (quote ? c == quote : c == '"' || (c == '\'' && !inWord)) {
      quote = quote ? 0 : c;
      if (quote) words.emplace_back();
      inWord = quote;
    } else if (!quote && (c == ' ' || c == '\t' || c == '\r')) {
      inWord = false;
    } else {
      if (!inWord) words.emplace_back();
      inWord = true;
      words.back() += c;
    }
  }
  if (quote) throw std::invalid_argument("line " + std::to_string(number) + ": a closing quote is missing");
}

double Line::Number(std::size_t index) const {
  std::size_t end = 0;
  double value = 0;
  try {
    value = std::stod(words.at(index), &end);
  } catch (const std::logic_error&) {
  }
  if (end == 0 || end != words[index].size()) throw std::invalid_argument("'" + words.at(index) + "' is no number");
  return value;
}

std::string Line::Rest(std::size_t first, std::size_t end) const {
  std::string rest;
  for (std::size_t i = first; i < end; ++i) rest += (i > first ? " " : "") + words.at(i);
  return rest;
}

Script Script::Read(const std::string& path) {
  Script script{path, {}};
  std::istringstream content(engine::Files::Read(path));
  std::string text;
  std::size_t first = 0;  // index of the first repeated line
  int times = 0;
  for (int number = 1; std::getline(content, text); ++number) {
    const Line line(number, text);
    const std::string command = line.IsEmpty() ? "" : line.words[0];
    if (command == "repeat" && times == 0 && line.words.size() == 2) {
      first = script.lines.size();
      times = static_cast<int>(line.Number(1));
    } else if (command == "end" && times > 0) {
      const std::vector<Line> block(script.lines.begin() + static_cast<std::ptrdiff_t>(first), script.lines.end());
      for (; times > 1; --times) script.lines.insert(script.lines.end(), block.begin(), block.end());
      times = 0;
    } else {
      script.lines.push_back(line);  // a misplaced `repeat` or `end` is reported when the commands are checked
    }
  }
  if (times > 0) throw std::invalid_argument("a `repeat` has no `end`");
  return script;
}

}  // namespace app
