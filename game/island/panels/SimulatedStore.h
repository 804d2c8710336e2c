#pragma once
#include "base/Routine.h"
#include "game/island/panels/MasterStore.h"

namespace game {

// Sells packs without taking money, for builds without the store of a phone. Like such a store, it needs a connection,
// and names its prices only some time after the first question.
class SimulatedStore : public MasterStore {
 public:
  enum class Payment {
    Made,
    Refused,
    MadeLater  // after the game has ended, as in a shop that takes cash; the store reports it at the next start
  };
  struct Debug {
    inline static Payment payment = Payment::Made;
    inline static double seconds = 0.8;  // until the store answers an order
  };

  std::string PriceOf(const std::string& productId) override;

 private:
  void Order(const std::string& productId, std::function<void(bool isPaid)> onComplete) override;
  Routine Connect();

  bool isConnecting_ = false, isConnected_ = false;
};

}  // namespace game
