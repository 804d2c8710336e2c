#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "base/Errors.h"
#include "base/SharedEvent.h"
#include "base/SharedTask.h"

using namespace base;

namespace {

struct Feature {
  void Hear(int value) { heard += std::to_string(value); }
  void Break(int) { throw std::runtime_error("broken"); }
  std::string heard;
};

TEST(SharedEvent, RemovesHandlersByOwnerAndMethodAndLogsTheirNames) {
  SharedEvent<void(int)> event("OnChanged");
  Feature a, b;
  const auto attachOnce = [&](Feature& feature) {
    event.Remove<&Feature::Hear>(&feature);
    event.Add<&Feature::Hear>(&feature);
  };
  attachOnce(a);
  attachOnce(a);
  attachOnce(b);
  event.Add<&Feature::Break>(&a);
  auto gone = std::make_shared<Feature>();
  event.Add<&Feature::Break>(gone);
  gone.reset();
  std::string order;
  std::uint64_t last = 0;
  last = event.Add("test", [&](int) {
    order += a.heard + b.heard;
    event.Remove(last);
  });
  const LogCapture log;
  event.Raise(1);
  event.Raise(2);
  EXPECT_EQ(a.heard, "12");
  EXPECT_EQ(order, "11");
  EXPECT_EQ(log.text,
            "Error: OnChanged subscriber Feature.Break: broken\nError: OnChanged subscriber Feature.Break: broken\n");
  EXPECT_THROW(event.RaiseThrough(3), std::runtime_error);
  event.Remove<&Feature::Break>(&b);
  EXPECT_EQ(event.Handlers().size(), 4u);
}

TEST(SharedEvent, RaiseReportingPassesTheErrorsOfHandlersToTheCaller) {
  SharedEvent<void(int)> event("OnChanged");
  Feature a;
  event.Add("first",
            [](int) { throw RpcError(14, "no answer", std::make_exception_ptr(SocketError("refused", 111))); });
  event.Add<&Feature::Hear>(&a);
  std::string told;
  event.RaiseReporting([&](const std::exception_ptr& error) { told += "Sync: " + Describe(error); }, 1);
  EXPECT_EQ(told, "Sync: no answer (RpcError 14) <- refused (SocketError 111)");
  EXPECT_EQ(a.heard, "1");
}

TEST(Errors, NameTheMissingArgument) {
  const auto nameOf = [](const std::function<void()>& call) -> std::string {
    try {
      call();
    } catch (const ArgumentNullError& error) {
      return error.parameter;
    }
    return "";
  };
  EXPECT_EQ(nameOf([] { Given(std::shared_ptr<Feature>(), "files"); }), "files");
  EXPECT_EQ(nameOf([] { Given(std::function<void()>(), "refresh"); }), "refresh");
  EXPECT_EQ(nameOf([] { GivenText(" \t", "userId"); }), "userId");
  EXPECT_EQ(GivenText("a ", "userId"), "a ");
  EXPECT_TRUE(FailedTask(std::make_exception_ptr(Cancelled())).WasCancelled());
  EXPECT_TRUE(FailedTask<int>(std::make_exception_ptr(ArgumentNullError("key"))).HasFailed());
}

TEST(SharedEvent, HandlersMayBeAddedRemovedAndCalledOnAnyThread) {
  SharedEvent<int(int)> event("Ask");
  event.Add("twice", [](int value) { return 2 * value; });
  std::atomic<int> sum = 0;
  {
    std::vector<std::jthread> threads;
    for (int t = 0; t < 4; ++t) {
      threads.emplace_back([&] {
        for (int i = 0; i < 500; ++i) {
          const std::uint64_t number = event.Add("zero", [](int) { return 0; });
          for (const auto& handler : event.Handlers()) sum += handler(1);
          event.Remove(number);
        }
      });
    }
  }
  EXPECT_EQ(sum, 4000);
  EXPECT_EQ(event.Handlers().at(0).Name(), "twice");
}

}  // namespace
