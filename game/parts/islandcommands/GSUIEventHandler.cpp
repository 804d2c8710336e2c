/*
 * Carries out the commands of the "UI" channel on panels, covers and reward effects. The
 * constructor fills the table of commands; their functions receive the fields of the parameter and
 * call the methods below. `openedContainers_` holds the open panels, the latest at the end, and
 * decides which panel gets data, the back key and the dimmed cover behind it. `backCover` is kept
 * directly below a top panel with HasBack, while `frontCover` hides the screen during a change of
 * panels. Both covers go through ShowFade, whose callbacks start the work that has to wait for a
 * fade.
 */
#include "game/parts/islandcommands/GSUIEventHandler.h"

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
#include "game/parts/islandcommands/GSUIEffectManager.h"
#include "game/parts/islandcommands/GSUITutorialHandler.h"
#include "game/parts/islandcommands/RewardCounter.h"
#include "game/parts/popups/PopupManager.h"

namespace game {

// The last child is drawn over its siblings. To put two things in front, call this for the lower
// one first, as is done with `backCover` and a panel.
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
  // Closing can destroy a child, so the loop runs over a list made beforehand.
  const std::vector<Transform*> children = panelContainer->Children();
  for (Transform* child : children) {
    const Ref<GSUIPanel> panel = child->Get<GSUIPanel>();
    if (!panel) continue;
    containers_.push_back(panel);
    // Hides the panels that are reused and destroys the others. The check for modal panels is off,
    // since these must start closed too.
    CloseScreen(panel, false);
  }
  // Drops the references to panels that were destroyed in the loop.
  std::erase_if(containers_, [](const Ref<GSUIPanel>& panel) { return !panel; });
  if (coverLoading) coverLoading->SetActive(false);
}

// Popups above the panels are closed first. Whatever blocks touches also blocks the back key.
void GSUIEventHandler::OnFrame() {
  if (!PopupManager::LeavesBackKey() || (frontCover && frontCover->IsActive())) return;
  // The order matters: while the tutorial takes the touches, the key is used up and no panel
  // closes.
  if (GSUITutorialHandler::TakesTouches() || CloseFromBack()) {
    Input::TakeBackPress();
    return;
  }
  const Ref<GSUIPanel> top = GetTopOpenedScreen();
  if (!top || !top->controller) return;
  if (top->HasBack) Input::TakeBackPress();  // also while the panel opens: the key must not reach anything below
  // A panel with HasBack gets the key only when the cover is fully dimmed, a panel without it only
  // when the cover is not. A modal panel with HasBack that is still fading in therefore uses up
  // the key but is not told; once dimmed, it decides for itself.
  if (IsDimmed() == top->HasBack) top->controller->OnBackKey();
}

// True only at the end of a fade. The exact comparison works because ShowFade sets the same
// constant as its final opacity.
bool GSUIEventHandler::IsDimmed() const {
  const Ref<Picture> dim = backCover ? backCover->Get<Picture>() : nullptr;
  return dim && dim->Object().IsActive() && dim->Color().a == FADE_VALUE;
}

// False tells OnFrame that the key is still free: nothing is open, the top panel is modal, or the
// cover is not fully dimmed yet.
bool GSUIEventHandler::CloseFromBack() {
  const Ref<GSUIPanel> top = GetTopOpenedScreen();
  if (!top || top->containerType == GSUIPanel::PanelType::PopupModal || !IsDimmed()) return false;
  CloseScreen(top, true);
  return true;
}

// Asks all handlers, and also finds panels that are closed or exist only as a template.
bool GSUIEventHandler::HasPanel(const std::string& name) {
  return std::ranges::any_of(All<GSUIEventHandler>(),
                             [&](const auto& panels) { return panels->GetScreenContainerByName(name) != nullptr; });
}

bool GSUIEventHandler::IsLoading() {
  return std::ranges::any_of(All<GSUIEventHandler>(), [](const auto& panels) {
    return panels->coverLoading && panels->coverLoading->IsActive();
  });
}

// ---- commands ----

GSUIEventHandler::GSUIEventHandler() {
  eventGroupHandlerObjects = {"UI"};
  // Only the exact text "SHOW" shows a cover; any other text hides it.
  const auto show = [](const Fields& fields) { return fields[0] == "SHOW"; };
  // The number after some functions equals the count of fields they read without checking the
  // size: EFFECT reads two, COLLECT_ITEM three. Keep both in step when a function changes.
  commands = {
      {"OPEN", {[this](const Fields& fields) {
         if (!IsSomebodyElses(fields[0])) OpenScreen(fields[0], Chain(fields));
       }}},
      {"OPEN_WITH", {[this](const Fields& fields) { OpenWith(fields); }}},
      {"OPEN_FADE", {[this](const Fields& fields) {
         if (!IsSomebodyElses(fields[0])) OpenScreenWithFade(fields[0], Chain(fields));
       }}},
      {"SWITCH", {[this](const Fields& fields) {
         if (!IsSomebodyElses(fields[0])) SwitchScreenWithFade(fields[0], Chain(fields));
       }}},
      {"CLOSE", {[this](const Fields& fields) {
         if (!IsSomebodyElses(fields[0])) CloseScreen(GetScreenContainerByName(fields[0]));
       }}},
      {"CLOSE_ALL", {[this](const Fields&) { CloseAllScreens(); }}},
      {"CLOSE_FROM_BACK", {[this](const Fields&) { CloseFromBack(); }}},
      {"BRING_FRONT", {[this](const Fields& fields) { BringToFront(fields[0]); }}},
      {"SET_DATA", {[this](const Fields& fields) { SetData(fields); }}},
      {"SET_DATA_TO", {[this](const Fields& fields) { SetDataTo(fields); }}},
      {"SET_DATA_ALL", {[this](const Fields& fields) { SetDataToAll(fields); }}},
      {"FADE", {[this](const Fields& fields) { FadeFrontCover(GSEvents::IsTrue(fields[0]), Chain(fields)); }}},
      {"COVER", {[this, show](const Fields& fields) { ShowCover(show(fields)); }}},
      {"LOADING_COVER", {[this, show](const Fields& fields) { ShowLoadingCover(show(fields)); }}},
      {"BLOCKER", {[this, show](const Fields& fields) { ShowBlocker(show(fields)); }}},
      {"FRONT_BLOCKER", {[this, show](const Fields& fields) { ShowFrontBlocker(show(fields)); }}},
      {"EFFECT", {[this](const Fields& fields) { ShowEffect(fields); }, 2}},
      {"EFFECT_TAGGED", {[this](const Fields& fields) {
         if (effectManager) effectManager->ShowEffectTagged(fields[0]);
       }}},
      {"SHOW_MULTIPLIER", {[this](const Fields& fields) { ShowMultiplier(fields[0]); }}},
      {"COLLECT_COUNTER", {[this](const Fields& fields) { CollectCounter(fields); }, 1}},
      {"COLLECT_ITEM", {[this](const Fields& fields) { CollectItem(fields); }, 3}},
  };
}

// Opens the panel, and then passes the text to it. If the command has no text, the panel still opens, and then the
// function throws.
void GSUIEventHandler::OpenWith(const Fields& fields) {
  if (IsSomebodyElses(fields[0])) return;
  // This overload does not call Init, so the panel is initialized once, with the text. Opening by
  // name would call Init with nothing first.
  const Ref<GSUIPanel> panel = OpenScreen(Find(fields[0]));
  if (panel) panel->Init({GSEvents::Rest(fields, 1)});
}

// Changes only the drawing order. The order in `openedContainers_` stays, so the back key and
// SET_DATA still go to the same panel as before.
void GSUIEventHandler::BringToFront(const std::string& name) {
  const Ref<GSUIPanel> panel = GetScreenContainerByName(name);
  if (!panel) return;
  ToFront(backCover);
  ToFront(*panel);
}

void GSUIEventHandler::SetDataTo(const Fields& fields) {
  const Ref<GSUIPanel> panel = fields.size() > 1 ? GetScreenContainerByName(fields[0]) : nullptr;
  // A name may lead to the prototype of a template. It is left alone, because data set there would
  // end up in later copies.
  if (panel && !TemplateOf(panel)) panel->SetData({fields.begin() + 1, fields.end()});
}

void GSUIEventHandler::ShowEffect(const Fields& fields) {
  if (effectManager) effectManager->ShowEffect(fields[0], GSEvents::Number(fields[1]));
}

void GSUIEventHandler::ShowMultiplier(const std::string& state) {
  if (!effectManager) return;
  // "hide" hides the badge, "true" shows it until it is hidden explicitly or jumps, and any other
  // text shows it until the next counter.
  state == "hide" ? effectManager->HideMultiplier() : effectManager->ShowMultiplier(state == "true");
}

void GSUIEventHandler::CollectCounter(const Fields& fields) {
  if (!effectManager) return;
  const int amount = GSEvents::WholeNumber(fields[0]);
  fields.size() > 1 ? effectManager->ShowWithMultiplier(amount, GSEvents::WholeNumber(fields[1]))
                    : effectManager->ShowCounter(amount);
}

// In "CASH|100|1;2;0|false|true|true" the fields are type, amount, source, on canvas, scatter and
// pop. The fourth counts as true unless it is exactly "false"; the last two count as false unless
// they are exactly "true".
void GSUIEventHandler::CollectItem(const Fields& fields) {
  if (!effectManager) return;
  const auto is = [&](std::size_t i) { return fields.size() > i && fields[i] == "true"; };
  const int amount = GSEvents::WholeNumber(fields[1]);
  const bool onCanvas = fields.size() <= 3 || fields[3] != "false";
  std::vector<Ref<GameObject>> targets = GetAllCollectTargetFromAllScreens(fields[0]);
  // A panel without a target for this type may return null, and a hidden target cannot be flown
  // to.
  std::erase_if(targets, [](const Ref<GameObject>& target) { return !target || !target->IsActiveInScene(); });
  if (targets.empty()) effectManager->CollectUnseen(fields[0], amount);
  for (const Ref<GameObject>& target : targets) {
    effectManager->CollectItems(fields[2], target, fields[0], amount, onCanvas, is(4), is(5));
  }
}

// Makes a callback from the fields after the first: "PanelShop|SOUND|PLAY_SFX|CLICK|2" sends
// "SOUND", "PLAY_SFX", "CLICK|2". The fields are copied, since the callback may run after a fade.
// If a channel has no action, at(2) throws when the callback runs, not here.
GSUIEventHandler::Action GSUIEventHandler::Chain(const Fields& fields) const {
  if (fields.size() < 2) return {};
  return [events = events, fields] {
    events->TriggerEvent(fields[1], fields.at(2), fields.size() > 3 ? GSEvents::Rest(fields, 3) : "");
  };
}

// ---- panels ----

// True if this handler is on GSEvents::World and does not have the panel. Logs once if no handler has it.
bool GSUIEventHandler::IsSomebodyElses(const std::string& name) const {
  // On the other bus the answer is always false, so an unknown name goes on to Find, which throws.
  if (events != &GSEvents::World() || name.empty() || GetScreenContainerByName(name)) return false;
  static std::set<std::string> missing;
  if (!HasPanel(name) && missing.insert(name).second) LogInfo("There is no panel {}", name);
  return true;
}

// Panels in the scene come before templates. For a template the result is its prototype, which
// must not be shown or changed itself; TemplateOf tells the two apart.
Ref<GSUIPanel> GSUIEventHandler::GetScreenContainerByName(const std::string& name) const {
  for (const Ref<GSUIPanel>& panel : containers_) {
    if (panel && panel->Object().Name() == name) return panel;
  }
  const auto made = std::ranges::find(containerPrefabs, name, &Template::Name);
  return made == containerPrefabs.end() ? nullptr : made->Prototype().Get<GSUIPanel>();
}

Ref<GSUIPanel> GSUIEventHandler::Find(const std::string& name) const {
  const Ref<GSUIPanel> panel = GetScreenContainerByName(name);
  if (!panel) throw std::runtime_error("There is no panel " + name);
  return panel;
}

// Compares with the prototypes, so an opened copy gives null and is treated like a panel of the
// scene.
const Template* GSUIEventHandler::TemplateOf(const Ref<GSUIPanel>& panel) const {
  const auto made = std::ranges::find_if(
      containerPrefabs, [&](const Template& one) { return one.Prototype().Get<GSUIPanel>() == panel; });
  return made == containerPrefabs.end() ? nullptr : &*made;
}

// Searches from the latest opened panel back, and skips entries whose panel was destroyed.
Ref<GSUIPanel> GSUIEventHandler::GetTopOpenedScreen(bool onlyFull) const {
  for (auto panel = openedContainers_.rbegin(); panel != openedContainers_.rend(); ++panel) {
    if (*panel && (!onlyFull || (*panel)->containerType == GSUIPanel::PanelType::Full)) return *panel;
  }
  return nullptr;
}

Ref<GSUIPanel> GSUIEventHandler::OpenScreen(const std::string& name, const Action& onOpen) {
  const Ref<GSUIPanel> panel = OpenScreen(Find(name), onOpen);
  // Init comes after `onOpen`, so a command chained to OPEN is handled before it. That command may
  // also have destroyed the panel, hence the check.
  if (panel) panel->Init({});
  return panel;
}

Ref<GSUIPanel> GSUIEventHandler::OpenScreen(Ref<GSUIPanel> panel, const Action& onOpen) {
  UpdateOpenedContainers();  // before reading HasBack, since OnBehind may change the cover
  const bool hasBack = panel->HasBack;
  // The cover goes to the front first and the panel after it, so the panel lies above the cover
  // and all others below.
  ToFront(backCover);
  ShowFade(backCover, hasBack, hasBack ? FADE_VALUE : 0, hasBack ? 0.2f : 0);
  if (hasBack) ClearTheWay();
  if (const Template* made = TemplateOf(panel)) {
    panel = made->Copy(panelContainer).Get<GSUIPanel>();
    // Makes CloseScreen destroy the copy instead of hiding it.
    panel->IsReused = false;
  } else {
    ToFront(*panel);
  }
  panel->Object().SetActive(true);
  // A panel is listed only once; one that is already open keeps its place in the list.
  if (std::ranges::find(openedContainers_, panel) == openedContainers_.end()) openedContainers_.push_back(panel);
  if (onOpen) onOpen();
  return panel;
}

void GSUIEventHandler::ClearTheWay() {
  if (const Ref<RewardCounter> counter = First<RewardCounter>()) counter->GiveWay();
  if (const Ref<GSUITutorialHandler> lessons = First<GSUITutorialHandler>()) lessons->EndTip();
}

// Null stands for the top panel, so a CLOSE whose name finds nothing closes whatever is on top.
// With `checkModal` a modal panel stays open.
void GSUIEventHandler::CloseScreen(Ref<GSUIPanel> panel, bool checkModal) {
  if (!panel) panel = GetTopOpenedScreen();
  if (!panel || (checkModal && panel->containerType == GSUIPanel::PanelType::PopupModal)) return;
  // Has to come before the next line, which would otherwise find the closing panel itself.
  std::erase_if(openedContainers_, [&](const Ref<GSUIPanel>& other) { return !other || other == panel; });
  const Ref<GSUIPanel> top = GetTopOpenedScreen();
  if (top && top->HasBack) {
    // Takes no time, so the panel below is dimmed at once and can be closed by the back key in the
    // next frame.
    ShowFade(backCover, true, FADE_VALUE, 0);
    ToFront(backCover);
    ToFront(*top);
  } else if (panel->HasBack) {
    ShowFade(backCover, false, 0, 0.2f);
  }
  // A prototype is neither hidden nor destroyed, since later copies are made from it.
  if (!TemplateOf(panel)) panel->IsReused ? panel->Object().SetActive(false) : panel->Object().Destroy();
  if (const Ref<GSUIPanel> now = GetTopOpenedScreen()) now->OnFront();  // the closed panel may have opened another one
}

void GSUIEventHandler::CloseAllScreens() {
  while (GetTopOpenedScreen()) {
    // Without this, front() could be null, and CloseScreen would take that for the top panel. The
    // loop condition guarantees that one entry remains. The oldest panel closes first, modal ones
    // included, and panels opened meanwhile are closed as well.
    std::erase(openedContainers_, nullptr);
    CloseScreen(openedContainers_.front(), false);
  }
}

// The targets of the top panel come first. The list may contain nulls, which CollectItem removes.
std::vector<Ref<GameObject>> GSUIEventHandler::GetAllCollectTargetFromAllScreens(const std::string& key) const {
  std::vector<Ref<GameObject>> targets;
  for (const Ref<GSUIPanel>& panel : openedContainers_ | std::views::reverse) {
    if (panel && panel->controller) targets.push_back(panel->controller->GetCollectorTarget(key));
  }
  return targets;
}

void GSUIEventHandler::UpdateOpenedContainers() {
  // A copy, because OnBehind may open or close panels and so change the list during the loop.
  const std::vector<Ref<GSUIPanel>> panels = openedContainers_;
  for (const Ref<GSUIPanel>& panel : panels) {
    if (panel) panel->OnBehind();
  }
}

void GSUIEventHandler::SetData(const Fields& fields, bool onlyFull) {
  if (const Ref<GSUIPanel> top = GetTopOpenedScreen(onlyFull)) top->SetData(fields);
}

void GSUIEventHandler::SetDataToAll(const Fields& fields) {
  // Copied for the same reason: a panel may react to its data by closing itself or opening
  // another.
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
  // `cover` is captured on its own, so that the last step does not need the handler. Without a
  // front cover ShowFade runs the callback at once, and the panel opens without a fade.
  ShowFade(frontCover, true, 1, 0.4f, [self, cover = frontCover, name, closeOthers, onOpened] {
    try {
      if (closeOthers) self->CloseAllScreens();
      self->OpenScreen(name);
      // Runs after OpenScreen has called Init, unlike the command chained to a plain OPEN. An
      // exception from here or from an unknown name is logged, and the cover still goes away.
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
  // This object is also the sign by which IsLoading and ShowFrontBlocker recognize loading.
  if (coverLoading) coverLoading->SetActive(show);
}
// Opacity 0 without a duration: the cover is active at once but cannot be seen.
void GSUIEventHandler::ShowBlocker(bool show) { ShowFade(backCover, show, 0, 0); }

// Keeps the loading cover, since the player must not leave during a video or a purchase.
void GSUIEventHandler::ShowFrontBlocker(bool show) {
  const bool isLoading = coverLoading && coverLoading->IsActive();
  // During loading this would make the dimmed cover transparent or remove it.
  if (!isLoading) ShowFade(frontCover, show, 0, 0);
}

void GSUIEventHandler::ShowFade(const Ref<GameObject>& cover, bool show, float target, float seconds,
                                const Action& onComplete) {
  const Ref<Picture> picture = cover ? cover->Get<Picture>() : nullptr;
  // If COVER arrives while OPEN_FADE is still fading, the panel of OPEN_FADE is opened now instead
  // of being forgotten. A new callback, however, replaces the old one.
  if (!onComplete) FinishTweens(picture);  // a fade without a callback runs that of the replaced fade
  // Comes second, because a callback that was just finished may have started another fade of this
  // picture, as CoverAndOpen does.
  StopTweens(picture);
  if (cover && show) cover->SetActive(true);
  const auto finish = [cover, show, onComplete] {
    if (!show && cover) cover->SetActive(false);  // before the callback, which may show the cover again
    if (onComplete) onComplete();
  };
  // Without a picture there is nothing to fade, but the callback must still run, or a waiting
  // panel would never open.
  if (!picture) return finish();
  // `target` is the opacity of the visible cover in both directions: with 1, showing goes from 0
  // to 1 and hiding from 1 to 0.
  picture->SetColor(picture->Color().WithAlpha(show ? 0 : target));
  const Color end = picture->Color().WithAlpha(show ? target : 0);
  if (seconds > 0) {
    Sequence().Then(picture->ColorTo(end, seconds)).Call(finish).Play(picture);
  } else {
    // Without a duration everything, including the callback, is done before the function returns.
    // OpenScreen and CloseScreen rely on this when they set the cover at once.
    picture->SetColor(end);
    finish();
  }
}

}  // namespace game
