#pragma once
#include <string>

#include "base/Event.h"

namespace game {

// Commands as texts, for panels that know nothing of each other: GSEvents::TriggerEvent("UI", "OPEN", "PanelShop").
class GSEvents {
 public:
  inline static base::Event<const std::string&, const std::string&, const std::string&>
      Raised;  // channel, action, parameter

  static void TriggerEvent(const std::string& channel, const std::string& action, const std::string& parameter) {
    Raised.Raise(channel, action, parameter);
  }
};

}  // namespace game
