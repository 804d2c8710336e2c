/*
 * Checks that a snapshot takes a new list of offers as a whole and disposes those that are no
 * longer in it.
 */
#include <gtest/gtest.h>

#include "server/offers/common/OfferSnapshot.h"

using namespace server;

namespace {
struct Named {
  std::string id;
  bool isGone = false;
  const std::string& OfferId() const { return id; }
  void Dispose() { isGone = true; }
};
std::shared_ptr<Named> Make(const char* id) { return std::make_shared<Named>(Named{id}); }

TEST(OfferSnapshot, IsReplacedCompletelyOrNotAtAll) {
  OfferSnapshot<Named> snapshot;
  const auto a = Make("a"), b = Make("b");
  EXPECT_TRUE(snapshot.Replace({a, b}));
  EXPECT_FALSE(snapshot.Replace({a, b}));
  // The id b occurs twice. The list is refused before c is taken over or a is disposed.
  EXPECT_THROW(snapshot.Replace({Make("c"), b, Make("b")}), base::ArgumentError);
  EXPECT_EQ(snapshot.Offers(), (std::vector{a, b}));
  EXPECT_TRUE(snapshot.Replace({b, a}));  // another order counts as a change
  EXPECT_FALSE(a->isGone || b->isGone);
  EXPECT_TRUE(snapshot.Replace({Make("a")}));
  // The same id with another object still replaces the offer.
  EXPECT_NE(snapshot.Find("a"), a);
  EXPECT_TRUE(a->isGone && b->isGone);
  EXPECT_EQ(snapshot.Find("b"), nullptr);
}
}  // namespace
