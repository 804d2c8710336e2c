#pragma once
#include <optional>
#include <string>

#include "engine/ui/Interface.h"

// What a driven run can see of the game.
namespace app {

// A thing that scripts wait for, expect and print: `scene NAME`, `ui "NAME"`, `pref KEY VALUE`, `state KEY VALUE`. A
// value may be a text or a number with <, > or = before it.
class Thing {
 public:
  Thing(std::string kind, std::string name, std::string value = "");  // throws when there is no such kind
  bool Holds() const;
  std::string Present() const;  // what is there instead, such as "12"

 private:
  std::string kind_, name_, wanted_;
};

// The first visible control with this object name or text, or else the first text.
std::optional<engine::Interface::Seen> FindSeen(const std::string& name);

base::Vec2 MiddleOf(const engine::Interface::Seen& seen);  // a fraction of the screen

std::string SceneNames();
std::string DescribeInterface();  // a line for each visible control and text

}  // namespace app
