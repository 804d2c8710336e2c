#include "game/parts/islandcommands/GSUITutorialHandler.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/input/Pointer.h"
#include "engine/platform/Device.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/common/helpers/Table.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/islandcommands/GSUITutorialTag.h"
#include "game/parts/islandcommands/TutorialTextContainer.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {

struct TutorialItems {
  std::vector<GSUITutorialItem> _tutorialItems;
  static const base::Record& Fields();
};
RECORD_FIELDS(TutorialCommand, channel, action, parameter)
RECORD_FIELDS(GSUITutorialItem, id, tutorialText, tutorialTextContainer, containerOffset, focusedObjectTags,
              pointerObjectTag, tutorialCursor, cursorOffset, nextId, funnelStep, timeBefore, timeAfter, IsTimeToNext,
              timeToNext, endsWithDrag, IsCoverClickToNext, IsPointerFocusToPopup, colorBlock, eventsResume,
              eventsBefore, eventsNext)
RECORD_FIELDS(TutorialItems, _tutorialItems)

static const std::vector<GSUITutorialItem>& ItemsOfTable() {
  static const auto& items = ReadTable<TutorialItems>("tables/island/tutorials.json")._tutorialItems;
  return items;
}

static Vec2 OffsetOf(const std::vector<float>& place) { return place.size() >= 2 ? Vec2{place[0], place[1]} : Vec2(); }
// Returns null if nothing has this name.
template <class Thing>
static Ref<Thing> FindNamed(const std::vector<Ref<Thing>>& things, const std::string& name) {
  const auto found = std::ranges::find_if(things, [&](const auto& thing) { return thing->Object().Name() == name; });
  return found == things.end() ? nullptr : *found;
}
static bool IsSteal(const std::string& id) { return id.find("steal") != std::string::npos; }

// ---- commands ----

// The commands use only their first field. The result of an advert may follow it.
GSUITutorialHandler::GSUITutorialHandler() {
  eventGroupHandlerObjects = {"TUTORIAL"};
  commands = {
      {"PLAY", {[this](const Fields& fields) { PlayTutorial(fields[0]); }}},
      {"CONTINUE", {[this](const Fields& fields) { ContinueTutorial(fields[0], false); }}},
      {"ON_COVER", {[this](const Fields&) { OnCover(); }}},
      {"SET_REWARD_COUNT",
       {[](const Fields& fields) { PlayerInfo::Instance().fixedRewardCount = GSEvents::WholeNumber(fields[0]); }, 1}},
  };
}

void GSUITutorialHandler::OnCreated() {
  if (!tutorialItems) tutorialItems = &ItemsOfTable();
  if (const Ref<Button> taps = backCover->Get<Button>()) {
    taps->Clicked.Add(this, [this] { events->TriggerEvent("TUTORIAL", "ON_COVER"); });
  }
  HideAll();
}

void GSUITutorialHandler::OnCover() {
  if (IsWaitCover) ContinueTutorial("", true);
}

void GSUITutorialHandler::EndTip() {
  const GSUITutorialItem* const item = currentTutorialItem_;
  if (!item || !item->IsTimeToNext || item->tutorialText.empty() || TakesTouches()) return;
  if (!starting_.IsPlaying()) return ContinueTutorial("", true);
  starting_.Stop();
  waitingTip_ = std::exchange(currentTutorialItem_, nullptr);
}

void GSUITutorialHandler::ResumeTip() {
  if (!waitingTip_ || currentTutorialItem_) return;
  currentTutorialItem_ = std::exchange(waitingTip_, nullptr);
  starting_ = CallAfter(this, RealSeconds(0.5), [this, id = currentTutorialItem_->id] { Begin(id); });
}

void GSUITutorialHandler::ExecuteEvents(const std::vector<TutorialCommand>& commands) {
  for (const TutorialCommand& command : commands) {
    events->TriggerEvent(command.channel, command.action, command.parameter);
  }
}

// ---- beginning a step ----

static void Remember(const std::string& id) {
  PlayerInfo& player = PlayerInfo::Instance();
  if (id == "autoPlay" || id == "autoPlayAuto") {
    player.autoPlayTutorial = "autoPlay";
  } else if (id == "bet") {
    player.betTutorial = id;
  } else if (IsSteal(id)) {
    player.stealTutorial = id;
  } else {
    if (player.attackTutorial == "DONE") player.stealTutorial = id;
    player.attackTutorial = id;
  }
  player.lastRaidCheckTimer = Date::UtcNow();  // rivals raid only after the last lesson
  player.SaveData(false);
  player.SaveData(true);
}

static std::string FunnelOf(const std::string& id) {
  if (id == "autoPlay" || id == "autoPlayAuto" || id == "bet") return id + "_tutorial";
  return IsSteal(id) ? "steal_tutorial" : "master_tutorial_v2";
}

void GSUITutorialHandler::PlayTutorial(const std::string& id) {
  if (id.empty()) return;
  Remember(id);
  if (std::exchange(IsWaitCover, false)) events->TriggerEvent("UI", "FRONT_BLOCKER", "HIDE");
  starting_.Stop();
  tweenAutoNext_.Stop();
  waitingTip_ = nullptr;
  GiveBack();
  HideAll();
  const auto found = std::ranges::find(*tutorialItems, id, &GSUITutorialItem::id);
  currentTutorialItem_ = found == tutorialItems->end() ? nullptr : &*found;
  if (!currentTutorialItem_ && id != "DONE") LogWarning("Unknown lesson {}; only its id is stored", id);
  if (!currentTutorialItem_) return;
  const GSUITutorialItem& item = *currentTutorialItem_;
  ExecuteEvents(item.eventsResume);
  Analytics::FunnelEvent(FunnelOf(id), item.funnelStep);
  if (currentTutorialItem_ != &item) return;  // the step's own commands have ended it
  ShowCover(item);
  ExecuteEvents(item.eventsBefore);
  starting_ = CallAfter(this, RealSeconds(item.timeBefore), [this, id] { Begin(id); });
}

void GSUITutorialHandler::ShowCover(const GSUITutorialItem& item) {
  const std::vector<float>& block = item.colorBlock;
  const Color color = block.size() == 4 ? Color{block[0], block[1], block[2], block[3]} : Color{0, 0, 0, 1};
  backCover->Object().SetActive(!isGentle || color.a > 0 || item.IsCoverClickToNext);
  if (!isGentle) return backCover->SetColor(color);
  constexpr float dimming = 0.3f;
  backCover->SetColor(color.WithAlpha(0));
  backCover->ColorTo(color, dimming).Delay(std::max(item.timeBefore - dimming, 0.0f)).InRealTime().Play(this);
}

void GSUITutorialHandler::Begin(const std::string& id) {
  if (!currentTutorialItem_ || currentTutorialItem_->id != id) return;
  StartRoutine(MakeTutorialScreen(id));
  if (currentTutorialItem_->IsTimeToNext) {
    const float seconds = currentTutorialItem_->timeToNext;
    tweenAutoNext_ = CallAfter(this, RealSeconds(seconds), [this] { ContinueTutorial("", true); });
  }
  if (!currentTutorialItem_->IsCoverClickToNext) return;
  events->TriggerEvent("UI", "FRONT_BLOCKER", "SHOW");
  IsWaitCover = true;
}

Routine GSUITutorialHandler::MakeTutorialScreen(std::string id) {
  const auto isOver = [&] { return !currentTutorialItem_ || currentTutorialItem_->id != id; };
  if (isOver()) co_return;
  GiveBack();  // the step may already be visible
  PutBack();
  co_await EndOfFrame();
  if (isOver()) co_return;
  const GSUITutorialItem& item = *currentTutorialItem_;
  Ref<Rect> target;
  for (const Ref<GSUITutorialTag>& tagged : All<GSUITutorialTag>()) {
    const Ref<Rect> area = tagged->Get<Rect>();
    const std::string& tag = tagged->GetTag();
    if (!area) continue;
    const bool isPointedAt = !tag.empty() && (tag == item.pointerObjectTag || tag == id + "_cursor");
    if (!target && isPointedAt) {
      target = area;
      const bool isPossible = !tagged->button || tagged->button->Object().IsActiveInScene();
      if (!isPossible) co_return ContinueTutorial("", true);  // otherwise the cover would stay forever
    }
    if (std::ranges::count(item.focusedObjectTags, tag) > 0) Focus(*area);
  }
  const bool isLeaving = All<GSUITutorialTag>().empty();  // all panels are closed
  const bool leadsOn = item.IsTimeToNext || item.IsCoverClickToNext;
  if (!target && !item.pointerObjectTag.empty() && (isLeaving || !leadsOn)) {
    if (!isLeaving)
      LogWarning("The lesson {} cannot point at {}: no visible object has this tag", id, item.pointerObjectTag);
    co_return GoOnWithoutIt();
  }
  if (!leadsOn && target) awaited_ = target->Object();
  if (!item.tutorialText.empty()) ShowText(item);
  if (target || item.IsPointerFocusToPopup) ShowHand(item);
  if (!hand_) co_return;
  if (item.IsPointerFocusToPopup && bubble_) {
    PointAt(*bubble_, 1, item);
  } else if (target) {
    PointAt(*target, UnitOf(*target), item);
  }
}

void GSUITutorialHandler::ShowText(const GSUITutorialItem& item) {
  const Ref<TutorialTextContainer> bubble = FindNamed(textContainers, item.tutorialTextContainer);
  if (!bubble)
    return LogWarning("The lesson {} cannot show its text: there is no container {}", item.id,
                      item.tutorialTextContainer);
  const std::string key = "TUTORIAL_" + LocalizationManager::Capitals(item.id);
  bubble->SetText(LocalizationManager::GetStringOr(key, item.tutorialText));
  bubble_ = bubble->Get<Rect>();
  bubbleHome_ = bubble_->Position();
  bubble_->SetPosition(bubbleHome_ + OffsetOf(item.containerOffset));
  bubble_->Object().SetActive(true);
  bubble_->Place().SetScale(1);
  if (isGentle) KeepTextClear();
  SpringUp(bubble_->Place(), 0.3f, 0.6f).InRealTime().Play(this);
}

void GSUITutorialHandler::ShowHand(const GSUITutorialItem& item) {
  hand_ = FindNamed(cursors, item.tutorialCursor);
  if (!hand_) return;
  handHome_ = hand_->Position();
  hand_->SetPosition(handHome_ + OffsetOf(item.cursorOffset));
  hand_->Object().SetActive(true);
}

// `unit`: scale of a target that is drawn smaller on a low screen.
void GSUITutorialHandler::PointAt(const Rect& target, float unit, const GSUITutorialItem& item) {
  Rect& hand = *hand_;
  const Vec2 middle = hand.Position() + target.Center() - hand.Center(), offset = OffsetOf(item.cursorOffset);
  if (!isGentle) return hand.SetPosition(middle + offset);
  const Vec2 at = middle + offset * unit;
  // How far the hand reaches below its middle. At a low button, the hand is raised to stay on the screen, and moved
  // aside to keep the button's text free.
  constexpr float reach = 115;
  const float raised = std::max(reach - Get<Rect>()->Size().y / 2 - at.y, 0.0f);
  const float aside = std::min(1.6f * raised, target.Size().x * unit / 2 - 85);  // the hand stays on the target
  hand.SetPosition(at + Vec2{raised > 0 ? aside : 0, raised});
}

// ---- ending a step ----

// Ends a step whose target has disappeared, for example because automatic play has changed the screen: the player could
// never use the target.
void GSUITutorialHandler::OnFrame() {
  const bool isThere = !awaited_ || (*awaited_ && (*awaited_)->IsActiveInScene());
  if (!isThere) GoOnWithoutIt();
  WatchDrag();
  const Vec2 screen = Canvas::ScreenSize();
  const bool isNewShape = std::exchange(screen_, screen) != screen;  // all positions have changed
  if (isNewShape && (bubble_ || hand_)) StartRoutine(MakeTutorialScreen(currentTutorialItem_->id));
}

void GSUITutorialHandler::WatchDrag() {
  constexpr float enough = 0.1f;
  const float last = std::exchange(finger_, Pointer::Position().x / std::max(Device::ScreenSize().x, 1.0f));
  if (!currentTutorialItem_ || !currentTutorialItem_->endsWithDrag) return void(dragged_ = 0);
  if (Pointer::IsHeld() && !Pointer::WasPressed()) dragged_ += std::abs(finger_ - last);
  if (dragged_ > enough) ContinueTutorial("", true);
}

void GSUITutorialHandler::GoOnWithoutIt() {
  currentTutorialItem_ = nullptr;
  if (std::exchange(IsWaitCover, false)) events->TriggerEvent("UI", "FRONT_BLOCKER", "HIDE");
  GiveBack();
  HideAll();
}

void GSUITutorialHandler::ContinueTutorial(const std::string& tag, bool isForced) {
  if (!currentTutorialItem_ || (!isForced && tag != currentTutorialItem_->pointerObjectTag)) return;
  const GSUITutorialItem* item = std::exchange(currentTutorialItem_, nullptr);
  IsWaitCover = false;
  starting_.Stop();
  tweenAutoNext_.Stop();
  // If false, the blocker stays as it is: other code may have shown it.
  const bool blocks = item->timeAfter > 0 || item->IsCoverClickToNext;
  if (blocks) events->TriggerEvent("UI", "FRONT_BLOCKER", "SHOW");
  GiveBack();
  HideAll();
  CallAfter(this, RealSeconds(item->timeAfter), [this, item, blocks] {
    ExecuteEvents(item->eventsNext);
    if (blocks) events->TriggerEvent("UI", "FRONT_BLOCKER", "HIDE");
    PlayTutorial(item->nextId);
  });
}

bool GSUITutorialHandler::TakesTouches() {
  const Ref<GSUITutorialHandler> lessons = First<GSUITutorialHandler>();
  return lessons && lessons->backCover->Object().IsActive();
}

void GSUITutorialHandler::HideAll() {
  awaited_.reset();
  StopTweens(backCover);
  backCover->Object().SetActive(false);
  for (const Ref<TutorialTextContainer>& bubble : textContainers) bubble->Object().SetActive(false);
  PutBack();
  for (const Ref<Rect>& cursor : cursors) cursor->Object().SetActive(false);
}
void GSUITutorialHandler::PutBack() {
  if (bubble_) bubble_->SetPosition(bubbleHome_);
  if (hand_) hand_->SetPosition(handHome_);
  bubble_ = hand_ = nullptr;
}

// Moves the area in front of the cover, at the same visible position.
void GSUITutorialHandler::Focus(Rect& area) {
  const Ref<Transform> parent = area.Place().Parent();
  if (!parent) return;
  const auto& siblings = parent->Children();
  const auto index = std::ranges::find(siblings, &area.Place()) - siblings.begin();
  focused_.push_back({area, parent, static_cast<int>(index), area.GetLayout()});
  focused_.back().scale = MoveInto(area, *focusedObjectContainer);
}

// Keeps the bubble between the bar and the resource counters. On a low screen it would cover the lesson's target.
void GSUITutorialHandler::KeepTextClear() {
  constexpr float purses = 160, gap = 24;
  const float reach = (Get<Rect>()->Size().y - bubble_->Size().y) / 2;
  const Vec2 place = bubble_->Position();
  bubble_->SetPosition({place.x, std::clamp(place.y, bar - reach, reach - purses)});
  for (const Focused& focused : focused_) {
    const Vec2 away = bubble_->Center() - focused.area->Center();
    const Vec2 room = (bubble_->Size() + focused.area->Size()) * 0.5f;
    if (std::abs(away.x) >= room.x || std::abs(away.y) >= room.y) continue;
    const float clear = (away.y < 0 ? -1.0f : 1.0f) * (room.y + gap);
    bubble_->SetPosition(bubble_->Position() + Vec2(0, clear - away.y));
  }
}

void GSUITutorialHandler::GiveBack() {
  for (auto focused = focused_.rbegin(); focused != focused_.rend(); ++focused) {
    if (!focused->area) continue;
    if (!focused->parent) {
      focused->area->Object().Destroy();
      continue;
    }
    focused->area->Place().SetParent(focused->parent, Transform::Keep::Local);
    focused->area->Place().SetChildIndex(focused->siblingIndex);
    focused->area->SetLayout(focused->layout);
    focused->area->Place().SetScale(focused->area->Place().Scale() * (1 / focused->scale));
  }
  focused_.clear();
}

}  // namespace game
