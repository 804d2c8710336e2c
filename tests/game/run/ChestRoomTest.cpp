// Callbacks of the chest room, and keys for a video.
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/widgets/RVLoadingSprite.h"
#include "game/run/chestroom/ChestRoomAdapter.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/chestroom/ChestRoomView.h"
#include "sdk/ads/MorvikAds.h"
#include "tests/game/parts/popups/PopupTest.h"

namespace game {
namespace {

TEST_F(PopupTest, TheChestRoomCallsBackUnlessTheLevelIsLeft) {
  AddManager({.popups = {Row("offline", 1), Row(ChestRoomKeysManager::popup)}});
  GameObject& scene = AddObject("Scene");
  scene.Add<ScenePopupBindings>().Add(ChestRoomKeysManager::popup);
  ChestRoomKeysManager& keys = scene.Add<ChestRoomKeysManager>();
  int calls = 0;
  const auto count = [&calls] { ++calls; };
  keys.TryOpenChestRoom(count);
  EXPECT_EQ(calls, 1) << "without keys, the callback must be called at once";
  EXPECT_NO_THROW(keys.TryOpenChestRoom({})) << "an empty callback must be allowed";
  ChestRoomKeysManager::SetKeysCount(3);
  manager->Enqueue("offline");
  keys.TryOpenChestRoom(count);
  EXPECT_EQ(calls, 1);
  Run(4);
  EXPECT_EQ(calls, 2) << "another popup stays open, so the callback must be called after a time-out";
  keys.TryOpenChestRoom(count);
  manager->Suspend();
  EXPECT_EQ(calls, 2) << "no callback while the player changes to another scene";
}

TEST_F(PopupTest, AChestRoomInTheSceneOpensWithoutAPopupAndClosesWithTheLevel) {
  Rect& place = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Room", Layout::Fill());
  place.Object().SetActive(false);
  ChestRoomAdapter& room = place.Object().Add<ChestRoomAdapter>();
  room.rvButton = place.AddChild<Button>("Video", Layout::Fill());
  room.noThanksButton = place.AddChild<Button>("No", Layout::Fill());
  room.chestRoomView = place.AddPanel("Chests", Layout::Fill()).Object().Add<ChestRoomView>();
  room.chestRoomView->keyArea = place.AddPanel("Keys", Layout::Fill()).Object();
  room.chestRoomView->bestReward = place.AddChild<Label>("Best", Layout::Fill());
  ChestRoomKeysManager& keys = AddObject("Keys").Add<ChestRoomKeysManager>();
  place.Object().SetActive(true);
  Run(0.01);
  EXPECT_FALSE(place.Object().IsActive()) << "the room must hide itself until it is opened";
  ChestRoomKeysManager::SetKeysCount(3);
  int calls = 0;
  for (const bool isLevelLeft : {false, true, false}) {
    calls = 0;
    keys.TryOpenChestRoom([&calls] { ++calls; });
    EXPECT_TRUE(place.Object().IsActive());
    isLevelLeft ? keys.SuspendForLevelTransition() : room.noThanksButton->Clicked.Raise();
    EXPECT_FALSE(place.Object().IsActive());
    EXPECT_EQ(calls, isLevelLeft ? 0 : 1);
  }
  room.Show({});  // without keys and callback
  EXPECT_TRUE(place.Object().IsActive());
  room.ShowButtons();
  Run(room.secondsWithoutVideo + 0.1);
  EXPECT_TRUE(room.noThanksButton->IsAwake());
  room.noThanksButton->Clicked.Raise();
  EXPECT_FALSE(place.Object().IsActive());
  keys.room = nullptr;
  place.Object().SetActive(true);
  keys.TryOpenChestRoom([&calls] { ++calls; });
  EXPECT_EQ(calls, 1) << "an active chest room must be found without a reference";
  room.noThanksButton->Clicked.Raise();
  EXPECT_EQ(calls, 2);
}

TEST_F(PopupTest, AVideoButtonShowsAWheelUntilAVideoHasLoaded) {
  Button& button = AddObject("Canvas").Add<Canvas>().Area().AddChild<Button>("Video", Layout::Fill());
  Picture& own = button.Area().AddChild<Picture>("Own picture", Layout::Fill());
  button.Object().Add<RVLoadingSprite>().handleInteractivity = true;
  Run(0.2);
  const Ref<Picture> wheel = own.Place().Children().front()->Get<Picture>();
  EXPECT_FALSE(own.IsEnabled() || button.IsInteractable());
  EXPECT_TRUE(wheel->IsAwake());
  for (const bool hasLoaded : {false, true}) {
    sdk::MorvikAds::RewardedVideo::AvailabilityChanged().Raise(hasLoaded);
    EXPECT_EQ(own.IsEnabled() && button.IsInteractable(), hasLoaded);
    EXPECT_EQ(wheel->IsAwake(), !hasLoaded);
  }
  button.SetInteractable(false);  // disabled by its owner
  sdk::MorvikAds::RewardedVideo::AvailabilityChanged().Raise(true);
  EXPECT_FALSE(button.IsInteractable());
}

}  // namespace
}  // namespace game
