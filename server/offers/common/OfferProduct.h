#pragma once
#include <map>
#include <string>
#include <vector>

#include "base/Record.h"

// What an offer consists of. The names of the fields are in files on the device.
namespace server {

enum class OfferType { Unspecified = 0, Endless = 1, Chained = 2, Single = 3, Multiple = 4 };
const base::EnumNames& NamesOf(OfferType);

enum class OfferPriceType { Unspecified = 0, Free = 1, Iap = 2, RewardedVideo = 3 };
const base::EnumNames& NamesOf(OfferPriceType);

struct OfferPrice {
  OfferPriceType Type = OfferPriceType::Unspecified;
  std::string ProductId;  // of the store, when it costs money
  static OfferPrice Free() { return {OfferPriceType::Free, ""}; }
  static OfferPrice RewardedVideo() { return {OfferPriceType::RewardedVideo, ""}; }
  static OfferPrice Iap(std::string productId);  // throws base::ArgumentError when there is none
  bool operator==(const OfferPrice&) const = default;
  static const base::Record& Fields();
};

struct OfferProduct {
  std::string SlotId;  // its place in an endless offer
  OfferPrice Price;
  std::map<std::string, int> ConfiguredRewards;     // amounts
  std::map<std::string, std::string> Presentation;  // how to show it
  std::map<std::string, std::string> Meta;          // whatever else the server tells the game
  bool operator==(const OfferProduct&) const = default;
  static const base::Record& Fields();
  void CheckPrice() const;  // throws base::ArgumentError when it is no use
};

// These throw base::ArgumentError. `name` is that of the caller's parameter.
void CheckOfferRewards(const std::map<std::string, int>& rewards, const char* name);
void CheckOfferTriggers(const std::vector<std::string>& triggers,
                        const char* refusal = "Offer triggers cannot be null, empty, or whitespace.");

}  // namespace server
