/*
 * Checks that pending gifts are fetched after a sign-in, delivered to subscribers on the main
 * thread, and converted from their wire form. The fixture starts the module, turns on automatic
 * fetching and collects delivered gifts in a string, so a test can compare both what arrived and
 * how often. Gifts reach a test by two paths: the event raised after a sign-in, and a direct
 * request to the service. The automatic fetch switch is static and shared between tests, so it is
 * restored at the end of each.
 */
#include <gtest/gtest.h>

#include "base/Log.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/liveops/gifts/GiftsModule.h"
#include "server/liveops/gifts/IGiftsService.h"
#include "server/wire/gifts.pb.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/TestClient.h"

using namespace server;
namespace api = nakama::api;

namespace {
constexpr auto method = "nakama.api.Gifts/GetPendingGifts";

struct Gifts : testing::Test {
  Gifts() {
    client.standIn->On<api::GetPendingGiftsReq, api::GetPendingGiftsResp>(method, [](const auto&, auto& caller) {
      api::GetPendingGiftsResp answer;
      if (caller.userId == "poor") return answer;
      api::Gift& gift = *answer.mutable_data()->add_gifts();
      gift.set_id("for " + caller.userId);
      (*gift.mutable_items())["coins"] = 50;
      return answer;
    });
    GiftsModule::SetAutoFetchPendingGiftsOnAuth(true);
    service->OnPendingGiftsAfterAuth.Add("Test", [this](const std::vector<Gift>& gifts) {
      EXPECT_TRUE(base::MainThread::IsCurrent());
      for (const Gift& gift : gifts) seen += gift.Id + " " + std::to_string(gift.Items.at("coins")) + ", ";
    });
  }
  // The module stops first, then the switch goes back to off, since it would otherwise carry over
  // into the next test.
  ~Gifts() override {
    time.WaitFor(GiftsModule::Shutdown());
    GiftsModule::SetAutoFetchPendingGiftsOnAuth(false);
  }
  // Passing zero time gives the fetch that follows the sign-in a chance to run without moving the
  // clock.
  void SignIn(const std::string& userId) {
    time.Finish(client.player->SignIn(userId));
    time.Pass(0);
  }
  std::string Code() {
    const auto pending = time.Finish(service->GetPendingGiftsAsync());
    return pending.IsSuccess() ? "Success" : base::NameOf(pending.GetError().GetCode());
  }
  base::LogCapture log;
  FakeTime time;
  TestClient client;
  // The comma operator makes Initialize run before the lookup, because the module has to register
  // the service first. As the last but one member it is set after the client exists and before the
  // constructor body subscribes to it.
  std::shared_ptr<IGiftsService> service = (GiftsModule::Initialize(), sdk::MorvikTevlaServices::Get<IGiftsService>());
  std::string seen;
};

TEST_F(Gifts, AreFetchedAfterASignInForThatPlayerOnly) {
  EXPECT_EQ(Code(), "NotReady");
  client.Connect();
  SignIn("poor");
  EXPECT_EQ(seen, "");
  // The answer for "a" is still on its way when "b" signs in. Once it arrives it is dropped, so
  // just the gift for "b" is seen.
  client.standIn->Next(method, Fault::Slow(5));
  SignIn("a");
  SignIn("b");
  time.Pass(10);
  EXPECT_EQ(seen, "for b 50, ");
  client.standIn->Next(method, Fault::Refuse(StatusCode::Internal));
  EXPECT_EQ(Code() + Code(), "RequestFailedSuccess");
}

TEST_F(Gifts, AreFetchedAfterEachSignInOnceThatIsEnabled) {
  using sdk::MorvikTevlaServices;
  // The fixture has already started the module with the API service present, so it is stopped and
  // started again without it.
  time.WaitFor(GiftsModule::Shutdown());
  GiftsModule::SetAutoFetchPendingGiftsOnAuth(false);
  MorvikTevlaServices::Remove<INakamaApiService>();
  GiftsModule::Initialize();
  GiftsModule::SetAutoFetchPendingGiftsOnAuth(true);
  EXPECT_TRUE(log.Has("AutoFetchPendingGiftsOnAuth is enabled but INakamaApiService is not registered."));
  MorvikTevlaServices::Add<INakamaApiService>(client.player);
  // The switch is already on, but setting it again retries the subscription now that the service
  // exists. The single call after the sign-in shows that enabling twice does not subscribe twice.
  GiftsModule::SetAutoFetchPendingGiftsOnAuth(true);
  client.Connect();
  SignIn("a");
  EXPECT_EQ(client.standIn->WasAsked(method).size(), 1u);
  GiftsModule::SetAutoFetchPendingGiftsOnAuth(false);
  SignIn("b");
  EXPECT_EQ(client.standIn->WasAsked(method).size(), 1u);
}

TEST_F(Gifts, AreRequestedOnceAndOnlyForTheSignedInPlayer) {
  client.Connect();
  SignIn("a");
  const auto before = client.standIn->WasAsked(method).size();
  // An empty id, a blank one and a player who is not signed in all end without a call.
  for (const char* stranger : {"", " ", "b"}) time.Finish(GiftsModule::FetchPendingGiftsAfterAuthAsync(stranger, {}));
  EXPECT_EQ(client.standIn->WasAsked(method).size(), before);
  const auto first = GiftsModule::FetchPendingGiftsAfterAuthAsync("a", {});
  time.Finish(GiftsModule::FetchPendingGiftsAfterAuthAsync("a", {}));
  time.Finish(first);
  EXPECT_EQ(client.standIn->WasAsked(method).size(), before + 1);
  // One entry comes from the sign-in and one from the two overlapping fetches, which share a call
  // and raise the event once.
  EXPECT_EQ(seen, "for a 50, for a 50, ");
}

TEST_F(Gifts, GiftsOfTheWebStoreNameTheirBundle) {
  client.standIn->On<api::GetPendingGiftsReq, api::GetPendingGiftsResp>(method, [](const auto&, auto&) {
    api::GetPendingGiftsResp answer;
    answer.mutable_data()->add_gifts()->set_type(api::WEB_STORE);
    answer.mutable_data()->mutable_gifts(0)->mutable_purchase_data()->set_bundle_sku("chest");
    // Sets neither type nor purchase data, so it must come out as a Support gift without a bundle.
    answer.mutable_data()->add_gifts();
    return answer;
  });
  // The fixture's subscriber reads "coins" from each gift, and these gifts have no items, so the
  // automatic fetch must stay off.
  GiftsModule::SetAutoFetchPendingGiftsOnAuth(false);
  client.Connect();
  SignIn("a");
  const auto gifts = time.Finish(service->GetPendingGiftsAsync()).Value();
  ASSERT_EQ(gifts.size(), 2u);
  EXPECT_EQ(gifts[0].Type, GiftType::WebStore);
  EXPECT_EQ(gifts[0].BundleSku, "chest");
  EXPECT_EQ(gifts[1].Type, GiftType::Support);
  EXPECT_FALSE(gifts[1].BundleSku);
}
}  // namespace
