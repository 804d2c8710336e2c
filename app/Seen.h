#pragma once
#include <optional>
#include <string>

#include "engine/ui/Interface.h"

// What a driven run can see of the game.
namespace app {

// A condition that scripts wait for, expect or print: `scene NAME`, `ui "NAME"`, `pref KEY VALUE`, `state KEY VALUE`.
// The value is a text, or a number that may follow <, > or =.
class Thing {
 public:
  Thing(std::string kind, std::string name, std::string value = "");  // throws if there is no such kind
  bool Holds() const;
  // Returns what holds now, as text: the value, such as "12", the names of all loaded scenes, or "not visible".
  std::string Present() const;

 private:
  std::string kind_, name_, wanted_;
};

// Returns the first visible control whose object name or text is `name`. If there is none, returns the first visible
// text with this name or content.
std::optional<engine::Interface::Seen> FindSeen(const std::string& name);

base::Vec2 MiddleOf(const engine::Interface::Seen& seen);  // as fractions of the screen, from the lower left

std::string SceneNames();
std::string DescribeInterface();  // one line for each visible control and text

}  // namespace app
