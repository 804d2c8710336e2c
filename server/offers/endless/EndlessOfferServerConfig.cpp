#include "server/offers/endless/EndlessOfferServerConfig.h"

#include <algorithm>
#include <limits>

#include "base/Errors.h"
#include "base/Letters.h"

namespace server {
RECORD_FIELDS(OfferSlotServerConfig, SlotId, CostType, ProductId, Rewards, Presentation, Meta)
RECORD_FIELDS(EndlessOfferServerConfig, Slots, LoopReturnSlotId, PostFinishRetentionSeconds, Presentation, Meta,
              Triggers, Conditions)

int EndlessOfferServerConfig::FindIndex(const std::string& slotId) const {
  const auto found = std::ranges::find(Slots, slotId, &OfferSlotServerConfig::SlotId);
  return found != Slots.end() && !slotId.empty() ? static_cast<int>(found - Slots.begin()) : -1;
}

// A slot that there is not any more is before all others.
bool EndlessOfferServerConfig::IsLater(const EndlessOfferCursor& position, const EndlessOfferCursor& than) const {
  return std::pair(position.Cycle, FindIndex(position.CurrentSlotId)) >
         std::pair(than.Cycle, FindIndex(than.CurrentSlotId));
}

EndlessOfferCursor EndlessOfferServerConfig::Next(const EndlessOfferCursor& position) const {
  const auto next = static_cast<std::size_t>(FindIndex(position.CurrentSlotId) + 1);
  if (next < Slots.size()) return {Slots[next].SlotId, position.Cycle};
  return {LoopReturnSlotId, std::min(position.Cycle, std::numeric_limits<int>::max() - 1) + 1};
}

EndlessOfferCursor EndlessOfferServerConfig::Existing(const EndlessOfferCursor& position) const {
  const bool isThere = FindIndex(position.CurrentSlotId) >= 0;
  return {isThere ? position.CurrentSlotId : Slots.front().SlotId, std::max(position.Cycle, 0)};
}

void EndlessOfferServerConfig::Check() const {
  if (Slots.empty()) throw base::ArgumentError("At least one offer slot is required.", "slots");
  for (std::size_t i = 0; i < Slots.size(); ++i) {
    const OfferSlotServerConfig& slot = Slots[i];
    if (base::IsBlank(slot.SlotId)) throw base::ArgumentError("A slot id is required.", "slotId");
    if (slot.CostType != OfferPriceType::Free && slot.CostType != OfferPriceType::Iap) {
      throw base::ArgumentRangeError("A slot is free or costs money.", "costType", base::NameOf(slot.CostType));
    }
    if (FindIndex(slot.SlotId) != static_cast<int>(i)) {
      throw base::ArgumentError("Duplicate offer slot id '" + slot.SlotId + "'.", "slots");
    }
  }
  for (const OfferProduct& product : BuildProducts()) product.Check();
  if (FindIndex(LoopReturnSlotId) < 0) {
    throw base::ArgumentError("The loop return slot must belong to the configured products.", "loopReturnSlotId");
  }
  CheckOfferTriggers(Triggers);
  Conditions.Check();
}

static std::map<std::string, std::string> Merge(const std::map<std::string, std::string>& offer,
                                                std::map<std::string, std::string> slot) {
  slot.insert(offer.begin(), offer.end());  // only what it has not
  return slot;
}

std::vector<OfferProduct> EndlessOfferServerConfig::BuildProducts() const {
  std::vector<OfferProduct> products;
  for (const OfferSlotServerConfig& slot : Slots) {
    products.push_back({slot.SlotId,
                        {slot.CostType, slot.ProductId},
                        slot.Rewards,
                        Merge(Presentation, slot.Presentation),
                        Merge(Meta, slot.Meta)});
  }
  return products;
}

// ---- fingerprints: a row of texts, each with its length before it ----

static std::string Token(const std::string& text) {
  const auto isStart = [](char c) { return (c & 0xC0) != 0x80; };  // of a letter
  const auto isLong = [](char c) { return (c & 0xF8) == 0xF0; };   // counts twice
  return std::to_string(std::ranges::count_if(text, isStart) + std::ranges::count_if(text, isLong)) + ":" + text;
}
static std::string Token(std::size_t number) { return Token(std::to_string(number)); }
static std::string Token(int number) { return Token(std::to_string(number)); }

template <class Value>
static std::string Token(const std::map<std::string, Value>& map) {
  std::string tokens = Token(map.size());
  for (const auto& [key, value] : map) tokens += Token(key) + Token(value);
  return tokens;
}

std::string EndlessOfferConfigFingerprint::Structural(const EndlessOfferServerConfig& config) {
  constexpr int endless = 1;
  std::string tokens = Token(endless) + Token(config.LoopReturnSlotId) + Token(config.Triggers.size());
  for (const std::string& trigger : config.Triggers) tokens += Token(trigger);
  tokens += Token(config.Slots.size());
  for (const OfferSlotServerConfig& slot : config.Slots) {
    tokens += Token(slot.SlotId) + Token(static_cast<int>(slot.CostType)) + Token(slot.ProductId) + Token(slot.Rewards);
  }
  return tokens;
}

std::string EndlessOfferConfigFingerprint::Presentation(const EndlessOfferServerConfig& config) {
  std::string tokens = Token(config.Presentation) + Token(config.Meta) + Token(config.Slots.size());
  for (const OfferSlotServerConfig& slot : config.Slots) {
    tokens += Token(slot.SlotId) + Token(slot.Presentation) + Token(slot.Meta);
  }
  return tokens;
}

}  // namespace server
