#pragma once
#include <map>
#include <string>
#include <vector>

#include "base/Record.h"

// The parts of an offer. The field names are part of the files on the device.
namespace server {

enum class OfferType { Unspecified = 0, Endless = 1, Chained = 2, Single = 3, Multiple = 4 };
const base::EnumNames& NamesOf(OfferType);

enum class OfferPriceType { Unspecified = 0, Free = 1, Iap = 2, RewardedVideo = 3 };
const base::EnumNames& NamesOf(OfferPriceType);

struct OfferPrice {
  OfferPriceType Type = OfferPriceType::Unspecified;
  std::string ProductId;  // of the store; empty if it costs no money
  static OfferPrice Free() { return {OfferPriceType::Free, ""}; }
  static OfferPrice RewardedVideo() { return {OfferPriceType::RewardedVideo, ""}; }
  static OfferPrice Iap(std::string productId);  // throws base::ArgumentError if the id is blank
  bool operator==(const OfferPrice&) const = default;
  static const base::Record& Fields();
};

struct OfferProduct {
  std::string SlotId;  // the slot of an endless offer; empty in other offers
  OfferPrice Price;
  std::map<std::string, int> ConfiguredRewards;     // amounts
  std::map<std::string, std::string> Presentation;  // hints for displaying it
  std::map<std::string, std::string> Meta;          // further values from the server for the game
  bool operator==(const OfferProduct&) const = default;
  static const base::Record& Fields();
  void CheckPrice() const;  // throws base::ArgumentError if the price is invalid
};

// Throw base::ArgumentError if the rewards, or the triggers (moments at which the game shows the offer), are invalid.
// `name` is the name of the caller's parameter.
void CheckOfferRewards(const std::map<std::string, int>& rewards, const char* name);
void CheckOfferTriggers(const std::vector<std::string>& triggers,
                        const char* refusal = "Offer triggers cannot be null, empty, or whitespace.");

}  // namespace server
