#include <gtest/gtest.h>

#include "base/Ref.h"
#include "tests/base/Actor.h"

using namespace base;

namespace {

struct Walks {
  virtual ~Walks() = default;
  int steps = 3;
};
struct Walker : Actor, Walks {};

TEST(Ref, IsNullFromTheDestroyCallOn) {
  auto* walker = new Walker;
  const Ref<Walker> exact = walker;
  const Ref<Walks> asInterface = exact;
  Ref<Actor> asBase = *walker;
  const Ref<Walks> byHand(walker, *walker);
  EXPECT_TRUE(byHand == asInterface);
  EXPECT_TRUE(exact && asInterface->steps == 3 && asBase == exact);
  walker->Expire();  // like the engine's Destroy; the memory is freed later
  EXPECT_TRUE(!exact && !asInterface && asBase.Get() == nullptr && asBase == nullptr);
  EXPECT_TRUE(!Ref<Walker>(walker) && !byHand && !Ref<Walks>(walker, *walker));
  bool threw = false;
  try {
    asBase->Hear(1);
  } catch (const std::logic_error&) {
    threw = true;
  }
  EXPECT_TRUE(threw);
  delete walker;
  const Actor next;  // reuses the free slot
  EXPECT_TRUE(!exact && !asBase && Ref<const Actor>(next));
}

}  // namespace
