#pragma once
#include "server/offers/common/IOfferServerConfig.h"
#include "server/offers/common/OfferConditions.h"
#include "server/offers/common/OfferProduct.h"

// How the server describes an offer whose slots are claimed one after another, round after round. The names of the
// fields are in files on the device.
namespace server {

struct OfferSlotServerConfig {
  std::string SlotId;
  OfferPriceType CostType = OfferPriceType::Unspecified;  // free, or for money
  std::string ProductId;                                  // of the store, when it costs money
  std::map<std::string, int> Rewards;
  std::map<std::string, std::string> Presentation, Meta;
  bool operator==(const OfferSlotServerConfig&) const = default;
  static const base::Record& Fields();

  using Texts = std::map<std::string, std::string>;
  void Check() const;  // throws base::ArgumentError when it is no use
  // With what the offer says for all its slots.
  OfferProduct ToProduct(const Texts& offerPresentation, const Texts& offerMeta) const;
  static Texts Merge(const Texts& offer, Texts slot);  // the slot's go before the offer's
};

// Where the player is in an endless offer. Without a slot nobody knows.
struct EndlessOfferCursor {
  std::string CurrentSlotId;
  int Cycle = 0;  // how often he has been through
  static const EndlessOfferCursor Unknown;
  bool operator==(const EndlessOfferCursor&) const = default;
};

struct EndlessOfferServerConfig : IOfferServerConfig {
  server::OfferType OfferType = server::OfferType::Endless;
  int ConfigVersion = 0;
  std::vector<OfferSlotServerConfig> Slots;
  std::string LoopReturnSlotId;        // where the next round begins
  int PostFinishRetentionSeconds = 0;  // how long the game may still show it when it has ended
  std::map<std::string, std::string> Presentation, Meta;
  std::vector<std::string> Triggers;  // when the game shows it
  OfferConditionGroup Conditions;
  static const base::Record& Fields();

  // Throws base::ArgumentError when it is no use. Without a slot to return to it is the first one.
  void Check();
  void CheckKnownType() const;                     // a part of it
  int FindIndex(const std::string& slotId) const;  // -1: there is no such slot
  bool IsLater(const EndlessOfferCursor& position, const EndlessOfferCursor& than) const;
  EndlessOfferCursor Next(const EndlessOfferCursor& position) const;  // after the slot was claimed
  // The same, or the first slot of its round when there is no such slot any more.
  EndlessOfferCursor Existing(const EndlessOfferCursor& position) const;
  std::vector<OfferProduct> BuildProducts() const;
};

// Equal for equal configurations. What is claimed, and in which order; and how it looks.
class EndlessOfferConfigFingerprint {
 public:
  static std::string Structural(const EndlessOfferServerConfig& config);
  static std::string Presentation(const EndlessOfferServerConfig& config);
};

}  // namespace server
