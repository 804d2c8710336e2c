#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/master/bus/GSEventHandler.h"
#include "game/master/ui/GSUIPanel.h"

namespace game {
class GSUIEffectManager;

// Acts on the channel "UI": keeps the stack of open panels with the covers behind and before them, and hands effects on
// to the GSUIEffectManager. Several may listen to the bus of the world: there each one leaves names that it does not
// know to the others.
class GSUIEventHandler : public GSEventHandler {
 public:
  static constexpr float FADE_VALUE = 0.4f;  // of what lies behind a panel

  // ---- placed by the author; covers may be missing ----
  Ref<Transform> panelContainer;  // the panels are its children; its own object when there is none
  Ref<GameObject> backCover, frontCover, coverLoading;
  std::vector<Template> containerPrefabs;  // panels that are not reused
  Ref<GSUIEffectManager> effectManager;

  GSUIEventHandler() { eventGroupHandlerObjects = {"UI"}; }
  static bool HasPanel(const std::string& name);  // in a loaded scene
  Ref<GSUIPanel> GetTopOpenedScreen(bool onlyFull = false) const;

 private:
  using Fields = std::vector<std::string>;
  using Action = std::function<void()>;
  void OnCreated() override;
  void OnFrame() override;  // the back key
  void OnEventRaised(const std::string& action, const std::string& parameter) override;
  bool RaisePanels(const std::string& action, const std::string& parameter, const Fields& fields);
  bool RaiseData(const std::string& action, const std::string& parameter, const Fields& fields);
  bool RaiseCovers(const std::string& action, const std::string& parameter, const Fields& fields);
  bool RaiseEffects(const std::string& action, const Fields& fields);

  bool IsSomebodyElses(const std::string& name) const;
  Ref<GSUIPanel> GetScreenContainerByName(const std::string& name) const;  // none for a template
  Ref<GSUIPanel> OpenScreen(const std::string& name, const Action& onOpen, const Fields& init = {});
  void CloseScreen(Ref<GSUIPanel> panel, bool checkModal);
  void CloseFromBack();
  void CloseAllScreens();
  void OpenScreenWithFade(const std::string& name, bool closeOthers, const Action& chain);
  void CollectItem(const Fields& fields);
  Action Chain(const std::string& parameter) const;  // the command after the first field

  // Fades a cover in to the target, or from the target to nothing; then it is inactive.
  static void ShowFade(const Ref<GameObject>& cover, bool show, float target, float seconds, Action onComplete = {});

  std::vector<Ref<GSUIPanel>> containers_, openedContainers_;  // the last open one is on top
};

}  // namespace game
