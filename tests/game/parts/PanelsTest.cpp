// Commands open, stack, fade and update panels.
#include "engine/input/Input.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using testing::ElementsAre;

std::vector<std::string> calls;  // such as "A:front"

std::string Joined(const std::vector<std::string>& fields) {
  std::string text;
  for (const std::string& field : fields) text += "[" + field + "]";
  return text;
}

class Witness : public GSUIPanelController {
 public:
  void Init(const std::vector<std::string>& fields) override { Note("init" + Joined(fields)); }
  void SetData(const std::vector<std::string>& fields) override { Note("data" + Joined(fields)); }
  void OnFront() override { Note("front"); }
  void OnBehind() override {
    Note("behind");
    if (makesWay) GSEvents::Tower().TriggerEvent("UI", "CLOSE", Object().Name());
  }
  bool makesWay = false;

 private:
  void Note(const std::string& what) { calls.push_back(Object().Name() + ":" + what); }
};

void BuildPassing(GameObject& object) {
  object.Add<Rect>();
  object.Add<GSUIPanel>().controller = object.Add<Witness>();
}

class Panels : public KitTest {
 protected:
  Panels() {
    Templates().Add("Passing panel", BuildPassing);
    GameObject& object = AddObject("Canvas");
    object.SetActive(false);
    Rect& screen = object.Add<Canvas>().Area();
    handler_ = object.Add<GSUIEventHandler>();
    Rect& container = screen.AddPanel("Panels", Layout::Fill());
    handler_->panelContainer = container.Place();
    back_ = container.AddChild<Picture>("Back", Layout::Fill());
    front_ = screen.AddChild<Picture>("Front", Layout::Fill());
    handler_->backCover = back_->Object();
    handler_->frontCover = front_->Object();
    for (const char* name : {"A", "B", "C"}) {
      Rect& area = container.AddPanel(name, Layout::Fill());
      auto& panel = area.Object().Add<GSUIPanel>();
      panel.controller = area.Object().Add<Witness>();
      panel.HasBack = *name == 'B';
      if (*name == 'C') panel.containerType = GSUIPanel::PanelType::PopupModal;
    }
    object.SetActive(true);
    calls.clear();
  }
  static void Send(const char* action, const char* parameter = "") {
    GSEvents::Tower().TriggerEvent("UI", action, parameter);
  }
  std::string Top() const {
    const Ref<GSUIPanel> top = handler_->GetTopOpenedScreen();
    return top ? top->Object().Name() : "";
  }

  Ref<GSUIEventHandler> handler_;
  Ref<Picture> back_, front_;
};

TEST_F(Panels, AreStackedAndCalledBackWhenTheirPlaceChanges) {
  Send("OPEN", "A|UI|SET_DATA|X|1");  // the command after the name is sent before Init
  Send("OPEN_WITH", "B|rival|2");
  EXPECT_THAT(calls, ElementsAre("A:data[X][1]", "A:init", "A:behind", "B:init[rival|2]"));
  calls.clear();
  Send("OPEN", "nobody");
  EXPECT_EQ(Top(), "B");
  Send("SET_DATA_TO", "C|A|1");  // also for a closed panel
  Send("SET_DATA_TO", "C");
  Send("SET_DATA_ALL", "all");
  Send("CLOSE", "nobody");  // unknown: closes the top panel
  EXPECT_THAT(calls, ElementsAre("C:data[A][1]", "B:data[all]", "A:data[all]", "A:front"));
  Send("CLOSE_ALL");
  Send("CLOSE");
  EXPECT_EQ(Top(), "");
}

TEST_F(Panels, KeepTheirPlaceInTheStackWhenOpenedAgain) {
  for (const char* panel : {"A", "B", "C", "A"}) Send("OPEN", panel);
  EXPECT_EQ(Top(), "C");
  calls.clear();
  Send("CLOSE_ALL");  // the lowest panel first
  EXPECT_THAT(calls, ElementsAre("C:front", "C:front"));
}

TEST_F(Panels, TheBackKeyWaitsForTheDimAndDoesNotCloseModalPanels) {
  Send("OPEN", "B");
  Send("CLOSE_FROM_BACK");
  front_->Object().SetActive(false);
  Input::ReportBackKey();
  Run(0.01);
  EXPECT_FALSE(Input::WasBackPressed()) << "the key must be taken, or it would also close the map behind the panel";
  EXPECT_EQ(Top(), "B");
  Run(0.3);
  EXPECT_FLOAT_EQ(back_->Color().a, 0.4f);
  Send("CLOSE_FROM_BACK");
  EXPECT_EQ(Top(), "");
  Run(0.3);
  EXPECT_FALSE(back_->Object().IsActive());
  Send("OPEN", "C");
  Send("CLOSE_FROM_BACK");
  EXPECT_EQ(Top(), "C");
}

TEST_F(Panels, APanelThatClosesItselfLeavesTheDimToTheNext) {
  const Ref<GSUIPanel> first = handler_->GetScreenContainerByName("A");
  first->HasBack = first->Get<Witness>()->makesWay = true;
  Send("OPEN", "A");
  Send("OPEN", "B");
  Run(0.3);
  EXPECT_FALSE(first->Object().IsActive());
  EXPECT_TRUE(back_->Object().IsActive());
  Send("CLOSE_FROM_BACK");
  EXPECT_EQ(Top(), "");
}

TEST_F(Panels, AreCopiedFromTemplates) {
  handler_->containerPrefabs = {Template::Named("Passing panel")};
  Send("OPEN", "A");
  calls.clear();
  Send("OPEN", "Passing panel");
  Send("OPEN_WITH", "Passing panel");  // its Init opens another panel, and fails without an argument
  EXPECT_THAT(calls, ElementsAre("A:behind", "Passing panel:init", "A:behind", "Passing panel:behind"));
  const Ref<GSUIPanel> copy = handler_->GetTopOpenedScreen();
  Send("CLOSE", "Passing panel");  // a copy has the name of its template
  EXPECT_EQ(handler_->GetTopOpenedScreen(), copy);
  Send("CLOSE");
  Send("CLOSE");
  Run(0.1);
  EXPECT_FALSE(copy);
  EXPECT_EQ(Top(), "A");
}

TEST_F(Panels, ListTheTargetsOfFlyingRewards) {
  const auto add = [&](const char* panel, const Ref<GameObject>& target) {
    handler_->GetScreenContainerByName(panel)->controller->collectorTargets.push_back({"CASH", target});
    Send("OPEN", panel);
  };
  add("A", back_->Object());
  add("A", nullptr);  // the first target is used
  add("B", front_->Object());
  Send("OPEN", "C");
  EXPECT_THAT(handler_->GetAllCollectTargetFromAllScreens("cash"),
              ElementsAre(nullptr, Ref<GameObject>(front_->Object()), Ref<GameObject>(back_->Object())));
}

TEST_F(Panels, ASwitchHappensBehindTheCoverWhichAlwaysDisappears) {
  Send("OPEN", "A");
  Send("SWITCH", "B|UI|SET_DATA|late");
  EXPECT_EQ(Top(), "A");
  Run(0.45);
  EXPECT_EQ(Top(), "B");
  EXPECT_EQ(calls.back(), "B:data[late]");
  Run(0.45);
  EXPECT_FALSE(front_->Object().IsActive());
  Send("SWITCH", "nobody");
  Run(1);
  EXPECT_FALSE(front_->Object().IsActive());
  Send("FADE", "false|UI|OPEN|A");
  Run(0.45);
  EXPECT_EQ(Top(), "A");
  Send("OPEN_FADE", "B");
  Run(0.1);
  Send("OPEN_FADE", "C");  // replaces the running fade
  Run(0.45);
  EXPECT_EQ(Top(), "C");
  Send("CLOSE");
  EXPECT_EQ(Top(), "A");
  Run(0.45);
  Send("FADE", "true|UI|OPEN|B");
  Send("FRONT_BLOCKER", "SHOW");  // runs the callback of the running fade
  EXPECT_EQ(Top(), "B");
  Send("COVER", "HIDE");
  Send("FRONT_BLOCKER", "SHOW");  // the last command wins
  Run(1);
  EXPECT_TRUE(front_->Object().IsActive());
  Send("FADE", "false|UI|FRONT_BLOCKER|SHOW");  // also as the callback of a fade
  Run(1);
  EXPECT_TRUE(front_->Object().IsActive());
  Send("OPEN_FADE", "A");
  handler_->Destroy();
  const LogCapture quiet;
  Run(1);
  EXPECT_FALSE(front_->Object().IsActive());
}

TEST_F(Panels, WithoutACoverFadesHappenImmediately) {
  handler_->frontCover = nullptr;
  Send("FADE", "true|UI|OPEN|A");
  Send("SWITCH", "B|UI|SET_DATA|x");
  EXPECT_THAT(calls, ElementsAre("A:init", "B:init", "B:data[x]"));
  Send("CLOSE");
  EXPECT_EQ(Top(), "");
}

TEST_F(Panels, ASceneMayStartWithItsCoverShown) {
  EXPECT_TRUE(front_->Object().IsActive());
  Send("COVER", "HIDE");
  Run(0.35);
  EXPECT_FALSE(front_->Object().IsActive());
}

TEST_F(Panels, TheLoadingCoverStaysDuringAVideo) {
  handler_->coverLoading = front_->Area().AddPanel("Loading", Layout::Fill()).Object();
  Send("LOADING_COVER", "SHOW");
  Run(0.3);
  Send("FRONT_BLOCKER", "SHOW");  // sent at the end of a lesson
  Send("FRONT_BLOCKER", "HIDE");
  EXPECT_TRUE(front_->Object().IsActive());
  EXPECT_FLOAT_EQ(front_->Color().a, 0.4f);
  Send("LOADING_COVER", "HIDE");
  Run(0.3);
  EXPECT_FALSE(front_->Object().IsActive());
}

}  // namespace
}  // namespace game
