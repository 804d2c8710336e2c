#pragma once
#include "engine/scene/Template.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/PopupView.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {

// Completes its animations immediately if `endsAtOnce` is set. If not, the test may complete them.
class TestPopup : public PopupView {
 public:
  inline static bool endsAtOnce = true;
  inline static std::string failsIn;  // the step that throws
  int initialized = 0;
  bool covered = false;
  PopupPresentationState presentation;

  void OnInitialize() override { ++initialized; }
  void OnPrepare(const std::any&) override { Step("prepare"); }
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override {
    Step("open");
    if (endsAtOnce) CompleteOpen(request);
  }
  void OnClose(const std::shared_ptr<PopupHandle>& request) override {
    Step("close");
    if (endsAtOnce) CompleteClose(request);
  }
  void OnRelease(PopupCompletion) override { Step("release"); }
  void OnCoverageChanged(bool isCovered) override { covered = isCovered; }
  void OnPresentationChanged(const PopupPresentationState& state) override { presentation = state; }

 private:
  static void Step(const std::string& step) {
    if (step == failsIn) throw std::runtime_error(step + " failed");
  }
};

inline TestPopup& ViewOf(const std::shared_ptr<PopupHandle>& popup) {
  return dynamic_cast<TestPopup&>(*popup->Instance->View);
}

class PopupTest : public KitTest {
 protected:
  PopupTest() {
    TestPopup::endsAtOnce = true;
    TestPopup::failsIn.clear();
    static const bool known = [] {
      Templates().Add("Test popup", [](GameObject& object) { object.Add<TestPopup>(); });
      Templates().Add("No popup", [](GameObject&) {});
      return true;
    }();
    EXPECT_TRUE(known);
  }
  PopupManager& AddManager(PopupCatalog catalog, std::unique_ptr<IPopupPrefabLoader> loader = nullptr) {
    manager = AddObject("PopupManager").Add<PopupManager>();
    manager->Initialize(std::move(catalog), std::move(loader));
    return *manager;
  }
  static PopupDefinition Row(const std::string& id, int priority = 0) {
    return {.id = id, .resourcesPath = "Test popup", .priority = priority};
  }

  Ref<PopupManager> manager;
  LogCapture log;
};

}  // namespace game
