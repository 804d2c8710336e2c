/*
 * Turns commands of the bus into work on a stack of panels and their covers. OnCreated collects
 * the panels under panelContainer and closes them; from then on openedContainers_ holds the open
 * ones, bottom first. OnEventRaised offers a command to four groups in turn until one knows the
 * action. Opening and closing keep the back cover right behind a top panel that has HasBack set,
 * while CoverAndOpen swaps panels under the front cover. The fades run through ShowFade, which may
 * call back before it returns.
 */
#include "game/master/ui/GSUIEventHandler.h"

#include <algorithm>
#include <ranges>
#include <set>
#include <stdexcept>

#include "base/Log.h"
#include "engine/input/Input.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Picture.h"
#include "game/master/ui/GSUIEffectManager.h"
#include "game/master/ui/GSUITutorialHandler.h"
#include "game/master/ui/RewardCounter.h"
#include "game/ui/popups/PopupManager.h"

namespace game {

static const std::string& FieldOf(const std::vector<std::string>& fields, std::size_t i) {
  if (i >= fields.size()) throw std::runtime_error("a field is missing");
  return fields[i];
}

// Later separators stay in the text: "Shop|a|b" gives "a|b".
static std::string AfterFirst(const std::string& parameter) {
  const std::size_t end = parameter.find('|');
  if (end == std::string::npos) throw std::runtime_error("a field is missing");
  return parameter.substr(end + 1);
}

static void ToFront(Component& thing) {
  if (const auto parent = thing.Place().Parent()) {
    thing.Place().SetChildIndex(static_cast<int>(parent->Children().size()) - 1);
  }
}
static void ToFront(const Ref<GameObject>& object) {
  if (object) ToFront(object->Place());
}

void GSUIEventHandler::OnCreated() {
  if (!panelContainer) panelContainer = Place();
  const std::vector<Transform*> children = panelContainer->Children();
  for (Transform* child : children) {
    const Ref<GSUIPanel> panel = child->Get<GSUIPanel>();
    if (!panel) continue;
    containers_.push_back(panel);
    // Does not check for modal panels, so they start closed, too. A panel that is not reused is
    // destroyed here, which is why null references are dropped after the loop.
    CloseScreen(panel, false);
  }
  std::erase_if(containers_, [](const Ref<GSUIPanel>& panel) { return !panel; });
  if (coverLoading) coverLoading->SetActive(false);
}

// Popups above the panels are closed first. Whatever blocks touches also blocks the back key.
void GSUIEventHandler::OnFrame() {
  if (!PopupManager::LeavesBackKey() || (frontCover && frontCover->IsActive())) return;
  // A lesson that takes touches swallows the press; otherwise the press closes a dimmed top panel
  // that is not modal.
  if (GSUITutorialHandler::TakesTouches() || CloseFromBack()) {
    Input::TakeBackPress();
    return;
  }
  const Ref<GSUIPanel> top = GetTopOpenedScreen();
  if (!top || !top->controller) return;
  if (top->HasBack) Input::TakeBackPress();  // also while the panel opens: the key must not reach anything below
  // With HasBack set, this is reached by modal panels or while the cover is not fully dimmed. The
  // controller gets the key when the cover matches the panel: dimmed for one with HasBack, not
  // dimmed for one without.
  if (IsDimmed() == top->HasBack) top->controller->OnBackKey();
}

bool GSUIEventHandler::IsDimmed() const {
  const Ref<Picture> dim = backCover ? backCover->Get<Picture>() : nullptr;
  // The exact comparison holds once the cover has reached 0.4, not during the fade; a blocker with
  // alpha 0 does not count as dimmed.
  return dim && dim->Object().IsActive() && dim->Color().a == FADE_VALUE;
}

bool GSUIEventHandler::CloseFromBack() {
  const Ref<GSUIPanel> top = GetTopOpenedScreen();
  if (!top || top->containerType == GSUIPanel::PanelType::PopupModal || !IsDimmed()) return false;
  CloseScreen(top, true);
  return true;
}

bool GSUIEventHandler::HasPanel(const std::string& name) {
  return std::ranges::any_of(All<GSUIEventHandler>(),
                             [&](const auto& panels) { return panels->GetScreenContainerByName(name) != nullptr; });
}

// ---- commands ----

void GSUIEventHandler::OnEventRaised(const std::string& action, const std::string& parameter) {
  const Fields fields = GSEvents::Fields(parameter);
  if (RaisePanels(action, parameter, fields) || RaiseData(action, parameter, fields) ||
      RaiseCovers(action, parameter, fields) || RaiseEffects(action, fields)) {
    return;
  }
  LogUnknown(action, parameter);
}

bool GSUIEventHandler::RaisePanels(const std::string& action, const std::string& parameter, const Fields& fields) {
  const std::string& name = fields[0];
  if (action == "OPEN") {
    if (!IsSomebodyElses(name)) OpenScreen(name, Chain(parameter));
  } else if (action == "OPEN_WITH") {
    if (IsSomebodyElses(name)) return true;
    const Ref<GSUIPanel> panel = OpenScreen(Find(name));
    // Init gets everything after the name as one field: "Shop|a|b" passes {"a|b"}. The panel is
    // opened by reference, as opening it by name would call Init({}) first.
    if (panel) panel->Init({AfterFirst(parameter)});
  } else if (action == "OPEN_FADE" || action == "SWITCH") {
    if (!IsSomebodyElses(name)) CoverAndOpen(name, action == "SWITCH", Chain(parameter));
  } else if (action == "CLOSE") {
    if (!IsSomebodyElses(name)) CloseScreen(GetScreenContainerByName(name));
  } else if (action == "CLOSE_ALL") {
    CloseAllScreens();
  } else if (action == "CLOSE_FROM_BACK") {
    CloseFromBack();
  } else if (action == "BRING_FRONT") {
    if (const Ref<GSUIPanel> panel = GetScreenContainerByName(name)) {
      // The cover goes first so that it ends up right behind the panel. openedContainers_ stays as
      // it is, and so does what GetTopOpenedScreen returns.
      ToFront(backCover);
      ToFront(*panel);
    }
  } else {
    return false;
  }
  return true;
}

bool GSUIEventHandler::RaiseData(const std::string& action, const std::string& parameter, const Fields& fields) {
  if (action == "SET_DATA") {
    SetData(fields);
  } else if (action == "SET_DATA_TO") {
    const Ref<GSUIPanel> panel = fields.size() > 1 ? GetScreenContainerByName(fields[0]) : nullptr;
    // A name that leads to a template gives its prototype, not an open copy, so it gets no data.
    if (panel && !TemplateOf(panel)) panel->SetData(GSEvents::Fields(AfterFirst(parameter)));
  } else if (action == "SET_DATA_ALL") {
    SetDataToAll(fields);
  } else {
    return false;
  }
  return true;
}

bool GSUIEventHandler::RaiseCovers(const std::string& action, const std::string& parameter, const Fields& fields) {
  const bool show = fields[0] == "SHOW";
  if (action == "FADE") {
    FadeFrontCover(GSEvents::IsTrue(fields[0]), Chain(parameter));
  } else if (action == "COVER") {
    ShowCover(show);
  } else if (action == "LOADING_COVER") {
    ShowLoadingCover(show);
  } else if (action == "BLOCKER") {
    ShowBlocker(show);
  } else if (action == "FRONT_BLOCKER") {
    ShowFrontBlocker(show);
  } else {
    return false;
  }
  return true;
}

bool GSUIEventHandler::RaiseEffects(const std::string& action, const Fields& fields) {
  const bool known = action == "EFFECT" || action == "EFFECT_TAGGED" || action == "SHOW_MULTIPLIER" ||
                     action == "COLLECT_COUNTER" || action == "COLLECT_ITEM";
  // An effect without an effectManager is dropped quietly: known is true then, so OnEventRaised
  // does not log it as unknown.
  if (!known || !effectManager) return known;
  if (action == "EFFECT") {
    effectManager->ShowEffect(fields[0], GSEvents::Number(FieldOf(fields, 1)));
  } else if (action == "EFFECT_TAGGED") {
    effectManager->ShowEffectTagged(fields[0]);
  } else if (action == "SHOW_MULTIPLIER") {
    fields[0] == "hide" ? effectManager->HideMultiplier() : effectManager->ShowMultiplier(fields[0] == "true");
  } else if (action == "COLLECT_COUNTER") {
    const int amount = GSEvents::WholeNumber(fields[0]);
    fields.size() > 1 ? effectManager->ShowWithMultiplier(amount, GSEvents::WholeNumber(fields[1]))
                      : effectManager->ShowCounter(amount);
  } else {
    CollectItem(fields);
  }
  return true;
}

void GSUIEventHandler::CollectItem(const Fields& fields) {
  // The fields are target key, amount, source, onCanvas, scatter, pop. Reading index 2 first, with
  // the check, also makes sure that fields[1] exists. The last three may be missing: onCanvas then
  // counts as true, the others as false.
  const std::string& source = FieldOf(fields, 2);
  const auto is = [&](std::size_t i) { return fields.size() > i && fields[i] == "true"; };
  const int amount = GSEvents::WholeNumber(fields[1]);
  const bool onCanvas = fields.size() <= 3 || fields[3] != "false";
  std::vector<Ref<GameObject>> targets = GetAllCollectTargetFromAllScreens(fields[0]);
  std::erase_if(targets, [](const Ref<GameObject>& target) { return !target || !target->IsActiveInScene(); });
  // Hidden and missing targets are gone by now. Each one left gets its own flight with the full
  // amount, so two visible counters mean two flights.
  if (targets.empty()) effectManager->CollectUnseen(fields[0], amount);
  for (const Ref<GameObject>& target : targets) {
    effectManager->CollectItems(source, target, fields[0], amount, onCanvas, is(4), is(5));
  }
}

// From "Shop|SOUND|STOP_ALL" it makes a call of TriggerEvent("SOUND", "STOP_ALL", ""). Without a
// separator the function is empty, so it has to be tested before a call. A missing action throws
// when the function runs, not here.
GSUIEventHandler::Action GSUIEventHandler::Chain(const std::string& parameter) const {
  const std::size_t end = parameter.find('|');
  if (end == std::string::npos) return {};
  const Fields command = GSEvents::Fields(parameter.substr(end + 1), 3);
  return [events = events, command] {
    events->TriggerEvent(command[0], FieldOf(command, 1), command.size() > 2 ? command[2] : "");
  };
}

// ---- panels ----

// True if the map's bus has other handlers for this panel. Logs once if no scene has the panel.
bool GSUIEventHandler::IsSomebodyElses(const std::string& name) const {
  if (events != &GSEvents::World() || name.empty() || GetScreenContainerByName(name)) return false;
  static std::set<std::string> missing;
  if (!HasPanel(name) && missing.insert(name).second) LogInfo("There is no panel {}", name);
  return true;
}

Ref<GSUIPanel> GSUIEventHandler::GetScreenContainerByName(const std::string& name) const {
  for (const Ref<GSUIPanel>& panel : containers_) {
    if (panel && panel->Object().Name() == name) return panel;
  }
  // Panels of the scene win over a template of the same name.
  const auto made = std::ranges::find(containerPrefabs, name, &Template::Name);
  return made == containerPrefabs.end() ? nullptr : made->Prototype().Get<GSUIPanel>();
}

Ref<GSUIPanel> GSUIEventHandler::Find(const std::string& name) const {
  const Ref<GSUIPanel> panel = GetScreenContainerByName(name);
  if (!panel) throw std::runtime_error("There is no panel " + name);
  return panel;
}

const Template* GSUIEventHandler::TemplateOf(const Ref<GSUIPanel>& panel) const {
  // Compares with prototypes only, so a copy made by OpenScreen yields null, like a panel of the
  // scene. CloseScreen relies on this to leave prototypes alone and still destroy copies.
  const auto made = std::ranges::find_if(
      containerPrefabs, [&](const Template& one) { return one.Prototype().Get<GSUIPanel>() == panel; });
  return made == containerPrefabs.end() ? nullptr : &*made;
}

Ref<GSUIPanel> GSUIEventHandler::GetTopOpenedScreen(bool onlyFull) const {
  for (auto panel = openedContainers_.rbegin(); panel != openedContainers_.rend(); ++panel) {
    if (*panel && (!onlyFull || (*panel)->containerType == GSUIPanel::PanelType::Full)) return *panel;
  }
  return nullptr;
}

Ref<GSUIPanel> GSUIEventHandler::OpenScreen(const std::string& name, const Action& onOpen) {
  const Ref<GSUIPanel> panel = OpenScreen(Find(name), onOpen);
  if (panel) panel->Init({});
  return panel;
}

Ref<GSUIPanel> GSUIEventHandler::OpenScreen(Ref<GSUIPanel> panel, const Action& onOpen) {
  UpdateOpenedContainers();  // before reading HasBack, since OnBehind may change the cover
  const bool hasBack = panel->HasBack;
  // The cover moves up first and the panel after it, so the cover lies between this panel and the
  // others. Without HasBack it is switched off at once.
  ToFront(backCover);
  ShowFade(backCover, hasBack, hasBack ? FADE_VALUE : 0, hasBack ? 0.2f : 0);
  if (hasBack) ClearTheWay();
  if (const Template* made = TemplateOf(panel)) {
    panel = made->Copy(panelContainer).Get<GSUIPanel>();
    panel->IsReused = false;
  } else {
    ToFront(*panel);
  }
  panel->Object().SetActive(true);
  // A reused panel that is already open is not listed twice. onOpen runs after this, so a chained
  // command finds the panel active and among the open ones.
  if (std::ranges::find(openedContainers_, panel) == openedContainers_.end()) openedContainers_.push_back(panel);
  if (onOpen) onOpen();
  return panel;
}

void GSUIEventHandler::ClearTheWay() {
  if (const Ref<RewardCounter> counter = First<RewardCounter>()) counter->GiveWay();
  if (const Ref<GSUITutorialHandler> lessons = First<GSUITutorialHandler>()) lessons->EndTip();
}

void GSUIEventHandler::CloseScreen(Ref<GSUIPanel> panel, bool checkModal) {
  if (!panel) panel = GetTopOpenedScreen();
  if (!panel || (checkModal && panel->containerType == GSUIPanel::PanelType::PopupModal)) return;
  std::erase_if(openedContainers_, [&](const Ref<GSUIPanel>& other) { return !other || other == panel; });
  const Ref<GSUIPanel> top = GetTopOpenedScreen();
  if (top && top->HasBack) {
    // With popup A open under popup B, closing B leaves the cover at 0.4 without a new fade and
    // moves it behind A.
    ShowFade(backCover, true, FADE_VALUE, 0);
    ToFront(backCover);
    ToFront(*top);
  } else if (panel->HasBack) {
    ShowFade(backCover, false, 0, 0.2f);
  }
  // A prototype is left untouched. Of the others, a reused panel is hidden for its next opening
  // and a copy is destroyed.
  if (!TemplateOf(panel)) panel->IsReused ? panel->Object().SetActive(false) : panel->Object().Destroy();
  if (const Ref<GSUIPanel> now = GetTopOpenedScreen()) now->OnFront();  // the closed panel may have opened another one
}

void GSUIEventHandler::CloseAllScreens() {
  // Runs until nothing is open, so a panel opened by an OnFront is closed, too. Null entries go
  // first to make front() a live panel, and checkModal is false since a modal panel left open
  // would keep the loop from ending.
  while (GetTopOpenedScreen()) {
    std::erase(openedContainers_, nullptr);
    CloseScreen(openedContainers_.front(), false);
  }
}

std::vector<Ref<GameObject>> GSUIEventHandler::GetAllCollectTargetFromAllScreens(const std::string& key) const {
  std::vector<Ref<GameObject>> targets;
  for (const Ref<GSUIPanel>& panel : openedContainers_ | std::views::reverse) {
    if (panel && panel->controller) targets.push_back(panel->controller->GetCollectorTarget(key));
  }
  return targets;
}

void GSUIEventHandler::UpdateOpenedContainers() {
  // A copy, since OnBehind may open or close panels and so change openedContainers_ during the
  // loop.
  const std::vector<Ref<GSUIPanel>> panels = openedContainers_;
  for (const Ref<GSUIPanel>& panel : panels) {
    if (panel) panel->OnBehind();
  }
}

void GSUIEventHandler::SetData(const Fields& fields, bool onlyFull) {
  if (const Ref<GSUIPanel> top = GetTopOpenedScreen(onlyFull)) top->SetData(fields);
}

void GSUIEventHandler::SetDataToAll(const Fields& fields) {
  const std::vector<Ref<GSUIPanel>> panels = openedContainers_;
  for (const Ref<GSUIPanel>& panel : panels | std::views::reverse) {
    if (panel) panel->SetData(fields);
  }
}

void GSUIEventHandler::OpenScreenWithFade(const std::string& name, const Action& onOpened) {
  CoverAndOpen(name, false, onOpened);
}
void GSUIEventHandler::SwitchScreenWithFade(const std::string& name, const Action& onOpened) {
  CoverAndOpen(name, true, onOpened);
}

// Always uncovers the screen, even if the panel or the handler does not exist any more.
void GSUIEventHandler::CoverAndOpen(const std::string& name, bool closeOthers, const Action& onOpened) {
  const Ref<GSUIEventHandler> self = this;
  // The cover is captured apart from self, so uncovering does not need the handler. An unknown
  // name throws in Find; the error is logged, onOpened is skipped and the cover still goes. Here
  // onOpened runs after Init, unlike the onOpen of OpenScreen. Without a front cover all of this
  // happens at once.
  ShowFade(frontCover, true, 1, 0.4f, [self, cover = frontCover, name, closeOthers, onOpened] {
    try {
      if (closeOthers) self->CloseAllScreens();
      self->OpenScreen(name);
      if (onOpened) onOpened();
    } catch (const std::exception& error) {
      LogError("{}", error.what());
    }
    ShowFade(cover, false, 1, 0.4f);
  });
}

// ---- covers ----

void GSUIEventHandler::FadeFrontCover(bool fadeIn, const Action& onComplete) {
  ShowFade(frontCover, fadeIn, fadeIn ? 1 : 0, 0.4f, onComplete);
}
void GSUIEventHandler::ShowCover(bool show) { ShowFade(frontCover, show, 1, 0.3f); }
void GSUIEventHandler::ShowLoadingCover(bool show) {
  ShowFade(frontCover, show, FADE_VALUE, 0.2f);
  if (coverLoading) coverLoading->SetActive(show);
}
// With alpha 0 the active cover is invisible and IsDimmed stays false, so CloseFromBack leaves the
// panel open.
void GSUIEventHandler::ShowBlocker(bool show) { ShowFade(backCover, show, 0, 0); }

// Keeps the loading cover, since the player must not leave during a video or a purchase.
void GSUIEventHandler::ShowFrontBlocker(bool show) {
  const bool isLoading = coverLoading && coverLoading->IsActive();
  if (!isLoading) ShowFade(frontCover, show, 0, 0);
}

void GSUIEventHandler::ShowFade(const Ref<GameObject>& cover, bool show, float target, float seconds,
                                const Action& onComplete) {
  // Without a picture the cover is only switched on or off, and with 0 seconds the end colour is
  // set directly; in both cases the callback runs before this returns. Otherwise it runs at the
  // end of the tween.
  const Ref<Picture> picture = cover ? cover->Get<Picture>() : nullptr;
  if (!onComplete) FinishTweens(picture);  // without an own callback, runs that of the replaced fade
  StopTweens(picture);
  if (cover && show) cover->SetActive(true);
  const auto finish = [cover, show, onComplete] {
    if (!show && cover) cover->SetActive(false);  // before the callback, which may show the cover again
    if (onComplete) onComplete();
  };
  if (!picture) return finish();
  // The start does not depend on the current alpha: showing with target 0.4 goes from 0 to 0.4,
  // hiding with target 1 from 1 to 0.
  picture->SetColor(picture->Color().WithAlpha(show ? 0 : target));
  const Color end = picture->Color().WithAlpha(show ? target : 0);
  if (seconds > 0) {
    Sequence().Then(picture->ColorTo(end, seconds)).Call(finish).Play(picture);
  } else {
    picture->SetColor(end);
    finish();
  }
}

}  // namespace game
