// Connects and shuts down at random moments. No connection is lost or left open.
#include <gtest/gtest.h>

#include <random>

#include "server/core/NakamaServer.h"
#include "tests/base/support/FakeTime.h"
#include "tests/sdk/support/TestIdentity.h"

using namespace server;

namespace {

// A client that takes up to a second to become ready, and channels that take a while to close.
struct Moody : INakamaChannelFactory, INakamaClient, IInitializableAsync, std::enable_shared_from_this<Moody> {
  // Counts itself as open when created. It shares ownership of its Moody, so the counter is still
  // there for a late shutdown.
  struct Channel : IChannel {
    explicit Channel(std::shared_ptr<Moody> moody) : owner(std::move(moody)) { ++owner->open; }
    std::shared_ptr<ICallInvoker> CreateCallInvoker() override {
      struct Nowhere : ICallInvoker {
        std::shared_ptr<ICall> Start(CallContext, Message) override { return nullptr; }
        std::shared_ptr<IDuplexCall> StartDuplex(CallContext) override { return nullptr; }
      };
      return std::make_shared<Nowhere>();
    }
    base::SharedTask<> ShutdownAsync() override {
      // The exchange gives 1 the first time and 0 afterwards, so a repeated shutdown does not
      // count twice. The count falls at once, before the delay.
      owner->open -= std::exchange(isOpen, false);
      return base::Delay(owner->Below(300));
    }
    const std::shared_ptr<Moody> owner;
    bool isOpen = true;
  };
  explicit Moody(unsigned seed) : random(seed) {}
  std::shared_ptr<IChannel> CreateChannel(const std::string&) override {
    return std::make_shared<Channel>(shared_from_this());
  }
  bool IsReady() const override { return true; }
  base::SharedTask<> InitializeAsync(std::shared_ptr<INakamaServer>) override { return base::Delay(Below(1000)); }
  // Gives 0 to end - 1, so end must be positive. All random choices of a run come from the one
  // seeded generator, so the seed identifies the run.
  int Below(int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); }
  std::mt19937 random;
  int open = 0;
};

TEST(RandomConnecting, LeavesExactlyOneOrNoOpenConnection) {
  FakeTime time;
  for (unsigned seed = 0; seed < 400; ++seed) {
    const auto moody = std::make_shared<Moody>(seed);
    const auto server = std::make_shared<NakamaServer>(moody, std::make_shared<TestTime>(), "1.0");
    const auto connect = [&](const char* url) { return server->InitializeAsync({.host = url, .serverKey = "key"}); };
    std::vector<base::SharedTask<>> tasks;
    for (int step = 0; step < 20; ++step) {
      server->RegisterClient<Moody>(moody, true);
      const int next = moody->Below(4);
      // One step in four shuts down, one connects to a, and two connect to b.
      tasks.push_back(next == 0 ? server->ShutdownAsync() : connect(next == 1 ? "a" : "b"));
      // At most 59 ms between steps, while a client may take 999 ms to become ready, so many
      // operations overlap.
      time.Pass(moody->Below(60) / 1000.0);
    }
    time.WaitFor(base::AllOf({tasks.begin(), tasks.end()}));
    // A channel that was replaced but not shut down would make the count exceed 1.
    ASSERT_EQ(moody->open, server->Channel() ? 1 : 0) << seed;
    // Whatever the random steps did, the server must still be able to connect and to close
    // cleanly.
    time.Finish(connect("a"));
    ASSERT_TRUE(server->Channel()) << seed;
    time.Finish(server->ShutdownAsync());
    ASSERT_EQ(moody->open, 0) << seed;
  }
}
}  // namespace
