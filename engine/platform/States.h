#pragma once
#include <functional>
#include <string>

#include "base/Text.h"

namespace engine {

// Named values of the game that driven runs wait for, check and print. They are read only when a run asks for them.
//
//   States::Add("coins", [] { return Wallet::Instance()->Coins(); });
//
// Add each state once, at the start of the program. Look up the object inside the function.
class States {
 public:
  // `read` returns a number or a text. Replaces an earlier state of the same name.
  template <class Read>
  static void Add(std::string name, Read read) {
    AddText(std::move(name), [read] { return base::Format("{}", read()); });
  }
  static std::string Value(const std::string& name);  // throws if there is no such state; the message lists all

 private:
  static void AddText(std::string name, std::function<std::string()> read);
};

}  // namespace engine
