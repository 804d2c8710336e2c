#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "game/parts/islandcommands/GSEventHandler.h"

namespace game {
class TutorialTextContainer;

// A command sent by a lesson.
struct TutorialCommand {
  std::string channel, action, parameter;
  static const base::Record& Fields();
};

// A step of a lesson, from "tables/island/tutorials.json". The key of its text in Localization.csv is "TUTORIAL_" and
// the id in capitals.
struct GSUITutorialItem {
  std::string id, tutorialText;                  // without a text, no bubble is shown
  std::string tutorialTextContainer = "Bubble";  // name of a placed bubble
  std::vector<float> containerOffset;            // from the bubble's original position
  std::vector<std::string> focusedObjectTags;    // objects shown in front of the cover
  std::string pointerObjectTag;                  // target of the hand; using it continues the lesson
  std::string tutorialCursor = "Hand";           // name of a placed hand
  // From the middle of the object or text at which the hand points. If there is neither, from the hand's original
  // position.
  std::vector<float> cursorOffset;
  std::string nextId, funnelStep;
  float timeBefore = 0, timeAfter = 0;  // seconds before the step appears, and between its end and the next step
  bool IsTimeToNext = false;            // continues after `timeToNext`
  float timeToNext = 0;
  bool endsWithDrag = false;                     // continues as soon as the player drags, even before it appears
  bool IsCoverClickToNext = false;               // a tap anywhere continues
  bool IsPointerFocusToPopup = false;            // the hand points at the text
  std::vector<float> colorBlock = {0, 0, 0, 1};  // colour of the cover, with alpha
  std::vector<TutorialCommand> eventsResume, eventsBefore, eventsNext;
  static const base::Record& Fields();
};

// Handles the channel "TUTORIAL": runs the lessons, and stores the player's progress in PlayerInfo.
class GSUITutorialHandler : public GSEventHandler {
 public:
  // ---- set in the scene ----
  Ref<Picture> backCover;            // blocks touches on everything behind it
  Ref<Rect> focusedObjectContainer;  // above the cover; both fill the screen
  std::vector<Ref<TutorialTextContainer>> textContainers;
  // Height of the bar at the lower edge of the screen; used if `isGentle`.
  float bar = 270;
  std::vector<Ref<Rect>> cursors;                                // hands that point at objects
  const std::vector<GSUITutorialItem>* tutorialItems = nullptr;  // all steps; null: uses the table
  // True: the cover becomes visible just before the step appears. If `colorBlock` is transparent, the cover blocks no
  // touches, unless a tap on it continues the lesson. Bubbles keep clear of the bar, the resource counters and the
  // objects in front of the cover. Hands stay above the lower edge of the screen.
  bool isGentle = false;

  GSUITutorialHandler();
  static bool TakesTouches();  // true if a running lesson blocks everything else

  // Stops a running lesson, stores `id` as the player's progress, and begins the step `id` if it exists.
  void PlayTutorial(const std::string& id);
  // Continues a lesson that waits for the object with this tag. Called when the player uses an object that has a
  // GSUITutorialTag. `isForced`: continues the lesson even if it waits for something else.
  void ContinueTutorial(const std::string& tag, bool isForced);
  void OnCover();  // called when the player has tapped the cover
  // Ends a hint: a text that blocks no touches and disappears by itself. Call when the player goes to another screen.
  // If the hint has not appeared yet, ResumeTip shows it later.
  void EndTip();
  void ResumeTip();          // call when the player has returned
  bool IsWaitCover = false;  // a tap on the cover continues the lesson
  void ExecuteEvents(const std::vector<TutorialCommand>& commands);
  Routine MakeTutorialScreen(std::string id);  // shows the step `id`; does nothing if it is not the current step

 private:
  struct Focused {
    Ref<Rect> area;
    Ref<Transform> parent;
    int siblingIndex;
    Layout layout;
    float scale = 1;  // factor by which Focus has changed the scale
  };
  void OnCreated() override;
  void OnFrame() override;
  void Begin(const std::string& id);
  void ShowText(const GSUITutorialItem& item);
  void ShowHand(const GSUITutorialItem& item);
  void PointAt(const Rect& target, float unit, const GSUITutorialItem& item);
  void Focus(Rect& area);
  void KeepTextClear();
  void GoOnWithoutIt();
  void WatchDrag();
  void GiveBack();
  void HideAll();
  void PutBack();  // restores bubble and hand
  void ShowCover(const GSUITutorialItem& item);

  const GSUITutorialItem* currentTutorialItem_ = nullptr;
  const GSUITutorialItem* waitingTip_ = nullptr;
  std::optional<Ref<GameObject>> awaited_;  // only this object continues the lesson
  std::vector<Focused> focused_;
  Ref<Rect> bubble_, hand_;     // of the running step; may be null
  Vec2 bubbleHome_, handHome_;  // original positions
  Vec2 screen_;
  float dragged_ = 0;  // since the step began, in screen widths
  float finger_ = 0;
  Playback tweenAutoNext_, starting_;
};

}  // namespace game
