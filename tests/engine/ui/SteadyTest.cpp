// The cost of an interface that does not change.
#include <gtest/gtest.h>

#include "engine/Loop.h"
#include "engine/platform/CountMemory.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Emitter.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

using namespace engine;

TEST(SteadyInterface, FramesAllocateNoMemory) {
  GameObject& object = Scenes::Active().AddObject("Canvas");
  Rect& screen = object.Add<Canvas>().SafeArea();
  std::vector<Picture*> pictures;
  for (int i = 0; i < 100; ++i) {
    Button& button = screen.AddChild<Button>("Button", Layout::Center({100, 100}));
    button.Object().Add<Group>();
    pictures.push_back(&button.Area().AddChild<Picture>("Face", Layout::Fill()));
    button.Area().AddChild<Picture>("Icon", Layout::Fill(10));
  }
  Label& score = screen.AddChild<Label>("Score", Layout::Center({700, 150}));
  const std::string scores[] = {"1,234,567,890 points", "1,234,567,891 points"};
  const auto allocated = [&](auto change) {
    const auto run = [&](int frames) {
      for (int i = 0; i < frames; ++i) {
        change(i);
        Loop::RunFrame(1.0 / 60);
      }
    };
    run(4);
    const long long before = Stopwatch::allocations;
    run(50);
    return Stopwatch::allocations - before;
  };
  EXPECT_EQ(allocated([](int) {}), 0);
  EXPECT_EQ(allocated([&](int i) { pictures[5]->SetFill(static_cast<float>(i % 10) * 0.1f); }), 0);
  EXPECT_EQ(allocated([&](int i) { object.Place().SetScale(1 + static_cast<float>(i) * 0.001f); }), 0);
  EXPECT_EQ(allocated([&](int i) { pictures[5]->Object().SetActive(i % 2); }), 0);
  EXPECT_EQ(allocated([&](int i) { score.SetText(scores[i % 2]); }), 0);

  Emitter& coins = screen.AddChild<Emitter>("Coins", Layout::Fill());
  int arrived = 0;
  coins.Arrived.Add(&coins, [&] { ++arrived; });
  const auto fly = [&] {
    coins.Play(20, {}, {.emitDuration = 0.1f, .lifetime = {0.3f, 0.8f}}, {.texture = "icons/coin"});
  };
  fly();
  for (int i = 0; i < 60; ++i) Loop::RunFrame(1.0 / 60);
  fly();
  EXPECT_EQ(allocated([](int) {}), 0);
  EXPECT_GT(arrived, 30);
  object.Destroy();
}
