#pragma once
#include "server/offers/common/IOfferServerConfig.h"
#include "server/offers/common/OfferConditions.h"
#include "server/offers/common/OfferProduct.h"

// The server's description of an endless offer, whose slots are claimed one after another, in rounds. The field names
// are part of the files on the device.
namespace server {

struct OfferSlotServerConfig {
  std::string SlotId;
  OfferPriceType CostType = OfferPriceType::Unspecified;  // Free or Iap
  std::string ProductId;                                  // of the store; empty if the slot is free
  std::map<std::string, int> Rewards;
  std::map<std::string, std::string> Presentation, Meta;
  bool operator==(const OfferSlotServerConfig&) const = default;
  static const base::Record& Fields();

  using Texts = std::map<std::string, std::string>;
  void Check() const;  // throws base::ArgumentError if the slot is invalid
  // Adds the texts that the offer defines for all its slots.
  OfferProduct ToProduct(const Texts& offerPresentation, const Texts& offerMeta) const;
  static Texts Merge(const Texts& offer, Texts slot);  // the slot's texts override the offer's
};

// The player's position in an endless offer. Unknown if the slot id is empty.
struct EndlessOfferCursor {
  std::string CurrentSlotId;  // the slot that the player can claim next
  int Cycle = 0;              // the number of completed rounds
  static const EndlessOfferCursor Unknown;
  bool operator==(const EndlessOfferCursor&) const = default;
};

struct EndlessOfferServerConfig : IOfferServerConfig {
  server::OfferType OfferType = server::OfferType::Endless;
  int ConfigVersion = 0;
  std::vector<OfferSlotServerConfig> Slots;
  std::string LoopReturnSlotId;        // the first slot of each further round
  int PostFinishRetentionSeconds = 0;  // how long the game may still show the offer after its end
  std::map<std::string, std::string> Presentation, Meta;
  std::vector<std::string> Triggers;  // moments at which the game shows the offer
  OfferConditionGroup Conditions;
  static const base::Record& Fields();

  // Throws base::ArgumentError if the configuration is invalid. Sets a missing LoopReturnSlotId to the first slot.
  void Check();
  void CheckKnownType() const;                     // checks only the type
  int FindIndex(const std::string& slotId) const;  // -1 if there is no such slot
  bool IsLater(const EndlessOfferCursor& position, const EndlessOfferCursor& than) const;
  EndlessOfferCursor Next(const EndlessOfferCursor& position) const;  // the position after this slot was claimed
  // Returns the position. If its slot no longer exists, returns the first of all slots, in the same round.
  EndlessOfferCursor Existing(const EndlessOfferCursor& position) const;
  std::vector<OfferProduct> BuildProducts() const;
};

// Texts that are equal for equal configurations. Structural covers what can be claimed and in which order, Presentation
// covers the looks.
class EndlessOfferConfigFingerprint {
 public:
  static std::string Structural(const EndlessOfferServerConfig& config);
  static std::string Presentation(const EndlessOfferServerConfig& config);
};

}  // namespace server
