#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/common/Game.h"

namespace game {

// Sells the packs of the second mode. A paid pack is stored until the shop has delivered it, even if the program is
// killed. The player gets the amount that the pack had when the player ordered it, even if the tuning has changed
// since. The store of a platform derives from this class; the default is a SimulatedStore.
//
// Storing may fail if the disk is full. A store must therefore keep each purchase until Confirm, and deliver
// unconfirmed ones after the next start. `OrderIdOf` prevents a second delivery if only the confirmation was lost.
class MasterStore : public Referable {
 public:
  struct Pack {
    std::string productId;
    int amount = 0;  // energy or cash; 0: not known, for example for packs that an earlier release has stored
  };

  static constexpr double patience = 15;  // seconds until the shop lets the player go on without the store's answer

  static MasterStore& Instance();
  static void Use(MasterStore& store);  // replaces the simulated store; must live as long as the program

  virtual std::string PriceOf(const std::string& productId) = 0;  // formatted for the player; empty: not known yet
  // Calls `onComplete` at most once. If the store reports a failure first and the payment later, the shop delivers the
  // pack like a payment of an earlier session.
  void Buy(const std::string& productId, std::function<void(bool isPaid)> onComplete);

  static std::vector<Pack> Paid();  // paid but not delivered packs, the oldest first
  // Removes the oldest paid pack of this product. Call in the frame in which the player gets the pack.
  static void HandedOut(const std::string& productId);

 protected:
  // Both may be called on any thread.
  static void PriceCame(const std::string& productId);  // call when PriceOf has changed: updates the shop
  // Stores a paid pack until the shop has delivered it. While the second mode is open, the shop delivers it at once.
  // Buy does this for its own orders. Call it for all other payments, such as those of an earlier session.
  void Deliver(const std::string& productId);

 private:
  void KeepPaid(const std::string& productId, const std::string& orderId);
  static void HandOut();                       // tells the shop that there is a paid pack
  virtual void Confirm(const std::string&) {}  // called when the purchase is stored: the store may forget it
  // The store's id of the purchase that is being delivered, the same for each attempt. Empty: no id. Called on the
  // thread on which the store reports the payment, before that call returns.
  virtual std::string OrderIdOf(const std::string& /*productId*/) { return ""; }
  void ConfirmWhenStored(const std::string& productId);
  // Must call `onComplete`, on any thread. If a payment is reported twice, the player gets one pack.
  virtual void Order(const std::string& productId, std::function<void(bool isPaid)> onComplete) = 0;
};

}  // namespace game
