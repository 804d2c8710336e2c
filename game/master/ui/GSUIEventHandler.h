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
  using Fields = std::vector<std::string>;
  using Action = std::function<void()>;

  // ---- placed by the author; covers may be missing. A scene may begin under its front cover ----
  Ref<Transform> panelContainer;  // the panels are its children; its own object when there is none
  Ref<GameObject> backCover, frontCover, coverLoading;
  std::vector<Template> containerPrefabs;  // panels that are not reused
  Ref<GSUIEffectManager> effectManager;

  GSUIEventHandler() { eventGroupHandlerObjects = {"UI"}; }
  static bool HasPanel(const std::string& name);  // in a loaded scene

  // ---- what the commands do ----

  // `onOpen` comes before the panel's Init. Of a template, the copy is opened.
  Ref<GSUIPanel> OpenScreen(const std::string& name, const Action& onOpen = {});
  Ref<GSUIPanel> OpenScreen(Ref<GSUIPanel> panel, const Action& onOpen = {});     // without Init
  void CloseScreen(Ref<GSUIPanel> container = nullptr, bool checkModal = false);  // none is the top one
  void CloseAllScreens();
  Ref<GSUIPanel> GetTopOpenedScreen(bool onlyFull = false) const;
  Ref<GSUIPanel> GetScreenContainerByName(const std::string& name) const;  // of a template, its prototype
  // Where such a thing flies in each open panel, from the top on; may have none among them.
  std::vector<Ref<GameObject>> GetAllCollectTargetFromAllScreens(const std::string& key) const;
  void UpdateOpenedContainers();                              // tells them that another panel comes
  void SetData(const Fields& fields, bool onlyFull = false);  // of the top panel
  void SetDataToAll(const Fields& fields);

  // `onOpened` comes while the cover hides everything.
  void OpenScreenWithFade(const std::string& name, const Action& onOpened = {});
  void SwitchScreenWithFade(const std::string& name, const Action& onOpened = {});  // closes all others
  void FadeFrontCover(bool fadeIn, const Action& onComplete = {});
  void ShowCover(bool show);
  void ShowLoadingCover(bool show);
  void ShowBlocker(bool show);       // takes the touches behind the top panel
  void ShowFrontBlocker(bool show);  // nothing while the loading cover takes them

  // What lies over all panels goes, since it would cover the one that comes: counted rewards, and what is only said.
  static void ClearTheWay();

  // Fades a cover in to the target, or from the target to nothing; then it is inactive. Replaces the fade before; what
  // that one leads to comes at once, unless this one leads somewhere, too. It also does when there is no cover.
  static void ShowFade(const Ref<GameObject>& cover, bool show, float target, float seconds,
                       const Action& onComplete = {});

 private:
  void OnCreated() override;
  void OnFrame() override;  // the back key
  void OnEventRaised(const std::string& action, const std::string& parameter) override;
  bool RaisePanels(const std::string& action, const std::string& parameter, const Fields& fields);
  bool RaiseData(const std::string& action, const std::string& parameter, const Fields& fields);
  bool RaiseCovers(const std::string& action, const std::string& parameter, const Fields& fields);
  bool RaiseEffects(const std::string& action, const Fields& fields);

  bool IsSomebodyElses(const std::string& name) const;
  const Template* TemplateOf(const Ref<GSUIPanel>& panel) const;  // null for one of the scene
  Ref<GSUIPanel> Find(const std::string& name) const;             // throws when there is none
  bool IsDimmed() const;
  bool CloseFromBack();  // false when the key has to mean something else
  void CoverAndOpen(const std::string& name, bool closeOthers, const Action& onOpened);
  void CollectItem(const Fields& fields);
  Action Chain(const std::string& parameter) const;  // the command after the first field

  std::vector<Ref<GSUIPanel>> containers_, openedContainers_;  // the last open one is on top
};

}  // namespace game
