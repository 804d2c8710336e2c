/*
 * Defines how the parts of an offer are named when stored, and holds the checks that reject
 * invalid prices, rewards and triggers. Each check throws at the first bad value and changes
 * nothing, so a caller can run it before it keeps the data.
 */
#include "server/offers/common/OfferProduct.h"

#include "base/Errors.h"
#include "base/Letters.h"
#include "server/offers/common/ChainedOffersSettingsAsset.h"

namespace server {
ENUM_NUMBERS(OfferType, Unspecified, Endless, Chained, Single, Multiple)
ENUM_NUMBERS(OfferPriceType, Unspecified, Free, Iap, RewardedVideo)
RECORD_FIELDS(ChainedOffersSettingsAsset, enabled)
RECORD_FIELDS(OfferPrice, Type, ProductId)
RECORD_FIELDS(OfferProduct, SlotId, Price, ConfiguredRewards, Presentation, Meta)

OfferPrice OfferPrice::Iap(std::string productId) {
  if (base::IsBlank(productId)) throw base::ArgumentError("An IAP product id is required.", "productId");
  return {OfferPriceType::Iap, std::move(productId)};
}

// Keeps type and product id consistent: Iap needs an id, while Free and RewardedVideo must not
// have one.
void OfferProduct::CheckPrice() const {
  if (Price.Type == OfferPriceType::Unspecified) throw base::ArgumentError("A price is required.", "price");
  const bool costsMoney = Price.Type == OfferPriceType::Iap;
  if (costsMoney && base::IsBlank(Price.ProductId))
    throw base::ArgumentError("An IAP product id is required.", "productId");
  if (!costsMoney && !base::IsBlank(Price.ProductId)) {
    throw base::ArgumentError("Only a product that costs money can have a product id.", "productId");
  }
}

// An empty map passes, and so does an amount of 0; only negative amounts are refused.
void CheckOfferRewards(const std::map<std::string, int>& rewards, const char* name) {
  for (const auto& [item, amount] : rewards) {
    if (base::IsBlank(item)) throw base::ArgumentError("Reward keys cannot be null, empty, or whitespace.", name);
    if (amount < 0) throw base::ArgumentRangeError("Reward amounts cannot be negative.", name, std::to_string(amount));
  }
}

// An empty list passes, since only the triggers present are checked.
void CheckOfferTriggers(const std::vector<std::string>& triggers, const char* refusal) {
  for (const std::string& trigger : triggers) {
    if (base::IsBlank(trigger)) throw base::ArgumentError(refusal, "triggers");
  }
}

}  // namespace server
