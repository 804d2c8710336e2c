#pragma once
#include <algorithm>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/Errors.h"

namespace server {

// The player's current offers of one kind, in the server's order. They are replaced all at once. Main thread only.
template <class Offer>
class OfferSnapshot {
 public:
  using List = std::vector<std::shared_ptr<Offer>>;
  const List& Offers() const { return offers_; }

  std::shared_ptr<Offer> Find(const std::string& offerId) const {
    for (const auto& offer : offers_) {
      if (offer->OfferId() == offerId) return offer;
    }
    return nullptr;
  }

  // Returns whether the list has changed, including its order. Removed offers are disposed and raise no more events.
  // Throws without changing anything if two offers have the same id.
  bool Replace(List next) {
    std::set<std::string> ids;
    for (const auto& offer : next) {
      if (!ids.insert(offer->OfferId()).second) {
        throw base::ArgumentError("Two offers have the id '" + offer->OfferId() + "'.", "next");
      }
    }
    const bool hasChanged = next != offers_;
    for (const auto& offer : offers_) {
      if (std::ranges::find(next, offer) == next.end()) offer->Dispose();
    }
    offers_ = std::move(next);
    return hasChanged;
  }

 private:
  List offers_;
};

}  // namespace server
