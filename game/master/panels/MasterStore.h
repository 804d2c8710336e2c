#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {

// Sells the packs of the second mode for real money. What was paid is kept, over every kill of the game, until the shop
// has handed it out. A phone's store derives from it; until there is one, a simulated store takes every order.
//
// A full disk keeps nothing over a kill. So a store remembers each purchase until it is confirmed, and delivers what it
// still has at the next start. It tells them apart by `OrderIdOf`, so that one whose confirmation was lost by a kill is
// not handed out again.
class MasterStore : public Referable {
 public:
  static MasterStore& Instance();
  static void Use(MasterStore& store);  // in place of the simulated one; it has to live as long as the game

  virtual std::string PriceOf(const std::string& productId) = 0;  // as the player reads it; empty: not known yet
  void Buy(const std::string& productId, std::function<void(bool isPaid)> onComplete);

  static std::vector<std::string> Paid();               // and not handed out yet, the oldest first
  static void HandedOut(const std::string& productId);  // in the frame in which the player got it

 protected:
  static void PriceCame(const std::string& productId);  // PriceOf knows it now, or another one: the shop shows it
  void Deliver(const std::string& productId);           // was paid, now or before this start

 private:
  virtual void Confirm(const std::string&) {}  // it is on the disk
  // The store's own name of the purchase that is being delivered, the same each time; empty: it has none.
  virtual std::string OrderIdOf(const std::string& /*productId*/) { return ""; }
  void ConfirmWhenStored(const std::string& productId);
  virtual void Order(const std::string& productId, std::function<void(bool isPaid)> onComplete) = 0;  // calls once
};

}  // namespace game
