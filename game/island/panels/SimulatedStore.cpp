/*
 * Plays the part of a store: it names prices, takes orders and delivers late payments. The first
 * PriceOf starts Connect, and prices stay empty until that has succeeded; Connect then announces
 * each pack and delivers what an earlier session left in a file. Order answers later through its
 * callback.
 */
#include "game/island/panels/SimulatedStore.h"

#include <array>
#include <filesystem>
#include <utility>

#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/tween/Tween.h"
#include "game/island/panels/ShopPacks.h"
#include "game/parts/islandcommands/GSEvents.h"

namespace game {
using engine::Files;

static constexpr std::array prices = {"$0.99", "$2.99", "$6.99", "$12.99", "$29.99", "$59.99"};

// The ids of the packs that are paid after the game has ended. A store belongs to the phone, not to a player.
static std::string LaterFile() { return Files::PlayerFolder() + "/simulated-store"; }

std::string SimulatedStore::PriceOf(const std::string& productId) {
  // exchange() returns the old value, so only the first question starts Connect.
  if (!std::exchange(isConnecting_, true)) Routines::Start(Connect(), this);
  if (!isConnected_) return "";
  for (const auto* packs : {&ShopPacks::Instance()._energyIAPDatas, &ShopPacks::Instance()._cashIAPDatas}) {
    // The price depends on the place in the list: the third pack of either list costs "$6.99". A
    // pack beyond the sixth has none.
    for (std::size_t i = 0; i < packs->size() && i < prices.size(); ++i) {
      if ((*packs)[i].id == productId) return prices[i];
    }
  }
  return "";
}

Routine SimulatedStore::Connect() {
  do {
    // Waits before the first check, so prices take at least a second even when online, then tries
    // again each second.
    co_await ForegroundSeconds(1);
  } while (!engine::Device::IsOnline());
  // Set before the announcements, so that a PriceOf made in response already gets its price.
  isConnected_ = true;
  for (const auto* packs : {&ShopPacks::Instance()._energyIAPDatas, &ShopPacks::Instance()._cashIAPDatas}) {
    for (const ShopIAPItemData& pack : *packs) PriceCame(pack.id);
  }
  if (!std::filesystem::exists(LaterFile())) co_return;
  for (const std::string& productId : GSEvents::Fields(Files::Read(LaterFile()))) Deliver(productId);
  // Removed only after the deliveries; otherwise an end of the program between the two would lose
  // paid packs.
  std::filesystem::remove(LaterFile());
}

void SimulatedStore::Order(const std::string& productId, std::function<void(bool)> onComplete) {
  const Payment payment = engine::Device::IsOnline() ? Debug::payment : Payment::Refused;
  if (payment == Payment::MadeLater) {
    const bool isFirst = !std::filesystem::exists(LaterFile());
    // Ids are joined with "|", the form that Connect splits again. One id may appear twice if it
    // was ordered twice.
    Files::Write(LaterFile(), isFirst ? productId : Files::Read(LaterFile()) + "|" + productId);
  }
  // A payment made later also answers false here; its pack comes through Deliver after a later
  // start.
  CallAfter(this, ForegroundSeconds(Debug::seconds), [=] { onComplete(payment == Payment::Made); });
}

}  // namespace game
