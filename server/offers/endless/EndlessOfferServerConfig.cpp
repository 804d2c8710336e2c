/*
 * Holds the rules of an endless offer: which configurations are valid, how positions are ordered
 * and which follows which. Check must have passed before the position methods are used, since
 * Existing needs a first slot and Next a usable loop slot. FindIndex underlies them: it turns a
 * slot id into a place in the list, where -1 stands for a missing slot. The fingerprints at the
 * end flatten chosen fields into one text for comparison.
 */
#include "server/offers/endless/EndlessOfferServerConfig.h"

#include <algorithm>
#include <limits>

#include "base/Errors.h"
#include "base/Letters.h"

namespace server {
RECORD_FIELDS(OfferSlotServerConfig, SlotId, CostType, ProductId, Rewards, Presentation, Meta)
RECORD_FIELDS(EndlessOfferServerConfig, OfferType, ConfigVersion, LoopReturnSlotId, PostFinishRetentionSeconds,
              Triggers, Presentation, Meta, Slots, Conditions)

const EndlessOfferCursor EndlessOfferCursor::Unknown;

int EndlessOfferServerConfig::FindIndex(const std::string& slotId) const {
  const auto found = std::ranges::find(Slots, slotId, &OfferSlotServerConfig::SlotId);
  // An empty id gives -1, so the Unknown cursor never matches a slot.
  return found != Slots.end() && !slotId.empty() ? static_cast<int>(found - Slots.begin()) : -1;
}

// A slot that no longer exists counts as earlier than all other slots.
bool EndlessOfferServerConfig::IsLater(const EndlessOfferCursor& position, const EndlessOfferCursor& than) const {
  // The cycle decides first, then the place in the list: the first slot of cycle 2 is later than
  // the last slot of cycle 1. Equal positions are not later, which keeps a repeated claim from
  // moving the player twice.
  return std::pair(position.Cycle, FindIndex(position.CurrentSlotId)) >
         std::pair(than.Cycle, FindIndex(than.CurrentSlotId));
}

EndlessOfferCursor EndlessOfferServerConfig::Next(const EndlessOfferCursor& position) const {
  // A missing slot gives -1 + 1 = 0, so the first slot follows it in the same cycle.
  const auto next = static_cast<std::size_t>(FindIndex(position.CurrentSlotId) + 1);
  if (next < Slots.size()) return {Slots[next].SlotId, position.Cycle};
  // After the last slot, the next round starts at the loop slot. With slots a, b, c and loop slot
  // b, c in cycle 0 is followed by b in cycle 1, and a does not come back. The cap before the
  // addition keeps the highest int from overflowing; the cycle then stays there.
  return {LoopReturnSlotId, std::min(position.Cycle, std::numeric_limits<int>::max() - 1) + 1};
}

EndlessOfferCursor EndlessOfferServerConfig::Existing(const EndlessOfferCursor& position) const {
  const bool isThere = FindIndex(position.CurrentSlotId) >= 0;
  return {isThere ? position.CurrentSlotId : Slots.front().SlotId, std::max(position.Cycle, 0)};
}

void EndlessOfferServerConfig::CheckKnownType() const {
  if (OfferType >= server::OfferType::Endless && OfferType <= server::OfferType::Multiple) return;
  throw base::ArgumentRangeError("The offer's type is unknown.", "type", base::NameOf(OfferType));
}

void EndlessOfferServerConfig::Check() {
  CheckKnownType();
  if (OfferType != server::OfferType::Endless) {
    throw base::ArgumentError("Endless configurations must use the Endless offer type.", "type");
  }
  if (Slots.empty()) throw base::ArgumentError("At least one offer slot is required.", "slots");
  for (std::size_t i = 0; i < Slots.size(); ++i) {
    // Tested before the slot's own Check, which would report an untouched slot as one without an
    // id.
    if (Slots[i] == OfferSlotServerConfig()) {
      throw base::ArgumentError("Offer slots cannot contain null entries.", "slots");
    }
    Slots[i].Check();
    // FindIndex returns the first match. With ids x, y, x, the slot at 2 is found at 0, which
    // reveals the duplicate.
    if (FindIndex(Slots[i].SlotId) == static_cast<int>(i)) continue;
    throw base::ArgumentError("Duplicate offer slot id '" + Slots[i].SlotId + "'.", "slots");
  }
  // Filled in before the lookup below, which would fail on a blank id. A second Check changes
  // nothing more.
  if (base::IsBlank(LoopReturnSlotId)) LoopReturnSlotId = Slots.front().SlotId;
  if (FindIndex(LoopReturnSlotId) < 0) {
    throw base::ArgumentError("The loop return slot must belong to the configured products.", "loopReturnSlotId");
  }
  if (ConfigVersion < 0) {
    throw base::ArgumentRangeError("A version cannot be negative.", "configVersion", std::to_string(ConfigVersion));
  }
  CheckOfferTriggers(Triggers, "Offer triggers cannot be null or empty.");
  Conditions.Check();
}

std::vector<OfferProduct> EndlessOfferServerConfig::BuildProducts() const {
  std::vector<OfferProduct> products;
  for (const OfferSlotServerConfig& slot : Slots) products.push_back(slot.ToProduct(Presentation, Meta));
  return products;
}

// ---- slots ----

void OfferSlotServerConfig::Check() const {
  if (base::IsBlank(SlotId)) throw base::ArgumentError("A slot id is required.", "slotId");
  if (CostType != OfferPriceType::Free && CostType != OfferPriceType::Iap) {
    throw base::ArgumentRangeError("A slot must be free or cost money.", "costType", base::NameOf(CostType));
  }
  if (CostType == OfferPriceType::Free && !base::IsBlank(ProductId)) {
    throw base::ArgumentError("A free slot cannot declare a product id.", "productId");
  }
  if (CostType == OfferPriceType::Iap && base::IsBlank(ProductId)) {
    throw base::ArgumentError("An IAP product id is required for a paid slot.", "productId");
  }
  CheckOfferRewards(Rewards, "source");
}

OfferSlotServerConfig::Texts OfferSlotServerConfig::Merge(const Texts& offer, Texts slot) {
  slot.insert(offer.begin(), offer.end());  // adds only the keys that the slot lacks
  return slot;
}

OfferProduct OfferSlotServerConfig::ToProduct(const Texts& offerPresentation, const Texts& offerMeta) const {
  const OfferPrice price = CostType == OfferPriceType::Free ? OfferPrice::Free() : OfferPrice::Iap(ProductId);
  return {SlotId, price, Rewards, Merge(offerPresentation, Presentation), Merge(offerMeta, Meta)};
}

// ---- fingerprints: a sequence of texts, each preceded by its length ----

static void AppendToken(std::string& tokens, const std::string& text) {
  // The lengths keep the boundaries apart: "ab", "c" gives 2:ab1:c, while "a", "bc" gives 1:a2:bc.
  tokens += std::to_string(base::Utf16Length(text)) + ":" + text;
}
static void AppendToken(std::string& tokens, int number) { AppendToken(tokens, std::to_string(number)); }
template <class Items>
static void AppendCount(std::string& tokens, const Items& items) {
  AppendToken(tokens, static_cast<int>(items.size()));
}

template <class Value>
static void AppendSortedMap(std::string& tokens, const std::map<std::string, Value>& map) {
  AppendCount(tokens, map);
  std::vector<std::pair<std::string, Value>> entries(map.begin(), map.end());
  // The map is ordered by bytes, which differs from UTF-16 for characters above U+FFFF: their
  // surrogates sort before U+E000, but their UTF-8 bytes sort after it.
  std::ranges::sort(entries, base::IsBeforeInUtf16,
                    [](const auto& entry) -> const std::string& { return entry.first; });
  for (const auto& [key, value] : entries) {
    AppendToken(tokens, key);
    AppendToken(tokens, value);
  }
}

// Leaves out ConfigVersion, PostFinishRetentionSeconds and Conditions, so a change to those alone
// gives the same text. The order of triggers and slots counts.
std::string EndlessOfferConfigFingerprint::Structural(const EndlessOfferServerConfig& config) {
  std::string tokens;
  AppendToken(tokens, static_cast<int>(config.OfferType));
  AppendToken(tokens, config.LoopReturnSlotId);
  AppendCount(tokens, config.Triggers);
  for (const std::string& trigger : config.Triggers) AppendToken(tokens, trigger);
  AppendCount(tokens, config.Slots);
  for (const OfferSlotServerConfig& slot : config.Slots) {
    AppendToken(tokens, slot.SlotId);
    AppendToken(tokens, static_cast<int>(slot.CostType));
    AppendToken(tokens, slot.ProductId);
    AppendSortedMap(tokens, slot.Rewards);
  }
  return tokens;
}

std::string EndlessOfferConfigFingerprint::Presentation(const EndlessOfferServerConfig& config) {
  std::string tokens;
  AppendSortedMap(tokens, config.Presentation);
  AppendSortedMap(tokens, config.Meta);
  AppendCount(tokens, config.Slots);
  for (const OfferSlotServerConfig& slot : config.Slots) {
    AppendToken(tokens, slot.SlotId);
    AppendSortedMap(tokens, slot.Presentation);
    AppendSortedMap(tokens, slot.Meta);
  }
  return tokens;
}

}  // namespace server
