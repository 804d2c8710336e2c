/*
 * Drives a popup manager through simulated frames and checks the state, completion and error of
 * its requests. A test adds a manager with its popup rows, enqueues or pushes requests, and calls
 * Run to let them load and open. The static switches of TestPopup decide whether a view ends its
 * opening and closing by itself and in which step it throws, so they must be set before the step
 * they influence. Loaders defined here control when a template arrives, or whether it does at all.
 */
#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Picture.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupContentScale.h"
#include "game/parts/popups/PopupLauncher.h"
#include "game/parts/popups/PopupTransition.h"
#include "tests/game/parts/popups/PopupTest.h"

namespace game {
namespace {
using Request = PopupManager::Request;
using enum PopupState;
using enum PopupCompletion;

// Its templates never arrive.
class SlowLoader : public IPopupPrefabLoader {
  class Load : public IPopupPrefabLoad {
    bool IsDone() const override { return false; }
    Template Prefab() const override { return {}; }
  };
  std::unique_ptr<IPopupPrefabLoad> Load(const std::string&) override { return std::make_unique<class Load>(); }
};

// Counts its loads; each template arrives one frame later.
class CountingLoader : public IPopupPrefabLoader {
 public:
  // Static because the manager takes ownership of the loader, and because the tests must read the
  // count without an instance. It survives a test, so it must be reset before use.
  inline static int loads = 0;

 private:
  class Load : public IPopupPrefabLoad {
    // The first question is answered with false and every later one with true. The flag is mutable
    // because IsDone is const.
    bool IsDone() const override { return std::exchange(asked_, true); }
    Template Prefab() const override { return Template::Named("Test popup"); }
    mutable bool asked_ = false;
  };
  std::unique_ptr<IPopupPrefabLoad> Load(const std::string&) override {
    ++loads;
    return std::make_unique<class Load>();
  }
};

class Popups : public PopupTest {
 protected:
  // Returns a request in this state.
  Request In(PopupState state) {
    std::unique_ptr<IPopupPrefabLoader> loader;
    // Only this state needs a loader that never finishes; otherwise the popup would go on to
    // Opening in the same run.
    if (state == Loading) loader = std::make_unique<SlowLoader>();
    AddManager({.popups = {Row("one"), Row("two")}, .operationTimeout = 1}, std::move(loader));
    // Only an Open popup may finish its opening alone. For Opening the view must stay unfinished,
    // and for Closing the same setting keeps the popup from completing when it is closed below.
    TestPopup::endsAtOnce = state == Open;
    Request popup = manager->Enqueue("one");
    // Without a frame the request stays in the queue.
    if (state != Queued) Run(0.01);
    if (state == Closing) {
      // The view does not report its end by itself here, so the test does it; a popup must be open
      // before it can get into Closing.
      ViewOf(popup).CompleteOpen(popup);
      popup->Close(5);
    }
    EXPECT_EQ(popup->State, state);
    return popup;
  }
};

// One row of the table: a popup is brought into the state from, act is applied, and the rest is
// what must come out. An empty completion means that the popup must live on.
struct Ending {
  const char* name;
  PopupState from;
  void (*act)(PopupManager& manager, const Request& popup);
  std::optional<PopupCompletion> completion;
  const char* error;
};

const auto close = [](PopupManager&, const Request& popup) { popup->Close(5); };
const auto cancel = [](PopupManager&, const Request& popup) { popup->Cancel(); };
const auto suspend = [](PopupManager& manager, const Request&) { manager.Suspend(); };
// Five frames of 0.3 s are 1.5 s, more than the operationTimeout of 1 s that In sets.
const auto wait = [](PopupManager&, const Request&) {
  for (int i = 0; i < 5; ++i) Loop::RunFrame(0.3);
};
// Only one short frame runs after the two seconds, so the timeout must count the time that passed
// and not the frames.
const auto waitOnACalmScreen = [](PopupManager&, const Request&) {
  Clock::StandStill(2);
  Loop::RunFrame(0.01);
};
// The loss is noticed in the next frame; closeDestroyed runs no frame, so there Close itself has
// to notice it.
const auto destroy = [](PopupManager&, const Request& popup) {
  popup->Instance->Root->Destroy();
  Loop::RunFrame(0.01);
};
const auto closeDestroyed = [](PopupManager&, const Request& popup) {
  popup->Instance->Root->Destroy();
  popup->Close(5);
};
const auto finish = [](PopupManager&, const Request& popup) { ViewOf(popup).CompleteClose(popup); };

// Timeouts apply to Loading, Opening and Closing, but an Open popup may wait for as long as the
// player likes. Closing gives Closed only once a popup has been open; before that it counts as
// Cancelled.
const Ending endings[] = {
    {"QueuedClose", Queued, close, Cancelled, ""},
    {"QueuedCancel", Queued, cancel, Cancelled, ""},
    {"QueuedSuspend", Queued, suspend, Cancelled, ""},
    {"LoadingClose", Loading, close, Cancelled, ""},
    {"LoadingSuspend", Loading, suspend, Cancelled, ""},
    {"LoadingWait", Loading, wait, Failed, "Popup loading timed out."},
    {"OpeningCancel", Opening, cancel, Cancelled, ""},
    {"OpeningSuspend", Opening, suspend, Cancelled, ""},
    {"OpeningWait", Opening, wait, Failed, "Popup transition timed out."},
    {"OpeningCalmScreen", Opening, waitOnACalmScreen, Failed, "Popup transition timed out."},
    {"OpeningDestroy", Opening, destroy, Failed, "Popup instance was destroyed externally."},
    {"OpenClose", Open, close, Closed, ""},
    {"OpenCancel", Open, cancel, Cancelled, ""},
    {"OpenSuspend", Open, suspend, Cancelled, ""},
    {"OpenWait", Open, wait, {}, ""},
    {"OpenDestroy", Open, destroy, Failed, "Popup instance was destroyed externally."},
    {"OpenCloseDestroyed", Open, closeDestroyed, Failed, "Popup instance was destroyed externally."},
    {"ClosingFinish", Closing, finish, Closed, ""},
    {"ClosingCancel", Closing, cancel, Cancelled, ""},
    {"ClosingWait", Closing, wait, Failed, "Popup transition timed out."},
};

class PopupEndings : public Popups, public testing::WithParamInterface<Ending> {};
// The prefix is empty, so a test is named only after its row. Names must therefore be unique and
// valid as identifiers.
INSTANTIATE_TEST_SUITE_P(, PopupEndings, testing::ValuesIn(endings), [](const auto& info) { return info.param.name; });

TEST_P(PopupEndings, RaiseCompletedOnceAndMakeRoomForTheNext) {
  const Ending& ending = GetParam();
  const Request popup = In(ending.from);
  const auto count = std::make_shared<int>(0);  // some popups end with the manager, after this function
  const int& heard = *count;
  popup->Completed.Add([count](PopupHandle&) { ++*count; });
  ending.act(*manager, popup);
  EXPECT_EQ(popup->Completion, ending.completion);
  EXPECT_EQ(popup->Error, ending.error);
  EXPECT_EQ(heard, ending.completion ? 1 : 0);
  // The 5 given to Close is kept as a result only if the popup really ends as Closed.
  EXPECT_EQ(popup->Result.has_value(), ending.completion == Closed);
  if (!ending.completion) return;

  // The ended popup makes room for the next one.
  popup->Cancel();
  // After the rows that suspend the manager, it would refuse the next request without this.
  manager->Resume();
  TestPopup::endsAtOnce = true;
  const Request next = manager->Enqueue("two");
  Run(0.02);
  // After the Loading rows the manager still has the loader that never finishes, so reaching
  // Loading is enough to show that there was room.
  EXPECT_EQ(next->State, ending.from == Loading ? Loading : Open);
  EXPECT_EQ(heard, 1);
}

TEST_F(Popups, ReleaseSubscribersThatAreAddedWhileTheyEnd) {
  // A weak pointer, so that the test does not keep the popup alive itself; each lock below lasts
  // for one statement.
  std::weak_ptr<PopupHandle> popup = In(Open);
  popup.lock()->Completed.Add([](PopupHandle& ended) {
    // This callback holds the popup that would store it. If the popup kept it after its end, the
    // two would keep each other alive and the weak pointer would never expire.
    ended.Completed.Add([kept = ended.shared_from_this()](PopupHandle&) {
      FAIL() << kept->Id << " has already ended, so this callback must not be called";
    });
  });
  popup.lock()->Close();
  EXPECT_TRUE(popup.expired());
}

TEST_F(Popups, HaveAManagerWhileItsComponentIsDisabled) {
  manager = AddObject("PopupManager").Add<PopupManager>();
  manager->SetEnabled(false);
  EXPECT_EQ(PopupManager::Instance(), manager);
}

TEST_F(Popups, OpenByPriorityAndThenByAge) {
  AddManager({.popups = {Row("low"), Row("high", 5)}});
  std::vector<Request> popups;
  for (const char* id : {"low", "low", "high", "low"}) popups.push_back(manager->Enqueue(id));
  // Priorities are now 0, 0, 5 and 2, so the order is the third, the fourth, and then the first
  // two by age. The priority can change while a popup waits, but no longer once it has ended.
  EXPECT_TRUE(popups[3]->SetPriority(2));
  std::vector<Request> opened;
  for (const Request& popup : popups) {
    popup->Opened.Add([&, popup](PopupHandle&) { opened.push_back(popup); });
  }
  for (int i = 0; i < 4; ++i) {
    Run(0.03);
    ASSERT_EQ(manager->ActivePopups().size(), 1u);
    // Enqueued popups open one at a time, so closing this one lets the next open in the following
    // run.
    manager->Top()->Close();
  }
  EXPECT_EQ(opened, (std::vector<Request>{popups[2], popups[3], popups[0], popups[1]}));
  EXPECT_FALSE(popups[0]->SetPriority(9));
}

TEST_F(Popups, ChildrenOpenAboveTheirParentAndCloseWithIt) {
  const Request parent = In(Opening);
  const Request child = manager->Push("two");
  Run(0.05);
  EXPECT_EQ(child->State, Queued);  // waits until the parent is open
  TestPopup::endsAtOnce = true;
  // In(Opening) switched off the automatic end, so the parent has to be completed by hand. The
  // switch is on again before this for the child and grandchild.
  ViewOf(parent).CompleteOpen(parent);
  Run(0.02);
  const Request grandchild = manager->Push("one");
  Run(0.02);
  EXPECT_EQ(manager->ActivePopups(), (std::vector<Request>{parent, child, grandchild}));
  std::string order;
  for (const auto& [popup, name] : {std::pair(parent, 'p'), std::pair(child, 'c'), std::pair(grandchild, 'g')}) {
    popup->Completed.Add([&order, letter = name](PopupHandle&) { order += letter; });
  }
  parent->Close();
  // The deepest popup ends first, so no child outlives its parent.
  EXPECT_EQ(order, "gcp");
  // Only the popup that was closed itself can end as Closed; those that go with it are Cancelled.
  EXPECT_EQ(child->Completion, Cancelled);
}

TEST_F(Popups, CancellingAParentKeepsThePopupThatTakesItsPlace) {
  const Request parent = In(Open), child = manager->Push("two");
  Run(0.02);
  const Request next = manager->Enqueue("two");
  manager->PresentImmediately(next);
  // Cancelling the parent ends the child first, and this callback then closes the parent in the
  // middle of that call. The next popup moves up to the front, and the rest of Cancel must not hit
  // it. No frame runs afterwards, so it must already be Open when Cancel returns.
  child->Completed.Add([&](PopupHandle&) { parent->Close(); });
  manager->Cancel(manager->ActivePopups().front());
  EXPECT_EQ(parent->Completion, Closed);
  EXPECT_EQ(next->State, Open);
}

TEST_F(Popups, PresentImmediatelyOpensInTheSameFrame) {
  AddManager({.popups = {Row("flow"), Row("info")}});
  const Request flow = manager->Enqueue("flow");
  const Request info = manager->Push("info", {}, flow);
  manager->PresentImmediately(info);
  // A child cannot open before its parent, not even on demand. The wish is remembered: once the
  // parent is presented, both open in the same call, without a frame.
  EXPECT_EQ(info->State, Queued);
  manager->PresentImmediately(flow);
  EXPECT_EQ(info->State, Open);
}

TEST_F(Popups, TheBackKeyClosesOnePopupAtATimeFromTheTop) {
  const Request below = In(Open), above = manager->Push("two");
  Run(0.02);
  for (const Request& popup : {above, below}) {
    // Enough time must pass since the popup opened and since the previous press, or the key would
    // be ignored like the quick second press below.
    Run(0.3);
    Input::ReportBackKey();
    Loop::RunFrame(1.0 / 60);
    EXPECT_FALSE(PopupManager::LeavesBackKey());  // one press closes one popup, and nothing behind it
    EXPECT_EQ(popup->Completion, Closed);
    // False in the first round, where only the upper popup closes, and true in the second.
    EXPECT_EQ(below->IsCompleted(), popup == below);
    Run(0.1);
    Input::ReportBackKey();  // a quick second press
    Loop::RunFrame(1.0 / 60);
    EXPECT_EQ(below->IsCompleted(), popup == below) << "two quick presses of the back key must close only one popup";
  }
}

TEST_F(Popups, InvalidRequestsFailWithAReason) {
  AddManager(
      {.popups = {Row("one"),
                  {.id = "broken", .resourcesPath = "No popup", .presentation = PopupPresentation::Fullscreen}}});
  // An unknown id fails at once, without a frame. The broken row is only found when its template
  // is looked up, and it must not hold up the popup queued after it.
  EXPECT_EQ(manager->Enqueue("unknown")->Error, "Popup is not registered: unknown");
  const Request broken = manager->Enqueue("broken");
  const Request one = manager->Enqueue("one");
  Run(0.02);
  EXPECT_EQ(broken->Error, "Resources prefab is missing or has no root PopupView: No popup");
  EXPECT_EQ(one->State, Open);
  // Raised from within Suspend, so the manager must already refuse new requests while it is still
  // ending the old ones.
  one->Completed.Add([&](PopupHandle&) { EXPECT_EQ(manager->Enqueue("one")->Completion, Cancelled); });
  manager->Suspend();
  const Request refused = manager->Enqueue("one", {}, 3);
  EXPECT_EQ(refused->Completion, Cancelled);
  // A refused request still carries the values it was made with.
  EXPECT_EQ(refused->Priority, 3);
  EXPECT_EQ(manager->Replace(one, "one")->Error, "Replacement target is no longer active.");
  PopupDefinition backslash = Row("a"), file = Row("a");
  backslash.resourcesPath = "UI\\Test popup";
  file.resourcesPath = "UI/Test popup.PREFAB";
  // In turn: an id used twice, a backslash in the path, a file extension in capitals, and a blank
  // id.
  for (const std::vector<PopupDefinition>& wrong : {std::vector{Row("a"), Row("a")}, {backslash}, {file}, {Row(" ")}}) {
    EXPECT_THROW(AddObject("Other").Add<PopupManager>().Initialize({.popups = wrong}), std::invalid_argument);
  }
}

TEST_F(Popups, CanBeReplacedWhileTheyEnd) {
  AddManager({.popups = {Row("one"), Row("two")}});
  const Request one = manager->Enqueue("one");
  Run(0.02);
  Request next;
  const auto replacing = manager->PresentationChanged.Add([&](PopupManager& popups) {
    // The event can be raised several times, so the second condition makes sure that only one
    // replacement is requested.
    if (one->Finalizing && !next) next = popups.Replace(one, "two");
  });
  one->Close();
  Run(0.02);
  // The handler refers to local variables of this test, and the manager lives on after they are
  // gone.
  manager->PresentationChanged.Remove(replacing);
  ASSERT_TRUE(next);
  EXPECT_EQ(next->State, Open) << next->Error;
}

TEST_F(Popups, AreShownBeforePresentationChangedIsRaised) {
  AddManager({.popups = {Row("one")}});
  bool wasShown = false;
  const auto looking = manager->PresentationChanged.Add([&](PopupManager& popups) {
    // Looks from inside the event, because after the run the popup would count as shown whichever
    // of the two came first.
    if (popups.Top() && popups.Top()->State == Open) wasShown = popups.Top()->WasShown;
  });
  manager->Enqueue("one");
  Run(0.02);
  manager->PresentationChanged.Remove(looking);
  EXPECT_TRUE(wasShown);
}

TEST_F(Popups, FillTheScreenWithinTheirOwnLayer) {
  // Static, so that the template is added only once even if the test is repeated in the same
  // process.
  static const bool known = [] {
    Templates().Add("Small popup", [](GameObject& object) {
      object.Add<Group>().Area().SetLayout(Layout::Center({300, 200}));
      object.Add<TestPopup>();
      // An order of its own would take this canvas out of the popup's layer, so the manager has to
      // clear it; the last check expects no order at all.
      object.AddChild("Inner").Add<Canvas>().SetOrder(7);
    });
    return true;
  }();
  ASSERT_TRUE(known);
  AddManager({.popups = {{.id = "one", .resourcesPath = "Small popup", .presentation = PopupPresentation::Fullscreen}},
              .matchWidthOrHeight = 0});
  const Request popup = manager->Enqueue("one");
  Run(0.02);
  const PopupView& view = *popup->Instance->View;
  EXPECT_EQ(view.Get<Rect>()->Size(), Canvas::ScreenSize());
  EXPECT_EQ(view.FindBelow<Canvas>()->Order(), std::nullopt);
}

TEST_F(Popups, FillTheScreenWithoutALayoutOfTheirOwn) {
  Templates().Add("Plain popup", [](GameObject& object) {
    // No layout is set here, unlike in the test above, so the manager cannot rely on one when it
    // stretches the popup.
    object.Add<Group>();
    object.Add<TestPopup>();
  });
  AddManager({.popups = {{.id = "one", .resourcesPath = "Plain popup", .presentation = PopupPresentation::Fullscreen}},
              .matchWidthOrHeight = 0});
  const Request popup = manager->Enqueue("one");
  Run(0.02);
  ASSERT_EQ(popup->State, Open) << popup->Error;
  EXPECT_EQ(popup->Instance->View->Get<Group>()->Area().Size(), Canvas::ScreenSize());
}

TEST_F(Popups, LoadTheirTemplateOnceUntilTheCacheIsCleared) {
  CountingLoader::loads = 0;
  PopupDefinition row = Row("one");
  row.maxCachedInstances = row.prewarmCount = 3;
  row.cachePolicy = PopupCachePolicy::Cache;
  AddManager({.popups = {row}}, std::make_unique<CountingLoader>());
  Run(0.1);
  EXPECT_EQ(manager->CachedCount(), 3);
  // Three instances are made from a single load. Clearing the cache also drops the template, so
  // the next request loads it a second time.
  EXPECT_EQ(CountingLoader::loads, 1);
  manager->ClearCache();
  manager->Enqueue("one");
  Run(0.05);
  EXPECT_EQ(CountingLoader::loads, 2);
}

TEST_F(Popups, PrewarmingStopsWhenTheCacheHasNoRoom) {
  static int made = 0;
  Templates().Add("Counted popup", [](GameObject& object) {
    ++made;
    object.Add<TestPopup>();
  });
  for (const int room : {0, 1}) {
    made = 0;
    AddManager({.popups = {{.id = "one", .resourcesPath = "Counted popup", .maxCachedInstances = 3, .prewarmCount = 3}},
                .maxCachedInstances = room});
    Run(0.1);
    // The row asks for three instances. With room for one, the first fills the cache; with no room
    // at all, making must stop after the first instead of trying all three.
    EXPECT_EQ(made, 1) << room;
    // The next round adds its own manager, so this one has to go first.
    manager->Object().Destroy();
  }
}

// Has no templates.
class EmptyLoader : public IPopupPrefabLoader {
  // A null load must end in the same error as a missing template, and not in a crash.
  std::unique_ptr<IPopupPrefabLoad> Load(const std::string&) override { return nullptr; }
};

TEST_F(Popups, FailWithoutATemplate) {
  AddManager({.popups = {Row("one")}}, std::make_unique<EmptyLoader>());
  const Request popup = manager->Enqueue("one");
  Run(0.02);
  EXPECT_EQ(popup->Error, "Resources prefab is missing or has no root PopupView: Test popup");
}

TEST_F(Popups, ArePrewarmedWhenTheOpenOneIsDestroyed) {
  AddManager({.popups = {Row("one")}});
  const Request popup = manager->Enqueue("one");
  Run(0.02);
  // The open popup counts towards the one wanted instance because its policy would cache it. When
  // it is destroyed that instance is lost, and the manager makes up for it without another call.
  manager->Prewarm("one", 1);
  Run(0.05);
  EXPECT_EQ(manager->CachedCount(), 0) << "the open popup will be kept, so no other instance is needed";
  popup->Instance->Root->Destroy();
  Run(0.05);
  EXPECT_EQ(manager->CachedCount(), 1);
}

TEST_F(Popups, AGlobalPopupIsRequestedOnlyOnce) {
  AddManager({.popups = {Row("one"), Row("two")}});
  // A blank id gives null, as does a suspended manager below. A request for an id that is still
  // alive returns the same handle, and only after its end a new one.
  EXPECT_EQ(GamePopupRequests::Show("  "), nullptr);
  const Request popup = GamePopupRequests::Show("one");
  EXPECT_EQ(GamePopupRequests::Show("one"), popup);
  Run(0.02);
  popup->Close();
  EXPECT_NE(GamePopupRequests::Show("one"), popup);
  manager->Suspend();
  EXPECT_EQ(GamePopupRequests::Show("two"), nullptr);
}

TEST_F(Popups, ScaleTheirContentWithTheScreen) {
  Rect& parent = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Parent", Layout::Center({1080, 2340}));
  PopupContentScale& content = parent.AddChild<PopupContentScale>("Content", Layout::Fill());
  Run(0.05);
  // The height decides: 2340 / 1920 = 1.21875. The area is divided by the scale, so its width is
  // 1080 / 1.21875 = 886.15 and it still fills the parent.
  EXPECT_FLOAT_EQ(content.Place().Scale().x, 1.21875f);
  EXPECT_NEAR(content.Area().Size().x, 886.15f, 0.01f);
  EXPECT_NEAR(content.Area().Size().y, 1920, 0.01f);
  content.matchWidthOrHeight = 0;
  Run(0.05);
  EXPECT_FLOAT_EQ(content.Place().Scale().x, 1) << "the content must have the width of the reference";
  content.matchWidthOrHeight = 1;
  content.Refresh();
  EXPECT_FLOAT_EQ(content.Place().Scale().x, 1.21875f) << "Refresh must change the size at once";
  content.Object().SetActive(false);
  // Resized while the content is inactive, so it has to catch up on activation, without a frame:
  // 960 / 1920 = 0.5.
  parent.SetSize({1080, 960});
  content.Object().SetActive(true);
  EXPECT_FLOAT_EQ(content.Place().Scale().x, 0.5f) << "the size must be correct as soon as the content is active";

  Rect& other = parent.AddPanel("Low", Layout::Center({1080, 960})).AddPanel("Other", Layout::Fill());
  // The keeper is only 10 by 10 and sits elsewhere; the scale must come from the panel around the
  // content, 960 / 1920, and not from the keeper's own size.
  parent.AddChild<PopupContentScale>("Keeper", Layout::Center({10, 10})).content = other;
  Run(0.05);
  EXPECT_FLOAT_EQ(other.Place().Scale().x, 0.5f) << "the content must be scaled like the object around it";
}

TEST_F(Popups, FailWithTheirViewAndReopenWithANewOne) {
  for (const char* step : {"prepare", "open", "close", "release"}) {
    SCOPED_TRACE(step);
    // One manager serves all four rounds, so each round also shows that a popup can open again
    // after the failure before it.
    if (!manager) AddManager({.popups = {Row("one")}});
    TestPopup::failsIn = step;
    const Request popup = manager->Enqueue("one");
    Run(0.02);
    // The first two steps have already failed in the run, and closing must leave their error as it
    // is. The last two fail only now.
    popup->Close();
    EXPECT_EQ(popup->Error, std::string(step) + " failed");
    // A view that threw may be half finished, so it must not be kept for reuse.
    EXPECT_EQ(manager->CachedCount(), 0);
    TestPopup::failsIn.clear();
  }
}

// Reports a successful opening and then throws, so the failure reaches the manager when the popup
// is already Open and its Opened callbacks have run.
class LateFailure : public PopupView {
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override {
    CompleteOpen(request);
    throw std::runtime_error("too late");
  }
};

TEST_F(Popups, CancelTheirChildrenWhenTheyFail) {
  Templates().Add("Late failure", [](GameObject& object) { object.Add<LateFailure>(); });
  AddManager({.popups = {{.id = "one", .resourcesPath = "Late failure"}, Row("two")}});
  const Request one = manager->Enqueue("one"), child = manager->Push("two", {}, one);
  // Opens the child from within CompleteOpen, before the view throws. The child is therefore
  // really on the screen when its parent fails.
  one->Opened.Add([&](PopupHandle&) { manager->PresentImmediately(child); });
  Run(0.02);
  EXPECT_TRUE(child->WasShown);
  EXPECT_EQ(child->Completion, Cancelled);
  EXPECT_EQ(one->Error, "too late");

  const Request closed = manager->Enqueue("one");
  // Here the popup has already ended when the exception arrives. Its completion must stay Closed,
  // so the error can only be logged.
  closed->Opened.Add([](PopupHandle& popup) { popup.Close(); });
  // The first failure may have left the same line, which would satisfy the check below too early.
  log.text.clear();
  Run(0.02);
  EXPECT_EQ(closed->Completion, Closed);
  EXPECT_TRUE(log.Has("[Popups] one failed: too late"));
}

TEST_F(Popups, ReportAnErrorWhenDestroyedWhileOpening) {
  AddManager({.popups = {Row("one")}});
  const Request popup = manager->Enqueue("one");
  const auto losing = manager->PresentationChanged.Add([&](PopupManager&) {
    // Destroys the instance as soon as it exists, while the manager is still in the middle of
    // opening it.
    if (popup->Instance) popup->Instance->Root->Destroy();
  });
  Run(0.02);
  manager->PresentationChanged.Remove(losing);
  EXPECT_EQ(popup->Error, "Popup instance was destroyed externally.");
}

// Becomes empty when the view is destroyed, which is how the test sees that nothing was left
// behind.
Ref<PopupView> unwanted;
class UnwantedPopup : public PopupView {
  void OnInitialize() override {
    unwanted = this;
    // Cancels the popup from within its own creation. The manager must then still dispose of the
    // instance it is about to receive, even though releasing it throws as well.
    PopupManager::Instance()->ClearAll(true);
  }
  void OnRelease(PopupCompletion) override { throw std::runtime_error("release failed"); }
};

TEST_F(Popups, LeaveNothingBehindWhenCancelledDuringCreation) {
  Templates().Add("Unwanted popup", [](GameObject& object) { object.Add<UnwantedPopup>(); });
  AddManager({.popups = {{.id = "one", .resourcesPath = "Unwanted popup"}}});
  const Request popup = manager->Enqueue("one");
  Run(0.02);
  EXPECT_EQ(popup->Completion, Cancelled);
  EXPECT_FALSE(unwanted);
  EXPECT_TRUE(log.Has("[Popups] one failed: release failed"));
}

TEST_F(Popups, APopupOpenedByAButtonWaitsForTheButtonsPopup) {
  const Request one = In(Open);
  GameObject& button = one->Instance->View->Object().AddChild("More");
  Button& more = button.Add<Button>();
  button.Add<PopupLauncher>().popupId = "two";
  more.Clicked.Raise();
  more.Clicked.Raise();
  Run(0.02);
  EXPECT_EQ(manager->Top(), one);
  EXPECT_EQ(manager->PendingCount(), 1) << "several taps must request the popup only once";
  manager->Cancel(one);
  Run(0.02);
  ASSERT_TRUE(manager->Top());
  EXPECT_EQ(manager->Top()->Id, "two");
  // The popup was queued and not pushed as a child; otherwise cancelling the first one would have
  // cancelled it too.
  EXPECT_FALSE(manager->Top()->Parent);
}

TEST_F(Popups, GrowWhenOpeningAndShrinkWhenClosing) {
  GameObject& popup = AddObject("Popup");
  const Group& group = popup.Add<Group>();
  PopupTransition& transition = popup.Add<PopupTransition>();
  transition.target = AddObject("Content").Place();
  std::string ended;
  transition.Play(true, [&] { ended += "lost"; });
  Run(0.2);
  // The scale overshoots 1 on the way, which is what makes the popup spring open.
  EXPECT_GT(transition.target->Scale().x, 1);
  // Replaces the opening, whose callback must never be called: only "closed" is heard in the end.
  // The scale returns to 1 at once, so closing does not start from the overshoot.
  transition.Play(false, [&] { ended += "closed"; });
  EXPECT_EQ(transition.target->Scale().x, 1);
  // Popups must keep moving while the game is paused.
  Clock::SetPaused(true);
  Run(0.3);
  Clock::SetPaused(false);
  EXPECT_EQ(ended, "closed");
  EXPECT_EQ(transition.target->Scale().x, 0);
  EXPECT_EQ(group.Alpha(), 0);
  // Without a duration the end state is reached within Play, with no frame in between.
  transition.duration = 0;
  transition.Play(true);
  EXPECT_EQ(transition.target->Scale().x, 1);
  transition.SetState(0);
  // Switching the component off in a hidden state restores full size and opacity, so the popup
  // cannot stay invisible with nothing left to show it.
  transition.SetEnabled(false);
  EXPECT_EQ(transition.target->Scale().x, 1);
  EXPECT_EQ(group.Alpha(), 1);
}

TEST_F(Popups, StackInLayersAndBlockWhatTheyCover) {
  PopupDefinition floating = Row("floating"), covering = Row("covering");
  floating.modal = false;
  covering.hideCoveredPopups = true;
  AddManager({.popups = {Row("one"), floating, covering}, .sortingOrder = 100});
  std::vector<Request> popups;
  const auto push = [&](const char* id) {
    popups.push_back(manager->Push(id));
    Run(0.02);
    return ViewOf(popups.back()).presentation;
  };
  const auto lowest = [&] { return ViewOf(popups[0]).presentation; };
  // Views lie two orders apart above the base of 100: 101, then 103.
  EXPECT_EQ(push("floating").sortingOrder, 101);
  EXPECT_FALSE(manager->IsBlocking());
  EXPECT_EQ(push("floating").sortingOrder, 103);
  // A popup that is not modal covers the one below but leaves it usable. Only the modal one pushed
  // next takes its touches, and only the covering one hides it.
  EXPECT_TRUE(lowest().interactive);
  EXPECT_TRUE(ViewOf(popups[0]).covered);
  push("one");
  EXPECT_TRUE(manager->IsBlocking());
  EXPECT_FALSE(lowest().blocksTouches);
  EXPECT_TRUE(lowest().visible);
  push("covering");
  EXPECT_FALSE(lowest().visible);
  // Each popup was pushed onto the one before, so this closes the two above it as well and leaves
  // the lowest alone on the screen.
  popups[1]->Close();
  EXPECT_TRUE(lowest().interactive);
  EXPECT_FALSE(ViewOf(popups[0]).covered);
  EXPECT_FALSE(manager->IsBlocking());
}

TEST_F(Popups, ShowCoveredPopupsAgainWhileClosing) {
  PopupDefinition covering = Row("covering");
  covering.hideCoveredPopups = true;
  AddManager({.popups = {Row("one"), covering}, .clearsViewWhileClosing = true});
  const Request one = manager->Push("one");
  Run(0.02);
  const Request above = manager->Push("covering");
  Run(0.02);
  EXPECT_FALSE(ViewOf(one).presentation.visible);
  // Keeps the upper popup in Closing. Meanwhile the lower one can be seen again but does not react
  // until the upper one is gone.
  TestPopup::endsAtOnce = false;
  manager->Close(above);
  EXPECT_EQ(above->State, PopupState::Closing);
  EXPECT_TRUE(ViewOf(one).presentation.visible);
  EXPECT_FALSE(ViewOf(one).presentation.interactive);
}

TEST_F(Popups, FadeTheirBackdropWhenClosingAndRestoreItWhenReopening) {
  AddManager({.popups = {Row("one")}, .clearsViewWhileClosing = true});
  const auto shown = [](const Request& popup) { return popup->Instance->Backdrop->Get<engine::Group>()->Alpha(); };
  for (const float before : {0.05f, 0.5f}) {  // the next popup opens during the fade, and after it
    const Request popup = manager->Enqueue("one");
    TestPopup::endsAtOnce = true;
    Run(0.3);
    EXPECT_EQ(shown(popup), 1);
    // Opening was allowed to end by itself, but closing must last until the test completes it, so
    // that the fade can be observed.
    TestPopup::endsAtOnce = false;
    popup->Close();
    Run(before);
    EXPECT_LT(shown(popup), 1);
    ViewOf(popup).CompleteClose(popup);
    EXPECT_TRUE(popup->IsCompleted());
  }
}

TEST_F(Popups, AreCachedByTheirPolicy) {
  PopupDefinition resident = Row("resident"), fleeting = Row("fleeting"), warm = Row("warm");
  resident.cachePolicy = PopupCachePolicy::KeepResident;
  fleeting.cachePolicy = PopupCachePolicy::DestroyOnClose;
  warm.prewarmCount = 1;
  AddManager({.popups = {resident, fleeting, warm, Row("a"), Row("b")}, .maxCachedInstances = 2});
  Run(0.02);
  // Nothing has been requested yet.
  EXPECT_EQ(manager->CachedCount(), 1);  // the warm one
  const auto showAndClose = [&](const char* id) {
    const Request popup = manager->Enqueue(id);
    Run(0.02);
    TestPopup* view = &ViewOf(popup);
    // A view taken from the cache must not be initialized a second time.
    EXPECT_EQ(view->initialized, 1);
    popup->Close();
    return view;
  };
  TestPopup* const first = showAndClose("resident");
  showAndClose("fleeting");
  // The resident and the warm one; the fleeting popup was destroyed when it closed.
  EXPECT_EQ(manager->CachedCount(), 2);
  for (const char* id : {"warm", "a", "b"}) showAndClose(id);  // one more than the cache keeps
  // Of "warm", "a" and "b" the cache keeps two, its maximum. The resident one comes on top, as it
  // does not count towards that limit and is never pushed out.
  EXPECT_EQ(manager->CachedCount(), 3);
  EXPECT_EQ(showAndClose("resident"), first);
  // Instances that are destroyed on closing cannot be kept in advance either.
  EXPECT_THROW(manager->Prewarm("fleeting", 1), std::invalid_argument);
}

// The first taps were meant for the screen before the popup.
TEST_F(Popups, IgnoreTapsUntilThePlayerHasSeenThem) {
  constexpr Vec2 here{200, 200}, elsewhere{200, 900};
  const auto tap = [](Vec2 at) {
    for (const Input::Touch touch : {Input::Touch::Press, Input::Touch::Release}) Input::Report(touch, at);
  };
  PopupDefinition hurried = Row("hurried"), awaited = Row("awaited");
  hurried.arrival = PopupArrival::Hurried;
  awaited.arrival = PopupArrival::Awaited;
  AddManager({.popups = {Row("one"), hurried, awaited}, .guardsTaps = true});
  Button& opener = AddObject("Canvas").Add<engine::Canvas>().Area().AddChild<Button>("Opener", Layout::Fill());
  Request asked;
  // Used by the case with an empty id, in which the tap itself has to request the popup.
  opener.Clicked.Add(&opener, [&] { asked = manager->Enqueue("one"); });

  struct Case {
    const char* what;
    std::string id;
    // Seconds between taps, the time after which no more taps are made, and when the popup is
    // expected to react.
    double tapsEach, tapsFor, reactsAfter;
    Vec2 at = here;
  };
  // Without taps the popup waits 1 s. Early taps prolong this to 0.6 s after the last one:
  // "several" taps up to 1.5 s and reacts at 2.1 s, and endless tapping is cut off at 3 s. A tap
  // after a long enough look frees the popup at once. Elsewhere on the screen a look of 0.5 s is
  // enough, but 0.3 s is not.
  const Case cases[] = {{"nobody taps", "one", 1, 0, 1},
                        {"a second tap", "one", 0.3, 0.4, 1},
                        {"several", "one", 0.3, 1.6, 2.1},
                        {"no end of taps", "one", 0.3, 9, 3},
                        {"its taps hurry it", "hurried", 1, 0, 0},
                        {"it was awaited", "awaited", 1, 0, 0.45},
                        {"a button opens it", "", 1, 0, 0.45},
                        {"a tap after a look", "one", 0.8, 0.9, 0.8},
                        {"a tap elsewhere after a look", "one", 0.5, 0.6, 0.5, elsewhere},
                        {"a tap on its way to something else", "one", 0.3, 0.4, 1, elsewhere},
                        {"the same, tapped twice", "one", 0.3, 0.7, 1.2, elsewhere}};
  for (const Case& one : cases) {
    // In the other cases the button must not react, or the first tap would request a popup of its
    // own.
    opener.SetInteractable(one.id.empty());
    tap(here);
    Run(0.03);
    const Request popup = one.id.empty() ? asked : manager->Enqueue(one.id);
    ASSERT_TRUE(popup) << one.what;
    Run(0.01);
    double time = 0;
    // Counts in steps of 0.01 s until the popup reacts; the limit of 5 s ends the loop if it never
    // does.
    for (double next = one.tapsEach; !ViewOf(popup).presentation.interactive && time < 5; time += 0.01) {
      if (time >= next && time <= one.tapsFor) {
        tap(one.at);
        next += one.tapsEach;
      }
      Run(0.01);
    }
    EXPECT_NEAR(time, one.reactsAfter, 0.06) << one.what;
    popup->Close();
    Run(0.05);
  }
}

}  // namespace
}  // namespace game
