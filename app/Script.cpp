#include "app/Script.h"

#include <sstream>
#include <stdexcept>

#include "engine/platform/Files.h"

namespace app {

Line::Line(int lineNumber, std::string line) : number(lineNumber), text(std::move(line)) {
  bool inWord = false, quoted = false;
  for (const char c : text) {
    if (c == '#' && !quoted) break;
    if (c == '"') {
      quoted = !quoted;
      if (quoted) words.emplace_back();
      inWord = quoted;
    } else if (!quoted && (c == ' ' || c == '\t' || c == '\r')) {
      inWord = false;
    } else {
      if (!inWord) words.emplace_back();
      inWord = true;
      words.back() += c;
    }
  }
  if (quoted) throw std::invalid_argument("line " + std::to_string(number) + ": a quote is not closed");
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
  for (int number = 1; std::getline(content, text); ++number) script.lines.emplace_back(number, text);
  return script;
}

}  // namespace app
