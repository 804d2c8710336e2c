#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/parts/islandcommands/GSEventHandler.h"
#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {
class GSUIEffectManager;

// Handles the channel "UI": manages the stack of open panels with the covers behind and before them, and passes effects
// to GSUIEffectManager. The bus GSEvents::World may have several of these handlers. On this bus, each handler ignores
// commands for panels that it does not have.
class GSUIEventHandler : public GSEventHandler {
 public:
  static constexpr float FADE_VALUE = 0.4f;  // alpha of the cover behind a panel
  using Action = std::function<void()>;

  // ---- set in the scene; covers may be null, and the front cover may be visible at the start ----
  Ref<Transform> panelContainer;  // parent of the panels; null: this object
  Ref<GameObject> backCover, frontCover, coverLoading;
  std::vector<Template> containerPrefabs;  // panels that are created for each use
  Ref<GSUIEffectManager> effectManager;

  GSUIEventHandler();
  static bool HasPanel(const std::string& name);  // searches all loaded scenes
  static bool IsLoading();  // true while a loading cover is shown, as during a purchase or before a video

  // `onOpen` is called before the panel's Init. For a template, opens a copy. Throws if no panel has this name.
  Ref<GSUIPanel> OpenScreen(const std::string& name, const Action& onOpen = {});
  Ref<GSUIPanel> OpenScreen(Ref<GSUIPanel> panel, const Action& onOpen = {});  // does not call Init
  // Null closes the top panel. With `checkModal`, a panel of the type PopupModal stays open.
  void CloseScreen(Ref<GSUIPanel> container = nullptr, bool checkModal = false);
  void CloseAllScreens();
  Ref<GSUIPanel> GetTopOpenedScreen(bool onlyFull = false) const;
  // Null if there is none. For a template, returns its inactive prototype, not the open copy.
  Ref<GSUIPanel> GetScreenContainerByName(const std::string& name) const;
  // The objects to which rewards of this type fly, in all open panels, the top one first. May contain null.
  std::vector<Ref<GameObject>> GetAllCollectTargetFromAllScreens(const std::string& key) const;
  void UpdateOpenedContainers();                              // calls OnBehind of all open panels; OpenScreen does this
  void SetData(const Fields& fields, bool onlyFull = false);  // passes the fields to the top panel
  void SetDataToAll(const Fields& fields);

  void FadeFrontCover(bool fadeIn, const Action& onComplete = {});  // true: the cover hides the screen
  void ShowCover(bool show);
  void ShowLoadingCover(bool show);
  void ShowBlocker(bool show);       // blocks touches behind the top panel
  void ShowFrontBlocker(bool show);  // does nothing while the loading cover is shown

  // Hides what lies over all panels: the counter of rewards, and short hints of the lessons.
  static void ClearTheWay();

  // Shows or hides a cover with a fade; `target` is the alpha value of the visible cover. After it was hidden, the
  // cover is inactive. Calls `onComplete` at the end, or at once if `cover` is null. This call replaces a running fade
  // of the same cover. The callback of that fade is then dropped, or runs at once if this call has no callback.
  static void ShowFade(const Ref<GameObject>& cover, bool show, float target, float seconds,
                       const Action& onComplete = {});

  // Open the panel and call `onOpened` while the front cover hides the screen. SwitchScreenWithFade also closes all
  // other panels.
  void SwitchScreenWithFade(const std::string& name, const Action& onOpened = {});
  void OpenScreenWithFade(const std::string& name, const Action& onOpened = {});

 private:
  void OnCreated() override;
  void OnFrame() override;  // handles the back key
  void OpenWith(const Fields& fields);
  void BringToFront(const std::string& name);
  void SetDataTo(const Fields& fields);
  // Do nothing without an effect manager.
  void ShowEffect(const Fields& fields);
  void ShowMultiplier(const std::string& state);
  void CollectCounter(const Fields& fields);
  void CollectItem(const Fields& fields);

  bool IsSomebodyElses(const std::string& name) const;
  const Template* TemplateOf(const Ref<GSUIPanel>& panel) const;  // null if the panel is no prototype
  Ref<GSUIPanel> Find(const std::string& name) const;             // throws if there is none
  bool IsDimmed() const;
  bool CloseFromBack();  // false if the key must be handled elsewhere
  void CoverAndOpen(const std::string& name, bool closeOthers, const Action& onOpened);
  // Returns a callback that sends the command in `fields`, which begins with the second field. Null if there is only
  // one field.
  Action Chain(const Fields& fields) const;

  std::vector<Ref<GSUIPanel>> containers_, openedContainers_;  // the last open panel is on top
};

}  // namespace game
