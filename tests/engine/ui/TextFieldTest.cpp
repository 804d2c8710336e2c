#include <gtest/gtest.h>

#include "engine/Loop.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/TextField.h"

using namespace engine;
using base::Vec2;

namespace {
class TextFieldTest : public testing::Test {
 protected:
  TextFieldTest()
      : object(Scenes::Active().AddObject("Canvas")),
        field(object.Add<Canvas>().Area().AddChild<TextField>("Name", Layout::Center({600, 100}))) {
    field.Changed.Add([this](const std::string&) { ++changes; });
    field.Ended.Add([this](const std::string& text) { ended += "[" + text + "]"; });
    Loop::RunFrame(1.0 / 60);
  }
  ~TextFieldTest() override {
    object.Destroy();
    Loop::RunFrame(1.0 / 60);
  }
  void Tap(Vec2 at) {
    for (const Input::Touch touch : {Input::Touch::Press, Input::Touch::Release}) {
      Input::Report(touch, at);
      Loop::RunFrame(1.0 / 60);
    }
  }
  void Type(const std::string& text) {
    Input::ReportText(text);
    Loop::RunFrame(1.0 / 60);
  }
  GameObject& object;
  TextField& field;
  int changes = 0;
  std::string ended;
  const Vec2 middle{540, 960}, beside{540, 500};
};
}  // namespace

TEST_F(TextFieldTest, TakesTypedTextWhileWriting) {
  Type("before");
  EXPECT_EQ(field.Text(), "") << "a field takes text only after a tap";
  const struct {
    const char *had, *typed, *has;
    int longest;
  } cases[] = {
      {"", "Mia", "Mia", 16},
      {"Mia", "\b\bo", "Mo", 16},
      {"", "\b\b", "", 16},
      {"Zoé", "\b", "Zo", 16},
      {"ボール", "\b!", "ボー!", 16},
      {"Mi", "a and Tom", "Mia a", 5},
      {"", "ボールボール", "ボールボ", 4},               // characters, not bytes
      {"", "Mia \U0001F98A\u2764\uFE0F!", "Mia !", 16},  // no font has the other characters
      {"Mia", "\U0001F98A\b", "Mia", 16},  // a keyboard may delete what it wrote, even if it was not visible
      {"", "Mia and Tom\b\b\b\b\b\b\b\b", "Mia", 5},
  };
  for (const auto& [had, typed, has, longest] : cases) {
    field.SetLongest(longest);
    field.SetText(had);
    Tap(middle);
    Type(typed);
    EXPECT_EQ(field.Text(), has);
    EXPECT_TRUE(field.IsWriting());
  }
}

TEST_F(TextFieldTest, BackspaceOnADesktopDeletesTheLastVisibleCharacter) {
  Window::Open("test", 540, 960, true);
  field.SetLongest(5);
  field.SetWriting(true);
  Type("Mia and Tom");
  Type("\b");
  EXPECT_EQ(field.Text(), "Mia ");
  Window::Close();
}

TEST_F(TextFieldTest, EndedIsRaisedOnceForEachWriting) {
  Tap(middle);
  Type("Mia\nnot this");
  EXPECT_EQ(ended, "[Mia]");
  EXPECT_EQ(changes, 1);
  Type("nor this");
  EXPECT_EQ(field.Text(), "Mia");

  Tap(middle);
  Tap(middle);  // keeps writing
  Type("!");
  Tap(beside);
  EXPECT_EQ(ended, "[Mia][Mia!]");

  field.SetWriting(true);
  field.Object().SetActive(false);
  EXPECT_EQ(ended, "[Mia][Mia!][Mia!]");
}

TEST_F(TextFieldTest, ATapShowsTheKeyboardAgainAfterThePlayerClosedIt) {
  Tap(middle);
  Type("Mia");
  Window::ShowKeyboard(false);  // as the phone does
  Loop::RunFrame(1.0 / 60);
  EXPECT_EQ(ended, "[Mia]");
  Tap(middle);
  EXPECT_TRUE(Window::HasKeyboard());
}

TEST_F(TextFieldTest, TheBackKeyOnlyEndsTheWriting) {
  Tap(middle);
  Type("Mia");
  Loop::RunFrame(1);  // a press right after another does not count
  Input::ReportBackKey();
  Loop::RunFrame(1.0 / 60);
  EXPECT_FALSE(Input::WasBackPressed());
  EXPECT_EQ(ended, "[Mia]");
}

// The phone may end the game in the background.
TEST_F(TextFieldTest, APlayerWhoLeavesTheGameKeepsTheText) {
  Tap(middle);
  Type("Mia");
  World::Pause(true);
  EXPECT_EQ(ended, "[Mia]");
  World::Pause(false);
}

TEST_F(TextFieldTest, ASubscriberMayChangeTheText) {
  field.Ended.Add([this](const std::string& text) {
    field.SetText("You");
    ended += text;
  });
  field.SetText("You");
  field.Began.Add([this] { field.SetText(""); });
  field.SetWriting(true);
  Type("  \n");
  EXPECT_EQ(ended, "[  ]  ");
  EXPECT_EQ(field.Text(), "You");
}
