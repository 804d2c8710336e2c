#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "game/master/bus/GSEventHandler.h"

namespace game {
class TutorialTextContainer;

// A command that a lesson sends.
struct TutorialCommand {
  std::string channel, action, parameter;
  static const base::Record& Fields();
};

// One step of a lesson, from "tables/tutorials.json". Its text is "TUTORIAL_" and its id in Localization.csv.
struct GSUITutorialItem {
  std::string id, tutorialText;                  // without a text there is no bubble
  std::string tutorialTextContainer = "Bubble";  // the name of a placed one
  std::vector<float> containerOffset;            // of the bubble, from where it was placed
  std::vector<std::string> focusedObjectTags;    // what lies before the cover
  std::string pointerObjectTag;                  // what the hand points at; using it leads on
  std::string tutorialCursor = "Hand";           // the name of a placed one
  std::vector<float> cursorOffset;               // from the middle of the target, or from where it was placed
  std::string nextId, funnelStep;
  float timeBefore = 0, timeAfter = 0;  // seconds before it is seen, and from its end to the next one
  bool IsTimeToNext = false;            // leads on by itself
  float timeToNext = 0;
  bool IsCoverClickToNext = false;               // a tap anywhere leads on
  bool IsPointerFocusToPopup = false;            // the hand points at the text
  std::vector<float> colorBlock = {0, 0, 0, 1};  // of the cover, with its alpha
  std::vector<TutorialCommand> eventsResume, eventsBefore, eventsNext;
  static const base::Record& Fields();
};

// Acts on the channel "TUTORIAL": leads the player through lessons, and remembers in his record how far he has come.
class GSUITutorialHandler : public GSEventHandler {
 public:
  // ---- placed by the author ----
  Ref<Picture> backCover;            // takes the taps for everything behind it
  Ref<Rect> focusedObjectContainer;  // over the cover; both fill the screen
  std::vector<Ref<TutorialTextContainer>> textContainers;
  float bar = 270;                                               // at the lower edge; see isGentle
  std::vector<Ref<Rect>> cursors;                                // hands that show what to do
  const std::vector<GSUITutorialItem>* tutorialItems = nullptr;  // all steps; not set: those of the table
  // The cover darkens right before the lesson is seen, not when it begins, and takes no touches where it is not seen at
  // all. Bubbles keep clear of the bar, the purses and what the lesson is about; hands are seen whole.
  bool isGentle = false;

  GSUITutorialHandler() { eventGroupHandlerObjects = {"TUTORIAL"}; }
  static bool TakesTouches();  // a lesson is running, and what does not belong to it waits

  void PlayTutorial(const std::string& id);  // an id without a lesson is only remembered; the running one ends
  // The player has used the thing with this tag. Forced: whatever the lesson waits for.
  void ContinueTutorial(const std::string& tag, bool isForced);
  void OnCover();  // he has tapped the cover
  // He goes elsewhere: what is only said for some seconds would lie over it. What he has not seen yet waits for him.
  void EndTip();
  void ResumeTip();          // he is back
  bool IsWaitCover = false;  // and that leads on
  void ExecuteEvents(const std::vector<TutorialCommand>& commands);
  Routine MakeTutorialScreen(std::string id);  // shows the running step, unless it is another one by then

 private:
  struct Focused {
    Ref<Rect> area;
    Ref<Transform> parent;
    int siblingIndex;
    Layout layout;
    float scale = 1;  // by which it has changed
  };
  void OnCreated() override;
  void OnFrame() override;
  void OnEventRaised(const std::string& action, const std::string& parameter) override;
  void Begin(const std::string& id);
  void ShowText(const GSUITutorialItem& item);
  void ShowHand(const GSUITutorialItem& item);
  void PointAt(const Rect& target, float unit, const GSUITutorialItem& item);
  void Focus(Rect& area);
  void KeepTextClear();
  void GoOnWithoutIt();
  void GiveBack();
  void HideAll();
  void PutBack();  // the bubble and the hand
  void ShowCover(const GSUITutorialItem& item);

  const GSUITutorialItem* currentTutorialItem_ = nullptr;
  const GSUITutorialItem* waitingTip_ = nullptr;
  std::optional<Ref<GameObject>> awaited_;  // nothing else leads on
  std::vector<Focused> focused_;
  Ref<Rect> bubble_, hand_;     // of the running step, if it has them
  Vec2 bubbleHome_, handHome_;  // where they were placed
  Vec2 screen_;
  Playback tweenAutoNext_, starting_;
};

}  // namespace game
