/*
 * Lists the single offers and then the endless offers, each with its product, its state and two
 * actions. AddKind serves both kinds, and the overloads of Describe choose the text by the type of
 * the offer. A kind whose module has no API adds nothing, not even its title.
 */
#include "debugger/pages/OffersSection.h"

#include "debugger/Screen.h"
#include "debugger/pages/Prepared.h"
#include "debugger/pages/SyncButton.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/offers/endless/EndlessOffersModule.h"
#include "server/offers/single/SingleOffersModule.h"

namespace debugger {

// Each reward ends with a comma and a space, so the type of the price can follow directly: 100 of
// an item "gem" starts the text with "100 gem, ".
static std::string Describe(const server::OfferProduct& product) {
  std::string text;
  for (const auto& [item, amount] : product.ConfiguredRewards) text += std::to_string(amount) + " " + item + ", ";
  return text + base::NameOf(product.Price.Type);
}

// Adds only the parts that have a value. With 2 claims left, no cooldown and 90 seconds to go, the
// state is followed by ", 2 claims left, ends in 90 s".
static std::string Describe(const server::ISingleOffer& offer) {
  std::string text = base::NameOf(offer.State());
  if (const auto claims = offer.ClaimsLeft()) text += base::Format(", {} claims left", *claims);
  if (const auto wait = offer.TryGetCooldownRemaining()) text += base::Format(", again in {:.0f} s", *wait);
  if (const auto seconds = offer.SecondsLeft()) text += base::Format(", ends in {:.0f} s", *seconds);
  return text;
}

static std::string Describe(const server::IEndlessOffer& offer) {
  // The round is one more than CurrentCycle, so cycle 0 is shown as round 1.
  return base::Format("{}, round {}, {}{}", base::NameOf(offer.State()), offer.CurrentCycle() + 1,
                      offer.Product().SlotId, offer.IsConfirmedByServer() ? "" : ", not confirmed");
}

// Adds all offers of one kind, each with its actions.
template <class Module>
static void AddKind(Screen& screen, const std::string& title) {
  const auto service = Module::TryGetApi();
  if (!service) return;
  screen.Label(title, Prepared<Module>());
  for (const auto& offer : service->Offers()) {
    // The actions keep their own copies of the id and the service, because they run after this
    // loop has ended.
    const std::string id = offer->OfferId();
    screen.Label(id, [offer] { return Describe(offer->Product()); });
    screen.Label([offer] { return Describe(*offer); });
    screen.Buttons({{"Show", [service, id] { service->MarkDisplayed(id); }},
                    {"Claim", [service, id] { sdk::Forget(service->ClaimAsync(id)); }}});
  }
  AddSyncButton(screen, "Sync", [service] { return service->SyncAllAsync(); });
}

void AddOffers(Screen& screen) {
  AddKind<server::SingleOffersModule>(screen, "Single offers");
  AddKind<server::EndlessOffersModule>(screen, "Endless offers");
}

}  // namespace debugger
