#pragma once
#include <string>
#include <vector>

namespace app {

// A line of a script, cut into words. Quotes make one word of several; # starts a comment.
class Line {
 public:
  Line(int number, std::string text);
  bool IsEmpty() const { return words.empty(); }
  double Number(std::size_t index) const;                      // throws when the word is none
  std::string Rest(std::size_t first, std::size_t end) const;  // words with spaces between them

  int number;
  std::string text;
  std::vector<std::string> words;
};

struct Script {
  static Script Read(const std::string& path);  // throws when it cannot be read
  std::string path;
  std::vector<Line> lines;
};

}  // namespace app
