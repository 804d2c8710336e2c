#include "debugger/pages/OffersSection.h"

#include "debugger/Screen.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/INakamaApiService.h"
#include "server/liveops/offers/single/SingleOffersModule.h"

namespace debugger {
using Services = sdk::MorvikTevlaServices;
using SingleOffers = server::ISingleOffersService;

template <class Module>
static std::string Prepared() {
  const auto api = Services::TryGet<server::INakamaApiService>();
  const auto result = api ? Module::ResultFor(api->UserId()) : std::nullopt;
  return result ? base::NameOf(result->Status) : "not yet";
}

static std::string Describe(const server::OfferProduct& product) {
  std::string text;
  for (const auto& [item, amount] : product.Rewards) text += std::to_string(amount) + " " + item + ", ";
  return text + base::NameOf(product.Price.Type);
}

static std::string Describe(const server::ISingleOffer& offer) {
  std::string text = base::NameOf(offer.State());
  if (const auto claims = offer.ClaimsLeft()) text += base::Format(", {} claims left", *claims);
  if (offer.CooldownRemaining() > 0) text += base::Format(", again in {:.0f} s", offer.CooldownRemaining());
  if (const auto seconds = offer.SecondsLeft()) text += base::Format(", ends in {:.0f} s", *seconds);
  return text;
}

static void AddSingleOffers(Screen& screen, const SingleOffers& service) {
  screen.Label("Single offers", Prepared<server::SingleOffersModule>());
  for (const auto& offer : service.Offers()) {
    const std::string id = offer->OfferId();
    screen.Label(id, Describe(offer->Product()));
    screen.Label([offer] { return Describe(*offer); });
    screen.Buttons({{"Show", [id] { Services::Get<SingleOffers>()->MarkDisplayed(id); }},
                    {"Claim", [id] { sdk::Forget(Services::Get<SingleOffers>()->ClaimAsync(id)); }}});
  }
  screen.Button("Sync the single offers", [] { sdk::Forget(Services::Get<SingleOffers>()->SyncAllAsync()); });
}

void AddOffers(Screen& screen) {
  if (const auto service = Services::TryGet<SingleOffers>()) AddSingleOffers(screen, *service);
}

}  // namespace debugger
