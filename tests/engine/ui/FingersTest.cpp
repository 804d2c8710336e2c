#include <gtest/gtest.h>

#include "base/Random.h"
#include "engine/Loop.h"
#include "engine/input/Input.h"
#include "engine/input/Pointer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScrollArea.h"

using namespace engine;
using base::Vec2;

namespace {
// Six fingers touch two buttons, a list and empty space at random. No finger slips from one spot to another, so a
// movement that is longer than a slip is an error.
class FingersTest : public testing::Test {
 protected:
  FingersTest() : object_(Scenes::Active().AddObject("Canvas")) {
    Rect& screen = object_.Add<Canvas>().Area();
    for (std::size_t i = 0; i < 2; ++i) {
      Button& button = screen.AddChild<Button>("Button", Layout::Center({100, 100}, spots[i] - middle));
      button.HeldChanged.Add([this, i](bool isHeld) { held_[i] += isHeld ? 1 : -1; });
      button.Clicked.Add([this, i] { --clicks_[i]; });
    }
    list_ = screen.AddChild<ScrollArea>("List", Layout::Center({400, 400}, spots[2] - middle));
    list_->Content().AddChild<Button>("Row", Layout::Center({100, 100}));
    popup_ = screen.AddPanel("Popup", Layout::Fill()).Object();
    popup_->Add<Picture>().SetTakesTouches(true);
    popup_->SetActive(false);
  }
  ~FingersTest() override {
    object_.Destroy();
    Loop::RunFrame(1.0 / 60);
  }

  void DoSomething() {
    Finger& finger = fingers_[Below(fingers_.size())];
    if (!finger.isDown || Below(20) == 0) {  // sometimes the release is lost
      finger.spot = Below(spots.size());
      finger.Report(Input::Touch::Press, Near(finger.spot));
      finger.button = ButtonAt(finger.place);
    } else if (Below(2) == 0) {
      finger.Report(Input::Touch::Move, Near(finger.spot));
    } else if (Below(5) == 0) {
      finger.Report(Input::Touch::Cancel, finger.place);
    } else {
      finger.Report(Input::Touch::Release, finger.place);
      const std::size_t button = ButtonAt(finger.place, Interface::tremble + 2);
      if (button == finger.button && button < 2) ++clicks_[button];
    }
    if (Below(10) == 0) popup_->SetActive(!popup_->IsActive());
    if (Below(10) == 0) Interface::SetTakesTouches(Below(2) == 0);
  }
  void RunFrame() {
    const Vec2 place = Pointer::Position();
    const float offset = list_->Offset();
    Loop::RunFrame(1.0 / 60);
    if (Pointer::IsHeld() && !Pointer::WasPressed()) EXPECT_LT((Pointer::Position() - place).Length(), 3 * slip);
    EXPECT_LT(std::abs(list_->Offset() - offset), 3 * slip);
  }
  void ExpectRest() {
    for (Finger& finger : fingers_) {
      if (finger.isDown) finger.Report(Input::Touch::Cancel, finger.place);
    }
    for (int i = 0; i < 30; ++i) RunFrame();
    popup_->SetActive(false);
    Interface::SetTakesTouches(true);
    EXPECT_FALSE(Pointer::IsHeld());
    EXPECT_FALSE(Input::OnUi());
    for (int& clicks : clicks_) EXPECT_GE(std::exchange(clicks, 0), 0) << "a button got a click that no finger caused";
    for (const int held : held_) EXPECT_EQ(held, 0);
  }

 private:
  static constexpr Vec2 middle{540, 960};
  static constexpr std::array<Vec2, 5> spots = {{{200, 300}, {880, 300}, {540, 900}, {200, 1700}, {880, 1700}}};
  static constexpr float slip = 100;

  struct Finger {
    std::int64_t number = 0;
    bool isDown = false;
    std::size_t spot = 0, button = 0;  // where it came down
    Vec2 place = {};

    void Report(Input::Touch touch, Vec2 to) {
      isDown = touch == Input::Touch::Press || touch == Input::Touch::Move;
      Input::Report(touch, place = to, number);
    }
  };
  std::size_t Below(std::size_t end) { return static_cast<std::size_t>(random_.Below(static_cast<int>(end))); }
  Vec2 Near(std::size_t spot) { return spots[spot] + Vec2{random_.Between(-slip, slip), random_.Between(-slip, slip)}; }
  static std::size_t ButtonAt(Vec2 place, float beside = 0) {  // 2: none
    const auto isThere = [place, reach = 50 + beside](Vec2 spot) {
      return std::abs(place.x - spot.x) < reach && std::abs(place.y - spot.y) < reach;
    };
    return static_cast<std::size_t>(std::find_if(spots.begin(), spots.begin() + 2, isThere) - spots.begin());
  }

  base::Random random_{1};
  std::array<Finger, 6> fingers_{{{-7}, {0}, {1}, {2}, {INT64_MAX}, {INT64_MIN}}};
  std::array<int, 2> held_{}, clicks_{};  // expected clicks that have not been raised
  GameObject& object_;
  base::Ref<ScrollArea> list_;
  base::Ref<GameObject> popup_;
};
}  // namespace

TEST_F(FingersTest, RandomTouchesClickOnlyTheTouchedButtons) {
  for (int round = 0; round < 2000 && !HasFailure(); ++round) {
    SCOPED_TRACE(round);
    for (int i = 0; i < 20; ++i) {
      DoSomething();
      if (i % 3 != 0) RunFrame();
    }
    ExpectRest();
  }
}
