#pragma once
#include <string>
#include <vector>

namespace app {

// A line of a script, split into words. Quotes join several words; # starts a comment.
class Line {
 public:
  Line(int number, std::string text);
  bool IsEmpty() const { return words.empty(); }
  double Number(std::size_t index) const;                      // throws if the word is not a number
  std::string Rest(std::size_t first, std::size_t end) const;  // the words joined by spaces

  int number;
  std::string text;
  std::vector<std::string> words;
};

struct Script {
  // Throws if the file cannot be read, or if the end of a quote or of a `repeat` is missing.
  static Script Read(const std::string& path);
  std::string path;
  std::vector<Line> lines;  // the lines of a `repeat` as often as they run
};

}  // namespace app
