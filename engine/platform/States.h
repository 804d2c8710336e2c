#pragma once
#include <functional>
#include <string>

#include "base/Text.h"

namespace engine {

// Values of the game that driven runs wait for, expect and print by name. They are read when a run asks, at no other
// cost.
//
//   States::Add("coins", [] { return Wallet::Instance()->Coins(); });
//
// Add each once, with the game's scenes, and let it find its object when it is asked.
class States {
 public:
  // `read` gives a number or a text. A later state of the same name replaces the earlier one.
  template <class Read>
  static void Add(std::string name, Read read) {
    AddText(std::move(name), [read] { return base::Format("{}", read()); });
  }
  static std::string Value(const std::string& name);  // throws when there is none, and lists all

 private:
  static void AddText(std::string name, std::function<std::string()> read);
};

}  // namespace engine
